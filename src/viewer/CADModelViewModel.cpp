/*
 * Applies at most one movement from OnUpdate in each frame to the object that holds the model: a
 * running scale animation first, or else the first gesture that matches. View turns and the drop
 * run beside this as routines, whose handles are kept so that a reset or a new start can stop
 * them. Placing and following last over many frames; their flags mark the first frame, and a frame
 * without any movement ends both. Code that changes the pose also has to keep the navigation mesh,
 * the minimap and the listeners of Transformed in step, as the methods here do.
 */
#include "viewer/CADModelViewModel.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "ui/menu/InteractionMenuManager.h"
#include "viewer/ModelMoves.h"
#include "viewer/PositionModelBehaviour.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::Clock;
using engine::Quat;
using engine::SceneObject;
using engine::Vec3;

COMPONENT(CADModelViewModel, FIELD(modelFrame_), FIELD(zoomSensitivity_), FIELD(rotationSensitivity_),
          FIELD(followSensitivity_), FIELD(rotationSpeed_), FIELD(Transformed), METHOD(ResetScale),
          METHOD(ResetOrientation), METHOD(StartDropToFloor), METHOD(ShowSelectMenu))

namespace {

constexpr float kSmallestDiameter = 0.02f;  // metres
constexpr float kMaxScale = 1000;
constexpr float kScaleSeconds = 1;
constexpr float kSmoothSeconds = 0.2f;
constexpr float kNearestFollowDistance = 0.75f;
constexpr float kPlacementReach = 10;
constexpr float kSurfaceClearance = 0.52f;  // times the scale
constexpr int kPlacementLayer = 31;

// In the order of ViewDirection.
const Vec3 kViewAngles[] = {{0, 0, 0}, {0, 180, 0}, {0, 270, 0}, {0, 90, 0}, {270, 0, 0}, {90, 0, 0}};

}  // namespace

void CADModelViewModel::OnWake() {
  originalScale_ = Owner().LocalScale().x;
  positionModel_ = Owner().Get<PositionModelBehaviour>();
}

void CADModelViewModel::OnDestroy() {
  if (GestureManager::Instance) GestureManager::Instance->EndGesture(false);
}

// Showing and resetting -------------------------------------------------------------------------------

void CADModelViewModel::ShowModel() {
  ApplicationManager& application = ApplicationManager::Instance();
  const auto& file = application.CurrentBaseCADFile();
  // The least scale leaves the model 2 cm across: a diameter of 4 gives 0.02 / 4 = 0.005. A
  // missing or zero diameter counts as 1.
  minScale_ = kSmallestDiameter / (file && file->Diameter > 0 ? file->Diameter : 1);
  // Comes before the new pose is set, or an animation begun for the model before would write over
  // it in the next frame. It also cancels placing, which may be switched on again below.
  StopAnimations();
  SetModel();
  previousScale_ = Vec3(1);  // that of the model before
  originalScale_ = 1;
  ResetRotation();
  application.SetInteractionMenuActive(true);
  if (application.IsFixedOrigin())
    Owner().SetLocalPosition(Vec3(0));
  else if (positionModel_)
    positionModel_->SetEnabled(true);
}

bool CADModelViewModel::IsBeingPlaced() const {
  return positionModel_ && positionModel_->IsPlacing();
}

void CADModelViewModel::SetModel() {
  Owner().SetLocalScale(Vec3(1));
}

void CADModelViewModel::ResetTransform() {
  StopAnimations();
  Owner().SetLocalPose(Vec3(0), engine::kNoRotation);
  Owner().SetLocalScale(Vec3(1));
}

void CADModelViewModel::StopAnimations() {
  turn_.Stop();
  drop_.Stop();
  isScaling_ = false;
  if (positionModel_) positionModel_->Cancel();
}

void CADModelViewModel::ResetRotation() {
  turn_.Stop();
  Owner().SetLocalRotation(engine::kNoRotation);
}

void CADModelViewModel::ResetOrientation() {
  ResetRotation();
  Transformed();
  RefreshNavigationMesh();
}

// Menus -----------------------------------------------------------------------------------------------

void CADModelViewModel::Clear() {
  HideMenu();
}

void CADModelViewModel::HideMenu() {
  ApplicationManager::Instance().SetInteractionMenuActive(false);
}

