/*
 * Steers the program by pressing its visible controls, looked up by path. Leave repeats one round
 * until its goal holds: wait until nothing loads, test the goal, press the most promising button.
 * Open uses it to reach the model browser, then searches for a tile and waits for the model. Click
 * is for a control that must come up, and shares with Leave the way of putting covering panels
 * aside. Failures end in the driver's Fail.
 */
#include "Wayfinder.h"

#include <algorithm>
#include "engine/core/Log.h"
#include "engine/core/Workers.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiText.h"
#include "layoutmodel/LayoutState.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "viewer/VRStart.h"

namespace {

// What closes a dialog or page that is in the way, or agrees to leaving. The first that is shown is pressed.
constexpr const char* kDismissals[] = {"OverlayMenu > Prompt/Buttons/Discard",
                                       "OverlayMenu > Card/Buttons/Back",
                                       "OverlayMenu > Bar/Close",
                                       "*Error* > Close",
                                       "*Message* > Close",
                                       "SaveSessionPrompt > No",
                                       "SaveName > Cancel",
                                       "SaveQuestion > Don't save",
                                       "*Question* > Buttons/No",
                                       "ToolPanel > Buttons/Close",  // it can cover the step panel
                                       "GuidePrompt > Buttons/No",
                                       "QuitPanel > Discard",
                                       "QuitPanel > Yes",
                                       "ExitPrompt > Yes",
                                       "ModelBrowser > Caches > Close",
                                       "CacheManager > Head/Close",
                                       "LibraryCredits > Close",
                                       "MixedRealityPage > Done",
                                       "GraphicsPage > Prompt/Buttons/Discard",
                                       "GraphicsPage > Card/Buttons/Back",
                                       "SettingsPanel > Cancel",
                                       "ModelBrowser > ModelOverlay > Close"};
// Tried only when no dismissal is shown, in this order.
constexpr const char* kExits[] = {"ModelBrowser > Home",   "EndPanel > Exit",   "StartPanel > Home",
                                  "StepPanel > Quit",      "MotionPage > Exit", "AnimationPage > Exit",
                                  "LobbyBoard > Head/Back"};
constexpr const char* kExitCells[] = {"ChooseModel", "LeaveLayout", "LeaveSession"};
constexpr float kPatienceForControls = 15;  // seconds without background jobs

// Covers background jobs, the viewer, the layout and progress dialogs, since one may be at work
// while the others are idle.
bool IsBusy() {
  using namespace brindlow;
  const auto isDialog = [](const ProgressPanelViewModel* progress) {  // not the bar of a tile or row
    return progress->Owner().FindChild("Body") && engine::View::IsVisible(progress->Owner());
  };
  return engine::Workers::HasJobs() || (VRStart::Instance && VRStart::Instance->IsLoading()) ||
         LayoutState::Instance().IsLoading() ||
         std::ranges::any_of(engine::World::Get().FindAll<ProgressPanelViewModel>(), isDialog);
}

}  // namespace

void Wayfinder::GoHome() {
  // The button alone isn't enough: a dialog may still lie over the start screen, so no dismissal
  // may be left either.
  Leave("the start screen", [] { return ControlPresser::Find("Work on your own") && !FirstOf(kDismissals); });
}

void Wayfinder::Open(const Destination& destination) {
  if (IsAtHome()) {
    Click("Work on your own");
    driver_.WaitUntilShown("ModelBrowser", kPatience);
  }
  // Leave tests the goal before it presses, so with the browser already open and nothing in front
  // of it, "ModelBrowser > Home" is a sign of arrival and isn't pressed as an exit.
  Leave("the model browser", [&] { return !FirstOf(kDismissals) && ControlPresser::Find("ModelBrowser > Home"); });
  Search(destination);
  Click(fmt::format("Tiles/{}", destination.tile));
  if (destination.experience) Click(fmt::format("ModelOverlay > {}", destination.experience));
  // Remembered because the caller may have chosen real time already, which must then outlast this
  // call.
  const bool wasRealTime = driver_.IsRealTime();
  // The view is a plain char pointer; without the string_view, == would compare addresses instead
  // of text.
  if (std::string_view(destination.view) == "Guides")
    driver_.SetRealTime(true);  // its videos are prepared by threads of their own
  driver_.WaitUntilGone("ModelBrowser", kPatience);
  WaitUntilLoaded();
  driver_.SetRealTime(wasRealTime);
}

