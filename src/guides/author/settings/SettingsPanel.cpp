/*
 * Lets the author set a guide's protection, pass level and hidden objects, and the radii of the
 * room transition. ShowPanel loads the stored values into the controls before the panel appears,
 * and the handlers write changes back to the settings, the guide data or the TransitionManager. A
 * change of protection goes through a popup whose buttons are connected anew for each question.
 * Controls are set quietly where code, not the user, changes them, so that their handlers don't
 * run in answer.
 */
#include "guides/author/settings/SettingsPanel.h"

#include <cmath>

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "guides/author/menu/AuthorMenuManager.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/GuidesSettings.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/QuitGuidePanel.h"
#include "guides/ui/StepPanel.h"
#include "scenes/transition/TransitionManager.h"
#include "shell/ApplicationManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(SettingsPanel, BASE(GuidesBasePanel), FIELD(protectGuideArea_).Required(), FIELD(protectPopup_).Required(),
          FIELD(hiddenObjectsArea_).Required(), FIELD(transitioningArea_).Required(),
          FIELD(transitionSettingsArea_).Required(), FIELD(passLevelArea_).Required(), FIELD(protectToggle_).Required(),
          FIELD(hiddenObjectsToggle_).Required(), FIELD(transitioningToggle_).Required(), FIELD(yesButton_).Required(),
          FIELD(noButton_).Required(), FIELD(innerRadiusSlider_).Required(), FIELD(outerRadiusSlider_).Required(),
          FIELD(passLevelSlider_).Required(), FIELD(popupText_).Required(), FIELD(innerRadiusText_).Required(),
          FIELD(outerRadiusText_).Required(), FIELD(passLevelText_).Required(), METHOD(HiddenObjectsToggled),
          METHOD(TextAlignmentOptionsToggled), METHOD(OnPassLevelSliderValueChanged), METHOD(ProtectGuideToggled),
          METHOD(TransitioningToggled), METHOD(OnInnerRadiusSliderValueChanged),
          METHOD(OnOuterRadiusSliderValueChanged))

namespace {

GuidesManager& Session() {
  return *GuidesManager::Instance;
}

}  // namespace

void SettingsPanel::OnStart() {
  const bool isTransitionMode = ApplicationManager::Instance().IsTransitionMode();
  transitioningArea_->SetActive(isTransitionMode);
  // Starts with the transition off, which brings toggle, settings area and spheres into agreement.
  if (isTransitionMode) TransitioningToggled(false);
  // A change of mode closes the panel, since ShowPanel chooses the visible areas by the mode at
  // the time it opens.
  Session().OnModeChange.Add(this, [this] { SetPanelIsShowing(false); });
  Initialise();
}

bool SettingsPanel::ShouldShowSettingsPanelButton() const {
  return Session().IsAuthorMode();
}

void SettingsPanel::ShowPanel() {
  for (SceneObject* area : {hiddenObjectsArea_.Get(), protectGuideArea_.Get(), passLevelArea_.Get()})
    area->SetActive(Session().IsAuthorMode());
  hiddenObjectsToggle_->SetOnQuietly(GuidesSettings::Instance->HiddenObjectsVisible());
  passLevelSlider_->SetValueQuietly(static_cast<float>(Session().DataManager().PassRate()));
  passLevelText_->SetText(fmt::format("{} %", passLevelSlider_->Value()));
  // Also drops a question left open when the panel was last closed.
  ShowProtection();
  SetPanelIsShowing(true);
  MoveToSpawnPosition();
}

void SettingsPanel::HiddenObjectsToggled(bool isOn) {
  GuidesSettings::Instance->ShowHiddenObjects(isOn, true);
}

void SettingsPanel::TextAlignmentOptionsToggled(bool isOn) {
  GuidesSettings::Instance->SetTextAlignmentOptionsActive(isOn);
}

// A stored 0 means the default.
void SettingsPanel::OnPassLevelSliderValueChanged(float value) {
  // Keeps the slider from storing 0, which would bring back the default: a value of 0.4 becomes 1.
  // The slider is then moved to match, quietly, as this is its own handler.
  value = std::max(value, 1.0f);
  passLevelSlider_->SetValueQuietly(value);
  passLevelText_->SetText(fmt::format("{} %", value));
  Session().DataManager().SetPassRate(static_cast<int>(std::lrint(value)));  // rounds halves to even
}

// Protection ------------------------------------------------------------------------------------------

