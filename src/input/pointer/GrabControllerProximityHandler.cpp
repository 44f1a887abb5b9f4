/*
 * Searches a sphere around the controller for colliders and varies its radius to single one out.
 * OnUpdate takes the controller's position as origin, runs the search and stores the result for
 * the accessors. The search works through FindClosestCollider, which notes the radii it has tried
 * in checkedRadii_ so that it comes to an end.
 */
#include "input/pointer/GrabControllerProximityHandler.h"

#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"

namespace brindlow {

using engine::Collider;
using engine::Vec3;

COMPONENT(GrabControllerProximityHandler, FIELD(collisionLayerMask_), FIELD(proximityVisuals_),
          FIELD(proximityCollisionSize_))

void GrabControllerProximityHandler::OnWake() {
  SetVisualState();
}

void GrabControllerProximityHandler::SetProximityCheckState(bool isOn) {
  performProximityCollision_ = isOn;
  SetProximityGrabVisibilityState(isOn);
}

void GrabControllerProximityHandler::SetProximityGrabVisibilityState(bool isOn) {
  proximityVisualState_ = isOn;
  SetVisualState();
}

void GrabControllerProximityHandler::SetVisualState() {
  if (!proximityVisuals_) return;
  proximityVisuals_->SetLocalScale(Vec3(2 * proximityCollisionSize_));
  // Both flags are needed: asking for visibility while the search is off is remembered but shows
  // nothing.
  proximityVisuals_->SetActive(performProximityCollision_ && proximityVisualState_);
}

void GrabControllerProximityHandler::OnUpdate() {
  if (!performProximityCollision_) return;
  origin_ = Owner().Position();
  // Steps left over from the last frame would count as tried and end the search at once.
  checkedRadii_.clear();
  const Collider* closest = FindClosestCollider(Step::Percent100);
  isHit_ = closest != nullptr;
  hitTransform_ = closest ? &closest->Owner() : nullptr;
  hitPosition_ = closest ? closest->ClosestPoint(origin_) : Vec3(0);
  distance_ = 0;
}

float GrabControllerProximityHandler::GetCollisionRadiusFromPercent(Step step) const {
  if (step == Step::None) return proximityCollisionSize_;
  // Percent70 has the value 3, so a size of 0.1 gives 0.1 * 7 / 10 = 0.07.
  return proximityCollisionSize_ * static_cast<float>(10 - static_cast<int>(step)) / 10;
}

GrabControllerProximityHandler::Step GrabControllerProximityHandler::GetNextPercentage(Step step, bool smaller) {
  if (step == Step::Percent100) return smaller ? Step::Percent50 : Step::None;
  if (step == Step::Percent10 && smaller) return Step::None;
  // Adding 9 modulo 10 goes one step back, to the next larger radius: Percent50 is 5, and 14 % 10
  // = 4 is Percent60.
  return static_cast<Step>((static_cast<int>(step) + (smaller ? 1 : 9)) % 10);
}

std::vector<Collider*> GrabControllerProximityHandler::GetHitColliders(float radius) const {
  return engine::Physics::OverlapSphere(origin_, radius, collisionLayerMask_);
}

// Looks in a smaller radius while several objects are touched, and in a larger one while none is.
Collider* GrabControllerProximityHandler::FindClosestCollider(Step step) {
  // Three hits at 100 % lead to 50 %. If nothing is there, 60 % is next; two hits there point back
  // to 50 %, which was tried, so the nearer of those two wins.
  while (step != Step::None && !std::ranges::count(checkedRadii_, step)) {
    checkedRadii_.push_back(step);
    const std::vector<Collider*> hits = GetHitColliders(GetCollisionRadiusFromPercent(step));
    if (hits.size() == 1) return hits.front();
    if (!hits.empty()) {
      Collider* closer = FindClosestCollider(GetNextPercentage(step, true));
      return closer ? closer : GetClosestColliderToOrigin(hits);
    }
    step = GetNextPercentage(step, false);
  }
  return nullptr;
}

Collider* GrabControllerProximityHandler::GetClosestColliderToOrigin(const std::vector<Collider*>& colliders) const {
  // Measured to the position of the object, not to its surface. An empty list gives null.
  const auto closest = std::ranges::min_element(
      colliders, {}, [&](const Collider* collider) { return glm::distance(collider->Owner().Position(), origin_); });
  return closest == colliders.end() ? nullptr : *closest;
}

}  // namespace brindlow