// Each round looks the control up anew. It gives up only when the control still exists, can't be
// pressed, and no cover could be put away.
void Wayfinder::Click(const std::string& target) {
  engine::Log::Info("[Wayfinder] {}", target);
  ControlPresser::Control control;
  do {  // again if a list was refreshed, which replaces its rows, or if a panel was in the way
    WaitUntilLoaded();
    // The condition also stores what it finds, so the control is set once the wait succeeds.
    driver_.WaitFor(
        target, [&] { return (control = ControlPresser::Find(target)).Get() != nullptr; }, kPatienceForControls);
    if (presser_.Press(control)) return;
  } while (!control || !PutCoverAway(*control).empty());
  driver_.Fail(target + " is out of reach");
}

// Input still held from earlier commands would otherwise mix with the presses that follow.
void Wayfinder::LetGo() {
  for (const engine::Hand hand : {engine::Hand::Left, engine::Hand::Right}) {
    driver_.FindController(hand);
    driver_.PushThumbstick(engine::Vec2(0), hand);
    for (const Button button : {Button::Trigger, Button::Grip}) driver_.Release(button, hand);
  }
}

void Wayfinder::ToggleMenu() {
  // The point is 50 above the head, so the ray goes almost straight up.
  driver_.PointAt(engine::View::CentreOf(driver_.Require("@head")) + engine::Vec3(0, 50, 0), engine::Hand::Left);
  driver_.Press(Button::Trigger, engine::Hand::Left);
  driver_.Wait(kSecondsToFade);
}

void Wayfinder::WaitUntilLoaded() {
  constexpr int kQuietFrames = 20;
  int quietFrames = 0;
  driver_.WaitFor(
      "loading and saving to end",
      [&] {
        // One busy check sets the count back to 0, so 21 idle checks in a row are needed. After 15
        // idle ones and a busy one, it takes 21 more. This bridges the short gap between one job
        // and the next.
        quietFrames = IsBusy() ? 0 : quietFrames + 1;
        return quietFrames > kQuietFrames;
      },
      kPatience);
}

// The order of the targets is their priority. Gives an empty control if none is found.
ControlPresser::Control Wayfinder::FirstOf(std::span<const char* const> targets) {
  for (const char* target : targets)
    if (const ControlPresser::Control control = ControlPresser::Find(target)) return control;
  return {};
}

// Relies on the slot having a sibling named "Cells". Without a slot, or with no active cell of
// these names, the control is empty.
ControlPresser::Control Wayfinder::ExitCell() {
  const engine::SceneObject* slot = engine::View::Find("Miscellaneous/Slot");
  if (!slot) return {};
  for (const char* name : kExitCells)
    if (engine::SceneObject* cell = slot->Parent()->FindChild("Cells")->FindChild(name); cell && cell->IsActive())
      return ControlPresser::Control(cell);
  return {};
}

void Wayfinder::Leave(std::string_view goal, const std::function<bool()>& hasArrived) {
  constexpr int kMostPresses = 25;
  LetGo();
  driver_.Rest(engine::Hand::Left);
  driver_.Rest(engine::Hand::Right);
  // The comma makes each test of the goal wait for loading first. The limit is checked after the
  // goal, so arriving with the 25th press still counts.
  for (int press = 0; WaitUntilLoaded(), !hasArrived(); ++press) {
    if (press == kMostPresses) driver_.Fail(fmt::format("there is no way to {}", goal));
    // The press itself happens in this argument: without the log line, the loop would do nothing
    // but count.
    engine::Log::Info("[Wayfinder] {}", PressTowardsHome());
  }
}

