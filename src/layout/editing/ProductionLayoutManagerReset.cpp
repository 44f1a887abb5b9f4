// Undoing all: back to the layout as it was opened. In a session every step is published.
#include "engine/data/Text.h"
#include "engine/math/Math.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/poses/PoseController.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/SceneryParts.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layout/editing/ungroup/UngroupNode.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/package/PoseText.h"
#include "layoutmodel/undo/UndoManager.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using Type = LayoutComponent::ComponentType;

namespace {

ILayoutActionListener* Listener() {
  return ApplicationManager::Instance().LayoutActionListener();
}

void MoveBack(ComponentInstance& component, const engine::Pose& pose) {
  component.AnimateTo(pose);
  if (Listener())
    Listener()->ComponentTransform(component.InstanceId(), pose.position, engine::ToAngles(pose.rotation));
}

}  // namespace

engine::Task<> ProductionLayoutManager::ResetToInitialComponentStates() {
  const std::map<int, Record>& initialStates = registry_->GetInitialComponentStates();
  ResetSceneryParts();  // first, because what is removed now comes back in the state in which it is removed
  UngroupManager::Instance->UndoAllUngroups();

  LayoutComponents current = registry_->GetUpdatedLayoutComponents();
  for (const auto& [id, record] : registry_->UnplacedComponents())
    if (!initialStates.contains(id)) current.push_back(record);
  for (const Record& record : current) {
    const auto found = initialStates.find(record->InstanceID);
    const LayoutComponent* initial = found == initialStates.end() ? nullptr : found->second.get();
    ResetLock(*record, initial);
    if (!initial)
      layoutBehaviour_->ComponentDeleted(record->InstanceID, record->Type != Type::Scenery);
    else if (record->Status != LayoutComponent::ComponentStatus::Unchanged && record->Type != Type::Scenery)
      ResetPose(*FindComponent(record->InstanceID), *initial);
    if (initial) ResetFigure(*record, *initial);
  }
  DissolveGroups();  // after the deletions, because a redo restores what was pasted as a group as one

  for (const auto& [id, initial] : initialStates)
    if (!registry_->HasInstance(id) && registry_->GetRemovedLayoutData(id))
      layoutBehaviour_->RestoreComponent(initial->Clone());
  co_await engine::Until([this] { return !IsLoading(); });
}

// A lock that was stored with the layout is not a change.
void ProductionLayoutManager::ResetLock(LayoutComponent& record, const LayoutComponent* initial) {
  const bool wasLocked = initial && initial->IsLocked();
  if (record.Type == Type::Locked && !wasLocked)
    layoutBehaviour_->ComponentUnlocked(record.InstanceID);
  else if (record.Type == Type::Movable && wasLocked)
    layoutBehaviour_->ComponentLocked(record.InstanceID);
  if (wasLocked) record.Type = initial->Type;  // which may be Rigid
}

void ProductionLayoutManager::ResetPose(ComponentInstance& component, const LayoutComponent& initial) {
  // A scan's pose comes from its reader, not from the record.
  if (dynamic_cast<const LayoutComponentPointCloud*>(&initial)) return component.ResetToGhost();
  MoveBack(component, InitialPose(component, initial));
}

engine::Pose ProductionLayoutManager::InitialPose(const ComponentInstance& component,
                                                  const LayoutComponent& initial) const {
  const std::map<int, std::string>& calculated = registry_->CalculatedComponentPositions();
  const auto found = initial.Position.empty() ? calculated.find(initial.InstanceID) : calculated.end();
  return {PoseText::ToPosition(found == calculated.end() ? initial.Position : found->second),
          initial.Orientation.empty() ? component.OriginalRotation() : PoseText::ToRotation(initial.Orientation)};
}

void ProductionLayoutManager::ResetFigure(LayoutComponent& record, const LayoutComponent& initial) {
  auto* figure = dynamic_cast<LayoutComponentPoseable*>(&record);
  const auto* opened = dynamic_cast<const LayoutComponentPoseable*>(&initial);
  const ComponentInstance* component = figure && opened ? FindComponent(record.InstanceID) : nullptr;
  if (!component) return;
  if (auto* poses = component->Owner().GetBelow<PoseController>(engine::Reach::InactiveToo))
    poses->ChangePose(engine::ParseInt(opened->Pose).value_or(0));
  figure->Pose = opened->Pose;  // empty if it was never changed
}