void SettingsPanel::ShowProtection() {
  // Takes the state from the guide data, so the toggle shows what holds rather than what was last
  // pressed.
  protectToggle_->SetOnQuietly(Session().DataManager().GuideProtected());
  protectToggle_->SetInteractable(true);
  protectPopup_->SetActive(false);
}

void SettingsPanel::ShowProtectGuidePopup(bool protect) {
  // Locked while the question is open, so it can't be asked again in the other direction;
  // ShowProtection unlocks it.
  protectToggle_->SetInteractable(false);
  popupText_->SetText(protect ? PROTECT_GUIDE_ON : PROTECT_GUIDE_OFF);
  // The popup serves both questions. Without the removal, asking to protect and later to unprotect
  // would leave both answers connected to one button.
  yesButton_->Clicked.RemoveAll(this);
  noButton_->Clicked.RemoveAll(this);
  yesButton_->Clicked.Add(
      this, protect ? &SettingsPanel::OnProtectGuideConfirmed : &SettingsPanel::OnUnprotectGuideConfirmed);
  noButton_->Clicked.Add(this, protect ? &SettingsPanel::OnProtectGuideDenied : &SettingsPanel::OnUnprotectGuideDenied);
  protectPopup_->SetActive(true);
}

void SettingsPanel::OnProtectGuideConfirmed() {
  // Runs on the manager, because the routine begins by hiding this panel and must go on after
  // that.
  AuthorMenuManager::Run(SaveProtected());
}

// The panel makes way for the progress of the save, which stands in the same place.
Routine SettingsPanel::SaveProtected() {
  SetPanelIsShowing(false);
  // Set before the save, so that the guide is saved as protected. If the save fails, the flag is
  // taken back below.
  Session().DataManager().SetGuideProtected(true);
  const bool isSaved = co_await GuidesUI::QuitPanel()->SaveProtectedGuide();
  if (!isSaved) Session().DataManager().SetGuideProtected(false);
  StepPanel::RewriteLoadedStep();
  // Runs after either outcome, once the flag is final, and so puts the toggle back if the save
  // failed.
  ShowProtection();
}

void SettingsPanel::OnUnprotectGuideConfirmed() {
  // Takes effect in the guide data directly; unlike protecting, it starts no save here.
  Session().DataManager().SetGuideProtected(false);
  StepPanel::RewriteLoadedStep();
  ShowProtection();
}

// Room transition -------------------------------------------------------------------------------------

void SettingsPanel::TransitioningToggled(bool isOn) {
  // OnStart calls this without a press, so the toggle has to be set here. ApplyRadii reads it, and
  // must therefore come last.
  transitioningToggle_->SetOnQuietly(isOn);
  transitionSettingsArea_->SetActive(isOn);
  ApplyRadii();
}

void SettingsPanel::OnInnerRadiusSliderValueChanged(float value) {
  // Keeps inner at or below outer by pushing the other slider along: with outer at 20, moving
  // inner to 25 sets outer to 25 as well.
  if (value > outerRadiusSlider_->Value()) outerRadiusSlider_->SetValueQuietly(value);
  ApplyRadii();
}

void SettingsPanel::OnOuterRadiusSliderValueChanged(float value) {
  // The same rule from the other side: with inner at 20, moving outer down to 15 takes inner to
  // 15.
  if (value < innerRadiusSlider_->Value()) innerRadiusSlider_->SetValueQuietly(value);
  ApplyRadii();
}

void SettingsPanel::ApplyRadii() {
  // Slider values are in steps of which SLIDER_INCREMENT make one metre, so a slider standing at
  // that value reads 1.0m.
  const float inner = innerRadiusSlider_->Value() / SLIDER_INCREMENT;
  const float outer = outerRadiusSlider_->Value() / SLIDER_INCREMENT;
  innerRadiusText_->SetText(fmt::format("Inner: {:.1f}m", inner));
  outerRadiusText_->SetText(fmt::format("Outer: {:.1f}m", outer));
  TransitionManager* transition = TransitionManager::Instance;
  // The texts are already up to date here, so the sliders still show their radii where there is no
  // transition to change.
  if (!transition) return;
  // When off, both spheres get the same fixed radius. The sliders keep their values, which apply
  // again once the toggle is switched on.
  if (transitioningToggle_->IsOn())
    transition->UpdateSpheres(inner, outer);
  else
    transition->UpdateSpheres(TransitionManager::kEverythingRadius, TransitionManager::kEverythingRadius);
}

}  // namespace brindlow
