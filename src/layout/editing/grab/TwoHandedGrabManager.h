#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "manipulation/MoveStart.h"

namespace brindlow {

class ComponentInstance;
class GazeRayHandler;
class GrabBehaviour;
class OrientBetweenTwoPointsBehaviour;

// While both hands hold the same components, these are children of an anchor that stays midway between the two held
// points, as soon as one of these has really moved.
class TwoHandedGrabManager : public engine::Component {
  RECORD(TwoHandedGrabManager);

 public:
  static inline engine::Ref<TwoHandedGrabManager> Instance;

  // The primary hand is the one that held it first. Further calls add the other members of its group.
  void StartTwoHandedGrabbing(const GazeRayHandler& primaryRayHandler, const GazeRayHandler& secondaryRayHandler,
                              const GrabBehaviour& primaryGrabBehaviour, ComponentInstance& componentInstance,
                              bool rotationEnabled);
  void StopTwoHandedGrabbing();  // hands the components to the hand that still holds them
  bool CurrentlyTwoHandedGrabbing() const { return static_cast<bool>(projectionRotator_); }

 protected:
  void OnWake() override { Instance = this; }
  void OnUpdate() override;
  void OnDestroy() override { RemoveProjections(); }

 private:
  void RemoveProjections();

  engine::Ref<engine::SceneObject> primaryProjection_, secondaryProjection_;
  engine::Vec3 primaryStart_{0}, secondaryStart_{0};
  MoveStart moveStart_;
  engine::Ref<OrientBetweenTwoPointsBehaviour> projectionRotator_;
};

}  // namespace brindlow
