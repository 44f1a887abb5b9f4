/*
 * Fills a panel of toggles from the ApplicationManager and writes their state back. Show puts the
 * live settings into the toggles and then takes a record from them, which OnCancelButtonPressed
 * hands to the BootFilesManager to undo changes. A second record holds the user's choices while
 * the configuration file's settings are in force. SmoothingLevel and
 * GetCurrentSettingsConfigurationData read the toggles, not the ApplicationManager, so
 * SetUIElements has to run before them.
 */
#include "browser/SettingsViewModel.h"

#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "scenes/mixedreality/MixedRealitySettingsViewModel.h"
#include "scenes/mixedreality/SettingsGroup.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "shell/TrueOrFalse.h"
#include "start/cache/CacheSelectionRow.h"
#include "start/cache/ManageCachePanel.h"
#include "start/LibraryCreditsPanel.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

using engine::Preferences;

COMPONENT(SettingsViewModel, FIELD(doubleSidedRenderingToggle_).Required(), FIELD(transitionModeToggle_).Required(),
          FIELD(controllerTooltipsToggle_).Required(), FIELD(configFileOverrideToggle_).Required(),
          FIELD(pointerSmoothingToggles_).Required(), FIELD(contentPanelCanvasGroup_).Required(),
          FIELD(cacheText_).Required(), FIELD(manageCachePanel_).Required(), FIELD(creditsPanel_).Required(),
          METHOD(Show), METHOD(Apply), METHOD(OnCancelButtonPressed), METHOD(OnPointerSmoothingSettingChanged),
          METHOD(OnConfigFileOverrideToggleChanged), METHOD(OnManageCacheButtonPressed),
          METHOD(OnDisplayCreditsButtonPressed), METHOD(UpdateCacheSettings), FIELD(mixedRealitySettings_).Required(),
          METHOD(OnMixedRealitySettingsButtonPressed), FIELD(graphicsSettingsPanel_).Required(),
          METHOD(OnGraphicsSettingsButtonPressed))

namespace {

constexpr std::string_view kOverride = IUserConfiguration::ConfigFileOverride;

void Restore(const ClientConfigurationFileData& settings) {
  if (BootFilesManager* bootFiles = BootFilesManager::Instance)
    bootFiles->SetPrefsWithClientConfigurationFile(settings);
}

}  // namespace

void SettingsViewModel::Show() {
  Owner().SetActive(true);
  SetUIElements();
  // The smoothing level is also kept as an index, because the record's PointerSmoothing is left
  // unset when no toggle is on.
  originalPointerSmoothingIndex_ = ApplicationManager::Instance().PointerSmoothingSettingIndex();
  initialSettingsValues_ = previousSettingsValues_ = GetCurrentSettingsConfigurationData();

  const BootFilesManager* bootFiles = BootFilesManager::Instance;
  const bool canOverride = bootFiles && bootFiles->ConfigFileContainsSettingsOverrides();
  // With nothing stored the answer is "true", so the file's overrides hold until the user turns
  // them off. Without such overrides the toggle is hidden and the settings stay editable.
  const bool isOverriding = canOverride && Preferences::Instance().GetText(kOverride, "true") == "true";
  configFileOverrideToggle_->Owner().SetActive(canOverride);
  configFileOverrideToggle_->SetOnQuietly(isOverriding);
  SetSettingsGroupUsable(*contentPanelCanvasGroup_, !isOverriding);
  UpdateCacheSettings();
}

void SettingsViewModel::SetUIElements() {
  const ApplicationManager& hub = ApplicationManager::Instance();
  for (size_t level = 0; level < pointerSmoothingToggles_.size(); ++level)
    pointerSmoothingToggles_[level]->SetOnQuietly(static_cast<int>(level) == hub.PointerSmoothingSettingIndex());
  controllerTooltipsToggle_->SetOnQuietly(hub.ControllerTooltipsEnabled());
  doubleSidedRenderingToggle_->SetOnQuietly(hub.IsDoubleSided());
  transitionModeToggle_->SetOnQuietly(hub.IsTransitionMode());
}

