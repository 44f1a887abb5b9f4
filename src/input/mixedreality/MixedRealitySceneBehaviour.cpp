/*
 * Follows the manager's mode event: on entering mixed reality it saves the main camera's
 * background and clears it, and on leaving or on destruction it puts the saved settings back. Its
 * own events come after the camera and sky have changed.
 */
#include "input/mixedreality/MixedRealitySceneBehaviour.h"

#include "engine/data/Fields.h"
#include "input/mixedreality/MixedRealityManager.h"

namespace brindlow {

COMPONENT(MixedRealitySceneBehaviour, FIELD(MixedRealityEnabled), FIELD(MixedRealityDisabled))

void MixedRealitySceneBehaviour::OnWake() {
  MixedRealityManager* manager = MixedRealityManager::Instance;
  if (!manager) return;
  manager->MixedRealityModeChanged.Add(this, &MixedRealitySceneBehaviour::OnMixedRealityModeChanged);
  // A switch made before this object woke raised no event here, so it catches up.
  if (manager->IsUsingMixedReality()) OnMixedRealityModeChanged(true);
}

void MixedRealitySceneBehaviour::OnDestroy() {
  RestoreBackground();
}

void MixedRealitySceneBehaviour::OnMixedRealityModeChanged(bool isOn) {
  // Skips repeats, so that the cleared settings are never saved as the originals.
  if (std::exchange(currentMixedRealityState_, isOn) == isOn) return;
  if (isOn) {
    ClearBackground();
    MixedRealityEnabled();
  } else {
    RestoreBackground();
    MixedRealityDisabled();
  }
}

void MixedRealitySceneBehaviour::ClearBackground() {
  // The sky goes even if there is no main camera.
  sky_.emplace();
  camera_ = engine::Camera::Main();
  if (!camera_) return;
  originalClearFlags_ = camera_->Background();
  originalBackground_ = camera_->BackgroundColor();
  camera_->SetBackground(engine::CameraBackground::Color);
  camera_->SetBackgroundColor({0, 0, 0, 0});
}

void MixedRealitySceneBehaviour::RestoreBackground() {
  sky_.reset();
  // Emptying camera_ makes a second call harmless: OnDestroy after a switch-off restores nothing
  // twice.
  if (engine::Camera* camera = std::exchange(camera_, nullptr)) {
    camera->SetBackground(originalClearFlags_);
    camera->SetBackgroundColor(originalBackground_);
  }
}

}  // namespace brindlow
