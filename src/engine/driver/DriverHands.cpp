// What the driver does with head, hands and keys.
#include "engine/core/Clock.h"
#include "engine/devices/XrOrigin.h"
#include "engine/driver/DeskUser.h"
#include "engine/driver/Driver.h"
#include "engine/driver/View.h"
#include "engine/math/Math.h"
#include "engine/ui/InputField.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/SlideControl.h"
#include "engine/ui/UiInput.h"

namespace engine {
namespace {

constexpr int kFramesOfAPress = 2;       // down for two frames, as the shortest press of a finger is
constexpr int kFramesToNotice = 3;       // for what follows the head and hands
constexpr float kSecondsToSettle = 1.5;  // for smoothed pointers
constexpr float kSecondsOfAMove = 0.4f;
constexpr int kMostRays = 63;

// Every ray counts, whichever hand casts it. Kinship is tested both ways: a ray that meets a label
// inside a button counts for the button, and one that meets an enclosing panel counts for the part
// within it.
bool IsPointedAt(const SceneObject& target) {
  for (int ray = 0; ray < kMostRays; ray++)
    if (const SceneObject* hit = UiInput::Get().Hit(ray).object)
      if (hit->IsSelfOrBelow(&target) || target.IsSelfOrBelow(hit)) return true;
  return false;
}

std::string WhatIsInFront() {
  std::string paths;
  for (int ray = 0; ray < kMostRays; ray++)
    if (const SceneObject* hit = UiInput::Get().Hit(ray).object)
      paths += (paths.empty() ? "" : " and ") + View::PathOf(*hit);
  return "the pointer meets " + (paths.empty() ? "no panel" : paths);
}

}  // namespace

// Looking and pointing --------------------------------------------------------------------------------

void Driver::Glide(float seconds, const std::function<void(float)>& move) {
  // Steps follow real time, so slow frames make fewer and longer steps, not a longer glide. At 0.1
  // s of a 0.4 s glide, part is 0.25 and move gets the eased 0.156. With seconds at 0 the loop is
  // skipped before anything is divided by it.
  const double start = Clock::RealNow();
  for (double part = 0; seconds > 0 && part < 1; part = (Clock::RealNow() - start) / seconds) {
    move(glm::smoothstep(0.0f, 1.0f, static_cast<float>(part)));
    Frame();
  }
  // The loop stops once part reaches 1 without having moved there, so the exact end is set here.
  // No frame has seen it yet: callers run theirs afterwards.
  move(1);
}

void Driver::LookAt(std::string_view target) {
  // The centre is taken once, so the head doesn't follow a target that moves later.
  LookAt(View::CentreOf(Require(target)));
}

void Driver::LookAt(Vec3 point) {
  // Each step turns from this first pose, not from the last step, so the path doesn't depend on
  // how many frames it takes.
  const Pose head = device_.Head().pose;
  const Quat wanted = LookRotation(XrOrigin::ToTracking(point) - head.position);
  Glide(glide_, [&](float part) { TurnHead(glm::slerp(head.rotation, wanted, part)); });
  RunFrames(kFramesToNotice);
}

void Driver::TurnHead(Quat rotation) {
  // A desk user is given only a direction, so any roll in the rotation is lost there. With a
  // headset the position is read afresh and kept.
  if (desk_)
    desk_->LookAlong(rotation * kForward);
  else
    device_.SetHead({device_.Head().pose.position, rotation});
}

void Driver::StandAt(Vec3 feet) {
  const Pose head = device_.Head().pose;
  const Vec3 place = XrOrigin::ToTracking(feet);
  // Keeps the head's height above the floor, and floor_ remembers the new one for the next call. A
  // head at 1.7 over a floor at 0 that goes to a place at 0.5 ends at 0.5 + (1.7 - 0) = 2.2; going
  // back to 0 then gives 0 + (2.2 - 0.5) = 1.7.
  const Vec3 wanted = place + Vec3(0, head.position.y - std::exchange(floor_, place.y), 0);
  Glide(glide_, [&](float part) { device_.SetHead({glm::mix(head.position, wanted, part), head.rotation}); });
  RunFrames(kFramesToNotice);
}

void Driver::TurnHands() {
  for (Hand hand : kHands) {
    const Aim& aim = AimOf(hand);
    std::optional<Vec3> point = aim.point;
    // The offset is kept in the target's own axes, so the same spot stays aimed at while the
    // target moves or turns. If the target is gone and there is no fixed point, the hand is left
    // as it is.
    if (aim.target) point = View::CentreOf(*aim.target) + aim.target->Rotation() * aim.offset;
    if (!point) continue;
    if (desk_) {
      // There is one mouse, so the aim of the hand not in use has no effect meanwhile.
      if (hand == desk_->HandInUse()) desk_->MoveMouse(XrOrigin::ToTracking(*point));
      continue;
    }
    // Only the rotation follows the aim; the hand stays in its place.
    const Vec3 place = PoseOf(hand).position;
    device_.SetHand(hand, {place, LookRotation(XrOrigin::ToTracking(*point) - place)});
  }
}

// What a hand may point at is seen from here.
Vec3 Driver::WhereFrom(Hand hand) const {
  return XrOrigin::ToWorld(desk_ ? device_.Head().pose : PoseOf(hand)).position;
}

void Driver::TurnHandTo(Vec3 point, Hand hand, float seconds) {
  // At a desk the hand itself doesn't glide: the aim is set, and TurnHands makes a mouse position
  // of it. The head turns only if the point is out of view, and does so before the mouse is aimed.
  if (desk_) {
    desk_->Take(hand);
    if (!desk_->Sees(XrOrigin::ToTracking(point))) LookAt(point);
    AimOf(hand) = {.point = point};
    return RunFrames(kFramesToNotice);
  }
  const Pose held = PoseOf(hand);
  const Quat wanted = LookRotation(XrOrigin::ToTracking(point) - held.position);
  // An empty aim makes TurnHands pass over this hand, which would otherwise pull it back to the
  // old aim during the glide. The new aim is set only when the hand has arrived.
  AimOf(hand) = {};
  Glide(seconds, [&](float part) { device_.SetHand(hand, {held.position, glm::slerp(held.rotation, wanted, part)}); });
  AimOf(hand).point = point;
  RunFrames(kFramesToNotice);
}

void Driver::PointAt(Vec3 point, Hand hand) {
  TurnHandTo(point, hand, glide_);
  Wait(kSecondsOfAMove);  // a smoothed pointer catches up
}

void Driver::PointAt(std::string_view name, Hand hand) {
  // Held as a Ref because frames run below, in which the object may be destroyed; hence the
  // repeated checks.
  const Ref<SceneObject> target(&Require(name));
  const Vec3 spot = View::SpotOn(*target, WhereFrom(hand));
  // Turned back into the target's own axes, the reverse of what TurnHands does with it. Taken in
  // world axes, the offset would leave the spot as soon as the target turned.
  const Vec3 offset = glm::inverse(target->Rotation()) * (spot - View::CentreOf(*target));
  TurnHandTo(spot, hand, glide_);
  if (!target) Fail(fmt::format("\"{}\" went away", name));
  // Replaces the fixed point that TurnHandTo has left, so that from now on the hand follows the
  // target.
  AimOf(hand) = {.target = target, .offset = offset};
  if (!target->Get<RectTransform>()) return Wait(kSecondsOfAMove);
  // A target that vanishes ends the wait at once, which also keeps IsPointedAt from being given a
  // null; the check below then reports it as gone rather than as covered.
  if (!Await([&] { return !target || IsPointedAt(*target); }, kSecondsToSettle))
    Fail(fmt::format("\"{}\" can't be pointed at: {}", name, WhatIsInFront()));
  if (!target) Fail(fmt::format("\"{}\" went away", name));
}

// A name is resolved once, to a spot as seen from where the hand is now. The result is a point in
// the world that doesn't follow the object.
Vec3 Driver::PointOf(const Place& place, Hand hand) {
  if (const Vec3* point = std::get_if<Vec3>(&place)) return *point;
  const SceneObject& target = Require(std::get<std::string>(place));
  return View::SpotOn(target, WhereFrom(hand));
}

// Moving the hands ------------------------------------------------------------------------------------

void Driver::MoveHand(Hand hand, const Pose& wanted) {
  RequireHeadset();
  const Pose held = PoseOf(hand);
  AimOf(hand) = {};
  // Takes at least 0.4 s even where glide_ is 0, so the hand passes through the poses in between
  // instead of jumping.
  Glide(std::max(glide_, kSecondsOfAMove), [&](float part) {
    device_.SetHand(hand,
                    {glm::mix(held.position, wanted.position, part), glm::slerp(held.rotation, wanted.rotation, part)});
  });
  Wait(kSecondsOfAMove);
}

void Driver::MoveHandTo(const Place& place, Hand hand) {
  const Vec3 point = PointOf(place, hand);
  MoveHand(hand, {XrOrigin::ToTracking(point), PoseOf(hand).rotation});
}

void Driver::MoveHandBy(Vec3 metres, Hand hand) {
  // The metres run along the world's axes, not the hand's.
  MoveHandTo(XrOrigin::ToWorld(PoseOf(hand)).position + metres, hand);
}

void Driver::Twist(Vec3 degrees, Hand hand) {
  RequireHeadset();
  const Pose held = PoseOf(hand);
  AimOf(hand) = {};
  Glide(std::max(glide_, kSecondsOfAMove), [&](float part) {
    // Scales the angles instead of blending between two rotations, which would take the shorter
    // way round: a twist of 360 degrees begins and ends in the same rotation and would not move at
    // all. Multiplied on the right, the angles turn about the hand's own axes.
    device_.SetHand(hand, {held.position, held.rotation * FromAngles(degrees * part)});
  });
  Wait(kSecondsOfAMove);
}

void Driver::Raise(Hand hand) {
  if (desk_) return desk_->Raise(hand, true);
  // The pose is reckoned from where the head is now, so turn or move the head first.
  MoveHand(hand, SimulatedDevice::RaisedPose(device_.Head().pose, hand));
}

void Driver::Rest(Hand hand) {
  if (desk_) return desk_->Raise(hand, false);
  MoveHand(hand, SimulatedDevice::RestingPose(device_.Head().pose, hand));
}

// Pressing and typing ---------------------------------------------------------------------------------

void Driver::SetButton(Button button, Hand hand, bool isDown) {
  if (desk_) return desk_->SetButton(button, hand, isDown);
  // Only changes the state; the callers run the frames in which the program sees it. So several
  // buttons can change within one frame.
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

// Else the hand and what it has taken hold of would chase each other.
void Driver::StopFollowingParts(Hand hand) {
  const Aim& aim = AimOf(hand);
  // A target with a RectTransform keeps its aim, so a press still lands on it if its panel moves.
  // Other targets and fixed points are dropped, and the hand stays as it is turned.
  if (!aim.target || !aim.target->Get<RectTransform>()) AimOf(hand) = {};
}

void Driver::Hold(Button button, Hand hand) {
  // Drops the aim for panels too, unlike Press: what is held may be dragged, and the hand must not
  // follow it.
  AimOf(hand) = {};
  SetButton(button, hand, true);
  RunFrames(kFramesOfAPress);
}

void Driver::Release(Button button, Hand hand) {
  SetButton(button, hand, false);
  RunFrames(kFramesOfAPress);
}

void Driver::Press(Button button, Hand hand) {
  StopFollowingParts(hand);
  SetButton(button, hand, true);
  RunFrames(kFramesOfAPress);
  // Release runs frames of its own, so two presses in a row are seen as two.
  Release(button, hand);
}

void Driver::HoldBoth(Button button) {
  // No frame runs between the two hands, so both buttons go down in the same one. Hold clears only
  // the right hand's aim, hence this line for the left.
  AimOf(Hand::Left) = {};
  SetButton(button, Hand::Left, true);
  Hold(button, Hand::Right);
}

void Driver::ReleaseBoth(Button button) {
  SetButton(button, Hand::Left, false);
  Release(button, Hand::Right);
}

void Driver::PushThumbstick(Vec2 value, Hand hand) {
  if (desk_) {
    desk_->PushThumbstick(value, hand);
  } else {
    ControllerState& state = device_.Edit(hand);
    // The stick stays pushed until another call; a value of zero lets go of it and ends the touch
    // as well.
    state.thumbstick = value;
    state.thumbstickTouch = value != Vec2(0);
  }
  RunFrames(kFramesOfAPress);
}

void Driver::Click(std::string_view target, Hand hand) {
  // An empty answer means that nothing stands against the click. An object without a Selectable
  // passes, so things other than controls can be clicked too.
  Expect(target, [](SceneObject& object) {
    const auto* control = object.GetInParents<Selectable>();
    return control && !control->IsInteractable() ? "is disabled" : "";
  });
  PointAt(target, hand);
  Press(Button::Trigger, hand);
}

void Driver::Drag(const Place& from, const Place& to, Button button, Hand hand) {
  std::visit([&](const auto& place) { PointAt(place, hand); }, from);
  // Resolved before the button goes down, because holding it may move or change what the end is
  // named after.
  const Vec3 end = PointOf(to, hand);
  Hold(button, hand);
  TurnHandTo(end, hand, std::max(glide_, kSecondsOfAMove));
  // Smoothed pointers lag behind the hand; released at once, the load would be dropped short of
  // the end.
  Wait(kSecondsToSettle);
  Release(button, hand);
}

void Driver::Slide(std::string_view slider, float fraction, Hand hand) {
  const SceneObject& target = Require(slider);
  const SlideControl* control = View::ControlOf<SlideControl>(target);
  if (!control) Fail(fmt::format("\"{}\" is no slider", slider));
  const RectTransform* handle = control->Handle();
  // The handle travels within its parent. Without a handle the control itself serves as the track,
  // and the drag starts from its centre.
  const SceneObject& track = handle ? *handle->Owner().Parent() : control->Owner();
  const auto corners = track.Get<RectTransform>()->WorldCorners();  // from the lower left, clockwise
  // Compares the left side with the bottom; a square counts as lying. On a track 0.04 wide and 0.3
  // high, a fraction of 0.25 gives the end (0.5, 0.25), halfway across.
  const bool isUpright = glm::distance(corners[0], corners[1]) > glm::distance(corners[0], corners[3]);
  const Vec2 end = isUpright ? Vec2(0.5f, fraction) : Vec2(fraction, 0.5f);
  Drag(View::CentreOf(handle ? handle->Owner() : track), View::PointOn(track, end), Button::Trigger, hand);
}

void Driver::Scroll(Vec2 lines, Hand hand) {
  if (desk_) return desk_->TurnWheel(lines);
  device_.Edit(hand).scroll = lines;
  Frame();
  // Left in place, the value would be read as further scrolling in the frames that follow.
  device_.Edit(hand).scroll = Vec2(0);
  Frame();
}

void Driver::ScrollTo(std::string_view name) {
  const SceneObject& target = Require(name);
  auto* list = target.GetInParents<ScrollView>();
  if (!list || !target.Get<RectTransform>()) Fail(fmt::format("\"{}\" is in no list", name));
  // Moves the list directly, without hand or pointer.
  list->BringIntoView(*target.Get<RectTransform>());
  Frame();
}

void Driver::Type(std::string_view text) {
  if (!UiInput::Get().WantsText()) Fail("no field is selected to type into");
  UiInput::Get().Type(text);
  Frame();
}

void Driver::Fill(std::string_view name, std::string_view text) {
  // A Ref, because the click runs frames in which the field may vanish.
  const Ref<InputField> field(View::ControlOf<InputField>(Require(name)));
  if (!field) Fail(fmt::format("\"{}\" is no text field", name));
  // Clicks the field by its own path, since the name may belong to another object from which
  // ControlOf found it.
  Click(View::PathOf(field->Owner()));
  if (!field || !field->IsEditing()) Fail(fmt::format("\"{}\" takes no text", name));
  // Selects and deletes what the field holds, so the text replaces it instead of being added.
  UiInput::Get().Press({.key = Key::A, .control = true});
  UiInput::Get().Press({.key = Key::Backspace});
  Type(text);
}

void Driver::PressKey(std::string_view name) {
  const std::optional<Key> key = ParseEnum<Key>(name);
  if (!key) Fail(fmt::format("there is no key \"{}\"", name));
  // Goes to the UI as a single key press, with or without a desk; HoldKey is for keys that the
  // desk user keeps down.
  UiInput::Get().Press({.key = *key});
  Frame();
}

// At a desk --------------------------------------------------------------------------------------------

void Driver::ProvideDesk(DesktopDevice& desk, std::function<void(const WindowEvent&)> handle) {
  // The desk is captured by reference and the handler by copy, so the desk must outlive this
  // driver's use of it. Nobody sits down until SetAtDesk calls this, and each time makes a new
  // DeskUser.
  sitDown_ = [=, this, &desk] { return std::make_unique<DeskUser>(desk, handle, [this] { Frame(); }); };
}

void Driver::SetAtDesk(bool on) {
  if (on == (desk_ != nullptr)) return;
  if (!sitDown_) Fail("there is no desk beside a headset");
  // Aims taken with a headset would otherwise start to move the mouse, and the other way round.
  for (Hand hand : kHands) AimOf(hand) = {};
  desk_.reset();
  if (on) desk_ = sitDown_();
  RunFrames(kFramesToNotice);
}

void Driver::HoldKey(const std::string& key) {
  if (!desk_) Fail("keys steer the program only after \"desk on\"");
  desk_->SetKey(key, true);
  RunFrames(kFramesOfAPress);
}

void Driver::ReleaseKey(const std::string& key) {
  // Away from the desk there is no key to let go, so this only runs the frames instead of failing
  // as HoldKey does.
  if (desk_) desk_->SetKey(key, false);
  RunFrames(kFramesOfAPress);
}

void Driver::RequireHeadset() {
  if (desk_) Fail("only a person with a headset can do this: see \"desk off\"");
}

// The headset ------------------------------------------------------------------------------------------

void Driver::LoseController(Hand hand) {
  RequireHeadset();
  // Lasts until FindController, however many frames run in between.
  device_.SetTracked(hand, false);
  RunFrames(kFramesToNotice);
}

void Driver::FindController(Hand hand) {
  device_.SetTracked(hand, true);
  RunFrames(kFramesToNotice);
}

void Driver::TakeOff() {
  RequireHeadset();
  device_.SetPresence(XrDevice::Presence::Absent);
  RunFrames(kFramesToNotice);
}

void Driver::PutOn() {
  device_.SetPresence(XrDevice::Presence::Focused);
  RunFrames(kFramesToNotice);
}

}  // namespace engine