void ProductionLayoutManager::DissolveGroups() {
  for (const GroupingManager::Group& group : GroupingManager::Instance->GetAllGroupedCollections()) {
    for (GroupedComponent* member : group.members) {
      if (!member || !member->Owner().IsActive()) continue;  // it was just deleted
      if (Listener() && member->ComponentInstance)
        Listener()->GroupComponent(member->ComponentInstance->InstanceId(), -1, engine::Vec3(0));
      GroupingManager::Instance->LeaveGroup(*member);
    }
  }
}

ProductionLayoutManager::StoredParts ProductionLayoutManager::InitialParts() const {
  StoredParts stored;
  if (const LayoutPackage* layout = registry_->StoredLayout())  // none for a new one
    stored[0] = layout->ProductionLayout->BaseDisassembledParts;
  for (const auto& [id, initial] : registry_->GetInitialComponentStates())
    stored[id] = initial->DisassembledSceneryParts;
  return stored;
}

// Its stored pose, or without one that in the model.
engine::Pose ProductionLayoutManager::InitialPartPose(const ComponentInstance& part, const StoredParts& stored) {
  const SceneryAssembly* scenery = part.Scenery();  // none for a part of a component
  const auto entries = scenery ? stored.find(scenery->InstanceId()) : stored.end();
  const auto* entry = entries == stored.end() ? nullptr : SceneryParts::EntryOf(part, entries->second);
  return entry ? SceneryParts::StoredPose(part, *entry)
               : engine::Pose{part.OriginalPosition(), part.OriginalRotation()};
}

void ProductionLayoutManager::ResetSceneryParts() {
  const StoredParts stored = InitialParts();
  for (ComponentInstance* part : registry_->GetComponentInstances()) {
    if (!part->Scenery() || (part->LinkedLayoutData() && !part->DetailOf)) continue;
    MoveBack(*part, InitialPartPose(*part, stored));
    if (part->InstanceId() == 0) part->EndTransformAnimation();  // a design review's box is fitted to it next
  }
  // A block that stands where its detail was put need not have an id, by which the others learn of its way back.
  for (const UngroupNode* node : registry_->Owner().GetAllBelow<UngroupNode>(engine::Reach::InactiveToo)) {
    ComponentInstance* block = node->BoundingBoxComponentInstance();
    const engine::Pose now = block->LayoutPose(), initial = InitialPartPose(*block, stored);
    if (block->InstanceId() != block->kNoId ||
        (engine::AreEqual(now.position, initial.position) && engine::AreEqual(now.rotation, initial.rotation)))
      continue;
    block->AssignInstanceId();
    MoveBack(*block, initial);
  }
}

void ProductionLayoutManager::ReturnToRecordedPlace(ComponentInstance& component) {
  constexpr float kLeastMove = 1e-3f, kLeastDegrees = 0.1f;  // poses are rounded on their way
  const UndoManager& history = UndoManager::Instance();
  std::optional<engine::Pose> place = history.RecordedPlace(component.InstanceId());
  if (!place && history.HasUndoneAll()) return;
  if (!place && (!component.LinkedLayoutData() || component.DetailOf)) {
    const SceneryAssembly* scenery = component.Scenery();
    if (scenery && scenery->InstanceId() == component.InstanceId()) return;  // the model as a whole
    place = InitialPartPose(component, InitialParts());
  } else if (!place) {
    const std::map<int, Record>& initialStates = registry_->GetInitialComponentStates();
    const auto initial = initialStates.find(component.InstanceId());
    if (initial == initialStates.end()) return;
    place = InitialPose(component, *initial->second);
  }
  component.EndTransformAnimation();
  const engine::Pose now = component.LayoutPose();
  if (glm::distance(now.position, place->position) > kLeastMove ||
      engine::AngleBetween(now.rotation, place->rotation) > kLeastDegrees)
    MoveBack(component, *place);
}

}  // namespace brindlow
