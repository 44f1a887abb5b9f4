/*
 * Drives video passthrough through video_, and the optional extras, near view and reflections,
 * through videoSeeThrough_. Initialize supplies the manager whose state decides whether
 * reflections run and whether near view must turn passthrough on itself; without it, mixed reality
 * counts as off here. Reflections run as a routine that checks its conditions every frame and ends
 * by itself.
 */
#include "input/mixedreality/VarjoManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/devices/PassthroughBackground.h"
#include "input/mixedreality/MixedRealityManager.h"
#include "input/mixedreality/SkyOverride.h"

namespace brindlow {

COMPONENT(VarjoManager, FIELD(video_).Required(), FIELD(videoSeeThrough_))

namespace {
constexpr float kDefaultNearViewDistance = 0.5f;
}  // namespace

void VarjoManager::OnWake() {
  if (Instance) {
    engine::Log::Error("Duplicate VarjoManager");
    return Owner().World().Destroy(this);
  }
  Instance = this;
}

void VarjoManager::Initialize(MixedRealityManager* mixedRealityManager) {
  mixedRealityManager_ = mixedRealityManager;
  isUsingNearViewMode_ = isUsingReflections_ = false;
  // Near view then covers depths from 0 to 0.5 m until SetNearViewDistance changes it.
  nearViewDistance_ = kDefaultNearViewDistance;
  if (videoSeeThrough_ && videoSeeThrough_->StartCameraSubsystem()) engine::Log::Info("Started Varjo camera subsystem");
}

bool VarjoManager::IsUsingMixedReality() const {
  return mixedRealityManager_ && mixedRealityManager_->IsUsingMixedReality();
}

void VarjoManager::SetMixedRealityState(bool state) {
  video_->SetEnabled(state);
}

void VarjoManager::SetMixedReality(bool) {
  engine::Log::Error("Old Varjo Mixed Reality Mode Called");
}

void VarjoManager::SetNearView(bool isOn) {
  if (isOn)
    StartNearViewMode();
  else
    StopNearViewMode();
}

void VarjoManager::StartNearViewMode() {
  // A second start while near view is on changes nothing.
  if (std::exchange(isUsingNearViewMode_, true)) return;
  if (videoSeeThrough_) {
    videoSeeThrough_->SetDepthTestRange(0, nearViewDistance_);
    videoSeeThrough_->SetDepthEstimation(true);
  }
  // In mixed reality the passthrough is already on.
  if (!IsUsingMixedReality()) video_->SetEnabled(true);
}

void VarjoManager::StopNearViewMode() {
  if (std::exchange(isUsingNearViewMode_, false) && videoSeeThrough_) videoSeeThrough_->SetDepthEstimation(false);
}

void VarjoManager::SetNearViewDistance(float metres) {
  // Kept even without a headset interface, because StartNearViewMode applies it later.
  nearViewDistance_ = metres;
  if (videoSeeThrough_) videoSeeThrough_->SetDepthTestRange(0, metres);
}

void VarjoManager::SetReflections(bool isOn) {
  isUsingReflections_ = isOn;
  if (!IsUsingMixedReality()) return;
  if (isOn)
    StartReflections();
  else
    StopReflections();
}

void VarjoManager::StartReflections() {
  // isUsingReflections_ must be set first, or the routine ends at once. The stream is requested
  // before the check for a running routine, so switching off and on within one frame revives the
  // stream while the old routine simply carries on.
  if (videoSeeThrough_ && videoSeeThrough_->SetEnvironmentStream(true) && !reflections_.IsRunning())
    reflections_ = StartRoutine(UpdateReflections());
}

void VarjoManager::StopReflections() {
  if (videoSeeThrough_) videoSeeThrough_->SetEnvironmentStream(false);
}

// Surfaces reflect a panoramic sky, which the camera does not draw in mixed reality.
engine::Routine VarjoManager::UpdateReflections() {
  // Lives as long as the routine, so the original sky returns when the loop ends.
  SkyOverride sky;
  while (isUsingReflections_ && IsUsingMixedReality() && videoSeeThrough_) {
    // The last sky stays up in frames that bring no new environment.
    if (auto environment = videoSeeThrough_->LatestEnvironment()) sky.Show(std::move(environment));
    co_await engine::NextFrame();
  }
}

}  // namespace brindlow
