/*
 * Leads the user from choosing a mode, and for an operator a level, to starting the guide, and
 * carries the dialogs for loading and errors. Opening the panel resets it to the mode choice; each
 * choice then reveals the next area. The toggles act as radio buttons through their handlers,
 * which correct them quietly so that no handler sets off another. Start passes the stored mode and
 * level to the guides manager.
 */
#include "guides/ui/GuideStartPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/playback/AutoPlaybackManager.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/QuitGuidePanel.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/IsPlatformEnabled.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuideStartPanel, FIELD(panelObj_).Required(), FIELD(guideDescArea_).Required(), FIELD(guideTitle_).Required(),
          FIELD(guideDesc_).Required(), FIELD(modeSelectionArea_).Required(), FIELD(authorModeToggle_).Required(),
          FIELD(operatorModeToggle_).Required(), FIELD(difficultySelectionArea_).Required(),
          FIELD(level1Toggle_).Required(), FIELD(level2Toggle_).Required(), FIELD(level3Toggle_).Required(),
          FIELD(level4Toggle_).Required(), FIELD(startArea_).Required(), FIELD(offlineNotice_).Required(),
          FIELD(exitPanel_).Required(), FIELD(progressPanel_).Required(), FIELD(errorPanel_).Required(),
          METHOD(OnStartPressed), METHOD(ShowExitPrompt), METHOD(Exit))

namespace {

constexpr std::array kLevels{GuideDifficulty::Level1, GuideDifficulty::Level2, GuideDifficulty::Level3,
                             GuideDifficulty::Level4};

void EndAutoPlayback() {
  if (AutoPlaybackManager::IsOn()) AutoPlaybackManager::Instance->SetAutoPlaybackModeOn(false);
}

}  // namespace

void GuideStartPanel::OnWake() {
  // The first instance to wake stays the shared one.
  if (!Instance) Instance = this;
}

void GuideStartPanel::Initialise() {
  // The exchange returns the old value, so only the first call goes on. A second pass would add
  // each handler twice, and would hide a panel already open.
  if (std::exchange(initialised_, true)) return;
  for (Toggle* toggle : {authorModeToggle_.Get(), operatorModeToggle_.Get()})
    toggle->Changed.Add(this, [this, toggle](bool isOn) { OnModeToggled(*toggle, isOn); });
  for (size_t i = 0; i < kLevels.size(); ++i)
    LevelToggles()[i]->Changed.Add(this, [this, i](bool isOn) { OnLevelToggled(i, isOn); });
  panelObj_->SetActive(false);
}

void GuideStartPanel::SetStartPanelActive(bool isActive) {
  Initialise();
  if (isActive) {
    const GuideDataManager& guide = GuidesManager::Instance->DataManager();
    guideTitle_->SetText(guide.GuideName());
    guideDesc_->SetText(guide.GuideDescription());
    guideDescArea_->SetActive(true);
    modeSelectionArea_->SetActive(true);
    // With the start area hidden, nothing can be started until a mode is chosen.
    for (SceneObject* area : {exitPanel_, difficultySelectionArea_, startArea_}) area->SetActive(false);
    // Quietly, because OnModeToggled answers a toggle going off by turning it on again.
    authorModeToggle_->SetOnQuietly(false);
    operatorModeToggle_->SetOnQuietly(false);
    EndAutoPlayback();
  }
  panelObj_->SetActive(isActive);
}

// Choices ---------------------------------------------------------------------------------------------

std::array<Toggle*, 4> GuideStartPanel::LevelToggles() const {
  // In the order of kLevels: the same index picks a toggle and its difficulty.
  return {level1Toggle_, level2Toggle_, level3Toggle_, level4Toggle_};
}

void GuideStartPanel::ClearLevelToggles() {
  for (Toggle* toggle : LevelToggles()) toggle->SetOnQuietly(false);
}

void GuideStartPanel::OnModeToggled(Toggle& toggle, bool isOn) {
  // Pressing the chosen mode again ends here, so the level and the areas stay as they were.
  if (!isOn) return toggle.SetOnQuietly(true);  // a mode can't be deselected
  isAuthorChosen_ = &toggle == authorModeToggle_;
  (isAuthorChosen_ ? operatorModeToggle_ : authorModeToggle_)->SetOnQuietly(false);
  EndAutoPlayback();
  ClearLevelToggles();
  difficultySelectionArea_->SetActive(!isAuthorChosen_);
  // An author needs no level and can start at once. An operator gets the start area only after
  // choosing a level, even if one was chosen before switching modes.
  startArea_->SetActive(isAuthorChosen_);
  offlineNotice_->SetActive(isAuthorChosen_ && !IsPlatformAnswering());
}

// Deselecting a level selects the first one.
void GuideStartPanel::OnLevelToggled(size_t index, bool isOn) {
  // Turning level 3 off arrives as index 2 with isOn false, so index 0 is chosen and Level1
  // stored. Turning level 1 off puts it straight back on.
  const size_t chosen = isOn ? index : 0;
  EndAutoPlayback();
  ClearLevelToggles();
  // After the clearing, which would otherwise switch this one off too.
  LevelToggles()[chosen]->SetOnQuietly(true);
  selectedDifficulty_ = kLevels[chosen];
  startArea_->SetActive(true);
}

void GuideStartPanel::OnStartPressed() {
  // The level is passed for an author as well; it is whatever was last stored.
  GuidesManager::Instance->StartGuide(isAuthorChosen_ ? Mode::Author : Mode::Operator, selectedDifficulty_);
}

void GuideStartPanel::ShowExitPrompt() {
  for (SceneObject* area : {guideDescArea_, modeSelectionArea_, difficultySelectionArea_, startArea_})
    area->SetActive(false);
  exitPanel_->SetActive(true);
}

// Answering no goes through the full reset, so the mode has to be chosen again.
void GuideStartPanel::Exit(bool yes) {
  if (yes)
    GuidesUI::QuitPanel()->ExitYesClicked();  // which saves new comments first
  else
    SetStartPanelActive(true);
}

// Loading ---------------------------------------------------------------------------------------------

// Neither dialog activates its parents: they are inactive only while the overlay menu is open.
void GuideStartPanel::ShowLoadingProgressPanel(const std::string& message) {
  // Back to zero first, or the dialog could open with the progress of an earlier load.
  progressPanel_->SetProgress(0);
  UpdateProgressPanel(message);
}

void GuideStartPanel::UpdateProgressPanel(const std::string& message) {
  progressPanel_->ShowProgress(message);
}

void GuideStartPanel::HideProgressPanel() {
  // Full progress is all that is set here; the panel isn't deactivated directly.
  progressPanel_->SetProgress(1);
}

void GuideStartPanel::ShowErrorPanel(const std::string& title, const std::string& message,
                                     std::function<void()> closeAction) {
  errorPanel_->ShowError(title, message, std::move(closeAction), false);
}

bool GuideStartPanel::IsShowingError() const {
  // Asks for the panel's own state, not that of its parents, so an error still counts while the
  // overlay menu keeps them inactive.
  return errorPanel_->Owner().IsActive();
}

}  // namespace brindlow
