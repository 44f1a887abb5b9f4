/*
 * Lets the user carry a freshly built cloud and put it down with a click.
 * OnPointCloudRenderComplete fits the frame to the cloud's bounds, hangs the cloud below it and
 * sets isFollowingHead_. While that flag is set, OnUpdate moves the frame with the camera anchor;
 * OnPrimaryClick clears it, which leaves the cloud at its last pose.
 */
#include "scenes/pointclouds/CloudPositioningManager.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/MeshRenderer.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "scenes/pointclouds/PointCloudManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(CloudPositioningManager, FIELD(pointCloudStartingRotation_), FIELD(pc_).Required(),
          FIELD(pcContainer_).Required(), FIELD(cameraAnchor_).Required())

static constexpr float kSmoothingSeconds = 0.2f;
static constexpr float kThinnestFrame = 0.001f;  // a flat cloud must not give its parent a scale of 0

void CloudPositioningManager::OnWake() {
  Instance = this;
  pcContainer_->SetEnabled(false);
  if (const GestureManager* gestures = GestureManager::Instance)  // at a desk, the left mouse button
    gestures->PrimaryControllerGestureHandler()->TriggerPressed.Add(this, &CloudPositioningManager::OnPrimaryClick);
}

void CloudPositioningManager::OnPointCloudRenderComplete(bool isParticles) {
  const PointCloudManager* clouds = PointCloudManager::Instance;
  if (!clouds || clouds->PCBounds().IsEmpty()) return;
  const Bounds& bounds = clouds->PCBounds();
  SceneObject& container = pcContainer_->Owner();
  pcContainer_->SetEnabled(true);
  cameraAnchor_->SetPosition({0, 0, bounds.Size().z});
  container.SetLocalScale(glm::max(bounds.Size(), Vec3(kThinnestFrame)));
  pc_->SetLocalPosition(-bounds.Centre());
  // The frame is already scaled to the size of the cloud, so keeping the world pose stops that
  // scale from stretching the points. The rotation comes later, so that the cloud turns with its
  // frame.
  pc_->SetParent(&container, KeepPose::World);
  if (isParticles) pc_->SetLocalScale(Vec3(1));
  container.SetLocalAngles(pointCloudStartingRotation_);
  // Clears what the last placement left, or the new cloud would start with the old turn and speed.
  yaw_ = rotateVelocity_ = 0;
  isFollowingHead_ = true;
}

void CloudPositioningManager::OnUpdate() {
  if (!isFollowingHead_) return;
  // Just the heading is smoothed. The position follows at once, and looking up or down doesn't
  // tilt the cloud.
  yaw_ = SmoothDampAngle(yaw_, cameraAnchor_->Angles().y, rotateVelocity_, kSmoothingSeconds, Clock::Step());
  pcContainer_->Owner().SetPose(cameraAnchor_->Position(), FromAngles(pointCloudStartingRotation_ + Vec3(0, yaw_, 0)));
}

void CloudPositioningManager::OnPrimaryClick() {
  const GazeManager* rays = GazeManager::Instance;
  if (rays && rays->PointerRay() && rays->PointerRay()->IsOnUI()) return;  // the press is the panel's
  // A click with no cloud in hand changes nothing. Hiding the frame's renderer leaves its object
  // active, and with it the cloud below.
  if (std::exchange(isFollowingHead_, false)) pcContainer_->SetEnabled(false);
}

}  // namespace brindlow
