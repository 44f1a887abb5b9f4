#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "guides/model/IStepMonitor.h"

namespace engine {
class UiText;
}  // namespace engine

namespace brindlow {

// Asks whether to go on when a step is left before all its actions are done.
class ProgressPanel : public engine::Component, public IStepMonitor {
  RECORD(ProgressPanel, "GuideProgressPanel");  // in scenes, <ProgressPanel> is the dialog with a progress bar

 public:
  enum class MessageType { Incomplete, Failed };
  static constexpr const char* STEP_INCOMPLETE_TEXT =
      "You have not completed all actions on the current step. Are you sure you would like to continue?";
  static constexpr const char* STEP_FAILED_TEXT =
      "You did not successfully complete this step. Would you like to try the step again?";
  static inline engine::Ref<ProgressPanel> Instance;

  void ShowPanel(MessageType message);
  void SetPanelActiveState(bool isActive);

  void YesClicked();
  void NoClicked();
  void ContinueStepOnPrompt(bool yes);  // yes: leaves the step as failed
  void RestartStepOnPrompt(bool yes);   // yes: loads the step afresh; no: leaves it as complete

  // The question is about one step, and goes with it.
  void LoadAStep(engine::Guid) override {}
  void UnloadAStep(engine::Guid) override { SetPanelActiveState(false); }

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  engine::Ref<engine::SceneObject> panelObject_;
  engine::Ref<engine::UiText> message_;
  MessageType errorMessage_ = MessageType::Incomplete;
};

}  // namespace brindlow