void CADModelViewModel::ShowMenu(bool) {
  ApplicationManager::Instance().SetInteractionMenuActive(true);
}

void CADModelViewModel::ShowSelectMenu() {
  HideMenu();
  if (showSelectMenuAction_) showSelectMenuAction_();
}

void CADModelViewModel::SwitchToModelView() {
  if (InteractionMenuManager::Instance)
    InteractionMenuManager::Instance->SetInteractionMenuMode(InteractionMenuMode::SelectModel);
}

// Animations ------------------------------------------------------------------------------------------

bool CADModelViewModel::SetView(ViewDirection direction) {
  // Stopped before the rotation is read, so that two turns never work against each other; the new
  // one starts from where the old one had come.
  turn_.Stop();
  const Quat target = engine::FromAngles(kViewAngles[static_cast<int>(direction)]);
  const float degrees = engine::AngleBetween(Owner().Rotation(), target);
  if (degrees <= 0) return false;
  // A speed of 2 is 2 * 180 = 360 degrees a second, so a quarter turn takes 90 / 360 = 0.25
  // seconds.
  turn_ = StartRoutine(Turn(Owner().Rotation(), target, degrees / (rotationSpeed_ * 180)));
  return true;
}

engine::Routine CADModelViewModel::Turn(Quat from, Quat to, float seconds) {
  const double start = Clock::Now();
  for (float progress = 0; progress < 1;) {
    co_await engine::NextFrame();
    // Progress comes from the clock and not from a count of frames, so the turn takes the same
    // time at any frame rate.
    progress = static_cast<float>((Clock::Now() - start) / seconds);
    Owner().SetRotation(engine::Slerp(from, to, progress));
    Transformed();
  }
  // Done once after the last step, while Transformed is raised in each step.
  RefreshNavigationMesh();
}

// Works as a toggle: at scale 3 it remembers 3 and goes to 1, and the next call goes from 1 back
// to 3. A call during the animation is ignored, because a scale from halfway would be remembered
// as the previous one.
void CADModelViewModel::ResetScale() {
  if (isScaling_) return;
  const Vec3 scale = Owner().LocalScale();
  const bool isFullScale = engine::AreEqual(scale, Vec3(1));
  if (!isFullScale) previousScale_ = scale;
  StartScaling(isFullScale ? previousScale_ : Vec3(1));
  if (auto* model = Owner().GetBelow<MeshNodeViewModel>()) model->FitToOriginalScale(1);
}

// Factors build on each other and not on the scale now shown: from an original scale of 1, calls
// with 2 and then 3 aim at 2 and then 6.
void CADModelViewModel::TransitionToScale(float factor) {
  originalScale_ *= factor;
  StartScaling(Vec3(originalScale_));
}

// Records only the two ends and the time; OnUpdate carries the animation on through SmoothScale.
// Setting autoScaleStart_ makes UpdateDistanceToScale count the growth from this moment.
void CADModelViewModel::StartScaling(Vec3 target) {
  scaleFrom_ = Owner().LocalScale();
  scaleTo_ = target;
  autoScaleStart_ = scaleFrom_.x;
  scaleTime_ = Clock::Now();
  isScaling_ = true;
}

void CADModelViewModel::SmoothScale() {
  const auto progress = static_cast<float>(Clock::Now() - scaleTime_) / kScaleSeconds;
  // The last step sets the target itself, so the animation ends exactly on it however late the
  // frame comes. From 1 to 3, a quarter of a second in, the scale is 1.5.
  isScaling_ = progress < 1;
  Owner().SetLocalScale(isScaling_ ? engine::Lerp(scaleFrom_, scaleTo_, progress) : scaleTo_);
  Transformed();
}

void CADModelViewModel::UpdateDistanceToScale() {
  const float scale = Owner().LocalScale().x;
  // Growth from 1 to 1.5 gives a step of 0.25 both up and back along the model's own axes.
  // Shrinking gives a negative step, which brings the model down and forward again.
  const float step = (scale - std::exchange(autoScaleStart_, scale)) / 2;
  Owner().SetPosition(Owner().Position() + (Owner().Up() - Owner().Forward()) * step);
}

void CADModelViewModel::StartDropToFloor() {
  drop_.Stop();
  drop_ = StartRoutine(Drop());
}

