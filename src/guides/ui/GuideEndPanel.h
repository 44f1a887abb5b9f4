#pragma once

#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}  // namespace engine

namespace brindlow {

// Shows the grade after the last step, and offers to start again or to leave.
class GuideEndPanel : public engine::Component {
  RECORD(GuideEndPanel);

 public:
  static constexpr const char* FailedMessage = "Unfortunately, you failed the guide.";
  static constexpr const char* PassedMessage = "Well done!";

  void SetGuideCompletePanelActive(bool isActive);  // showing it grades the run
  void DisplayGradingArea(const std::string& summary, const std::string& details, bool guideFailed);

  // Its controls.
  void ToggleFailureDetails(bool isShown);
  void OnRestartPressed();
  void OnExitPressed();

 protected:
  void OnStart() override { SetGuideCompletePanelActive(false); }

 private:
  engine::Ref<engine::SceneObject> panelObj_, gradingArea_, detailsArea_;
  engine::Ref<engine::UiText> guideTitle_, passFailMessage_, summaryTextArea_, detailsTextArea_;
};

}  // namespace brindlow
