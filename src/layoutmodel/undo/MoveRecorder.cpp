#include "layoutmodel/undo/MoveRecorder.h"

#include <algorithm>
#include <utility>

#include "engine/math/Math.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/Hierarchy.h"
#include "layoutmodel/undo/UndoManager.h"

namespace brindlow {

MoveRecorder::MoveRecorder(std::span<ComponentInstance* const> components) {
  for (ComponentInstance* component : components)
    if (component) Begin(*component);
}

MoveRecorder::MoveRecorder(ComponentInstance& component) {
  Begin(component);
}

void MoveRecorder::Begin(ComponentInstance& component) {
  ComponentInstance& original = component.Original();
  if (original.InstanceId() < 0) original.AssignInstanceId();
  original.EndTransformAnimation();
  const engine::SceneObject& object = original.Owner();
  entries_.push_back(
      {&component, object.Parent(), original.InstanceId(), {object.LocalPosition(), object.LocalRotation()}});
}

engine::Pose MoveRecorder::Entry::Now() const {
  return Hierarchy::PoseUnder(component->Owner(), parent);
}

bool MoveRecorder::HasMoved() const {
  return std::any_of(entries_.begin(), entries_.end(), [](const Entry& entry) {
    if (!entry.component) return false;
    const engine::Pose now = entry.Now();
    return !engine::AreEqual(now.position, entry.start.position) ||
           engine::AngleBetween(now.rotation, entry.start.rotation) > 0;
  });
}

void MoveRecorder::Commit() {
  std::vector<UndoRedoModelStruct> models;
  for (Entry& entry : entries_) {
    if (!entry.component) continue;
    const engine::Pose now = entry.Now();
    models.push_back({entry.instanceId, std::exchange(entry.start, now), now});
  }
  if (models.empty()) return;
  UndoManager::Instance().Record(std::make_shared<MultiModelMoveAction>(models, true));
}

}  // namespace brindlow
