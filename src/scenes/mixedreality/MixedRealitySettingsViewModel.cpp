/*
 * Shows the mixed-reality switch together with the settings of the device in use. The switch sends
 * a request to the manager and then displays the manager's actual state, which also arrives
 * through its event. Show stores an optional action that closing the page runs once.
 */
#include "scenes/mixedreality/MixedRealitySettingsViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Toggle.h"
#include "input/mixedreality/MixedRealityManager.h"
#include "scenes/mixedreality/MetaSettingsViewModel.h"
#include "scenes/mixedreality/VarjoSettingsViewModel.h"

namespace brindlow {

COMPONENT(MixedRealitySettingsViewModel, FIELD(mixedRealityToggle_).Required(),
          FIELD(varjoSettingsViewModel_).Required(), FIELD(metaSettingsViewModel_).Required(),
          METHOD(OnCloseButtonPressed), METHOD(SetMixedRealityMode))

// The overlay menu's page and the start screen's may be open together, so both follow the manager.
void MixedRealitySettingsViewModel::OnWake() {
  if (MixedRealityManager* manager = MixedRealityManager::Instance)
    manager->MixedRealityModeChanged.Add(this, &MixedRealitySettingsViewModel::ShowState);
  // Covers the mode that was set before this page began to listen.
  ShowState(MixedRealityManager::IsOn());
}

void MixedRealitySettingsViewModel::ShowState(bool isOn) {
  mixedRealityToggle_->SetOnQuietly(isOn);
}

void MixedRealitySettingsViewModel::OnOverlayMenuShown() {
  // Where mixed reality isn't possible, the page hides itself instead of offering a dead switch.
  if (MixedRealityManager::Instance && MixedRealityManager::Instance->MixedRealityPossible())
    Show();
  else
    Owner().SetActive(false);
}

void MixedRealitySettingsViewModel::Show(std::function<void()> onCloseAction) {
  const MixedRealityManager* manager = MixedRealityManager::Instance;
  const MixedRealityDevice device = manager ? manager->MixedRealityDeviceType() : MixedRealityDevice::None;
  if (device == MixedRealityDevice::Meta) metaSettingsViewModel_->ShowUI();
  if (device == MixedRealityDevice::Varjo) varjoSettingsViewModel_->ShowUI();
  // Comes after ShowUI, which can activate further objects that the layout has to make room for.
  engine::Layout::RebuildNow(Owner());
  // Replaces the action of an earlier Show, so a call without one also clears it.
  onCloseAction_ = std::move(onCloseAction);
  Owner().SetActive(true);
}

void MixedRealitySettingsViewModel::OnCloseButtonPressed() {
  Owner().SetActive(false);
  // The member is emptied before the call, so an action that calls Show again keeps its new
  // action, and a second press doesn't repeat the old one.
  if (const auto onClose = std::exchange(onCloseAction_, nullptr)) onClose();
}

void MixedRealitySettingsViewModel::SetMixedRealityMode(bool isOn) {
  if (MixedRealityManager* manager = MixedRealityManager::Instance) manager->SetMixedRealityState(isOn);
  ShowState(MixedRealityManager::IsOn());  // the device may refuse
}

}  // namespace brindlow
