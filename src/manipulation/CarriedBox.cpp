/*
 * Moves a root object by the travel of a hand and keeps track of the box around what it carries.
 * MoveTo runs each frame: it advances a turn, releases the floor when lifted and has Place find
 * the position, the height and a possible landing. SetDown then uses the landing that was found
 * last. Positions are worked out afresh from `start_` and the travel, so snapping does not add up
 * from frame to frame.
 */
#include "manipulation/CarriedBox.h"

#include <algorithm>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/math/Math.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "manipulation/MoveSteps.h"
#include "manipulation/SnapToIncrement.h"

namespace brindlow {

using engine::kUp;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kBoxMargin = 0.002f;  // of a component's own box

float LayoutScale() {
  return BaseComponentManager::Instance ? BaseComponentManager::Instance->WorldScale() : 1;
}

}  // namespace

DropToSurface::Box CarriedBox::Around(std::span<ComponentInstance* const> components) {
  if (components.size() == 1 && components.front()->BoundingBox()) {
    DropToSurface::Box box = DropToSurface::Box::Of(*components.front()->BoundingBox());
    // A very thin part would otherwise get a negative size: 0.001 less 0.002 becomes 0.
    box.size = glm::max(box.size - kBoxMargin * LayoutScale(), Vec3(0));
    return box;
  }
  const engine::Bounds all = GroupingManager::CalculateCollectiveBounds(components);
  return {all.Centre(), engine::kNoRotation, glm::max(all.Size() - kBoxMargin * LayoutScale(), Vec3(0))};
}

CarriedBox::CarriedBox(Setup setup)
    : setup_(std::move(setup)), viewScale_(LayoutScale()), start_(setup_.root->Position()) {
  const Quat toRoot = glm::inverse(setup_.root->Rotation());
  // The box is kept relative to the root, so Box() can give its pose wherever the root has gone.
  boxInRoot_ = {toRoot * (setup_.box.centre - start_), toRoot * setup_.box.rotation};
  if (setup_.hasMoved) moveStart_.Begin();
  if (!setup_.surfaces) return;
  surfaces_.emplace(*setup_.surfaces, setup_.root, viewScale_);
  floorLevel_ = surfaces_->LevelFloorUnder(setup_.box);
}

DropToSurface::Box CarriedBox::Box() const {
  const Quat rotation = setup_.root->Rotation();
  return {setup_.root->Position() + rotation * boxInRoot_.position, rotation * boxInRoot_.rotation, setup_.box.size};
}

// Moving ----------------------------------------------------------------------------------------------

void CarriedBox::MoveTo(Vec3 travel) {
  if (!setup_.root || !moveStart_.HasBegun(travel)) return;
  if (turn_) AdvanceTurn(engine::Clock::Step() * rotateSpeed);
  // At a scale of 0.1 a lift of more than 0.05 is enough. The floor level is set only in the
  // constructor, so the thing does not start sliding again in this grab.
  if (travel.y > surfaceUnsnapDistance * viewScale_) floorLevel_.reset();
  travel_ = travel;
  Place();
}

void CarriedBox::Place() {
  // Only x and z come from the grid; the height is settled below.
  const Vec3 free = start_ + travel_, onGrid = MoveSteps::OnGrid(free, Step());
  setup_.root->SetPosition({onGrid.x, free.y, onGrid.z});
  // Box() is read after the root has been moved, so the floor is looked up under the new place.
  if (floorLevel_ || Step() > 0)
    setup_.root->SetPosition(setup_.root->Position() + kUp * (Underside() - Box().LowestHeight()));
  const bool isSearching = surfaces_ && setup_.landingMark && !floorLevel_ && Step() == 0;
  ShowLanding(isSearching ? surfaces_->FindSurface(Box()) : std::nullopt);
}

// On its floor, or a whole number of steps above the one below.
float CarriedBox::Underside() const {
  if (floorLevel_) return *floorLevel_;
  const BaseComponentManager* layout = BaseComponentManager::Instance;
  auto below = surfaces_ ? surfaces_->FindFloor(Box()) : std::nullopt;
  if (surfaces_ && !below) below = surfaces_->FindSurface(Box());
  const float floor = below ? below->point.y : layout ? layout->FloorLevel() : 0;
  const float height = SnapToIncrement(Box().LowestHeight() - floor, setup_.step);
  // With a floor at 1, a step of 0.25 and the lowest point at 0.5, the height of -0.5 becomes 0
  // and the thing stands on the floor.
  return floor + (below ? std::max(height, 0.0f) : height);  // not sunk into it
}

// Turning ---------------------------------------------------------------------------------------------

void CarriedBox::BeginQuarterTurn(Quat turn) {
  if (turn_ || !setup_.root || (setup_.allows && !setup_.allows(turn))) return;
  // Lets the turn proceed even if the hand has not moved enough to begin a move.
  moveStart_.Begin();
  turn_ = QuarterTurn{setup_.root->Rotation(), turn * setup_.root->Rotation()};
}

void CarriedBox::AdvanceTurn(float progress) {
  // Advance gives the rotation due by now; taking off the present one leaves the part still to be
  // turned.
  Turn(turn_->Advance(progress) * glm::inverse(setup_.root->Rotation()));
  if (turn_->IsComplete()) turn_.reset();
}

// About the centre of the box. The root need not lie there.
void CarriedBox::Turn(Quat turn) {
  engine::SceneObject& root = *setup_.root;
  const Vec3 centre = Box().centre, before = root.Position();
  root.SetPose(centre + turn * (before - centre), engine::Normalized(turn * root.Rotation()));
  // The start shifts along with the root, or the next Place would put it back where it was before
  // the turn.
  start_ += root.Position() - before;
}

// Landing ---------------------------------------------------------------------------------------------

void CarriedBox::ShowLanding(std::optional<DropToSurface::Surface> landing) {
  const bool wasShown = std::exchange(landing_, landing).has_value();
  if (!setup_.landingMark) return;
  if (landing_)
    DropToSurface::ShowIndicator(*setup_.landingMark, Box(), *landing_);
  else if (wasShown)
    setup_.landingMark->SetActive(false);
}

void CarriedBox::SetDown() {
  if (!setup_.root) return;
  if (turn_) {
    // Progress counts in quarter turns, so 1 completes the turn. Place then looks for a landing
    // that suits the turned box.
    AdvanceTurn(1);
    Place();
  }
  if (!landing_) return;
  if (const Quat turn = DropToSurface::TurnOnto(Box(), *landing_); !setup_.allows || setup_.allows(turn)) Turn(turn);
  // Comes after the turn, as the distance from surface to centre depends on how the box lies. If
  // the turn was refused, the box is set down as it is.
  setup_.root->SetPosition(setup_.root->Position() + DropToSurface::CentreOn(Box(), *landing_) - Box().centre);
}

}  // namespace brindlow
