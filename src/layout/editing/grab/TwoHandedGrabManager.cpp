/*
 * Lets two hands carry components together by making them children of a shared anchor that follows
 * two points, one per hand. The first start call creates the points and the follower; later calls
 * only attach another component. The follower stays disabled until a point has moved from its
 * start, which OnUpdate watches. Its presence is also the flag for a two-handed grab, so it is
 * cleared before the remaining hand takes over.
 */
#include "layout/editing/grab/TwoHandedGrabManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/GrabControllerProximityHandler.h"
#include "layout/editing/grab/GrabBehaviour.h"
#include "layout/editing/grab/GrabManager.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "ui/space/OrientBetweenTwoPointsBehaviour.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(TwoHandedGrabManager)

namespace {

// Creates a point that moves with the hand: at `onRay` for a laser grab, else where the hand touches.
SceneObject* Project(const char* name, const GazeRayHandler& ray, Vec3 onRay) {
  // The parent must match the way of grabbing: a laser point swings with the ray, a touched point
  // moves with the reaching hand. Without a hit, the hand's own origin stands in.
  const bool isByLaser = ray.CurrentFocusedSourceType() == GazeRayHandler::Source::LaserSourced;
  const GrabControllerProximityHandler& reach = *ray.ProximityHandler();
  SceneObject* projection = engine::World::Get().Create(name, isByLaser ? &ray.Owner() : &reach.Owner());
  projection->SetPosition(isByLaser ? onRay : reach.IsHit() ? reach.HitPosition() : reach.Origin());
  return projection;
}

}  // namespace

void TwoHandedGrabManager::StartTwoHandedGrabbing(const GazeRayHandler& primaryRayHandler,
                                                  const GazeRayHandler& secondaryRayHandler,
                                                  const GrabBehaviour& primaryGrabBehaviour,
                                                  ComponentInstance& componentInstance, bool rotationEnabled) {
  SceneObject& anchor = *LayoutBehaviour::Instance->TwoHandedGrabAnchor();
  if (!CurrentlyTwoHandedGrabbing()) {
    // With the ray's origin at (0, 1, 0), forward (0, 0, 1) and a grab distance of 2, the held
    // point is (0, 1, 2).
    const Vec3 held = primaryRayHandler.RayOriginPosition() +
                      primaryRayHandler.RayOriginForward() * primaryGrabBehaviour.GrabDistanceFromLaserSource();
    primaryProjection_ = Project("PrimaryProjection", primaryRayHandler, held);
    secondaryProjection_ = Project("SecondaryProjection", secondaryRayHandler, secondaryRayHandler.Position());

    // OrientBetweenTwoPointsBehaviour makes the root of its object survive scene changes. Detach the anchor meanwhile,
    // so that it is destroyed with the layout.
    SceneObject* home = anchor.Parent();
    anchor.SetParent(nullptr);
    projectionRotator_ = anchor.Add<OrientBetweenTwoPointsBehaviour>();
    anchor.SetParent(home);
    anchor.SetRotation(engine::kNoRotation);
    projectionRotator_->SetPoints(primaryProjection_, secondaryProjection_, rotationEnabled);
    primaryStart_ = primaryProjection_->Position();
    secondaryStart_ = secondaryProjection_->Position();
    moveStart_ = {};
    // A grab that was already moving goes on without a new threshold; otherwise the follower waits
    // for OnUpdate.
    if (primaryGrabBehaviour.CurrentMove()->HasMoved()) moveStart_.Begin();
    projectionRotator_->SetEnabled(moveStart_.HasBegun());
  }
  // Comes after the anchor's rotation is reset, so that the reset doesn't turn the first
  // component.
  componentInstance.Owner().SetParent(&anchor);
}

void TwoHandedGrabManager::OnUpdate() {
  if (!projectionRotator_ || moveStart_.HasBegun() || !primaryProjection_ || !secondaryProjection_) return;
  // Measures from the start positions, not from the last frame, so slow movement adds up: ten
  // frames of 1 mm count as 10 mm.
  if (moveStart_.HasBegun(primaryProjection_->Position() - primaryStart_) ||
      moveStart_.HasBegun(secondaryProjection_->Position() - secondaryStart_))
    projectionRotator_->SetEnabled(true);
}

void TwoHandedGrabManager::StopTwoHandedGrabbing() {
  if (!CurrentlyTwoHandedGrabbing()) return;
  // Must come before Carry, so that CurrentlyTwoHandedGrabbing is already false when the remaining
  // grab resumes.
  RemoveProjections();
  if (!GrabManager::Instance) return;
  for (GrabBehaviour* hand : GrabManager::Instance->GrabBehaviours())
    if (Grab* remaining = hand->CurrentGrab()) remaining->Carry();
}

void TwoHandedGrabManager::RemoveProjections() {
  engine::World& world = engine::World::Get();
  // The follower lets go of both points before they are destroyed below. OnDestroy uses this
  // method directly, so closing the scene doesn't resume any grab.
  if (OrientBetweenTwoPointsBehaviour* follower = std::exchange(projectionRotator_, nullptr)) {
    follower->Clear();
    world.Destroy(follower);
  }
  for (SceneObject* projection : {primaryProjection_, secondaryProjection_})
    if (projection) world.Destroy(projection);
}

}  // namespace brindlow
