#include "engine/devices/DesktopDevice.h"

#include "engine/core/Clock.h"
#include "engine/devices/XrOrigin.h"
#include "engine/math/Math.h"

namespace engine {
namespace {

using Kind = WindowEvent::Kind;

constexpr float kDegreesPerPixel = 0.15f;
constexpr float kSteepest = 89;         // degrees up or down
constexpr float kTwistPerPixel = 0.4f;  // degrees
constexpr float kRollSpeed = 90;        // degrees a second
constexpr float kWalkSpeed = 1.8f;      // metres a second
constexpr float kRunFactor = 3;
constexpr float kSpeedUpTime = 0.12f;
constexpr float kLowestEyes = 0.12f;   // above the floor
constexpr float kPushPerLine = 1.08f;  // factor of the distance, for each line that the wheel turns

constexpr float kFreeDistance = 5;  // of what the hand points at, where nothing is there
constexpr float kNearestTarget = 0.3f;
constexpr float kNearestHeld = 0.6f;  // further than a shoulder is from any ray of the mouse
constexpr float kFurthestHeld = 200;
constexpr float kTouch = 0.04f;  // between a hand and what it reaches for
constexpr float kBehindEye = 0.2f;
constexpr float kNearestDrawn = 0.05f;  // by the cameras
constexpr float kTolerance = 0.02f;

// From the head, wherever it looks: what hangs at a hand shows in the window's lower corner, and the hand itself
// stays out of the picture.
Vec3 ShoulderOf(const Pose& head, Hand hand) {
  return head.position + head.rotation * Vec3(hand == Hand::Left ? -0.25f : 0.25f, -0.31f, 0.4f);
}

Hand Other(Hand hand) {
  return hand == Hand::Left ? Hand::Right : Hand::Left;
}

// The far point of the ray at that distance from `centre`.
Vec3 PointAtDistance(const Ray& ray, Vec3 centre, float distance) {
  const float along = glm::dot(centre - ray.origin, ray.direction);
  const float aside = glm::distance(ray.At(along), centre);
  return ray.At(along + std::sqrt(std::max(distance * distance - aside * aside, 0.0f)));
}

}  // namespace

void DesktopDevice::SetView(float fieldOfView, float aspect) {
  viewSlope_ = std::tan(glm::radians(fieldOfView) / 2);
  aspect_ = aspect;
}

void DesktopDevice::SetScripted(bool isScripted) {
  isScripted_ = isScripted;
  LetGo();
  LookAlong(Head().pose.rotation * kForward);
  speed_ = Vec3(0);
  twist_ = kNoRotation;
  isPressing_ = raisesOtherHand_ = false;
  for (Hand hand : kHands) {
    Edit(hand) = {.isTracked = true};
    SetHand(hand, RestingPose(Head().pose, hand));
  }
}

void DesktopDevice::LookAlong(Vec3 direction) {
  const Vec3 along = Normalized(direction);
  angles_ = {glm::clamp(-glm::degrees(std::asin(glm::clamp(along.y, -1.0f, 1.0f))), -kSteepest, kSteepest),
             glm::degrees(std::atan2(along.x, along.z))};
}

std::optional<Vec2> DesktopDevice::PlaceInWindow(Vec3 point) const {
  const Vec3 seen = glm::inverse(Head().pose.rotation) * (point - Head().pose.position);
  if (seen.z <= 0) return {};
  const Vec2 place = (Vec2(seen) / seen.z / Vec2(viewSlope_ * aspect_, viewSlope_) + 1.0f) / 2.0f;
  if (glm::any(glm::lessThan(place, Vec2(0))) || glm::any(glm::greaterThan(place, Vec2(1)))) return {};
  return place;
}

// Events ----------------------------------------------------------------------------------------------

void DesktopDevice::LetGo() {
  events_.clear();
  keys_.clear();
  buttons_.clear();
  parked_.reset();
}

void DesktopDevice::Handle(const WindowEvent& event, bool takesKeys) {
  if (event.kind == Kind::FocusLost) return LetGo();
  if (!isScripted_ && (takesKeys || event.kind != Kind::KeyDown)) events_.push_back(event);
}

bool DesktopDevice::ChangesButtons(const WindowEvent& event) const {
  if (event.kind == Kind::KeyDown || event.kind == Kind::KeyUp)
    return IsDown(event.text) == (event.kind == Kind::KeyUp);
  return event.kind == Kind::MouseDown || event.kind == Kind::MouseUp;
}

void DesktopDevice::TakeEvents() {
  for (bool hasMoved = false; !events_.empty(); events_.pop_front()) {
    const WindowEvent& event = events_.front();
    const bool isChange = ChangesButtons(event);
    if (isChange && hasMoved) return;
    Apply(event);
    if (isChange) return events_.pop_front();
    hasMoved |= event.kind == Kind::MouseMoved;
  }
}

void DesktopDevice::Apply(const WindowEvent& event) {
  switch (event.kind) {
    case Kind::MouseMoved:
      if (IsLooking())
        Turn(event.movement);
      else if (IsTwisting())
        Twist(Vec3(event.movement.y, -event.movement.x, 0) * kTwistPerPixel);
      else
        mouse_ = event.point;
      break;
    case Kind::MouseDown:
      buttons_.insert(event.button);
      break;
    case Kind::MouseUp:
      buttons_.erase(event.button);
      break;
    case Kind::Wheel:
      wheel_ += event.movement;
      break;
    case Kind::KeyDown:
      if (keys_.insert(event.text).second) OnKeyDown(event.text);
      break;
    case Kind::KeyUp:
      keys_.erase(event.text);
      break;
    default:
      break;
  }
}

void DesktopDevice::OnKeyDown(std::string_view key) {
  if (key == "L") raisesOtherHand_ = !raisesOtherHand_;
  if (key == "Space") Park();
  if (key != "Home") return;
  angles_ = Vec2(0);
  speed_ = Vec3(0);
  twist_ = kNoRotation;
  SetHead({{0, kEyeHeight, 0}, kNoRotation});
  placement_ = Placement::Entry;
}

// Leaves the hand in use as it is, with what it holds; the second time, lets that one go.
void DesktopDevice::Park() {
  if (parked_) return parked_.reset();
  const ControllerState& state = Controller(hand_);
  const Pose& head = Head().pose;
  const Quat toHead = glm::inverse(head.rotation);
  parked_ = {hand_, {toHead * (state.grip.pose.position - head.position), toHead * state.grip.pose.rotation}, state};
  parked_->state.scroll = Vec2(0);
  buttons_.erase(WindowEvent::kLeft);
  keys_ = {"Space"};
  isPressing_ = false;
  twist_ = kNoRotation;
}

bool DesktopDevice::IsPressing() const {
  return IsDown(WindowEvent::kLeft) || IsDown("G");
}

bool DesktopDevice::HoldsAnyButton() const {
  constexpr std::string_view kOthers[] = {"M", "R", "X", "Left", "Right", "Up", "Down"};
  return IsPressing() || std::ranges::any_of(kOthers, [&](auto key) { return IsDown(key); });
}

// A press stays with the hand it began on, up to and including the frame of its release.
void DesktopDevice::ChooseHand() {
  if (HoldsAnyButton() || isPressing_) return;
  const bool wantsLeft = IsDown("Left Ctrl") || IsDown("Right Ctrl");
  hand_ = parked_ ? Other(parked_->hand) : wantsLeft ? Hand::Left : Hand::Right;
}

// Head and hands --------------------------------------------------------------------------------------

void DesktopDevice::Update() {
  Move(std::min(Clock::RealStep(), 0.1f));  // a pause must not carry the person elsewhere
}

void DesktopDevice::Move(float seconds) {
  if (isScripted_) return;
  TakeEvents();
  ChooseHand();
  Walk(seconds);
  if (const float roll = Axis("Z", "C"); roll != 0) Twist({0, 0, roll * kRollSpeed * seconds});
  MoveHandInUse();
  PressButtons();
  MoveOtherHand();
  if (IsDown("Tab")) Edit(Hand::Left).trigger = 1;
  if (IsDown("Escape")) Edit(Hand::Left).menuButton = true;
  if (isPressing_ && !IsPressing()) twist_ = kNoRotation;
  isPressing_ = IsPressing();
  wheel_ = Vec2(0);
}

void DesktopDevice::Turn(Vec2 pixels) {
  angles_.x = glm::clamp(angles_.x - pixels.y * kDegreesPerPixel, -kSteepest, kSteepest);
  angles_.y = std::remainder(angles_.y + pixels.x * kDegreesPerPixel, 360.0f);
}

void DesktopDevice::Twist(Vec3 degrees) {
  twist_ = Normalized(FromAngles(degrees) * twist_);
}

void DesktopDevice::Walk(float seconds) {
  Vec3 wanted = Normalized(Vec3(Axis("D", "A"), Axis("E", "Q"), Axis("W", "S"))) * kWalkSpeed;
  if (IsDown("Left Shift") || IsDown("Right Shift")) wanted *= kRunFactor;
  speed_ = glm::mix(wanted, speed_, std::exp(-seconds / kSpeedUpTime));
  const Vec3 way = FromAngles({0, angles_.y, 0}) * speed_ * seconds;
  Vec3 eyes = Head().pose.position + way * Vec3(1, 0, 1);
  eyes.y = way.y > 0 ? Rise(eyes.y, way.y) : Sink(eyes.y, way.y);
  SetHead({eyes, FromAngles({angles_, 0})});
}

// Out of a crouch first, then off the floor with the feet. Return the height of the eyes above the feet.
float DesktopDevice::Rise(float eyes, float way) {
  const float standing = std::max(eyes, std::min(eyes + way, kEyeHeight));
  XrOrigin::LiftUser(eyes + way - standing);
  return standing;
}

// Down to the floor first, then into a crouch.
float DesktopDevice::Sink(float eyes, float way) {
  return std::max(eyes + way - XrOrigin::LiftUser(way), kLowestEyes);
}

Ray DesktopDevice::MouseRay() const {
  const Pose& head = Head().pose;
  const Vec2 slopes = (mouse_ * 2.0f - 1.0f) * Vec2(viewSlope_ * aspect_, viewSlope_);
  return {head.position, head.rotation * glm::normalize(Vec3(slopes, 1))};
}

void DesktopDevice::MoveHandInUse() {
  const Ray seen = MouseRay();
  const Vec3 shoulder = ShoulderOf(Head().pose, hand_);
  if (!isPressing_) isTracing_ = false;
  const bool aimsFreely = !isPressing_ || isTracing_;
  if (aimsFreely) AimFreely(seen, shoulder);
  const Vec3 from = pointsFromEye_ ? seen.At(-behindEye_) : shoulder;
  if (!aimsFreely) AimHeld(seen, from);
  const Quat rotation = LookRotation(target_ - from, Head().pose.rotation * kUp) * twist_;
  SetHand(hand_, {target_ - rotation * kForward * rayLength_, rotation});
}

// At the spot under the mouse. The hand sees it from lower down: where something else is in its way there, it points
// from behind the eye, so that a click never reaches what the mouse isn't on. Nor does it reach what is too near to be
// drawn, or behind the eye: the roof of a hall on a table top may be there.
void DesktopDevice::AimFreely(const Ray& seen, Vec3 shoulder) {
  const float nearest = kNearestDrawn / glm::dot(Head().pose.rotation * kForward, seen.direction);
  const Vec3 start = seen.At(nearest);
  sight_ = Measure({start, seen.direction});
  sight_.distance += nearest;
  const bool seesSomething = std::isfinite(sight_.distance);
  target_ = seen.At(seesSomething ? sight_.distance : kFreeDistance);
  const float way = glm::distance(shoulder, target_);
  pointsFromEye_ = way < kNearestTarget || sight_.distance < kNearestHeld ||
                   Measure({shoulder, Normalized(target_ - shoulder)}).distance <
                       (seesSomething ? way - kTolerance : sight_.distance);
  if (pointsFromEye_)
    behindEye_ = std::min(kBehindEye + nearest, Measure({start, -seen.direction}).distance / 2) - nearest;
  targetDistance_ = pointsFromEye_ ? glm::distance(seen.At(-behindEye_), target_) : way;
  rayLength_ = IsDown("F") && seesSomething ? kTouch : targetDistance_;
}

// What the hand holds keeps its distance and so stays under the mouse; the wheel pushes and pulls it. On a panel's
// controls the target slides along the panel instead.
void DesktopDevice::AimHeld(const Ray& seen, Vec3 from) {
  if (const std::optional<float> onPanel = sight_.surface ? sight_.surface(seen) : std::nullopt) {
    target_ = seen.At(*onPanel);
    rayLength_ = targetDistance_ = glm::distance(from, target_);
    return;
  }
  if (wheel_.y != 0)
    targetDistance_ = glm::clamp(targetDistance_ * std::pow(kPushPerLine, wheel_.y), kNearestHeld, kFurthestHeld);
  target_ = PointAtDistance(seen, from, targetDistance_);
}

void DesktopDevice::MoveOtherHand() {
  const Hand hand = Other(hand_);
  const Pose& head = Head().pose;
  if (parked_) {
    Edit(hand) = parked_->state;
    return SetHand(hand,
                   {head.position + head.rotation * parked_->pose.position, head.rotation * parked_->pose.rotation});
  }
  Edit(hand) = {.isTracked = true, .isPointing = false};
  SetHand(hand, raisesOtherHand_ ? RaisedPose(head, hand) : Pose{ShoulderOf(head, hand), head.rotation});
}

void DesktopDevice::PressButtons() {
  ControllerState& state = Edit(hand_);
  state.isPointing = true;
  state.trigger = IsDown(WindowEvent::kLeft) ? 1.0f : 0.0f;
  state.squeeze = IsDown("G") ? 1.0f : 0.0f;
  state.thumbstick = Vec2(Normalized(Vec3(Axis("Right", "Left"), Axis("Up", "Down"), 0)));
  state.thumbstickClick = IsDown("X");
  state.thumbstickTouch = state.thumbstickClick || state.thumbstick != Vec2(0);
  state.menuButton = IsDown("M");
  state.rotateButton = IsDown("R");
  state.scroll = isPressing_ ? Vec2(0) : wheel_;
}

}  // namespace engine