engine::Routine CADModelViewModel::Drop() {
  co_await DropToFloor(&Owner());
  RefreshNavigationMesh();
}

// Gestures --------------------------------------------------------------------------------------------

void CADModelViewModel::OnUpdate() {
  GestureManager* gestures = GestureManager::Instance;
  // Nothing below runs without a gesture manager, so a scale animation waits as well.
  if (!gestures) return;
  KeepDropOnGrip(*gestures);
  if (ApplyGesture(*gestures))
    RefreshNavigationMesh();
  else
    EndPlacingAndFollowing();
  // A move adds the difference from the last gesture position: 0.1 and then 0.3 shift the model by
  // 0.1 and then 0.2. The next move has to count from zero again.
  if (!gestures->IsMoving()) lastMovePosition_ = Vec3(0);
  ReportScale();
}

// While the model follows the pointer, letting go of the grip drops it to the floor.
void CADModelViewModel::KeepDropOnGrip(GestureManager& gestures) {
  const bool isWanted = gestures.CurrentGesture() == GestureAction::Follow && !gestures.GestureOwner();
  // Acts only when the answer changes, so the handler is added once when following begins and
  // removed once when it ends, not in every frame.
  if (isWanted == std::exchange(isGripDropping_, isWanted)) return;
  engine::Event<>& released = gestures.PrimaryControllerGestureHandler()->GripReleased;
  if (isWanted)
    released.Add(this, &CADModelViewModel::StartDropToFloor);
  else
    released.Remove(this, &CADModelViewModel::StartDropToFloor);
}

// The order of the branches is the priority, and a running scale animation holds back all
// gestures. While a gesture has an owner, zooming, translating, placing and following are passed
// over here, but moving and rotating still apply.
bool CADModelViewModel::ApplyGesture(const GestureManager& gestures) {
  const bool isFree = !gestures.GestureOwner();
  const float value = gestures.GestureValue();
  const Vec3 position = gestures.GesturePosition();
  const engine::Camera* camera = engine::Camera::Main();
  if (isScaling_)
    SmoothScale();
  else if (gestures.IsZooming() && isFree)
    Zoom(value);
  else if (gestures.IsMoving())
    Owner().SetLocalPosition(Owner().LocalPosition() + position - std::exchange(lastMovePosition_, position));
  else if (gestures.IsTranslatingX() && isFree)
    Translate(Owner().Right(), value);
  else if (gestures.IsTranslatingY() && isFree)
    Translate(Owner().Up(), value);
  else if (gestures.IsTranslatingZ() && isFree)
    Translate(Owner().Forward(), value);
  else if (gestures.IsRotatingAboutX())
    Rotate({value, 0, 0});
  else if (gestures.IsRotatingAboutY())
    Rotate({0, -value, 0});
  else if (gestures.IsRotatingAboutZ())
    Rotate({0, 0, -value});
  else if (gestures.IsRotating() && camera)
    Rotate(camera->Owner().Rotation() * Vec3(position.y, -position.x, 0));
  else if (gestures.IsPositioning() && isFree && camera)
    Place();
  else if (gestures.IsFollowing() && isFree)
    Follow(gestures);
  else
    return false;
  return true;
}

void CADModelViewModel::Zoom(float value) {
  // Zooming multiplies the scale, so the same push has the same relative effect at any size: a
  // value of 0.5 at sensitivity 4 over 0.01 seconds gives a factor of 1.02.
  const float scale = (value * Clock::Step() * zoomSensitivity_ + 1) * Owner().LocalScale().x;
  Owner().SetLocalScale(Vec3(std::min(std::max(scale, minScale_), kMaxScale)));
}

void CADModelViewModel::Translate(Vec3 axis, float value) {
  Owner().SetPosition(Owner().Position() + axis * value * Clock::Step());
}

// About the world's axes.
void CADModelViewModel::Rotate(Vec3 push) {
  // A push of 0.5 at the default sensitivity turns 90 degrees a second, which is 1 degree in a
  // frame of 1/90 second.
  const Quat step = engine::FromAngles(push * rotationSensitivity_ * Clock::Step());
  // The step has to stand on the left to turn about the world's axes. Normalizing keeps rounding
  // errors from adding up over many frames.
  Owner().SetRotation(engine::Normalized(step * Owner().Rotation()));
}

