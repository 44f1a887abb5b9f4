/*
 * Walks the carried object's tree in half-millisecond slices, starting the carry of its parts and
 * switching its cells' colliders off. After End, and once nothing waits, Update ends the carry of
 * the parts and only then switches the cells on again.
 */
#include "manipulation/box/RoomTransitionPause.h"

#include "engine/core/Routine.h"
#include "scenes/transition/QuadTree.h"
#include "scenes/transition/QuadTreeItem.h"

namespace brindlow {

namespace {

constexpr double kSliceMilliseconds = 0.5;

}  // namespace

void RoomTransitionPause::Begin(engine::SceneObject& carried) {
  isCarrying_ = true;
  waiting_.push_back(&carried);
}

void RoomTransitionPause::Update() {
  const engine::TimeSlice slice(kSliceMilliseconds);
  while (!waiting_.empty() && !slice.IsSpent()) ResetNext();
  if (isCarrying_ || !waiting_.empty()) return;
  for (; !parts_.empty() && !slice.IsSpent(); parts_.pop_back())
    if (QuadTreeItem* part = parts_.back()) part->EndCarry();
  if (!parts_.empty()) return;
  // The exchange empties the list, so later frames don't switch the same cells on again.
  for (QuadTree* cell : std::exchange(cells_, {}))
    if (cell) cell->SetColliderState(true);
}

// Handles the last children first. A model's quadtree cells are among them, and would hide parts that were reset
// before.
void RoomTransitionPause::ResetNext() {
  const engine::SceneObject* object = waiting_.back();
  waiting_.pop_back();
  if (!object || !object->IsActive()) return;
  // Reached only for active objects: an inactive one is skipped with everything below it.
  waiting_.insert(waiting_.end(), object->Children().begin(), object->Children().end());
  if (auto* part = object->Get<QuadTreeItem>()) {
    part->BeginCarry();
    parts_.emplace_back(part);
  }
  if (auto* cell = object->Get<QuadTree>()) {
    cell->SetColliderState(false, true);
    cells_.push_back(cell);
  }
}

}  // namespace brindlow
