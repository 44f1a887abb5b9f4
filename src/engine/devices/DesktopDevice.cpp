#include "engine/devices/DesktopDevice.h"

#include "engine/math/Math.h"

namespace engine {
namespace {

constexpr float kDegreesPerPixel = 0.15f;
constexpr float kWalkSpeed = 1.8f;  // metres a second
constexpr float kRunFactor = 3;
constexpr float kSpeedUpTime = 0.12f;
constexpr float kHandDistance = 5;   // of what the hand points at, where nothing is there
constexpr float kRestingAngle = 50;  // degrees down: the hand that isn't used points at nothing of interest

constexpr float kBehindEye = 0.2f;
constexpr float kTolerance = 0.02f;
constexpr float kNothing = std::numeric_limits<float>::infinity();

// From the head: what hangs at a hand shows in the window's lower corner, the hand itself stays out of the way.
Vec3 HandPlace(Hand hand) {
  return {hand == Hand::Left ? -0.25f : 0.25f, -0.31f, 0.4f};
}

Quat FromAngles(Vec2 angles) {
  return glm::angleAxis(glm::radians(angles.y), kUp) * glm::angleAxis(glm::radians(angles.x), kRight);
}

}  // namespace

void DesktopDevice::SetView(float fieldOfView, float aspect) {
  viewSlope_ = std::tan(glm::radians(fieldOfView) / 2);
  aspect_ = aspect;
}

void DesktopDevice::SetScripted(bool isScripted) {
  isScripted_ = isScripted;
  LetGo();
}

void DesktopDevice::LetGo() {
  keys_.clear();
  newKeys_.clear();
  buttons_.clear();
  newButtons_.clear();
}

void DesktopDevice::Handle(const WindowEvent& event, bool takesKeys) {
  if (isScripted_) return;
  ChooseHand();  // several events may come between two frames
  switch (event.kind) {
    case WindowEvent::Kind::MouseMoved:
      if (IsLooking())
        Turn(event.movement);
      else
        mouse_ = event.point;
      break;
    case WindowEvent::Kind::MouseDown:
      buttons_.insert(event.button);
      newButtons_.insert(event.button);
      break;
    case WindowEvent::Kind::MouseUp:
      buttons_.erase(event.button);
      break;
    case WindowEvent::Kind::Wheel:
      wheel_ += event.movement;
      break;
    case WindowEvent::Kind::KeyDown:
      if (!takesKeys) break;
      keys_.insert(event.text);
      newKeys_.insert(event.text);
      break;
    case WindowEvent::Kind::KeyUp:
      keys_.erase(event.text);
      break;
    case WindowEvent::Kind::FocusLost:
      LetGo();
      break;
    default:
      break;
  }
}

bool DesktopDevice::IsPressing() const {
  return IsDown(WindowEvent::kLeft) || IsDown(WindowEvent::kMiddle) || IsDown("G");
}

bool DesktopDevice::HoldsAnyButton() const {
  constexpr std::string_view kOthers[] = {"M", "R", "X", "Left", "Right", "Up", "Down"};
  return IsPressing() || std::any_of(std::begin(kOthers), std::end(kOthers), [&](auto key) { return IsDown(key); });
}

// A press stays with the hand it began on.
void DesktopDevice::ChooseHand() {
  if (HoldsAnyButton()) return;
  hand_ = IsDown("Left Ctrl") || IsDown("Right Ctrl") ? Hand::Left : Hand::Right;
}

void DesktopDevice::Turn(Vec2 pixels) {
  angles_.x = glm::clamp(angles_.x - pixels.y * kDegreesPerPixel, -89.0f, 89.0f);
  angles_.y = std::remainder(angles_.y + pixels.x * kDegreesPerPixel, 360.0f);
}

void DesktopDevice::Update() {
  auto now = std::chrono::steady_clock::now();
  float seconds = std::chrono::duration<float>(now - last_).count();
  last_ = now;
  Move(std::min(seconds, 0.1f));  // after a pause nobody wants to find himself elsewhere
}

void DesktopDevice::Move(float seconds) {
  if (isScripted_) return;
  ChooseHand();
  Walk(seconds);
  Aim();
  PressButtons();
  isPressing_ = IsPressing();
  newKeys_.clear();
  newButtons_.clear();
}

void DesktopDevice::Walk(float seconds) {
  auto axis = [&](const char* forth, const char* back) { return float(IsDown(forth)) - float(IsDown(back)); };
  Vec3 wanted{axis("D", "A"), axis("E", "Q"), axis("W", "S")};
  if (wanted != Vec3(0)) wanted = glm::normalize(wanted) * kWalkSpeed;
  if (IsDown("Left Shift") || IsDown("Right Shift")) wanted *= kRunFactor;
  speed_ = glm::mix(wanted, speed_, std::exp(-seconds / kSpeedUpTime));
  Vec3 step = FromAngles({0, angles_.y}) * speed_ * seconds;
  SetHead({Head().pose.position + step, FromAngles(angles_)});
}

void DesktopDevice::Aim() {
  const Pose& head = Head().pose;
  const Quat body = FromAngles({0, angles_.y});
  for (Hand hand : kHands) {
    const Vec3 place = head.position + body * HandPlace(hand);
    SetHand(hand, hand == hand_ ? PointFrom(place) : Pose{place, body * FromAngles({kRestingAngle, 0})});
  }
}

// At the spot under the mouse, also while the head turns. The hand sees it from lower down: where something else is in
// its way there, it points from behind the eye, so that a click never reaches what the mouse isn't on.
Pose DesktopDevice::PointFrom(Vec3 place) {
  const Pose& head = Head().pose;
  const Vec2 slopes = (mouse_ * 2.0f - 1.0f) * Vec2(viewSlope_ * aspect_, viewSlope_);
  const Ray seen{head.position, head.rotation * glm::normalize(Vec3(slopes, 1))};
  const float distance = measure_ ? measure_(seen) : kNothing;
  const Vec3 way = seen.At(distance == kNothing ? kHandDistance : std::max(distance, 0.5f)) - place;
  if (!isPressing_) {  // what is held would jump
    const float free = distance == kNothing ? kNothing : glm::length(way) - kTolerance;
    pointsFromEye_ = measure_ && measure_({place, glm::normalize(way)}) < free;
  }
  if (pointsFromEye_) return {seen.At(-kBehindEye), LookRotation(seen.direction)};
  return {place, LookRotation(way)};
}

void DesktopDevice::PressButtons() {
  for (Hand hand : kHands) {
    ControllerState& state = Edit(hand);
    bool isUsed = hand == hand_;
    auto key = [&](const char* name) { return isUsed && IsDown(name); };
    state.trigger = isUsed && IsDown(WindowEvent::kLeft) ? 1.0f : 0.0f;
    state.squeeze = (isUsed && IsDown(WindowEvent::kMiddle)) || key("G") ? 1.0f : 0.0f;
    state.thumbstick = {float(key("Right")) - float(key("Left")), float(key("Up")) - float(key("Down"))};
    if (state.thumbstick.x != 0 && state.thumbstick.y != 0) state.thumbstick = glm::normalize(state.thumbstick);
    state.thumbstickClick = key("X");
    state.thumbstickTouch = state.thumbstickClick || state.thumbstick != Vec2(0);
    state.menuButton = key("M");
    state.rotateButton = key("R");
    state.scroll = isUsed ? wheel_ : Vec2(0);
  }
  wheel_ = Vec2(0);
}

}  // namespace engine
