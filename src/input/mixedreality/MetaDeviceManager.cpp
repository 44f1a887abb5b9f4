/*
 * Combines three independent switches, for mixed reality, the user's choice and the model scene,
 * into one active state for all planes. Each setter stores its flag and applies the combination
 * again. Separately, plane changes are classified, which decides per plane whether its handler
 * shows it; a plane must pass both tests to be seen.
 */
#include "input/mixedreality/MetaDeviceManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/devices/PassthroughBackground.h"
#include "input/mixedreality/KelvaneARPlaneHandler.h"

namespace brindlow {

COMPONENT(MetaDeviceManager, FIELD(cameraManager_).Required(), FIELD(planeManager_).Required(),
          FIELD(validClassifications_))

void MetaDeviceManager::OnWake() {
  // The first instance stays in charge; a duplicate leaves before it subscribes, so planes are not
  // handled twice.
  if (Instance) {
    engine::Log::Error("Duplicate MetaDeviceManager");
    return Owner().World().Destroy(this);
  }
  Instance = this;
  planeManager_->SetEnabled(true);
  planeManager_->PlanesChanged.Add(this, &MetaDeviceManager::OnPlanesChanged);
  SetTrackableVisibility();
}

void MetaDeviceManager::SetMixedRealityState(bool state) {
  mixedRealityEnabled_ = state;
  cameraManager_->SetEnabled(state);
  SetTrackableVisibility();
}

void MetaDeviceManager::SetPlaneVisibility(bool isVisible) {
  planeVisibility_ = isVisible;
  SetTrackableVisibility();
}

void MetaDeviceManager::SetARPlaneAvailability(bool isAvailable) {
  arPlanesAvailable_ = isAvailable;
  SetTrackableVisibility();
}

void MetaDeviceManager::SetTrackableVisibility() {
  if (planeManager_) planeManager_->SetPlanesActive(planeVisibility_ && mixedRealityEnabled_ && arPlanesAvailable_);
}

bool MetaDeviceManager::ValidatePlaneClassification(engine::PlaneClassifications flags) const {
  // One shared flag is enough, so a plane with several classifications passes if any is listed. An
  // empty list accepts none.
  return std::any_of(validClassifications_.begin(), validClassifications_.end(),
                     [&](engine::PlaneClassification valid) { return (flags & FlagOf(valid)) != 0; });
}

void MetaDeviceManager::OnPlanesChanged(const engine::PlaneManager::Changes& changes) {
  for (const engine::DetectedPlane* plane : changes.added) Classify(*plane);
  // An update can change a plane's classifications, so they are tested again.
  for (const engine::DetectedPlane* plane : changes.updated) Classify(*plane);
  // Newly added planes have not had the combined state applied yet.
  SetTrackableVisibility();
}

void MetaDeviceManager::Classify(const engine::DetectedPlane& plane) const {
  if (auto* handler = plane.Owner().Get<KelvaneARPlaneHandler>())
    handler->SetPlaneVisibility(ValidatePlaneClassification(plane.Plane().classifications));
}

}  // namespace brindlow
