/*
 * Connects the page's controls to the two managers: the mixed-reality mode decides whether the
 * group is usable, and the toggle reads and writes the visibility of planes. Either manager may be
 * absent, and then its part is skipped.
 */
#include "scenes/mixedreality/MetaSettingsViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "input/mixedreality/MetaDeviceManager.h"
#include "input/mixedreality/MixedRealityManager.h"
#include "scenes/mixedreality/SettingsGroup.h"

namespace brindlow {

COMPONENT(MetaSettingsViewModel, FIELD(mixedRealitySettings_).Required(), FIELD(arPlanesToggle_).Required(),
          FIELD(uiToShow_), METHOD(SetARPlaneMode))

void MetaSettingsViewModel::OnWake() {
  if (MixedRealityManager* manager = MixedRealityManager::Instance)
    manager->MixedRealityModeChanged.Add(this, &MetaSettingsViewModel::SetMixedRealityUI);
  // The event reports later changes only, so the current mode is applied once here.
  SetMixedRealityUI(MixedRealityManager::IsOn());
}

void MetaSettingsViewModel::OnEnable() {
  // Read again on each enabling, so the toggle is right even if the visibility changed while the
  // page was closed.
  if (const MetaDeviceManager* backEnd = MetaDeviceManager::Instance)
    arPlanesToggle_->SetOnQuietly(backEnd->PlaneVisibility());
}

void MetaSettingsViewModel::ShowUI() {
  for (engine::SceneObject* object : uiToShow_) object->SetActive(true);
}

void MetaSettingsViewModel::SetARPlaneMode(bool isOn) {
  if (MetaDeviceManager* backEnd = MetaDeviceManager::Instance) backEnd->SetPlaneVisibility(isOn);
}

void MetaSettingsViewModel::SetMixedRealityUI(bool isOn) {
  SetSettingsGroupUsable(*mixedRealitySettings_, isOn);
}

}  // namespace brindlow