std::string Wayfinder::PressTowardsHome() {
  if (engine::UiInput::Get().WantsText()) driver_.PressKey("Escape");
  // Dialogs come before exits, as an open one can block the button behind it.
  ControlPresser::Control control = FirstOf(kDismissals);
  if (!control) control = FirstOf(kExits);
  if (!control) control = ExitCell();
  // Noted before the press, which may destroy the control.
  const std::string path = control ? engine::View::PathOf(*control) : "nothing";
  if (presser_.Press(control)) {
    driver_.Wait(kSecondsToFade);
    return path;
  }
  if (control) {
    if (const std::string button = PutCoverAway(*control); !button.empty()) return button + ", to get at " + path;
    for (const char* other : kDismissals)  // one dialog may lie before another
      if (presser_.Press(ControlPresser::Find(other))) return fmt::format("{}, to get at {}", other, path);
    presser_.Press(ControlPresser::Find("Carrying > TitleBar/Lock"));  // such a panel would turn along
  }
  // Nothing could be pressed, so a new direction and the menu may bring an exit within reach for
  // the next round of Leave.
  TurnAside();
  ToggleMenu();
  return "the menu button, for want of " + path;
}

std::string Wayfinder::PutCoverAway(const engine::SceneObject& covered) {
  const engine::Vec3 eyes = driver_.Require("@head").Position();
  // Casts a ray from the eyes to the centre of the covered object; what it hits is taken as the
  // cover.
  const engine::Vec3 sight = engine::Normalized(engine::View::CentreOf(covered) - eyes);
  const engine::SceneObject* panel = engine::UiInput::Get().Cast({.ray = {eyes, sight}}).object;
  // Climbs from the object hit, trying the buttons at each level, and stops at the first ancestor
  // that also holds the covered object, since closing that would take the object away too. If the
  // ray hits nothing, the result is empty.
  for (; panel && !covered.IsSelfOrBelow(panel); panel = panel->Parent())
    for (const char* button : {"TitleBar/Minimise", "Header/Buttons/Close", "Buttons/No", "Buttons/Close"}) {
      const std::string path = engine::View::PathOf(*panel) + "/" + button;
      // The first button found decides: if it can't be pressed, the others aren't tried.
      if (const ControlPresser::Control control = ControlPresser::Find(path))
        return presser_.Press(control) ? path : "";
    }
  return "";
}

void Wayfinder::TurnAside() {
  const engine::SceneObject& head = driver_.Require("@head");
  // Only the heading is kept, so the gaze comes out level: from 30 degrees it turns to 80,
  // whatever the tilt was.
  const engine::Quat facing = engine::FromAngles({0, head.Angles().y + 50, 0});
  driver_.LookAt(head.Position() + facing * engine::Vec3(0, 0, 5));
}

void Wayfinder::Search(const Destination& destination) {
  if (driver_.Require("ModelBrowser > Lead/View/Text").Get<engine::UiText>()->Text() != destination.view) {
    if (!driver_.IsShown("Lead/View/Views")) Click("ModelBrowser > Lead/View");
    Click(fmt::format("Views/{}", destination.view));
  }
  // The state each filter must have, as settings left from earlier use could keep the tile out of
  // the list.
  constexpr std::pair<const char*, bool> kFilters[] = {
      {"By project", false}, {"Cached only", false}, {"Common files", true}, {"Filter", true}};
  for (const auto& [filter, isOn] : kFilters) {
    WaitUntilLoaded();
    const ControlPresser::Control toggle = ControlPresser::Find(fmt::format("ModelBrowser > {}", filter));
    // A press flips a toggle, so only those in the wrong state are pressed. A filter that isn't
    // shown is passed over.
    if (toggle && toggle->Get<engine::Toggle>()->IsOn() != isOn) presser_.Press(toggle);
  }
  Click("ModelBrowser > Search");
  // Selects the text of an earlier search, so that typing replaces it.
  engine::UiInput::Get().Press({.key = engine::Key::A, .control = true});
  driver_.Type(destination.tile);
  driver_.PressKey("Enter");
}
