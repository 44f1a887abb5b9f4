/*
 * Moves models and their groups with the pointer and snaps their faces to the planes of other
 * models. A derived class takes the holding flag with StartHolding and calls BeginDrag, after
 * which drag_ holds the state of the drag. Each frame pushes or pulls the held point, moves the
 * pivot after it, pulls stuck faces back onto their planes and then looks for a new snap, which is
 * only indicated. StopGripping applies that snap, switches the planes off, commits the move and
 * returns the input that BeginDrag took. It may be called at any time, with or without a drag.
 */
#include "layout/alignment/snapping/SnappingGrabBehaviour.h"

#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/alignment/snapping/AlignmentSnappingManager.h"
#include "layout/editing/grab/ThumbstickCarry.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/DropToSurface.h"
#include "manipulation/MoveSteps.h"
#include "manipulation/Pointer.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/controllers/ControllerOverlayViewModel.h"
#include "ui/menu/OverlayMenuManager.h"

namespace brindlow {

using engine::Vec3;

COMPONENT(SnappingGrabBehaviour, FIELD(alignmentIndicator_).Required(), FIELD(triggerTooltipMessage_),
          FIELD(rotatePushPullTooltipMessage_), METHOD(SetIncrementalMove), METHOD(SetActiveState))

namespace {

constexpr float kTolerance = 0.01f;  // metres at full scale
constexpr float kStep = 0.1f;        // metres at full scale
constexpr float kLeastLift = 0.2f;   // metres at full scale
constexpr float kTurnsPerSecond = 4;
constexpr auto kFloorLayers =
    engine::LayerMask::Of(engine::kDefaultLayer, engine::kCadModelLayer, engine::LayerNumber("SceneGeometry"));

// Starting behind the face also finds a plane that the face lies in or has sunk into. The length
// counts from that earlier start.
std::optional<SnappingHit> CastFromBehind(const RayStruct& ray, float behind, float length) {
  return AlignmentSnappingManager::Instance->CastRay({ray.Position - ray.Direction * behind, ray.Direction}, length);
}

// The components of the models, and all that move with them.
std::vector<ComponentInstance*> MovedWith(std::span<const AlignableObject* const> models) {
  std::vector<ComponentInstance*> all;
  for (const AlignableObject* model : models)
    for (ComponentInstance* component : GroupingManager::MovedWith(*model->GetComponentInstance()))
      if (std::ranges::find(all, component) == all.end()) all.push_back(component);
  return all;
}

// Whether something carries what stands on the flat box. What reaches above it stands beside.
bool IsCarried(const engine::Bounds& underside, float scale, std::span<ComponentInstance* const> own) {
  // This is the tolerance of the surface check and hides the constant of the same name above.
  constexpr float kTolerance = DropToSurface::surfaceCheckTolerance;
  const auto touchedAt = [&](float height) {
    const Vec3 centre = underside.Centre() + Vec3(0, height * scale, 0);
    const Vec3 halfSize = underside.Extents() + Vec3(0, kTolerance * scale, 0);
    return engine::Physics::OverlapBox(centre, halfSize, engine::kNoRotation, kFloorLayers);
  };
  // With a tolerance of t, the first slab reaches from t below the underside to t above it, and
  // this one from 2t to 4t above. A floor touches only the first and carries. A wall touches both
  // and doesn't.
  const std::vector<engine::Collider*> beside = touchedAt(3 * kTolerance);
  return std::ranges::any_of(touchedAt(0), [&](engine::Collider* collider) {
    // The dragged components' own colliders don't count, or they would carry themselves.
    const auto holds = [&](const ComponentInstance* one) { return collider->Owner().IsSelfOrBelow(&one->Owner()); };
    return std::ranges::none_of(own, holds) && std::ranges::find(beside, collider) == beside.end();
  });
}

}  // namespace

void SnappingGrabBehaviour::OnStart() {
  alignmentIndicator_->SetActive(false);
  LayoutBehaviour::Instance->OnTabletopModeChanged.Add(this, [this](bool) { StopGripping(); });
  if (OverlayMenuManager* menu = OverlayMenuManager::Instance)
    menu->OverlayMenuActiveStateChanged.Add(this, [this](bool) { StopGripping(); });
}

GestureHandler& SnappingGrabBehaviour::Hand() {
  return *GestureManager::Instance->PrimaryControllerGestureHandler();
}

float SnappingGrabBehaviour::LayoutScale() {
  return BaseComponentManager::Instance->WorldScale();
}

AlignableObject* SnappingGrabBehaviour::FocusedModel() {
  const PickedComponent picked = ComponentPicker::UnderRay(Pointer::Ray());
  if (!picked.IsComponent() || GestureManager::Instance->IsNavigating()) return nullptr;
  auto* model = picked.Focused->GetInParents<AlignableObject>();
  ComponentInstance* whole = model ? model->GetComponentInstance() : nullptr;
  // The lock is asked of the whole component, not of the part that the ray has hit.
  return whole && !ComponentPicker::At(&whole->Owner()).IsLocked ? model : nullptr;
}

// Buttons -----------------------------------------------------------------------------------------------

void SnappingGrabBehaviour::ListenToTrigger(std::function<void()> onPressed) {
  buttons_.TakeOver(Hand(), &GestureHandler::TriggerPressed, std::move(onPressed));
  buttons_.ShowHint(ControllerHandedness::Right, ControllerTooltipType::Trigger, triggerTooltipMessage_);
  // Added to the hand directly, not through buttons_, so StopListening has to remove it by itself.
  Hand().TriggerReleased.Add(this, &SnappingGrabBehaviour::StopGripping);
}

void SnappingGrabBehaviour::StopListening() {
  // Before the check, so that a drag ends even when no buttons are bound.
  StopGripping();
  if (!HasEvents()) return;
  buttons_.End();
  if (!GestureManager::Instance) return;  // the program is closing
  Hand().TriggerReleased.RemoveAll(this);
  // AlignmentBehaviour adds this one, under the same owner.
  Hand().GripReleased.RemoveAll(this);
}

void SnappingGrabBehaviour::SetActiveState(bool isActive) {
  isActive_ = isActive;
  if (!isActive) StopGripping();
}

bool SnappingGrabBehaviour::StartHolding() {
  // True only for the first press until StopGripping clears the flag, so trigger and grip can't
  // both hold. While inactive, the flag isn't touched.
  return isActive_ && !std::exchange(isGripping_, true);
}

// Grabbing ----------------------------------------------------------------------------------------------

void SnappingGrabBehaviour::BeginDrag(std::span<const AlignableObject* const> models, const engine::Pose& pivot,
                                      float diagonal) {
  const std::vector<ComponentInstance*> components = MovedWith(models);
  // Belongs to the hand, so it moves and swings with it. The drag follows the way that this point
  // has covered since trackStart.
  trackingPoint_ = Owner().World().Create("AlignmentTrackingPoint", &Hand().Owner());
  trackingPoint_->SetPosition(Pointer::Ray()->Position());
  // The recorder is made before anything moves. It is committed after the snap, so one entry
  // covers the whole drag.
  drag_.emplace(Drag{.recorder = MoveRecorder(components),
                     .move = RigidMove(components, pivot),
                     .startPosition = pivot.position,
                     .trackStart = trackingPoint_->Position(),
                     .diagonal = diagonal});
  std::vector<const AlignableObject*> dragged;
  // Runs over the components, not the picked models, so that the planes of other group members are
  // left out as well.
  for (ComponentInstance* component : components) {
    component->SetTracking(true);
    if (const auto* model = component->Owner().GetBelow<AlignableObject>()) dragged.push_back(model);
  }

  // What is taken from here on is given back in GiveInputBack, so a change to one needs its
  // counterpart in the other.
  UndoManager::Instance().SetState(false, false);
  GestureManager::Instance->SetNavigationEnabled(false);
  thumbstick_.TakeOver(Hand(), &GestureHandler::TouchPressed, [this] { TouchDownHandler(); });
  thumbstick_.ShowHint(ControllerHandedness::Right, ControllerTooltipType::DirectionalInput,
                       rotatePushPullTooltipMessage_);
  if (ControllerOverlayViewModel* overlay = ControllerOverlayManager::PointerController()) {
    thumbstick_.ShowOverlay(*overlay, "ComponentGrab");
    overlay->SetTouchpadState(true);
  }
  // The planes must be on before ReleaseMovedFaces casts against them.
  AlignmentSnappingManager::Instance->EnableAlignment(dragged);
  ReleaseMovedFaces();
}

void SnappingGrabBehaviour::ReleaseMovedFaces() {
  const float tolerance = kTolerance * LayoutScale();
  const FaceRays rays = Rays();
  AlignedSides& sides = *Sides();
  for (int side = 0; side < kSideCount; ++side) {
    // The model or its neighbour may have moved since the side was marked. At full scale the ray
    // starts 0.02 behind the face and is 0.04 long, so a plane up to 0.02 on either side still
    // counts as touched.
    if (!sides[side] || CastFromBehind(rays[side], 2 * tolerance, 4 * tolerance)) continue;
    sides[side] = false;
    OnFaceLeft(side);
  }
}

// Dragging ----------------------------------------------------------------------------------------------

void SnappingGrabBehaviour::OnUpdate() {
  if (!drag_) return;
  // The model or the tracking point can disappear in the middle of a drag.
  if (!Sides() || !trackingPoint_) return StopGripping();
  PushOrPull();
  // Until the drag has begun the model stays where it is, but SearchSnap below already reports its
  // free faces. Stuck faces are corrected before the search, so that it measures from the final
  // pose of this frame.
  if (drag_->start.HasBegun(trackingPoint_->Position() - drag_->trackStart)) {
    FollowPointer();
    HoldStuckFaces();
  }
  SearchSnap();
  ShowIndicator();
}

// Also ends the ray at the point that is held. A push slides along the floor.
void SnappingGrabBehaviour::PushOrPull() {
  const Vec3 forward = Pointer::Ray()->RayOriginForward();
  const float distance = glm::distance(trackingPoint_->Position(), Pointer::Ray()->RayOriginPosition());
  const float push = ThumbstickCarry::Push(Hand(), LayoutScale(), distance);
  Vec3 step = forward * push;
  // Limits only the downward part of the step. Held at 1.0 with the floor height at 0.9, a step of
  // -0.3 becomes -0.1 while the sideways part stays. A point already below that height isn't
  // lifted, but goes no deeper.
  if (push > 0 && forward.y < 0)
    if (const auto onFloor = HeightOnFloor(HeldAt())) step.y = std::max(step.y, std::min(*onFloor - HeldAt().y, 0.0f));
  if (push != 0) trackingPoint_->SetPosition(trackingPoint_->Position() + step);
  Pointer::Ray()->SetPointerLength(glm::distance(trackingPoint_->Position(), Pointer::Ray()->RayOriginPosition()));
}

// Where the hand holds the pivot. A floor or a stuck face may keep it elsewhere.
Vec3 SnappingGrabBehaviour::HeldAt() const {
  return drag_->startPosition + trackingPoint_->Position() - drag_->trackStart;
}

// That of the pivot, there, with the lowest face on the floor. What stands on it already keeps its height exactly.
std::optional<float> SnappingGrabBehaviour::HeightOnFloor(Vec3 pivot) const {
  constexpr float kDeepestFloor = 100, kSunk = 0.05f;
  const FaceRays rays = Rays();
  // Measured on the current pose. Only x and z of the given pivot are used, and the result is the
  // present height of the pivot plus the rise.
  float lowest = std::ranges::min(rays, {}, [](const RayStruct& face) { return face.Position.y; }).Position.y;
  const std::vector<ComponentInstance*> components = drag_->move.Components();
  if (components.empty()) return {};
  const float scale = LayoutScale();
  const auto bottom = [](const ComponentInstance* component) { return component->BoundingBoxMeshBounds().min.y; };
  // The component that reaches lowest stands for all of them, and the floor is looked for below
  // its middle.
  const ComponentInstance& base = *std::ranges::min(components, {}, bottom);
  // In a group, what is held may stand on another member.
  if (const auto* model = base.Owner().GetBelow<AlignableObject>())
    lowest = std::min(lowest, model->WorldBounds().min.y);
  // Shifted by the move that is being asked about, which hasn't been made yet.
  Vec3 origin = base.WorldCentre() + pivot - Pivot().position;
  // Starts a little above the lowest face, so that a floor it has sunk into slightly is still
  // found below.
  origin.y = lowest + kSunk * scale;
  const DropToSurface surfaces(kFloorLayers, &base.Owner(), scale);
  const auto floor = surfaces.CastDown(origin, kDeepestFloor * scale);
  // With the lowest face at 0.5 and the floor at 0.2, the rise is -0.3. Without a floor it is a
  // deep fall, so that the check for a carrier below still runs.
  const float rise = floor ? floor->point.y - lowest : -kDeepestFloor * scale;
  const Vec3 reach = base.BoundingBoxMeshBounds().Extents() * Vec3(1, 0, 1);
  origin.y = lowest;
  // Its middle may be over a gap, as between the rollers of a conveyor.
  if (std::abs(rise) < DropToSurface::surfaceCheckTolerance * scale ||
      (rise < 0 && IsCarried({origin - reach, origin + reach}, scale, components)))
    return Pivot().position.y;
  return floor ? std::optional(Pivot().position.y + rise) : std::nullopt;
}

bool SnappingGrabBehaviour::IsOnFloor() const {
  // An empty result equals no height, so a model without a floor below isn't on one.
  return HeightOnFloor(Pivot().position) == Pivot().position.y;
}

void SnappingGrabBehaviour::TouchDownHandler() {
  const float degrees = ThumbstickCarry::QuarterTurn(Hand());
  // A running turn has to finish before the next one starts. Sides is checked before TurnAxis,
  // which may read the model.
  if (degrees == 0 || !drag_ || drag_->turn || !Sides()) return;
  const std::optional<Vec3> axis = TurnAxis();
  if (!axis) return;
  // A turn begins the drag even if the hand has hardly moved, because only FollowPointer advances
  // it.
  drag_->start.Begin();
  drag_->turn = QuarterTurn{Pivot().rotation, engine::AngleAxis(degrees, *axis) * Pivot().rotation};
}

// The end of the ray runs on a sphere: what isn't lifted clearly slides along the floor.
void SnappingGrabBehaviour::FollowPointer() {
  engine::Pose pivot{HeldAt(), Pivot().rotation};
  // Comes before the floor, which may therefore set a height that isn't on the grid.
  if (incrementalMove_) pivot.position = MoveSteps::OnGrid(pivot.position, kStep * LayoutScale());
  // At full scale, with the floor height at 0, a pivot held at 0.15 drops to 0 and one at 0.25
  // stays up. Anything below the floor is raised onto it.
  if (const std::optional<float> onFloor = HeightOnFloor(pivot.position);
      onFloor && pivot.position.y < *onFloor + kLeastLift * LayoutScale())
    pivot.position.y = *onFloor;
  if (std::optional<QuarterTurn>& turn = drag_->turn) {
    pivot.rotation = turn->Advance(engine::Clock::Step() * kTurnsPerSecond);
    if (turn->IsComplete()) turn.reset();
  }
  drag_->move.SetPivot(pivot);
}

void SnappingGrabBehaviour::HoldStuckFaces() {
  const float scale = LayoutScale();
  AlignedSides& sides = *Sides();
  for (int side = 0; side < kSideCount; ++side) {
    if (!sides[side]) continue;
    // Read again for each side, because holding the previous one has moved the model.
    const RayStruct ray = Rays()[side];
    const auto hit = CastFromBehind(ray, 5 * kTolerance * scale, kAlignmentRayLength * scale);
    // FollowPointer has just put the model where the hand wants it, so this is how far the hand
    // has pulled the face off its plane. From the snapping distance on, the face comes free.
    sides[side] = hit && glm::distance(hit->point, ray.Position) < kSnappingDistance * scale;
    if (!sides[side]) continue;
    // Corrects only along the ray, so the model can still slide within the plane.
    drag_->move.Translate(hit->point - ray.Position);
    OnStuckFace(side, *hit);
  }
}

// What slides along the floor stays on it, so only its other faces snap.
void SnappingGrabBehaviour::SearchSnap() {
  const float scale = LayoutScale();
  const bool isOnFloor = IsOnFloor();
  const FaceRays rays = Rays();
  std::optional<Snap>& best = drag_->snap;
  best.reset();
  for (int side = 0; side < kSideCount; ++side) {
    if ((*Sides())[side]) continue;
    const auto hit = AlignmentSnappingManager::Instance->CastRay(rays[side], kAlignmentRayLength * scale);
    // Reported for each free face, even one that can't snap now, because the rulers reach beyond
    // the snapping distance.
    OnFreeFace(side, rays[side], hit);
    // Skips the faces that point up or down.
    if (isOnFloor && std::abs(rays[side].Direction.y) > 0.5f) continue;
    // Without the check for the start, a mere press and release beside a plane would move the
    // model. Of several planes the nearest wins, and at equal distance the earlier side.
    if (drag_->start.HasBegun() && hit && hit->distance <= kSnappingDistance * scale &&
        (!best || hit->distance < best->hit.distance))
      best = Snap{side, *hit};
  }
}

void SnappingGrabBehaviour::ShowIndicator() {
  alignmentIndicator_->SetActive(drag_->snap.has_value());
  if (!drag_->snap) return;
  alignmentIndicator_->SetPose(drag_->snap->hit.point, engine::FromTo(engine::kUp, drag_->snap->hit.normal));
  alignmentIndicator_->SetLocalScale(Vec3(drag_->diagonal));
}

// Releasing ---------------------------------------------------------------------------------------------

void SnappingGrabBehaviour::StopGripping() {
  // Cleared even without a drag, since a grip holds without one.
  isGripping_ = false;
  if (!drag_) return;
  AlignmentSnappingManager* planes = AlignmentSnappingManager::Instance;
  // Setting down may cast rays, so it comes before the planes are switched off. It is skipped when
  // the model or the managers are gone.
  if (planes && BaseComponentManager::Instance && Sides()) SetDown();
  if (planes) planes->DisableAlignment();
  for (ComponentInstance* component : drag_->move.Components()) {
    component->SetTracking(false);
    SceneUpdates::MeshesMoved(component->Owner());
  }
  // After SetDown, so that the snapped pose is what gets committed.
  drag_->recorder.Commit();
  drag_.reset();
  SceneUpdates::RenderMinimap();
  GiveInputBack();
}

void SnappingGrabBehaviour::SetDown() {
  // A release in the middle of a turn finishes it at once, so the model isn't left at an odd
  // angle.
  if (drag_->turn) {
    drag_->move.SetPivot({Pivot().position, drag_->turn->to});
    SearchSnap();  // the turn has changed which faces are near other models
  }
  // Only the nearest plane is applied. The side is marked before OnSetDown, because the spacing of
  // several models depends on it.
  if (const std::optional<Snap>& snap = drag_->snap) {
    drag_->move.Translate(snap->hit.point - Rays()[snap->side].Position);
    (*Sides())[snap->side] = true;
  }
  OnSetDown(drag_->snap.has_value());
}

// Most of these objects are checked because a drag can also end while the scene is being taken
// down.
void SnappingGrabBehaviour::GiveInputBack() {
  thumbstick_.End();
  UndoManager::Instance().SetState(true, false);
  if (alignmentIndicator_) alignmentIndicator_->SetActive(false);
  if (trackingPoint_) Owner().World().Destroy(std::exchange(trackingPoint_, nullptr));
  // Ends the length that PushOrPull set in each frame.
  if (GazeRayHandler* ray = Pointer::Ray()) ray->SetPointerLength(0);
  GestureManager* gestures = GestureManager::Instance;
  // Opening the overlay menu also ends a drag, and navigation must then stay off.
  if (gestures && !gestures->OverlayMenuActive()) gestures->SetNavigationEnabled(true);
}

}  // namespace brindlow