int SettingsViewModel::SmoothingLevel() const {
  // The level is the position of the first toggle that is on, or -1 when none is.
  const auto on = std::ranges::find_if(pointerSmoothingToggles_, [](const auto& toggle) { return toggle->IsOn(); });
  return on == pointerSmoothingToggles_.end() ? -1 : static_cast<int>(on - pointerSmoothingToggles_.begin());
}

ClientConfigurationFileData SettingsViewModel::GetCurrentSettingsConfigurationData() const {
  ClientConfigurationFileData settings;
  settings.RenderDoubleSided = TrueOrFalse(doubleSidedRenderingToggle_->IsOn());
  settings.UseTransitioning = TrueOrFalse(transitionModeToggle_->IsOn());
  settings.EnableControllerTooltips = TrueOrFalse(controllerTooltipsToggle_->IsOn());
  // The names follow the order of the toggles: with the third one on, SmoothingLevel gives 2 and
  // the record says "medium". A fifth toggle would need a fifth name here, or the index would run
  // past the array.
  constexpr const char* kLevels[] = {"off", "low", "medium", "high"};
  if (const int level = SmoothingLevel(); level >= 0) settings.PointerSmoothing = kLevels[level];
  return settings;
}

void SettingsViewModel::UpdateCacheSettings() {
  int files = 0, kilobytes = 0;
  // Without a cache manager both totals stay zero, and the text is that of an empty cache.
  if (const auto cache = Managers::Get<FileCacheManager>()) cache->GetTotals(files, kilobytes);
  cacheText_->SetText(CachedFilesText(files, kilobytes));
}

void SettingsViewModel::OnPointerSmoothingSettingChanged(bool isOn) {
  // Calls for a toggle going off are ignored, so only the toggle switched on sets the level.
  if (isOn) ApplicationManager::Instance().SetPointerSmoothingSetting(SmoothingLevel());
}

void SettingsViewModel::OnConfigFileOverrideToggleChanged(bool isOn) {
  SetSettingsGroupUsable(*contentPanelCanvasGroup_, !isOn);
  // The user's choices, applied or not, are recorded before Restore and SetUIElements replace
  // them, and turning the override off brings them back. If it was already on when the panel
  // opened, the record made by Show serves instead.
  if (isOn) previousSettingsValues_ = GetCurrentSettingsConfigurationData();
  // Show displays this toggle only when there is a BootFilesManager, hence the use of Instance
  // without a test.
  Restore(isOn ? BootFilesManager::Instance->ClientConfigurationFileData() : previousSettingsValues_);
  SetUIElements();
}

void SettingsViewModel::Apply() {
  ApplicationManager& hub = ApplicationManager::Instance();
  hub.SetControllerTooltipsEnabled(controllerTooltipsToggle_->IsOn());
  hub.SetDoubleSided(doubleSidedRenderingToggle_->IsOn());
  hub.SetTransitionMode(transitionModeToggle_->IsOn());
  // A hidden toggle is off because the file has no overrides, not because the user chose so, and
  // must not replace the stored preference.
  if (configFileOverrideToggle_->Owner().IsActive())
    Preferences::Instance().SetText(kOverride, configFileOverrideToggle_->IsOn() ? "true" : "false");
  Owner().SetActive(false);
}

void SettingsViewModel::OnCancelButtonPressed() {
  // The override preference needs no undoing, as this class writes it only in Apply.
  Restore(initialSettingsValues_);
  // Smoothing has already reached the ApplicationManager, so it is put back directly, which also
  // works when Restore finds no BootFilesManager.
  ApplicationManager::Instance().SetPointerSmoothingSetting(originalPointerSmoothingIndex_);
  Owner().SetActive(false);
}

void SettingsViewModel::OnManageCacheButtonPressed() {
  manageCachePanel_->SetEnabled(true);
  manageCachePanel_->SetupManageCachePanel();
}

void SettingsViewModel::OnDisplayCreditsButtonPressed() {
  creditsPanel_->Show();
}

void SettingsViewModel::OnMixedRealitySettingsButtonPressed() {
  mixedRealitySettings_->Show();
}

void SettingsViewModel::OnGraphicsSettingsButtonPressed() {
  Owner().SetActive(false);  // first: both panels cover the same things, and this one uncovers them as it goes
  graphicsSettingsPanel_->SetActive(true);
}

}  // namespace brindlow
