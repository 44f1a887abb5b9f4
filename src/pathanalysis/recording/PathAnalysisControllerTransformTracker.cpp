/*
 * Makes an object follow a hand's controller while it is tracked and an idle object while it is
 * not. InitialiseController looks up the controller and subscribes to its tracking state; each
 * change then gives the parent constraint another source. The base class takes care of the rest of
 * the tracking.
 */
#include "pathanalysis/recording/PathAnalysisControllerTransformTracker.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/scene/ParentConstraint.h"
#include "input/controllers/ControllerTrackingHandler.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"

namespace brindlow {

COMPONENT(PathAnalysisControllerTransformTracker, BASE(PathAnalysisTransformTracker),
          FIELD(parentConstraint_).Required())

void PathAnalysisControllerTransformTracker::InitialiseController(ControllerHandedness hand,
                                                                  engine::SceneObject* idleTransform,
                                                                  TrackedObjectType type) {
  const KelvaneControllerHandler& controller = *KelvaneControllerManager::Instance->ControllerHandler(hand);
  idleTransformTracker_ = idleTransform;
  targetToTrack_ = controller.ControllerTransform();
  engine::Event<bool>& trackingChanged = controller.ControllerTrackingHandler()->ControllerTrackingStateChanged;
  // Initialising again would otherwise subscribe this tracker twice.
  trackingChanged.RemoveAll(this);
  trackingChanged.Add(this, &PathAnalysisControllerTransformTracker::OnControllerTrackingStateChanged);
  // The event reports later changes only, so the present state is applied by hand. This comes
  // before Initialise, so the object is already in place by then.
  OnControllerTrackingStateChanged(controller.ControllerTracked());
  Initialise(type);
}

void PathAnalysisControllerTransformTracker::OnControllerTrackingStateChanged(bool isTracking) {
  TrackTransform(isTracking ? targetToTrack_ : idleTransformTracker_);
}

void PathAnalysisControllerTransformTracker::TrackTransform(engine::SceneObject* transform) {
  parentConstraint_->SetSource(transform);
  // Moves the object to the new source right away instead of leaving that to a later update.
  parentConstraint_->Apply();
}

void PathAnalysisControllerTransformTracker::Remove() {
  // A repeated call ends here, before the object is destroyed a second time.
  if (IsRemoved()) return;
  engine::SceneObject& object = Owner();
  PathAnalysisTransformTracker::Remove();
  object.World().Destroy(&object);
}

}  // namespace brindlow
