/*
 * Drives buttons, thumbsticks and tracking through the rig and checks what the gesture handlers
 * and their manager make of them. A test usually subscribes a listener or a tool, lets the driver
 * act and run frames, then takes the recorded names and compares them in order. The cases cover
 * presses that are cut short, input that is switched off or blocked, tools that take a button
 * over, and the modes in which the thumbstick zooms, follows or moves the person. Handlers and
 * manager share state, so a test that switches something off switches it on again before it goes
 * on.
 */
#include "input/IOverlayMenu.h"
#include "input/pointer/GazeRayHandler.h"
#include "Rig.h"
#include "shell/ApplicationManager.h"

using namespace brindlow;
using engine::Hand;
using engine::Vec2;
using testing::ElementsAre;
using testing::IsEmpty;
using Button = engine::Driver::Button;

namespace {

// Adds nothing to the interface: the tests raise its event themselves, as a menu would on opening
// and closing.
struct OverlayMenu : IOverlayMenu {};

// Writes down everything a controller tells.
class Listener : public engine::Object {
 public:
  // All subscriptions write into one list, so the order of different events can be checked as well
  // as their number.
  Listener(GestureHandler& hand, GestureManager& manager) {
    Note(hand.TriggerPressed, "TriggerPressed");
    Note(hand.TriggerReleased, "TriggerReleased");
    Note(hand.GripPressed, "GripPressed");
    Note(hand.GripReleased, "GripReleased");
    Note(hand.TouchPressed, "TouchPressed");
    Note(hand.TouchReleased, "TouchReleased");
    Note(hand.TouchStarted, "TouchStarted");
    Note(hand.TouchStopped, "TouchStopped");
    Note(hand.MenuPressed, "MenuPressed");
    Note(hand.RotatePressed, "RotatePressed");
    NoteState(hand.TriggerStateChanged, "trigger");
    NoteState(hand.GripStateChanged, "grip");
    manager.PointerTriggerStateChanged.Add(this, [this](bool down, ControllerPriority priority) {
      notes_.push_back(fmt::format("pointer trigger {} {}", down, engine::EnumText(priority)));
    });
  }
  // Empties the list while returning it, so the next check sees just what was told since this one.
  std::vector<std::string> Take() { return std::exchange(notes_, {}); }

 private:
  template <class Event>
  void Note(Event& event, const char* name) {
    event.Add(this, [this, name] { notes_.emplace_back(name); });
  }
  void NoteState(engine::Event<bool>& event, const char* name) {
    event.Add(this, [this, name](bool down) { notes_.push_back(fmt::format("{} {}", name, down)); });
  }
  std::vector<std::string> notes_;
};

// Writes its name into a list shared with other tools, which shows who was called and in which
// order.
class Tool : public engine::Object {
 public:
  Tool(std::string name, std::vector<std::string>& calls) : name_(std::move(name)), calls_(calls) {}
  void Press() { calls_.push_back(name_); }

 private:
  std::string name_;
  std::vector<std::string>& calls_;
};

class GesturesTest : public RigTest {
 protected:
  void Press(Hand hand) { driver->Press(Button::Trigger, hand); }
  // Returns what the handler reports after the push, which can differ from what was pushed: small
  // values and an open menu turn it into zero.
  Vec2 Push(Vec2 value, Hand hand = Hand::Right) {
    driver->PushThumbstick(value, hand);
    return Gestures(hand).TouchPadValue();
  }
};

}  // namespace

