/*
 * Passes the headset settings from the panel's controls to VarjoManager. Show stores a close
 * action and opens the panel, and OnCloseButtonPressed hides it and runs that action. The setters
 * update the panel first and then look up VarjoManager::Instance, so the controls still respond
 * when there is no back end; the value is then not kept here for later.
 */
#include "scenes/mixedreality/VarjoSettingsViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "input/mixedreality/VarjoManager.h"
#include "scenes/mixedreality/SettingsGroup.h"
#include "ui/widgets/ValueFormat.h"

namespace brindlow {

COMPONENT(VarjoSettingsViewModel, FIELD(mixedRealitySettings_).Required(), FIELD(nearViewSettings_).Required(),
          FIELD(distanceText_).Required(), FIELD(uiToShow_), METHOD(OnCloseButtonPressed), METHOD(SetNearViewMode),
          METHOD(SetMixedRealityMode), METHOD(OnViewDistanceChanged), METHOD(SetRelections))

void VarjoSettingsViewModel::ShowUI() {
  for (engine::SceneObject* object : uiToShow_) object->SetActive(true);
}

void VarjoSettingsViewModel::Show(std::function<void()> onCloseAction) {
  onCloseAction_ = std::move(onCloseAction);
  Owner().SetActive(true);
}

void VarjoSettingsViewModel::OnCloseButtonPressed() {
  Owner().SetActive(false);
  // The action is taken out of the field before it runs. It therefore runs once per Show, and it
  // may itself call Show with a new action without that one being wiped afterwards.
  if (const auto onClose = std::exchange(onCloseAction_, nullptr)) onClose();
}

void VarjoSettingsViewModel::SetNearViewMode(bool isOn) {
  SetSettingsGroupUsable(*nearViewSettings_, isOn);
  if (VarjoManager* backEnd = VarjoManager::Instance) backEnd->SetNearView(isOn);
}

void VarjoSettingsViewModel::SetMixedRealityMode(bool isOn) {
  SetSettingsGroupUsable(*mixedRealitySettings_, isOn);
  if (VarjoManager* backEnd = VarjoManager::Instance) backEnd->SetMixedReality(isOn);
}

void VarjoSettingsViewModel::OnViewDistanceChanged(float metres) {
  // Two decimals are shown, so 1.234 reads 1.23m, while the back end gets the unrounded value.
  distanceText_->SetText(FormatValue("{0:F2}m", metres));
  if (VarjoManager* backEnd = VarjoManager::Instance) backEnd->SetNearViewDistance(metres);
}

void VarjoSettingsViewModel::SetRelections(bool isOn) {
  if (VarjoManager* backEnd = VarjoManager::Instance) backEnd->SetReflections(isOn);
}

}  // namespace brindlow
