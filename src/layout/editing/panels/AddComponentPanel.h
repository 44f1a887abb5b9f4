#pragma once

#include "shell/InteractionMenuMode.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

// The floating panel with the component browser. There is one at a time, and only those who may edit a layout have it.
class AddComponentPanel : public BasePanelBehaviour {
  RECORD(AddComponentPanel);

 public:
  static inline engine::Ref<AddComponentPanel> Instance;

  void DestroyPanel() override;

 protected:
  void OnWake() override;
  void OnEnable() override;

 private:
  void OnMenuModeChanged(InteractionMenuMode mode);

  engine::Ref<engine::SceneObject> browser_;
};

}  // namespace brindlow