TEST_F(GesturesTest, EachPressIsToldOnceAndEndsWhateverHappens) {
  Listener right(Gestures(Hand::Right), Manager());
  // The order matters: the state change comes first, then the manager's event, then the press or
  // release itself.
  const std::vector<std::string> pressed = {"trigger true", "pointer trigger true Primary", "TriggerPressed"};
  const std::vector<std::string> released = {"trigger false", "pointer trigger false Primary", "TriggerReleased"};
  struct Case {
    const char* end;
    // The first ends a press that is under way, the second brings back normal input for the next
    // case.
    std::function<void()> lose, regain;
  };
  const Case cases[] = {
      {"let go", [&] { driver->Release(Button::Trigger); }, [] {}},
      {"controller lost", [&] { driver->LoseController(Hand::Right); }, [&] { driver->FindController(Hand::Right); }},
      {"headset taken off", [&] { driver->TakeOff(); }, [&] { driver->PutOn(); }},
      {"a load began",
       [&] {
         // Input goes off while the trigger is down. The release must still be told, and just
         // once, or a tool would go on as if the trigger were held.
         Manager().SetActive(false);
         driver->Release(Button::Trigger);
       },
       [&] { Manager().SetActive(true); }},
      {"a tool blocked the trigger",
       [&] {
         Gestures(Hand::Right).SetBlockTrigger(true);
         driver->Release(Button::Trigger);
       },
       [&] { Gestures(Hand::Right).SetBlockTrigger(false); }},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.end);
    driver->Hold(Button::Trigger);
    driver->RunFrames(3);
    EXPECT_EQ(right.Take(), pressed);
    EXPECT_TRUE(Gestures(Hand::Right).TriggerHeld());
    each.lose();
    driver->RunFrames(2);
    EXPECT_EQ(right.Take(), released);
    EXPECT_FALSE(Gestures(Hand::Right).TriggerHeld());
    // After a lost controller or a headset taken off, the trigger is still down in the simulation.
    // It is let go before input returns, which must then stay silent.
    driver->Release(Button::Trigger);
    each.regain();
    driver->RunFrames(2);
    EXPECT_THAT(right.Take(), IsEmpty());
  }
}

TEST_F(GesturesTest, EveryButtonHasItsEvents) {
  Listener right(Gestures(Hand::Right), Manager());
  driver->Press(Button::Grip);
  EXPECT_THAT(right.Take(), ElementsAre("grip true", "GripPressed", "grip false", "GripReleased"));
  driver->Hold(Button::Grip);
  // The grip was pressed while input was on, so its release is told although input is off by then.
  Manager().SetActive(false);
  driver->Release(Button::Grip);
  EXPECT_THAT(right.Take(), ElementsAre("grip true", "GripPressed", "grip false", "GripReleased"));
  Manager().SetActive(true);
  driver->Press(Button::Menu);
  driver->Press(Button::Rotate);
  EXPECT_THAT(right.Take(), ElementsAre("MenuPressed", "RotatePressed"));
  // Touch is set on the device directly, next to the click that the driver makes. The click is
  // told before the touch, and its end before the touch's end.
  Device().Edit(Hand::Right).thumbstickTouch = true;
  driver->Press(Button::Thumbstick);
  Device().Edit(Hand::Right).thumbstickTouch = false;
  driver->RunFrames(1);
  EXPECT_THAT(right.Take(), ElementsAre("TouchPressed", "TouchStarted", "TouchReleased", "TouchStopped"));
}

TEST_F(GesturesTest, InputThatIsSwitchedOffReachesNobodyButTheMenuHand) {
  Listener right(Gestures(Hand::Right), Manager()), left(Gestures(Hand::Left), Manager());
  // With input off, the left hand still tells its trigger press, but neither the state changes nor
  // the release.
  Manager().SetActive(false);
  Press(Hand::Right);
  driver->Press(Button::Grip);
  EXPECT_THAT(right.Take(), IsEmpty());
  Press(Hand::Left);
  EXPECT_THAT(left.Take(), ElementsAre("TriggerPressed"));
  // A ray over UI that works without gestures lets the right hand press despite the manager being
  // off.
  Controller(Hand::Right).GazeRayHandler()->SetIsHoveredOverInactiveGestureUIOverride(true);
  EXPECT_TRUE(Gestures(Hand::Right).CanPerformTriggerPress());

  Manager().SetActive(true);
  Gestures(Hand::Right).SetBlockTrigger(true);
  driver->Hold(Button::Trigger);
  EXPECT_THAT(right.Take(), IsEmpty());
  // A block silences the events, but the handler still knows that the trigger is down.
  EXPECT_TRUE(Gestures(Hand::Right).TriggerHeld());
}