// Places the model where the user looks: in front of a placement surface, or else at its present distance, facing the
// user.
void CADModelViewModel::Place() {
  // Only the first frame of placing shows the frame, so its size and rotation are those of that
  // moment.
  if (!std::exchange(isPositioning_, true)) ShowFrame(true);
  const SceneObject& head = engine::Camera::Main()->Owner();
  const engine::Ray gaze{head.Position(), head.Forward()};
  float yaw = head.Angles().y + 180;
  if (const auto hit = engine::Physics::CastRay(gaze, kPlacementReach, engine::LayerMask::Of(kPlacementLayer))) {
    // The heading of the surface's normal: (0, 0, 1) gives 0 degrees and (1, 0, 0) gives 90.
    yaw = glm::degrees(std::atan2(hit->normal.x, hit->normal.z));
    // At a world scale of 2 the model's position is kept 0.52 * 2 = 1.04 off the surface, along
    // the normal.
    MoveSmoothlyTo(hit->point + hit->normal * kSurfaceClearance * Owner().WorldScale().x);
  } else {
    MoveSmoothlyTo(gaze.At(glm::distance(gaze.origin, Owner().Position())));
  }
  // Pitch and roll are set to 0, so the model stands upright while it is placed; only the yaw is
  // smoothed.
  Owner().SetAngles(
      {0, engine::SmoothDampAngle(Owner().Angles().y, yaw, rotateVelocity_, kSmoothSeconds, Clock::Step()), 0});
}

void CADModelViewModel::Follow(const GestureManager& gestures) {
  const GazeRayHandler& ray = *GazeManager::Instance->PointerRay();
  // The first frame takes over the present distance, so the model doesn't jump to the pointer. It
  // also stops a drop, which would pull against the following, and clears the velocity that
  // placing may have left.
  if (!std::exchange(isFollowing_, true)) {
    drop_.Stop();
    moveVelocity_ = Vec3(0);
    followDistance_ = glm::distance(ray.Origin(), Owner().Position());
  }
  if (gestures.IsFollowZ()) followDistance_ += gestures.GestureValue() * followSensitivity_ * Clock::Step();
  // The stored distance itself is limited, so pulling on at 0.75 builds up nothing that would have
  // to be pushed back first.
  followDistance_ = std::max(followDistance_, kNearestFollowDistance);
  MoveSmoothlyTo(ray.Origin() + ray.GazeDirection() * followDistance_);
}

void CADModelViewModel::MoveSmoothlyTo(Vec3 target) {
  // The velocity is carried from frame to frame, and placing and following share it.
  Owner().SetPosition(engine::SmoothDamp(Owner().Position(), target, moveVelocity_, kSmoothSeconds, Clock::Step()));
}

void CADModelViewModel::EndPlacingAndFollowing() {
  // Without this check the minimap would be refreshed in every idle frame.
  if (!isPositioning_ && !isFollowing_) return;
  isPositioning_ = isFollowing_ = false;
  ShowFrame(false);
  RefreshMinimap();
}

// Clears one flag only, placing before following. If the gesture is still reported in the next
// frame, it starts afresh, and placing then shows the frame again.
void CADModelViewModel::OnSelect(IGazeRay*) {
  (isPositioning_ ? isPositioning_ : isFollowing_) = false;
  ShowFrame(false);
}

void CADModelViewModel::ShowFrame(bool isShown) {
  if (!modelFrame_) return;
  modelFrame_->SetActive(isShown);
  const AssemblyManager& model = AssemblyManager::Instance();
  // Hiding needs no size, and without a loaded root there is none to take: the box then keeps the
  // one it had.
  if (!isShown || !model.Root()) return;
  modelFrame_->SetLocalScale(model.RootBounds() + PositionModelBehaviour::kPadding);
  modelFrame_->SetRotation(model.Root()->Rotation());
}

void CADModelViewModel::ReportScale() {
  const float scale = Owner().LocalScale().x;
  // While nobody listens, the scale isn't marked as reported, so a listener added later still
  // hears of a change that came before it.
  if (scale == reportedScale_ || OnScaleChanged.Count() == 0) return;
  reportedScale_ = scale;
  OnScaleChanged(scale);
}

}  // namespace brindlow
