/*
 * Collects models in one state, drags them as a block in the other, and arranges them when they
 * are set down. ActivateGrab measures the block and starts the base class's drag, which casts the
 * rays given here and keeps the block's stuck sides in currentAlignedStates_. SpaceAligningModels
 * then compares these with the sides from the start of the drag, lines the models up in the order
 * of picking and pushes them onto the plane. Picking or unpicking resets both sets of sides, since
 * they describe one particular block.
 */
#include "layout/alignment/snapping/MultiAlignmentBehaviour.h"

#include <algorithm>
#include <ranges>

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "ui/menu/InteractionMenuToggle.h"

namespace brindlow {

using engine::Vec3;
using Axis = MultiAlignmentBehaviour::Axis;

COMPONENT(MultiAlignmentBehaviour, BASE(SnappingGrabBehaviour), FIELD(selectingToggle_).Required(),
          FIELD(aligningToggle_).Required(), FIELD(boundingBoxHighlightMaterial_).Required(),
          METHOD(OnToggleValueChanged), METHOD(OnSelectingValueChanged), METHOD(OnAligningValueChanged))

namespace {

Vec3 OriginOf(const AlignableObject& model) {
  return model.GetComponentInstance()->Owner().Position();
}

engine::Bounds BoundsOfMeshes(const std::vector<AlignableObject*>& models) {
  engine::Bounds all;
  for (const AlignableObject* model : models) {
    const std::vector<engine::SceneObject*> meshes = ComponentPicker::MeshesBelow(model->Owner());
    for (const engine::SceneObject* mesh : meshes) all.Grow(mesh->Get<engine::Renderable>()->WorldBounds());
    if (meshes.empty()) all.Grow(model->WorldBounds());  // a figure
  }
  return all;
}

// With its group.
void Translate(const AlignableObject& model, Vec3 offset) {
  for (ComponentInstance* component : GroupingManager::MovedWith(*model.GetComponentInstance()))
    RigidMove::Translate(*component, offset);
}

// Also of its group.
float Underside(const AlignableObject& model) {
  return GroupingManager::CalculateCollectiveBounds(GroupingManager::MovedWith(*model.GetComponentInstance())).min.y;
}

// The first stays; the last keeps only its coordinate along the axis.
void LineUp(const std::vector<AlignableObject*>& models, Axis axis) {
  // Both ends are read before anything moves. Origins at x = 0, 1 and 4 along X become 0, 2 and 4,
  // all with the y and z of the first. With Axis::None, all origins land on the first.
  const Vec3 first = OriginOf(*models.front());
  Vec3 last = first;
  if (axis != Axis::None) last[static_cast<int>(axis)] = OriginOf(*models.back())[static_cast<int>(axis)];
  // Starting at 1 also keeps the divisor from being 0, since a single model never enters the loop.
  for (size_t i = 1; i < models.size(); ++i) {
    const Vec3 place = engine::Lerp(first, last, static_cast<float>(i) / static_cast<float>(models.size() - 1));
    Translate(*models[i], place - OriginOf(*models[i]));
  }
}

}  // namespace

// Switching ---------------------------------------------------------------------------------------------

void MultiAlignmentBehaviour::EnabledAlignment() {
  if (HasEvents()) return;
  EnterSelectingState();
  ShowStateToggles(true);
  selectingToggle_->SetToggleState(true, false);
  ListenToTrigger([this] { StartGripping(); });
}

void MultiAlignmentBehaviour::DisableAlignment() {
  // The drag has to end before the selection is cleared, because setting down spaces the selected
  // models.
  StopListening();
  ClearSelection();
  ShowStateToggles(false);
  LeaveMultiAlignState();
}

void MultiAlignmentBehaviour::ShowStateToggles(bool areShown) {
  for (InteractionMenuToggle* toggle : {selectingToggle_, aligningToggle_}) {
    if (!toggle) continue;
    if (!areShown) toggle->SetToggleState(false, false);
    toggle->SetInteractable(areShown);
    toggle->Owner().SetActive(areShown);
  }
}

void MultiAlignmentBehaviour::EnterSelectingState() {
  StopGripping();
  // Entering the state again keeps the picks; coming from another state drops them.
  // EnterAligningState leaves them alone, so they can be dragged.
  if (currentMultiAlignState_ != MultiAlignState::Selecting) ClearSelection();
  currentMultiAlignState_ = MultiAlignState::Selecting;
}

// Picking -----------------------------------------------------------------------------------------------

std::vector<AlignableObject*> MultiAlignmentBehaviour::Selection() const {
  std::vector<AlignableObject*> models;
  // Models that are hidden are skipped but not unpicked, so they count again once they are shown.
  for (AlignableObject* model : currentAligningObjects_)
    if (model && model->Owner().IsActiveInHierarchy() && model->GetComponentInstance()) models.push_back(model);
  return models;
}

void MultiAlignmentBehaviour::ClearSelection() {
  for (const AlignableObject* model : std::exchange(currentAligningObjects_, {}))
    if (model && model->GetComponentInstance()) model->GetComponentInstance()->HideBoundingBox();
}

void MultiAlignmentBehaviour::StartGripping() {
  if (currentMultiAlignState_ == MultiAlignState::Selecting) AlignmentSelection();
  if (currentMultiAlignState_ == MultiAlignState::Aligning) ActivateGrab();
}

void MultiAlignmentBehaviour::AlignmentSelection() {
  AlignableObject* model = FocusedModel();
  if (!model) return;
  // A model that is unpicked and picked again goes to the end. A, B, C with A triggered twice
  // becomes B, C, A, so B now stays in place and A sets the far end of the row.
  if (std::erase_if(currentAligningObjects_, [&](const auto& picked) { return picked == model; }) > 0) {
    model->GetComponentInstance()->HideBoundingBox();
  } else {
    currentAligningObjects_.emplace_back(model);
    model->GetComponentInstance()->ShowBoundingBox(boundingBoxHighlightMaterial_);
  }
  previousAlignedStates_ = currentAlignedStates_ = {};
}

// Dragging ----------------------------------------------------------------------------------------------

void MultiAlignmentBehaviour::ActivateGrab() {
  const std::vector<AlignableObject*> models = Selection();
  // StartHolding comes last, so that a press beside the picked models doesn't take the holding
  // flag. A null focus isn't found either, as Selection leaves out null.
  if (std::ranges::find(models, FocusedModel()) == models.end() || !StartHolding()) return;
  for (AlignableObject* model : models) {
    // Before the block is measured, or its bounds would be those of a pose in mid-animation.
    model->GetComponentInstance()->EndTransformAnimation();
    // A block that rests on nothing starts afresh. Otherwise the models keep the sides that the
    // last drag of this selection gave them.
    if (currentAlignedStates_ == AlignedSides{}) model->RemoveAlignedSides();
  }
  const engine::Bounds block = BoundsOfMeshes(models);
  // BeginDrag already calls Rays, which needs this size.
  halfSize_ = block.Extents();
  const std::vector<const AlignableObject*> dragged(models.begin(), models.end());
  BeginDrag(dragged, {block.Centre(), engine::kNoRotation}, glm::length(block.Size()));
  // Copied only now, because BeginDrag has just cleared the sides that no longer touch a plane.
  previousAlignedStates_ = currentAlignedStates_;
}

// The rays follow the world's axes while the block turns, and start on its world-aligned bounds.
FaceRays MultiAlignmentBehaviour::Rays() const {
  // Half sizes of 2, 1 and 0.5, turned by 90 degrees about y, give extents of 0.5, 1 and 2.
  const Vec3 extents = engine::Transformed({-halfSize_, halfSize_}, glm::mat4_cast(Pivot().rotation)).Extents();
  FaceRays rays;
  for (int side = 0; side < kSideCount; ++side)
    rays[side] = {Pivot().position + DirectionOfSide(side) * extents, DirectionOfSide(side)};
  return rays;
}

std::optional<Vec3> MultiAlignmentBehaviour::TurnAxis() const {
  // A turn about the vertical would swing a face off a plane that it touches sideways. Contact
  // above or below doesn't matter.
  for (int side = 0; side < kSideCount; ++side)
    if (currentAlignedStates_[side] && static_cast<Axis>(AxisOfSide(side)) != Axis::Y) return {};
  return engine::kUp;
}

void MultiAlignmentBehaviour::OnFaceLeft(int side) {
  // The models may be turned differently, so each one looks up which of its own sides faces this
  // world direction.
  for (AlignableObject* model : Selection()) model->RemoveAlignedSide(model->SideFacing(DirectionOfSide(side)));
}

// Spacing -----------------------------------------------------------------------------------------------

Axis MultiAlignmentBehaviour::CalculateLargestAxis(float absX, float absY, float absZ) {
  // 1, 3, 3 gives Y, since Z must be strictly larger than both. At the last line x is at least y,
  // and z is no larger, so x = 0 means that all three are 0.
  if (std::max(absX, absY) < absZ) return Axis::Z;
  if (absX < absY) return Axis::Y;
  return absX > 0 ? Axis::X : Axis::None;
}

std::vector<AlignableObject*> MultiAlignmentBehaviour::Row() const {
  std::vector<AlignableObject*> row;
  std::vector<ComponentInstance*> moved;
  for (AlignableObject* model : Selection()) {
    // Translate moves the whole group, so a second member in the row would move it twice.
    if (std::ranges::find(moved, model->GetComponentInstance()) != moved.end()) continue;
    row.push_back(model);
    std::ranges::copy(GroupingManager::MovedWith(*model->GetComponentInstance()), std::back_inserter(moved));
  }
  return row;
}

void MultiAlignmentBehaviour::SpaceAligningModels() {
  const std::vector<AlignableObject*> models = Row();
  if (models.empty()) return;
  // Only the first and the last decide the direction of the row, however far the others are
  // scattered.
  const Vec3 span = glm::abs(OriginOf(*models.back()) - OriginOf(*models.front()));
  const Axis along = CalculateLargestAxis(span.x, span.y, span.z);

  std::vector<int> restingSides;  // one for each aligned axis
  // The two sides of an axis are neighbours in number, 0 and 1, 2 and 3, 4 and 5, which is also
  // why side ^ 1 gives the opposite one. If both are stuck, the odd one counts.
  for (int side = 0; side < kSideCount; side += 2)
    if (currentAlignedStates_[side] || currentAlignedStates_[side + 1])
      restingSides.push_back(currentAlignedStates_[side + 1] ? side + 1 : side);
  // With contact along all three axes, the models stay as they were dragged.
  if (restingSides.size() == 3) return;

  // This and the lowest underside are read before the models are moved, because lining up changes
  // the heights.
  const bool isOnFloor = IsOnFloor();
  const float floor = std::ranges::min(models | std::views::transform([](auto* model) { return Underside(*model); }));
  // With two aligned axes the models aren't lined up; they are only pushed onto a plane that is
  // new since the last drag.
  if (restingSides.size() < 2) LineUp(models, along);
  if (restingSides.empty())
    for (AlignableObject* model : models) model->RemoveAlignedSides();

  for (const int side : restingSides) {
    const int axis = AxisOfSide(side), opposite = side ^ 1;
    const bool hasChanged = currentAlignedStates_[side] != previousAlignedStates_[side] ||
                            currentAlignedStates_[opposite] != previousAlignedStates_[opposite];
    // Along the row itself, a shared plane would push all models to the same place and undo the
    // spacing. A single resting side is applied on each release, because LineUp has just moved the
    // models off it.
    if (static_cast<Axis>(axis) != along && (restingSides.size() == 1 || hasChanged))
      SnapOntoPlane(side, Rays()[side].Position[axis]);
  }
  // Models of different height have been lined up by their middles.
  if (isOnFloor && along != Axis::Y)
    for (const AlignableObject* model : models) Translate(*model, {0, floor - Underside(*model), 0});
}

// Moves each model until its own face on that side lies in the plane.
void MultiAlignmentBehaviour::SnapOntoPlane(int side, float coordinate) {
  const int axis = AxisOfSide(side);
  // With the plane at 3 and a model's face at 2.4, the model and its group move by 0.6. Only the
  // member that stands for the group in the row gets the side marked.
  for (AlignableObject* model : Row()) {
    const int face = model->SideFacing(DirectionOfSide(side));
    Vec3 offset(0);
    offset[axis] = coordinate - model->GetPositionOfSide(face)[axis];
    Translate(*model, offset);
    model->AddAlignedSide(face);
  }
}

}  // namespace brindlow
