#pragma once

#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

// The floating panel of the presenter's view. It is listed from the moment the menu is that of a session.
class PresenterViewPanelBehaviour : public BasePanelBehaviour {
  RECORD(PresenterViewPanelBehaviour);

 public:
  static inline engine::Ref<PresenterViewPanelBehaviour> Instance;

  void Initialise();
  void OnMenuModeChanged(InteractionMenuMode mode);
  void DrawAttention();                          // shows it, as soon as no tool has taken over the menu
  void CancelAttention() { mustShow_ = false; }  // if it waits for a tool
  void DestroyPanel() override;

 protected:
  void OnInteractionMenuOverrideStateChanged(InteractionMenuOverrideState state) override;

 private:
  bool mustShow_ = false;
};

}  // namespace brindlow
