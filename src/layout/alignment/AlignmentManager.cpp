/*
 * Runs the alignment of models by their faces, from showing the surfaces to moving the models.
 * Beginning builds a temporary box for each group and shows surfaces on whatever may take part.
 * Clicks then nominate one target surface and a list of surfaces to move, depending on the mode.
 * Confirming turns and shifts each chosen model until its face lies in the target's plane, and
 * records the move for undo. Ending hides the surfaces, destroys the temporary boxes and restores
 * undo, in that order, because clearing the nominations works only while alignment is active.
 */
#include "layout/alignment/AlignmentManager.h"

#include <algorithm>

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/scene/Template.h"
#include "engine/ui/Toggle.h"
#include "layout/alignment/AlignableObject.h"
#include "layout/alignment/faces/AlignableSurface.h"
#include "layout/alignment/RigidMove.h"
#include "layout/alignment/rulers/ModelRulerManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "layoutmodel/undo/UndoManager.h"
#include "model/LoadManager.h"
#include "web/PreferenceManager.h"

namespace brindlow {

using engine::Quat;
using engine::SceneObject;
using engine::Vec3;

COMPONENT(AlignmentManager, FIELD(alignableSurfaceTemplate_).Required(), FIELD(alignmentSelectedMaterial_).Required(),
          FIELD(alignableSelectedMaterial_).Required(), FIELD(defaultMaterial_).Required(),
          FIELD(alignmentLockedMaterial_).Required(), FIELD(exclusiveAlignmentToggle_).Required())

namespace {

constexpr size_t kModelsPerFrame = 32;  // whose surfaces are shown or hidden

engine::Routine SwitchInSlices(std::vector<engine::Ref<AlignableObject>> objects, bool areShown) {
  for (size_t i = 0; i < objects.size(); ++i) {
    // Spreads the work over frames: 70 models are handled as 32, 32 and 6.
    if (i > 0 && i % kModelsPerFrame == 0) co_await engine::NextFrame();
    // A model may be removed while the routine waits for a frame, so each reference is tested when
    // its turn comes.
    if (objects[i]) areShown ? objects[i]->ShowAlignmentSurfaces() : objects[i]->HideAlignmentSurfaces();
  }
  if (!areShown) SceneUpdates::RenderMinimap();
}

// The shortest turn that makes the two faces parallel: 90 degrees at most. From a right angle they are turned to meet.
Quat TurnParallel(Vec3 face, Vec3 target) {
  constexpr float kRounding = 1e-3f;
  // Flipping the face keeps the turn short: at 120 degrees the dot product is -0.5, and the
  // flipped face needs only 60. The threshold lies just above zero so that rounding at a right
  // angle can't decide which way the model turns.
  if (glm::dot(face, target) < kRounding) face = -face;
  const Vec3 axis = glm::cross(face, target);
  // The half-angle form is exact for small angles, unlike the arc cosine.
  return engine::Normalized(Quat(1 + glm::dot(face, target), axis.x, axis.y, axis.z));
}

// Replaces the model's whole rotation, unless the faces are parallel already.
Quat LegacyRotation(Quat rotation, Vec3 face, Vec3 target, AlignableSurfaceSide side) {
  if (engine::AreEqual(face, target) || engine::AreEqual(face, -target)) return rotation;
  const int index = static_cast<int>(side), axis = AxisOfSide(index);
  // For a negative side the target is reversed. To bring the -y side onto the target, the model's
  // up is pointed the opposite way.
  const Vec3 onto = target * DirectionOfSide(index)[axis];
  return axis == 2 ? engine::LookRotation(onto) : engine::FromTo(axis == 0 ? engine::kRight : engine::kUp, onto);
}

}  // namespace

// Adding and removing models ----------------------------------------------------------------------------

void AlignmentManager::OnWake() {
  Instance = this;
  if (auto* loader = dynamic_cast<LoadManager*>(ILoadManager::Instance.Get()))
    loader->ModelLoadFinished.Add(this, &AlignmentManager::CreateAlignmentHandling);
  BaseComponentManager::Instance->NewComponentInstanceAdded.Add(this, &AlignmentManager::OnComponentAdded);
  // Only the start of a load matters. Ending alignment there removes the group boxes and
  // nominations that refer to the present models.
  LayoutState::Instance().IsLoadingChanged.Add(this, [this](bool isLoading) {
    if (isLoading && alignmentActive_) EndAlignment();
  });
}

void AlignmentManager::CreateAlignmentHandling(const LoadManagerResult& result, bool isComponent) {
  // Only component models become alignable, and a load without a root object has nothing to attach
  // to.
  if (!isComponent || !result.CentredRoot) return;
  auto* alignable = result.CentredRoot->Add<AlignableObject>();
  alignable->GenerateAlignmentSurfaces();
  result.CentredRoot->Add<ModelRulerManager>()->SetAlignableObjectReference(alignable);
}

// Figures don't pass through the model loader, so they become alignable here. They have no rulers.
void AlignmentManager::OnComponentAdded(int instanceId) {
  const ComponentInstance* component = FindComponent(instanceId);
  if (!component || !component->CADFile() || component->Owner().ChildCount() == 0) return;
  SceneObject& root = *component->Owner().Child(0);
  // Done before the tests below, because it applies to models that have rulers, while the rest is
  // for figures.
  if (auto* rulers = root.Get<ModelRulerManager>()) rulers->Initialize();
  // An object that is alignable already must not be given a second box, which would register with
  // the managers again.
  if (!component->CADFile()->IsPosedModel || root.Get<AlignableObject>()) return;
  root.Add<AlignableObject>()->GenerateAlignmentSurfaces();
  // The new figure has no surfaces in an alignment that is under way, so that alignment ends.
  if (alignmentActive_) EndAlignment();
}

void AlignmentManager::AlignableObjectCreated(AlignableObject& object) {
  alignableObjects_.emplace_back(&object);
}

void AlignmentManager::AlignableObjectDestroyed(const AlignableObject& object) {
  std::erase_if(alignableObjects_, [key = object.Key()](const auto& other) { return other.Key() == key; });
}

// Beginning and ending ----------------------------------------------------------------------------------

void AlignmentManager::SetAlignmentActive(bool isActive) {
  // Set before the event, so listeners that ask the manager see the new state. The event is raised
  // even if the state stays the same, which ClearAlignment makes use of.
  alignmentActive_ = isActive;
  AlignmentActiveStateChanged(isActive);
}

void AlignmentManager::BeginAlignment() {
  if (alignmentActive_) return;
  // Undo stays off until LeaveFaceMode switches it on again.
  UndoManager::Instance().SetState(false, false);
  // Groups come before the surfaces, because Candidates leaves out their members and adds the
  // group boxes instead.
  for (const GroupingManager::Group& group : GroupingManager::Instance->GetAllGroupedCollections())
    MakeGroupObject(group.index);
  ShowAlignmentSurfaces();
}

void AlignmentManager::MakeGroupObject(int groupIndex) {
  const std::vector<ComponentInstance*> members = GroupingManager::Instance->GetGroupedComponentCollection(groupIndex);
  // A group with a single member gets no box, and that member stays a candidate of its own.
  if (members.size() < 2) return;
  engine::Bounds bounds;
  for (const ComponentInstance* member : members) {
    auto* own = member->Owner().GetBelow<AlignableObject>();
    // A member without an alignable object still counts towards the box, through its mesh bounds.
    bounds.Grow(own ? own->WorldBounds() : member->BoundingBoxMeshBounds());
    if (!own) continue;
    objectsExcluded_.insert(own->Key());
    own->HideAlignmentSurfaces();  // the last alignment may not have hidden them yet
    own->SetModelColliderState(false);
  }
  SceneObject* object = Owner().World().Create("CollectiveAlignableObject", &BaseComponentManager::Instance->Owner());
  // The bounds lie along the world axes, so the group starts without rotation, however its members
  // are turned.
  object->SetPose(bounds.Centre(), engine::kNoRotation);
  // The box sits on a child object so that its parent can serve as the pivot, just as a container
  // does for a model. AlignModelToSurface relies on this.
  auto* alignable = Owner().World().Create("AlignableGO", object)->Add<AlignableObject>();
  alignable->GenerateAlignmentSurfaces(bounds);
  temporaryObjects_.push_back({alignable, {members.begin(), members.end()}});
}

void AlignmentManager::EndAlignment() {
  // Alignment is already inactive when the toggle goes off, so a call back into this method from
  // the toggle would find nothing left to do.
  LeaveFaceMode();
  if (exclusiveAlignmentToggle_) exclusiveAlignmentToggle_->SetOn(false);
}

void AlignmentManager::LeaveFaceMode() {
  if (!alignmentActive_) return;
  HideAlignmentSurfaces();
  objectsExcluded_.clear();
  for (const GroupObject& group : std::exchange(temporaryObjects_, {}))
    if (group.alignable) Owner().World().Destroy(group.alignable->Owner().Parent());
  UndoManager::Instance().SetState(true, false);
}

// Surfaces ----------------------------------------------------------------------------------------------

std::vector<AlignableObject*> AlignmentManager::Candidates() const {
  std::vector<AlignableObject*> candidates;
  for (AlignableObject* object : alignableObjects_) {
    if (!object || !object->Owner().IsActiveInHierarchy() || objectsExcluded_.contains(object->Key())) continue;
    ComponentInstance* component = object->GetComponentInstance();
    // Needs a layout record and leaves out scenery. Group boxes have no component and are added
    // separately below.
    if (component && component->Original().LinkedLayoutData() && !component->Scenery()) candidates.push_back(object);
  }
  for (const GroupObject& group : temporaryObjects_)
    if (group.alignable) candidates.push_back(group.alignable);
  return candidates;
}

std::vector<ComponentInstance*> AlignmentManager::ComponentsOf(const AlignableObject& object) const {
  // A model stands for its own component. Without one the object is looked up among the group
  // boxes, and an object that is neither gives an empty list.
  if (ComponentInstance* component = object.GetComponentInstance()) return {component};
  std::vector<ComponentInstance*> members;
  for (const GroupObject& group : temporaryObjects_)
    if (group.alignable == &object)
      for (ComponentInstance* member : group.members)
        if (member) members.push_back(member);
  return members;
}

bool AlignmentManager::IsLocked(const AlignableObject& object) const {
  // One locked member is enough to lock a whole group.
  return std::ranges::any_of(ComponentsOf(object), [](ComponentInstance* component) {
    const LayoutComponent* record = component->Original().LinkedLayoutData();
    return record && record->IsLocked();
  });
}

void AlignmentManager::SwitchSurfaces(std::vector<AlignableObject*> objects, bool areShown) {
  const engine::Camera* camera = engine::Camera::Main();
  const Vec3 head = camera ? camera->Owner().Position() : Vec3(0);
  std::vector<std::pair<float, AlignableObject*>> byDistance;
  for (AlignableObject* object : objects)
    if (object) byDistance.emplace_back(glm::distance(object->Owner().Position(), head), object);
  // The models nearest to the camera come first, so the user sees the surfaces close by change
  // before those further away.
  std::ranges::sort(byDistance);
  std::vector<engine::Ref<AlignableObject>> ordered;
  for (const auto& entry : byDistance) ordered.emplace_back(entry.second);
  // Ends a run that is still under way, so that showing and hiding can't overlap. Hiding is given
  // all registered models and so also covers those that a stopped run had shown.
  switchingSurfaces_.Stop();
  if (Owner().IsActiveInHierarchy()) switchingSurfaces_ = StartRoutine(SwitchInSlices(std::move(ordered), areShown));
}

void AlignmentManager::ShowAlignmentSurfaces() {
  SwitchSurfaces(Candidates(), true);
  SetAlignmentActive(true);
}

void AlignmentManager::HideAlignmentSurfaces() {
  // Must come before the state changes, as ClearAlignment does nothing once alignment is inactive.
  ClearAlignment();
  SwitchSurfaces({alignableObjects_.begin(), alignableObjects_.end()}, false);
  SetAlignmentActive(false);
}

void AlignmentManager::DisplayLockedAlignmentSurfaces(bool showLocked) {
  if (!alignmentActive_) return;
  for (AlignableObject* object : Candidates())
    if (object != alignmentSurface_.owner && IsLocked(*object))
      object->SetAlignmentSurfacesLockedState(showLocked ? alignmentLockedMaterial_ : defaultMaterial_);
}

// Nominating --------------------------------------------------------------------------------------------

void AlignmentManager::ToggleNominateAlignmentSurface() {
  alignmentMode_ = AlignmentMode::AlignmentSurface;
  DisplayLockedAlignmentSurfaces(false);
}

void AlignmentManager::ToggleNominateAlignableSurface() {
  alignmentMode_ = AlignmentMode::AlignableSurface;
  // The locked models are marked only in this mode, since a locked model may serve as the target
  // but may not be moved.
  DisplayLockedAlignmentSurfaces(true);
}

void AlignmentManager::AlignableSurfaceSelected(AlignableSurface& surface, AlignableObject& owner) {
  if (!alignmentActive_) return;
  if (alignmentMode_ == AlignmentMode::AlignmentSurface) NominateTarget({&surface, &owner});
  if (alignmentMode_ == AlignmentMode::AlignableSurface) NominateToMove({&surface, &owner});
}

void AlignmentManager::NominateTarget(const AlignableSurfaceStruct& clicked) {
  // A surface can't be both target and moved, so it leaves the list first. Clicking A and then B
  // makes B the target, while clicking A twice leaves no target.
  RemoveFromAligning(*clicked.surface);
  const AlignableSurfaceStruct previous = std::exchange(alignmentSurface_, {});
  Unmark(previous);
  if (previous.surface.Key() == clicked.surface.Key()) return;
  alignmentSurface_ = clicked;
  clicked.surface->GetSurfaceRenderer().SetSharedMaterial(alignmentSelectedMaterial_);
  clicked.owner->AlignmentSurfaceSelected(clicked.surface->Owner());
}

void AlignmentManager::NominateToMove(const AlignableSurfaceStruct& clicked) {
  if (IsLocked(*clicked.owner)) return;
  // A second click on a chosen surface takes the choice back.
  if (RemoveFromAligning(*clicked.surface)) return Unmark(clicked);
  // A target that is now to be moved is dropped without unmarking, because the lines below give it
  // the new material and hide its neighbours again.
  if (alignmentSurface_.surface.Key() == clicked.surface.Key()) alignmentSurface_ = {};
  aligningObjects_.push_back(clicked);
  clicked.surface->GetSurfaceRenderer().SetSharedMaterial(alignableSelectedMaterial_);
  clicked.owner->AlignmentSurfaceSelected(clicked.surface->Owner());
}

bool AlignmentManager::RemoveFromAligning(const AlignableSurface& surface) {
  return std::erase_if(aligningObjects_, [&](const auto& chosen) { return chosen.surface == &surface; }) > 0;
}

void AlignmentManager::Unmark(const AlignableSurfaceStruct& nominated) const {
  // Nothing to undo if no surface was nominated or if it has been destroyed since.
  if (!nominated.surface) return;
  nominated.surface->GetSurfaceRenderer().SetSharedMaterial(defaultMaterial_);
  nominated.owner->AlignmentSurfaceDeselected();
}

void AlignmentManager::ClearAlignment() {
  if (!alignmentActive_) return;
  Unmark(std::exchange(alignmentSurface_, {}));
  for (const AlignableSurfaceStruct& chosen : std::exchange(aligningObjects_, {})) Unmark(chosen);
  // The state was active before. This only raises the event again, so that listeners learn of the
  // change.
  SetAlignmentActive(true);
  DisplayLockedAlignmentSurfaces(false);
}

// Aligning ----------------------------------------------------------------------------------------------

bool AlignmentManager::CanConfirm() {
  // Besides answering, this drops chosen surfaces that no longer exist, so AlignChosenModels finds
  // a surface in each entry.
  std::erase_if(aligningObjects_, [](const AlignableSurfaceStruct& chosen) { return !chosen.surface; });
  return alignmentSurface_.surface && !aligningObjects_.empty();
}

void AlignmentManager::SetChosenCollidersState(bool isEnabled) const {
  for (const AlignableSurfaceStruct& chosen : aligningObjects_) {
    if (!chosen.owner) continue;
    for (const ComponentInstance* component : ComponentsOf(*chosen.owner))
      if (auto* own = component->Owner().GetBelow<AlignableObject>()) own->SetModelColliderState(isEnabled);
  }
}

// Nominations may change, and alignment may end, while this routine waits.
engine::Routine AlignmentManager::ConfirmAlignment(std::function<void()> onCompleteAction) {
  if (CanConfirm()) {
    // The chosen models get their colliders back for the time of the move and lose them again
    // afterwards.
    SetChosenCollidersState(true);
    co_await engine::EndOfFrame();
    co_await engine::EndOfFrame();
    // Asked again because the surfaces may have gone during the two frames.
    if (CanConfirm()) AlignChosenModels();
    co_await engine::EndOfFrame();
    // Has to come before ClearAlignment, which empties the list that this walks through.
    SetChosenCollidersState(false);
    ClearAlignment();
    SceneUpdates::RenderMinimap();
  }
  // Runs even if there was nothing to align, so a caller can rely on it to finish.
  if (onCompleteAction) onCompleteAction();
}

void AlignmentManager::AlignChosenModels() {
  std::vector<ComponentInstance*> components;
  for (const AlignableSurfaceStruct& chosen : aligningObjects_)
    std::ranges::copy(ComponentsOf(*chosen.owner), std::back_inserter(components));
  // Made before the first model moves and committed after the last one is updated, so that the
  // recorder covers the whole change as one step.
  MoveRecorder recorder(components);
  for (const auto& [surface, owner] : aligningObjects_)
    AlignModelToSurface(*owner, surface->Owner(), surface->GetAlignableSurfaceSide());
  for (ComponentInstance* component : components) {
    component->UpdateTransform();
    SceneUpdates::MeshesMoved(component->Owner());
  }
  recorder.Commit();
}

void AlignmentManager::AlignModelToSurface(AlignableObject& modelToAlign, const SceneObject& surfaceToAlign,
                                           AlignableSurfaceSide side) {
  if (!alignmentSurface_.surface) return;
  const SceneObject& target = alignmentSurface_.surface->Owner();
  // The container of a model, or the pivot object of a group.
  SceneObject& model = *modelToAlign.Owner().Parent();
  const Vec3 face = surfaceToAlign.Forward(), normal = target.Forward();
  const Quat rotation = PreferenceManager::Instance().UseLegacyAlignmentBehaviour()
                            ? LegacyRotation(model.Rotation(), face, normal, side)
                            : TurnParallel(face, normal) * model.Rotation();

  // Where the face's centre ends up once the model has turned about its own position.
  const Vec3 turnedFace =
      model.Position() + rotation * glm::inverse(model.Rotation()) * (surfaceToAlign.Position() - model.Position());
  // Moves along the normal only, so the model keeps its place sideways. With the turned face at
  // (3, 1, 0), the target at (5, 0, 0) and a normal of (1, 0, 0), the dot product is -2 and the
  // model moves by 2 along x. Reversing the normal gives the same result.
  const Vec3 position = model.Position() - normal * glm::dot(normal, turnedFace - target.Position());
  // Carries all components along with the pivot, so the members of a group keep their places
  // relative to each other.
  RigidMove(ComponentsOf(modelToAlign), {model.Position(), model.Rotation()}).SetPivot({position, rotation});
  if (!modelToAlign.GetComponentInstance()) model.SetPose(position, rotation);  // moves the group's box too
}

}  // namespace brindlow
