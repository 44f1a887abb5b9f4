#pragma once

#include "input/ControllerInputType.h"
#include "pathanalysis/recording/PathAnalysisTransformTracker.h"

namespace engine {
class ParentConstraint;
}

namespace brindlow {

// The tracker of a hand, on an object of its own: it follows the controller, or stays beside the body while the
// controller is not tracked.
class PathAnalysisControllerTransformTracker : public PathAnalysisTransformTracker {
  RECORD(PathAnalysisControllerTransformTracker);

 public:
  void InitialiseController(ControllerHandedness hand, engine::SceneObject* idleTransform, TrackedObjectType type);
  void OnControllerTrackingStateChanged(bool isTracking);
  void TrackTransform(engine::SceneObject* transform);
  void Remove() override;  // with its object

 private:
  engine::Ref<engine::ParentConstraint> parentConstraint_;
  engine::Ref<engine::SceneObject> targetToTrack_, idleTransformTracker_;
};

}  // namespace brindlow
