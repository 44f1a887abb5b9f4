#include "engine/driver/Driver.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/devices/PoseFollower.h"
#include "engine/driver/View.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UserInterface.h"

namespace engine {
namespace {

constexpr int kFramesOfAPress = 2;        // down for two frames, as the shortest press of a finger is
constexpr int kFramesToNotice = 3;        // for what follows the head and hands
constexpr double kSecondsToSettle = 1.5;  // for smoothed pointers
constexpr int kMostRays = 63;

constexpr const char* kPhases[] = {"calls",       "devices", "physics",       "start",  "update",       "routines",
                                   "late update", "layout",  "before render", "render", "end of frame", "clean"};

void DescribeBelow(const SceneObject& object, int level, int depth, std::string& text) {
  text += fmt::format("{:{}}{}", "", level * 2, object.Name());
  std::string separator = "  [";
  for (const Component* component : object.Components()) {
    if (component->Class().Name().empty()) continue;
    text += separator + std::string(component->Class().Name()) + (component->IsEnabled() ? "" : " off");
    separator = ", ";
  }
  text += separator == ", " ? "]" : "";
  text += object.IsActive() ? "\n" : "  (inactive)\n";
  if (depth == 0 && object.ChildCount() > 0)
    text += fmt::format("{:{}}… {} more\n", "", level * 2 + 2, object.ChildCount());
  if (depth == 0) return;
  for (const SceneObject* child : object.Children()) DescribeBelow(*child, level + 1, depth - 1, text);
}

}  // namespace

Driver::Driver(SimulatedDevice& device, std::function<bool()> runFrame)
    : device_(device), runFrame_(std::move(runFrame)) {}

void Driver::SetPictures(std::filesystem::path folder, Int2 size) {
  pictures_ = std::move(folder);
  pictureSize_ = size;
}

// Frames --------------------------------------------------------------------------------------------

void Driver::Frame() {
  if (hasEnded_) throw ProgramEnded("the program has ended");
  TurnHands();
  if (!runFrame_()) hasEnded_ = true;
  const std::span<const double> times = World::Get().PhaseTimes();
  phaseSums_.resize(times.size());
  phaseWorst_.resize(times.size());
  for (size_t i = 0; i < times.size(); i++) {
    phaseSums_[i] += times[i];
    phaseWorst_[i] = std::max(phaseWorst_[i], times[i]);
  }
  frames_++;
}

void Driver::RunFrames(int count) {
  for (int i = 0; i < count; i++) Frame();
}

void Driver::Wait(float seconds) {
  const double end = Clock::Now() + seconds;
  do Frame();
  while (Clock::Now() < end);
}

void Driver::WaitFor(std::string_view what, const std::function<bool()>& condition, float seconds) {
  const Stopwatch watch;
  while (!condition()) {
    if (watch.Seconds() > seconds) Fail(fmt::format("waited {:g} s for {}", seconds, what));
    Frame();
  }
}

bool Driver::IsShown(std::string_view target) const {
  return View::Find(target) != nullptr;
}

void Driver::WaitUntilShown(std::string_view target, float seconds) {
  WaitFor(
      fmt::format("\"{}\" to show", target), [&] { return IsShown(target); }, seconds);
}

void Driver::WaitUntilGone(std::string_view target, float seconds) {
  WaitFor(
      fmt::format("\"{}\" to go", target), [&] { return !IsShown(target); }, seconds);
}

// Looking and pointing --------------------------------------------------------------------------------

SceneObject& Driver::Require(std::string_view target) {
  SceneObject* found = View::Find(target);
  if (!found) Fail(fmt::format("there is no \"{}\"", target));
  return *found;
}

void Driver::Glide(const std::function<void(float)>& move) {
  const double start = Clock::Now();
  for (double part = 0; glide_ > 0 && part < 1; part = (Clock::Now() - start) / glide_) {
    move(glm::smoothstep(0.0f, 1.0f, static_cast<float>(part)));
    Frame();
  }
  move(1);
}

void Driver::LookAt(std::string_view target) {
  LookAt(View::CentreOf(Require(target)));
}

void Driver::LookAt(Vec3 point) {
  const Pose head = device_.Head().pose;
  const Quat wanted = LookRotation(XrOrigin::ToTracking(point) - head.position);
  Glide([&](float part) { device_.SetHead({head.position, glm::slerp(head.rotation, wanted, part)}); });
  RunFrames(kFramesToNotice);
}

void Driver::StandAt(Vec3 feet) {
  const Pose head = device_.Head().pose;
  const Vec3 place = XrOrigin::ToTracking(feet);
  const Vec3 wanted = place + Vec3(0, head.position.y - std::exchange(floor_, place.y), 0);
  Glide([&](float part) { device_.SetHead({glm::mix(head.position, wanted, part), head.rotation}); });
  RunFrames(kFramesToNotice);
}

void Driver::TurnHands() {
  for (Hand hand : kHands) {
    const Aim& aim = aims_[static_cast<int>(hand)];
    std::optional<Vec3> point = aim.point;
    if (aim.target) point = View::CentreOf(*aim.target);
    if (!point) continue;
    const Vec3 place = device_.Controller(hand).grip.pose.position;
    device_.SetHand(hand, {place, LookRotation(XrOrigin::ToTracking(*point) - place)});
  }
}

void Driver::PointAt(Vec3 point, Hand hand) {
  Aim& aim = aims_[static_cast<int>(hand)];
  const Pose held = device_.Controller(hand).grip.pose;
  const Quat wanted = LookRotation(XrOrigin::ToTracking(point) - held.position);
  aim = {};
  Glide([&](float part) { device_.SetHand(hand, {held.position, glm::slerp(held.rotation, wanted, part)}); });
  aim.point = point;
  RunFrames(kFramesToNotice);
}

void Driver::PointAt(std::string_view name, Hand hand) {
  SceneObject& target = Require(name);
  const Ref<SceneObject> kept(&target);
  PointAt(View::CentreOf(target), hand);
  if (!kept) Fail(fmt::format("\"{}\" went away", name));
  aims_[static_cast<int>(hand)] = {.target = kept, .point = {}};
  if (!target.Get<RectTransform>()) return;
  const Stopwatch watch;
  while (!IsPointedAt(target)) {
    if (watch.Seconds() > kSecondsToSettle) Fail(fmt::format("\"{}\" can't be pointed at: {}", name, WhatIsInFront()));
    Frame();
  }
}

bool Driver::IsPointedAt(const SceneObject& target) const {
  for (int ray = 0; ray < kMostRays; ray++)
    if (const SceneObject* hit = UserInterface::Get().Input().Hit(ray).object)
      if (hit->IsSelfOrBelow(&target) || target.IsSelfOrBelow(hit)) return true;
  return false;
}

std::string Driver::WhatIsInFront() const {
  for (int ray = 0; ray < kMostRays; ray++)
    if (const SceneObject* hit = UserInterface::Get().Input().Hit(ray).object)
      return fmt::format("the pointer meets {}", View::PathOf(*hit));
  return "the pointer meets no panel";
}

// Pressing and typing ---------------------------------------------------------------------------------

void Driver::SetButton(Button button, Hand hand, bool isDown) {
  ControllerState& state = device_.Edit(hand);
  switch (button) {
    case Button::Trigger:
      state.trigger = isDown ? 1.0f : 0.0f;
      break;
    case Button::Grip:
      state.squeeze = isDown ? 1.0f : 0.0f;
      break;
    case Button::Menu:
      state.menuButton = isDown;
      break;
    case Button::Rotate:
      state.rotateButton = isDown;
      break;
    case Button::Thumbstick:
      state.thumbstickClick = isDown;
      break;
  }
}

void Driver::Hold(Button button, Hand hand) {
  SetButton(button, hand, true);
  RunFrames(kFramesOfAPress);
}

void Driver::Release(Button button, Hand hand) {
  SetButton(button, hand, false);
  RunFrames(kFramesOfAPress);
}

void Driver::Press(Button button, Hand hand) {
  Hold(button, hand);
  Release(button, hand);
}

void Driver::PushThumbstick(Vec2 value, Hand hand) {
  ControllerState& state = device_.Edit(hand);
  state.thumbstick = value;
  state.thumbstickTouch = value != Vec2(0);
  RunFrames(kFramesOfAPress);
}

void Driver::Click(std::string_view target, Hand hand) {
  PointAt(target, hand);
  Press(Button::Trigger, hand);
}

void Driver::Scroll(Vec2 lines, Hand hand) {
  device_.Edit(hand).scroll = lines;
  Frame();
  device_.Edit(hand).scroll = Vec2(0);
  Frame();
}

void Driver::Type(std::string_view text) {
  if (!UserInterface::Get().Input().WantsText()) Fail("no field is selected to type into");
  UserInterface::Get().Input().Type(text);
  Frame();
}

void Driver::PressKey(std::string_view name) {
  const std::optional<Key> key = ParseEnum<Key>(name);
  if (!key) Fail(fmt::format("there is no key \"{}\"", name));
  UserInterface::Get().Input().Press({.key = *key});
  Frame();
}

void Driver::LoseController(Hand hand) {
  device_.SetTracked(hand, false);
  RunFrames(kFramesToNotice);
}

void Driver::FindController(Hand hand) {
  device_.SetTracked(hand, true);
  RunFrames(kFramesToNotice);
}

void Driver::TakeOff() {
  device_.SetPresence(XrDevice::Presence::Absent);
  RunFrames(kFramesToNotice);
}

void Driver::PutOn() {
  device_.SetPresence(XrDevice::Presence::Focused);
  RunFrames(kFramesToNotice);
}

// Telling ---------------------------------------------------------------------------------------------

std::filesystem::path Driver::TakePicture(std::string_view name) {
  Camera* camera = Camera::Main();
  if (!camera) throw DriverFailure("there is no camera to take a picture with");
  const std::filesystem::path file = pictures_ / (std::string(name) + ".png");
  std::error_code error;
  std::filesystem::create_directories(file.parent_path(), error);
  UserInterface& interface = UserInterface::Get();
  interface.Refresh();  // asks for the glyphs that are missing
  GlyphAtlas::Get().Finish();
  interface.Refresh();
  if (!camera->TakePicture(pictureSize_).SavePng(file))
    throw DriverFailure(fmt::format("{} can't be written", file.string()));
  Log::Info("[Driver] Picture: {}", std::filesystem::absolute(file).string());
  return file;
}

void Driver::Fail(std::string_view reason) {
  std::string text = fmt::format("{}\nOn screen:\n{}", reason, DescribeScreen());
  try {
    text += fmt::format("Picture: {}", std::filesystem::absolute(TakePicture("failure")).string());
  } catch (const DriverFailure& failure) {
    text += fmt::format("No picture: {}", failure.what());
  }
  throw DriverFailure(text);
}

std::string Driver::DescribeScreen() const {
  return View::Describe();
}

std::string Driver::DescribeTree(std::string_view target, int depth) {
  std::string text;
  if (!target.empty()) {
    DescribeBelow(Require(target), 0, depth, text);
    return text;
  }
  for (const Scene* scene : World::Get().Scenes()) {
    text += fmt::format("Scene {}\n", scene->Name());
    for (const SceneObject* root : scene->Roots()) DescribeBelow(*root, 1, depth, text);
  }
  return text;
}

std::string Driver::DescribeTimes() const {
  std::string text = fmt::format("{:<14}{:>9}{:>9}  ms over {} frames\n", "", "mean", "worst", frames_);
  double sum = 0;
  for (size_t i = 0; i < phaseSums_.size(); i++) {
    sum += phaseSums_[i];
    text += fmt::format("{:<14}{:>9.3f}{:>9.3f}\n", kPhases[i], phaseSums_[i] / frames_, phaseWorst_[i]);
  }
  return text + fmt::format("{:<14}{:>9.3f}\n", "all", frames_ ? sum / frames_ : 0);
}

void Driver::ResetTimes() {
  phaseSums_.clear();
  phaseWorst_.clear();
  frames_ = 0;
}

}  // namespace engine