TEST_F(GesturesTest, AnOpenOverlayMenuStopsToolsAndMovement) {
  OverlayMenu menu;
  Manager().LinkOverlayMenuManager(&menu);
  int moves = 0, menuPresses = 0;
  // Adds one for a value other than zero, so reports of a resting stick don't count as movement.
  Gestures(Hand::Right).TouchValueChanged.Add(rig, [&](Vec2 value) { moves += value != Vec2(0); });
  Gestures(Hand::Right).MenuPressed.Add(rig, [&] { ++menuPresses; });
  Manager().SetNavigationMode(true);
  menu.OverlayMenuActiveStateChanged(true);
  EXPECT_FALSE(Manager().IsInNavigationMode());
  EXPECT_EQ(Push({0, 1}), Vec2(0));
  EXPECT_EQ(moves, 0);
  menu.OverlayMenuActiveStateChanged(false);
  // Closing the menu raises the menu press by itself, without a button, and that is what starts
  // navigation again.
  EXPECT_EQ(menuPresses, 1) << "moving about begins again";
  EXPECT_EQ(Push({0, 0.9f}), Vec2(0, 0.9f));

  // Zooming shows once the stick is pushed, and opening the menu has to end it as well.
  Manager().StartZoomGesture(nullptr);
  Push({0, 1});
  EXPECT_TRUE(Manager().IsZooming());
  menu.OverlayMenuActiveStateChanged(true);
  driver->RunFrames(1);
  EXPECT_FALSE(Manager().IsZooming());
}

TEST_F(GesturesTest, ToolsTakeAButtonOverAndGiveItBackInAnyOrder) {
  std::vector<std::string> calls;
  const auto take = [&] {
    Press(Hand::Right);
    return std::exchange(calls, {});
  };
  GestureHandler& right = Gestures(Hand::Right);
  Tool first("first", calls), second("second", calls), a("a", calls), b("b", calls);
  right.TriggerPressed.Add(&first, &Tool::Press);
  right.TriggerPressed.Add(&second, &Tool::Press);
  // Both rounds stack b on a. The first gives b back, so a takes over again. The second gives a
  // back from underneath, and b keeps the button. Either way the original listeners return, in
  // their old order, after both are gone.
  for (const bool lastFirst : {true, false}) {
    right.ReplaceTriggerPressed(&a, &Tool::Press);
    EXPECT_THAT(take(), ElementsAre("a"));
    right.ReplaceTriggerPressed(&b, &Tool::Press);
    EXPECT_THAT(take(), ElementsAre("b"));
    right.RestoreTriggerPressed(lastFirst ? &b : &a, &Tool::Press);
    EXPECT_THAT(take(), ElementsAre(lastFirst ? "a" : "b"));
    right.RestoreTriggerPressed(lastFirst ? &a : &b, &Tool::Press);
    EXPECT_THAT(take(), ElementsAre("first", "second"));
  }
  {
    // Destroyed at the end of the block without giving the button back. The button returns to its
    // listeners anyway, but without the second one, which left while the tool had it.
    Tool gone("gone", calls);
    right.ReplaceTriggerPressed(&gone, &Tool::Press);
    right.TriggerPressed.Remove(&second, &Tool::Press);
  }
  EXPECT_THAT(take(), ElementsAre("first")) << "who left meanwhile stays away";
}

