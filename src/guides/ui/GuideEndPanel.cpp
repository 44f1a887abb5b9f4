/*
 * Fills and shows the panel at the end of a guide. Opening it has the progress tracker report the
 * failures and sets the title; the grade itself comes in through DisplayGradingArea. The buttons
 * pass restarting and leaving on to other panels.
 */
#include "guides/ui/GuideEndPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/ProgressTracker.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/QuitGuidePanel.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuideEndPanel, FIELD(panelObj_).Required(), FIELD(guideTitle_).Required(), FIELD(passFailMessage_).Required(),
          FIELD(summaryTextArea_).Required(), FIELD(detailsTextArea_).Required(), FIELD(gradingArea_).Required(),
          FIELD(detailsArea_).Required(), METHOD(ToggleFailureDetails), METHOD(OnRestartPressed), METHOD(OnExitPressed))

void GuideEndPanel::SetGuideCompletePanelActive(bool isActive) {
  if (isActive) {
    // The failures and the title are dealt with before the panel is switched on below. Closing it
    // does neither.
    GuidesManager::Instance->ProgressTracker().DisplayFailures();
    guideTitle_->SetText(GuidesManager::Instance->DataManager().GuideName());
  }
  panelObj_->SetActive(isActive);
}

void GuideEndPanel::DisplayGradingArea(const std::string& summary, const std::string& details, bool guideFailed) {
  passFailMessage_->SetText(guideFailed ? FailedMessage : PassedMessage);
  passFailMessage_->SetTone(guideFailed ? Tone::Warning : Tone::Good);
  // Drops the newlines at the end: "a\nb\n\n" becomes "a\nb". If there is nothing but newlines,
  // the search returns npos, adding 1 wraps it to 0, and the text is empty.
  summaryTextArea_->SetText(summary.substr(0, summary.find_last_not_of('\n') + 1));
  detailsTextArea_->SetText(details);
  gradingArea_->SetActive(true);
}

void GuideEndPanel::ToggleFailureDetails(bool isShown) {
  detailsArea_->SetActive(isShown);
}

void GuideEndPanel::OnRestartPressed() {
  GuidesUI::Instance->ShowGuideStartPanel();
}

void GuideEndPanel::OnExitPressed() {
  GuidesUI::QuitPanel()->ExitYesClicked();  // which saves new comments first
}

}  // namespace brindlow
