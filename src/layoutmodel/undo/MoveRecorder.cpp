/*
 * Remembers where components are when a grab begins and turns the difference into one
 * MultiModelMoveAction. Begin fills an entry for each component, HasMoved compares the entries
 * with the present poses, and Commit records them and moves their starting points on. Poses are
 * taken under the parent held in the entry, even if the component has another parent by then.
 */
#include "layoutmodel/undo/MoveRecorder.h"

#include <algorithm>
#include <utility>

#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/Hierarchy.h"
#include "layoutmodel/undo/UndoManager.h"

namespace brindlow {

namespace {

// Holding a component far from the origin already changes its pose by some hundredths of a millimetre.
constexpr float kLeastMove = 1e-4f;  // metres at full scale
constexpr float kLeastTurn = 1e-4f;  // between quaternions: a hundredth of a degree

// A part's parent may count in millimetres.
float MetresPerUnit(const engine::SceneObject* parent) {
  const BaseComponentManager* layout = BaseComponentManager::Instance;
  // Divides the layout's own scale out, so a shrunken layout needs the same move at full scale. A
  // parent at 0.0005 in a layout at 0.5 gives 0.001, so one unit counts as a millimetre. Only x is
  // read, which takes the scale as uniform.
  return parent ? parent->WorldScale().x / (layout ? layout->WorldScale() : 1) : 1;
}

bool AreApart(const engine::Pose& a, const engine::Pose& b, float metresPerUnit) {
  // A quaternion and its negative are the same rotation. Without the flip, an unturned object
  // could seem to be 2 apart.
  const engine::Quat turned = glm::dot(a.rotation, b.rotation) < 0 ? -b.rotation : b.rotation;
  return glm::distance(a.position, b.position) * metresPerUnit > kLeastMove ||
         glm::length(a.rotation - turned) > kLeastTurn;
}

}  // namespace

MoveRecorder::MoveRecorder(std::span<ComponentInstance* const> components) {
  for (ComponentInstance* component : components)
    if (component) Begin(*component);
}

MoveRecorder::MoveRecorder(ComponentInstance& component) {
  Begin(component);
}

void MoveRecorder::Begin(ComponentInstance& component) {
  ComponentInstance& original = component.Original();
  // The record finds its object by id, so there must be one before the entry is made.
  if (original.InstanceId() < 0) original.AssignInstanceId();
  original.EndTransformAnimation();
  const engine::SceneObject& object = original.Owner();
  const engine::Pose start{object.LocalPosition(), object.LocalRotation()};
  // Only under its original parent does undo return to Place(); under another one it returns to
  // the pose just read.
  const bool isInLayout = object.Parent() == original.OriginalParentTransform;
  entries_.push_back(
      {&component, object.Parent(), original.InstanceId(), start, isInLayout ? original.Place() : start});
}

engine::Pose MoveRecorder::Entry::Now() const {
  return Hierarchy::PoseUnder(component->Owner(), parent);
}

bool MoveRecorder::HasMoved() const {
  return std::any_of(entries_.begin(), entries_.end(), [](const Entry& entry) {
    return entry.component && AreApart(entry.Now(), entry.start, MetresPerUnit(entry.parent));
  });
}

void MoveRecorder::Commit() {
  // One moved component is enough: then all that still exist are recorded, also those that stood
  // still.
  if (!HasMoved()) return;
  std::vector<UndoRedoModelStruct> models;
  for (Entry& entry : entries_) {
    if (!entry.component) continue;
    // Must precede the exchange, which returns the old place for undo and stores the new pose as
    // the next one. With place A and the object now at B, this records A to B; a later commit at C
    // records B to C.
    entry.start = entry.Now();
    models.push_back({entry.instanceId, std::exchange(entry.place, entry.start), entry.start});
  }
  if (models.empty()) return;
  UndoManager::Instance().Record(std::make_shared<MultiModelMoveAction>(models, true));
}

}  // namespace brindlow
