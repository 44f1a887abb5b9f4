// Rulers that other users have made.
#include <climits>

#include "engine/core/Log.h"
#include "engine/math/IsFinite.h"
#include "engine/math/Math.h"
#include "inspection/hiding/HideShowManager.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "inspection/measuring/RulerLine.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneryAssembly.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

namespace {

// Ids above this are capped in NewMeasurementIndexReceived, so a large id from another user can't
// use up the numbers.
constexpr int kHighestInstanceId = INT_MAX / 2;  // leaves room for new ids
constexpr float kMostAutoDimensions = 1000;

// Null stands for three cases: an empty path, no manager yet, or a part that the manager doesn't
// find.
SceneObject* FindPart(const std::string& path) {
  return !path.empty() && HideShowManager::Instance ? HideShowManager::Instance->GetInstanceObject(path) : nullptr;
}

// An empty path names no part, so there is nothing to wait for.
bool IsLoaded(const StringVector3Struct& point) {
  return point.StringValue.empty() || FindPart(point.StringValue);
}

bool IsZero(const StringVector3Struct& point) {
  return engine::AreEqual(point.VectorValue, Vec3(0));
}

bool IsNumber(const StringVector3Struct& point) {
  return engine::IsFinite(point.VectorValue);
}

}  // namespace

// The scale of a surrounding scenery comes first, then that of the nearest component from the part
// upwards, and last the base scale.
float MeasurementBehaviour::UnitScaleOf(const SceneObject& part) {
  if (const SceneryAssembly* scenery = SceneryAssembly::Around(part); scenery && scenery->ModelUnitScale())
    return *scenery->ModelUnitScale();
  for (const SceneObject* object = &part; object; object = object->Parent())
    if (const auto* component = object->Get<ComponentInstance>(); component && component->ModelUnitScale())
      return *component->ModelUnitScale();
  return BaseUnitScale();
}

void MeasurementBehaviour::SetActiveState(bool isActive) {
  if (!isActive) ForceClearAllRulers();
}

void MeasurementBehaviour::MeasurementPointToPoint(int instanceId, const Points& positionStructs) {
  Receive(MeasurementType::PointToPoint, instanceId, positionStructs);
}

void MeasurementBehaviour::MeasurementOffset(int instanceId, const Points& positionStructs) {
  Receive(MeasurementType::Offset, instanceId, positionStructs);
}

void MeasurementBehaviour::MeasurementPointToFloor(int instanceId, const StringVector3Struct& positionStruct) {
  Receive(MeasurementType::Floor, instanceId, {positionStruct});
}

void MeasurementBehaviour::MeasurementPosition(int instanceId, const StringVector3Struct& positionStruct) {
  Receive(MeasurementType::Position, instanceId, {positionStruct});
}

void MeasurementBehaviour::NewMeasurementIndexReceived(int index) {
  // The index is capped before 1 is added, so INT_MAX can't overflow. The next id never goes down:
  // if it is 5, index 7 makes it 8 and index 3 leaves it at 5.
  nextInstanceId_ = std::max(nextInstanceId_, std::min(index, kHighestInstanceId) + 1);
}

RulerLine* MeasurementBehaviour::FindShared(int instanceId) const {
  const auto found = std::ranges::find(rulers_, instanceId, [](const RulerLine* ruler) { return ruler->InstanceId(); });
  return found != rulers_.end() ? found->Get() : nullptr;
}

void MeasurementBehaviour::Receive(MeasurementType type, int instanceId, const Points& points) {
  // Apply relies on this check: the number of points fits the kind, so its array of two ends is
  // never overrun.
  if (instanceId < 0 || points.size() != (HasTwoPoints(type) ? 2u : 1u) || !std::ranges::all_of(points, IsNumber)) {
    engine::Log::Warning("[Measurement] Ruler {} of another user is malformed and was left out.", instanceId);
    return;
  }
  // The id is reserved even if the ruler still has to wait for its parts, so that a new ruler
  // doesn't take it meanwhile.
  NewMeasurementIndexReceived(instanceId);
  const std::string key = std::to_string(instanceId);
  if (std::ranges::all_of(points, IsZero)) {
    // Coordinates that are all zero mean removal. The waiting edit is cancelled as well, or it
    // would bring the ruler back once its parts are loaded.
    delayedMeasurements_.Cancel(key);
    if (RulerLine* ruler = FindShared(instanceId)) ruler->Remove();
    return;
  }
  // An existing ruler waits for its parts too. Without them the coordinates would be taken as world coordinates, and
  // the length would be wrong.
  const auto applyIfLoaded = [=, this] {
    // The closure holds copies of the points, because it may run after this call has returned. Its
    // result says whether the ruler was applied.
    const bool isLoaded = std::ranges::all_of(points, IsLoaded);
    if (isLoaded) Apply(type, instanceId, points);
    return isLoaded;
  };
  delayedMeasurements_.Receive(applyIfLoaded, key);
}

void MeasurementBehaviour::Apply(MeasurementType type, int instanceId, const Points& points) {
  RulerLine* ruler = FindShared(instanceId);
  // A ruler of another kind can't be converted, so it is removed and a new one takes over its id.
  if (ruler && ruler->Kind() != type) std::exchange(ruler, nullptr)->Remove();
  if (!ruler) ruler = &CreateMeasurementRuler(type, instanceId);
  RulerEndNode* ends[] = {ruler->RulerLineStartNode(), ruler->RulerLineEndNode()};
  for (size_t i = 0; i < points.size(); ++i) {
    SceneObject* part = FindPart(points[i].StringValue);
    // This reverses the division in RulerEndNode::SharedPoint. With a unit scale of 0.001, a
    // received 250 becomes 0.25 in the part's coordinates. Without a part the point goes below the
    // tool's own object, unscaled.
    ends[i]->AttachTo(part ? *part : Owner(), points[i].VectorValue * (part ? UnitScaleOf(*part) : 1));
  }
  // The ends of a received ruler can't be dragged. They stay collidable, so that pointing at them
  // still shows their tip.
  ruler->SetSelectable(false);
  ruler->SetCollidable(true);
}

void MeasurementBehaviour::AddModelRulerManager(int instance, engine::Ref<IAutoDimensions> modelRulerManager) {
  // The first manager of an instance stays until its reference becomes empty; a later one is
  // ignored until then.
  if (engine::Ref<IAutoDimensions>& entry = alignableInstances_[instance]; !entry) entry = modelRulerManager;
}

void MeasurementBehaviour::UpdateAutoDimension(int instance, Vec3 properties, Vec3 pointA, Vec3 pointB) {
  const auto found = alignableInstances_.find(instance);
  // The range is checked before the conversion, because converting a float that doesn't fit into
  // an int is undefined. NaN fails both comparisons.
  const bool isIndex = properties.x >= 0 && properties.x < kMostAutoDimensions;
  if (found == alignableInstances_.end() || !found->second || !isIndex) return;
  const int index = static_cast<int>(properties.x);
  if (properties.y == 1)
    found->second->UpdateRayPositions(index, pointA, pointB, nullptr);
  else
    found->second->DisableRuler(index);
}

}  // namespace brindlow