TEST_F(GesturesTest, BothGripsTogetherAreAGestureOfTheirOwn) {
  Listener left(Gestures(Hand::Left), Manager());
  int doubled = 0;
  Gestures(Hand::Left).DoubleGripPressed.Add(rig, [&] { ++doubled; });
  driver->Hold(Button::Grip, Hand::Left);
  driver->Hold(Button::Grip, Hand::Right);
  // Long enough for the handler to decide between one grip and two. With both held, the left hand
  // tells its state and the double grip, but no press of its own.
  driver->Wait(0.3f);
  EXPECT_EQ(doubled, 1);
  EXPECT_THAT(left.Take(), ElementsAre("grip true"));
  driver->Release(Button::Grip, Hand::Left);
  driver->Release(Button::Grip, Hand::Right);
  // Drops the notes about the releases, so that the next check starts with the single grip.
  left.Take();
  driver->Hold(Button::Grip, Hand::Left);
  driver->Wait(0.3f);
  EXPECT_THAT(left.Take(), ElementsAre("grip true", "GripPressed"));
}

TEST_F(GesturesTest, SmallPushesOfThePointerHandDontCount) {
  // The right hand's limit lies between 0.09 and 0.1 on both axes. The left hand passes the
  // smaller push through.
  EXPECT_EQ(Push({0.1f, 0.1f}), Vec2(0.1f));
  EXPECT_EQ(Push({0.09f, 0.09f}), Vec2(0));
  EXPECT_EQ(Push({0.09f, 0.09f}, Hand::Left), Vec2(0.09f));
}

TEST_F(GesturesTest, AClickOnTheMenuHandGoesByWhereTheStickIs) {
  std::vector<std::string> calls;
  Gestures(Hand::Right).RotatePressed.Add(rig, [&] { calls.emplace_back("right"); });
  Gestures(Hand::Left).RotatePressed.Add(rig, [&] { calls.emplace_back("left"); });
  // Pushes the left stick and clicks it there, then returns who was told. A push to the right
  // reaches the right hand's event although the left hand clicked.
  const auto click = [&](Vec2 push) {
    Push(push, Hand::Left);
    driver->Press(Button::Thumbstick, Hand::Left);
    return std::exchange(calls, {});
  };
  EXPECT_THAT(click({-1, 0}), ElementsAre("left"));
  EXPECT_THAT(click({1, 0}), ElementsAre("right"));
  EXPECT_THAT(click({0, 1}), ElementsAre("right")) << "nobody wants clicks upwards";
  // Having a listener for upward clicks changes where they go: without one, the same click turned
  // right.
  Tool tool("up", calls);
  Gestures(Hand::Left).TouchUpPressed.Add(&tool, &Tool::Press);
  EXPECT_THAT(click({0, 1}), ElementsAre("up"));
}

TEST_F(GesturesTest, OneOwnerSteersTheModelWithTheThumbstick) {
  int overridden = 0;
  Manager().NavigationOverridden.Add(rig, [&] { ++overridden; });
  Manager().SetNavigationMode(true);
  Push({0, 1});
  EXPECT_TRUE(Manager().IsNavigating());
  // Two different components serve as owners, to see who may start a gesture.
  engine::Component *a = Manager().Owner().Get<GazeManager>(), *b = &Manager();
  Manager().StartZoomGesture(a);
  // Taking the stick away from navigation is announced, once.
  EXPECT_EQ(overridden, 1);
  Push({0, -0.5f});
  EXPECT_TRUE(Manager().IsZooming());
  EXPECT_FLOAT_EQ(Manager().GestureValue(), -0.5f);
  // Refused because another owner still has the gesture. After EndGesture the same call succeeds.
  EXPECT_FALSE(Manager().StartFollowGesture(b));
  Push({0, 0});
  EXPECT_FALSE(Manager().IsZooming());
  Manager().EndGesture();
  EXPECT_TRUE(Manager().StartFollowGesture(b));
  Push({0, 1});
  EXPECT_TRUE(Manager().IsFollowing());
  EXPECT_FALSE(Manager().IsFollowZ());
  Manager().SetNavigationEnabled(false);  // as while a panel is carried, which the thumbstick pushes
  EXPECT_FALSE(Manager().IsFollowing());
  // A fresh push must not bring following back while navigation is disabled.
  Push({0, 0.9f});
  EXPECT_FALSE(Manager().IsFollowing());
}
