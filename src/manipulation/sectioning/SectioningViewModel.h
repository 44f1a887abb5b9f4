#pragma once

#include "engine/core/Event.h"
#include "shell/InteractionMenuMode.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

enum class SectionMode { None, HandHeldPlane, HandHeldSphere };

// The panel on which the user takes a section plane or sphere into the hand. Closing it ends sectioning; minimising it
// doesn't.
class SectioningViewModel : public BasePanelBehaviour {
  RECORD(SectioningViewModel);

 public:
  static inline engine::Ref<SectioningViewModel> Instance;

  engine::Event<SectionMode> OnChangeMode;
  engine::Event<> SphereEnlarged, SphereReduced;

  void Initialise();
  void Show();
  void Close();
  void HandHeldPlane() { ChangeMode(SectionMode::HandHeldPlane); }
  void HandHeldSphere() { ChangeMode(SectionMode::HandHeldSphere); }
  void EnlargeSphere() { SphereEnlarged(); }
  void ReduceSphere() { SphereReduced(); }
  void ClosePanel() override { Close(); }

 private:
  void ChangeMode(SectionMode mode);
  void OnMenuModeChanged(InteractionMenuMode mode);

  engine::Ref<engine::SceneObject> sphereControls_;
};

}  // namespace brindlow
