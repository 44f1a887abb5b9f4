/*
 * Plays scripts of pointing, holding buttons and moving the hands in an open layout, then compares
 * where components end up, what the history holds and what state the controllers are in. A grab
 * lasts from the hold to the release, and its record is written only when it ends, so undo is
 * checked both during and after a grab. Many tests repeat their steps for the trigger and the
 * grip, and a pass has to bring the component back before the next one starts. The later tests
 * cover steps, heights above the floor, scaling with two hands, and the marker and tips of the
 * pointer.
 */
#include "../support/SetField.h"
#include "engine/devices/Devices.h"
#include "engine/devices/SimulatedDevice.h"
#include "engine/driver/View.h"
#include "engine/math/Math.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiText.h"
#include "HandEditingTest.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/editing/grab/TransformScaler.h"
#include "layout/editing/menu/MenuRowLayoutManipulate.h"
#include "layout/editing/panels/IncrementalOptionsViewModel.h"
#include "layoutmodel/ProductionLayoutConfiguration.h"
#include "ui/controllers/ControllerOverlayViewModel.h"
#include "ui/space/FollowPointer.h"
#include "ui/tooltips/InvokeTipBehaviour.h"

using namespace brindlow;
using engine::Vec3;

namespace {

class GrabTest : public HandEditingTest {
 protected:
  // The layout on the table is a tenth of its size, so a hand that moves by 0.1 shifts the
  // component by 1 in the layout. The hand also sinks by 0.04, which would be 0.4 there, but the
  // height must stay that of the start. For z = -30 the user stands at -4, one metre before the
  // component at -3.
  void ExpectKeepsToTheTableTop(ComponentInstance& component, Vec3 start, float sunk = 0) {
    // With a value above zero the component starts below the height it should have, and the grab
    // must bring it up to it.
    component.Owner().SetLocalPosition(start - engine::kUp * sunk);
    Controller().TableView(true);
    program.Play(fmt::format(R"(rest right
      wait 1.5
      stand at 0 0 {0}
      look at "<default>/{1}"
      point at "<default>/{1}"
      hold trigger
      move hand by 0.1 -0.04 0
      release trigger)",
                             start.z / 10 - 1, component.Owner().Name()));
    // Compared in local coordinates, as those do not shrink with the table view.
    EXPECT_LT(glm::distance(component.Owner().LocalPosition(), start + Vec3(1, 0, 0)), 0.01f);
  }
};

// Each interruption must end the grab as a release would: the component stays where the hand had
// brought it, hangs below its station again, and one undo takes it back.
TEST_F(GrabTest, AnInterruptedGrabLeavesNothingStuck) {
  OpenAndGrab();
  ComponentInstance& trolley = Named("Tool trolley");
  const engine::SceneObject* station = trolley.Owner().Parent();
  const Vec3 start = trolley.Owner().Position();
  // An interruption also has to clean up after itself, because the next round grabs again. So the
  // controller is found again, the menu is pressed a second time to close it, and the grab mode is
  // switched back on.
  const std::map<std::string, std::function<void()>> interruptions = {
      {"a lost controller", [&] { program.Play("lose right\nwait 0.2\nfind right"); }},
      {"the overlay menu", [&] { program.Play("press menu left\nmove hand by 1 0 0\npress menu left"); }},
      {"a save", [&] { EXPECT_TRUE(Save()); }},
      {"a change of mode", [&] { Controller().GrabModeEnabled(false), Controller().GrabModeEnabled(true); }},
  };
  for (const std::string button : {"trigger", "grip"})
    for (const auto& [name, interrupt] : interruptions) {
      SCOPED_TRACE(name + " with the " + button);
      program.Play("point at \"<default>/Tool trolley\"\nhold " + button + "\nmove hand by 0 0 0.5");
      ASSERT_TRUE(trolley.HasActiveGrabs());
      // While the component is held there is no record yet.
      EXPECT_FALSE(History().CanUndo());
      interrupt();
      EXPECT_FALSE(trolley.HasActiveGrabs());
      EXPECT_EQ(trolley.Owner().Parent(), station);
      EXPECT_LT(Distance(trolley, start + Vec3(0, 0, 0.5f)), 0.001f);
      // A trigger that stayed blocked would be dead for whatever the user does next.
      EXPECT_FALSE(Right().Gestures().BlockTrigger());
      // The button is let go only now, after the grab has already ended. This late release must
      // not move the trolley or add a second record.
      program.Play("release " + button + "\nrest right");
      History().Undo();
      EXPECT_LT(Distance(trolley, start), 1e-5f);
      // Exactly one record was made, and an empty history is also what the next round starts from.
      EXPECT_FALSE(History().CanUndo());
    }
}

TEST_F(GrabTest, AClickMovesNothingAndKeepsWhatCanBeRedone) {
  OpenAndGrab();
  const ComponentInstance& trolley = Named("Tool trolley");
  // Two moves, 0.1 up and then 0.5 along x. The undo takes back only the second, so there is
  // something to redo while the trolley stands where the first one left it.
  program.Play(R"(point at "<default>/Tool trolley"
    hold grip
    move hand by 0 0.1 0
    release grip
    hold grip
    move hand by 0.5 0 0
    release grip)");
  History().Undo();
  const engine::Pose hanging{trolley.Owner().Position(), trolley.Owner().Rotation()};
  for (const std::string button : {"trigger", "grip"}) {
    program.Play("rest right\npoint at \"<default>/Tool trolley\"\nhold " + button);
    // The hold does start a grab, so it is the release that has to see that the hand barely moved.
    ASSERT_TRUE(trolley.HasActiveGrabs());
    // The hand trembles by 4 millimetres. If that counted as a move, the new record would discard
    // what can be redone.
    program.Play("move hand by 0.004 -0.004 0\nrelease " + button);
    EXPECT_LT(Distance(trolley, hanging.position), 1e-5f) << button;
    EXPECT_LT(engine::AngleBetween(trolley.Owner().Rotation(), hanging.rotation), 0.1f) << button;
    ASSERT_TRUE(History().CanRedo()) << button;
  }
  History().Redo();
  // The redo still brings the second move, 0.5 along x from the place that the clicks have left
  // alone.
  EXPECT_LT(Distance(trolley, hanging.position + Vec3(0.5f, 0, 0)), 0.001f);
}

TEST_F(GrabTest, LeavingTheLayoutEndsAGrab) {
  OpenAndGrab();
  program.Play("point at \"<default>/Tool trolley\"\nhold grip");
  // The reference turns false once the object is destroyed. A plain C++ reference to the trolley
  // could not be asked after the layout is gone.
  const engine::Ref held(&Named("Tool trolley"));
  Manager().UnloadProductionLayout([] { ApplicationManager::Instance().ShowModelSelection(); });
  // The grip is released only when the layout no longer exists, so the release finds no component
  // to act on.
  program.Play("wait until gone LayoutRoot\nrelease grip\nexpect no GrabTrackingPoint");
  EXPECT_FALSE(held);
  EXPECT_FALSE(GestureManager::Instance->PrimaryControllerGestureHandler()->BlockTrigger());
}

// The right hand holds the trolley and the left the pallet. When the left moves by 1 the group
// turns about the right, so the pallet travels far and the trolley little.
TEST_F(GrabTest, TwoHandsTurnAGroupAndLeaveOneRecord) {
  OpenAndGrab();
  Group({"Tool trolley", "Loaded pallet"});
  Controller().GrabTwoHandedSelectionMode(true);
  ComponentInstance &trolley = Named("Tool trolley"), &pallet = Named("Loaded pallet");
  const Vec3 trolleyStart = trolley.Owner().Position(), palletStart = pallet.Owner().Position();

  program.Play("point at \"<default>/Tool trolley\"\nhold grip\npoint at \"Loaded pallet\" left\nhold grip left");
  // Adding the second hand alone must not make the group jump.
  EXPECT_LT(Distance(pallet, palletStart), 1e-4f);
  program.Play("move hand by 0 0 1 left\nexpect no LayoutQuestion");
  EXPECT_GT(Distance(pallet, palletStart), 0.7f);
  EXPECT_LT(Distance(trolley, trolleyStart), 0.4f);
  const Vec3 turnedTo = pallet.Owner().Position();
  // With one hand gone the other still holds the group. It must neither jump back nor be recorded
  // yet.
  program.Play("release grip\nwait 0.1");
  EXPECT_LT(Distance(pallet, turnedTo), 1e-4f);
  EXPECT_FALSE(History().CanUndo());

  program.Play("release grip left");
  // One undo must bring both components back and leave the history empty, which shows that the
  // grab made a single record for the group.
  History().Undo();
  EXPECT_FALSE(History().CanUndo());
  EXPECT_LT(Distance(trolley, trolleyStart) + Distance(pallet, palletStart), 1e-5f);

  // The anchor ends with the layout, and the left trigger opens the menu again.
  Manager().UnloadProductionLayout([] { ApplicationManager::Instance().ShowModelSelection(); });
  program.Play("wait until gone LayoutRoot\nexpect no TwoHandedGrabAnchor");
}

// The hand goes up by 1 and then by (0.2, -0.8), so it lets go 0.2 to the side and 0.2 above the
// start. That is near enough to the ghost for the component to snap back to it.
TEST_F(GrabTest, TheSnapToTheGhostIsWhatIsRedoneAndIsNotDroppedToTheFloor) {
  OpenAndGrab();
  Controller().GrabGhostSnapToggleValueChanged(true);
  ComponentInstance& trolley = Named("Tool trolley");
  const Vec3 start = trolley.Owner().Position();
  for (const std::string button : {"trigger", "grip"}) {
    program.Play("point at \"<default>/Tool trolley\"\nhold " + button +
                 "\nmove hand by 0 1 0\nmove hand by 0.2 -0.8 0\nrelease " + button + "\nrest right");
    EXPECT_LT(Distance(trolley, start), 1e-5f) << button;
    History().Undo();
    // If the record held the place of the release and not the snapped one, the redo would put the
    // trolley 0.2 off in x and y.
    History().Redo();
    EXPECT_LT(Distance(trolley, start), 1e-5f) << button;
  }
}

TEST_F(GrabTest, TheThumbstickPushesForAsLongAsItIsHeldAndNeverPullsThroughTheHand) {
  OpenAndGrab();
  ComponentInstance& trolley = Named("Tool trolley");
  const Vec3 start = trolley.Owner().Position();
  // One second of pushing moves the trolley by about 0.9, so the push acts in each frame and not
  // once per deflection.
  program.Play("point at \"<default>/Tool trolley\"\nhold trigger\npush 0 1\nwait 1\npush 0 0");
  EXPECT_NEAR(Distance(trolley, start), 0.9f, 0.15f);
  // Three seconds of pulling are meant to be more than enough to reach the hand. The trolley has
  // to stop in front of it, between 0.2 and 1 along z.
  program.Play("push 0 -1\nhold thumbstick\nwait 3\nrelease thumbstick\npush 0 0\nrelease trigger");
  EXPECT_GT(trolley.Owner().Position().z, 0.2f);
  EXPECT_LT(trolley.Owner().Position().z, 1);
}

// Its box only comes a moment after the review has been loaded.
TEST_F(GrabTest, ADesignReviewsBoxLeavesAToolOnThatWasChosenBefore) {
  // Grab is chosen before the wait, so the box arrives while the tool is already on and must not
  // switch it off.
  program.Play("include open-layout \"Safety review\"\ninclude layout-cell Manipulate Grab\nwait 1");
  EXPECT_EQ(LayoutState::Instance().Interaction(), InteractionMode::ComponentGrab);
}

// The cabinet in the group is locked, the trolley is not. Taking the trolley must be refused for
// both, with either button and whether or not parts can be taken, and the prompt counts both
// components.
TEST_F(GrabTest, ALockHoldsForTheGroupAndForThePartsOfAComponent) {
  OpenAndGrab();
  Group({"Tool trolley", "Switch cabinet"});
  ComponentInstance& trolley = Named("Tool trolley");
  for (const bool canSplit : {false, true})
    for (const std::string button : {"trigger", "grip"}) {
      LayoutState::Instance().CanSplitComponents = canSplit;
      program.Play("point at \"<default>/Tool trolley\"\nhold " + button);
      EXPECT_FALSE(Right().IsGrabbing()) << button << canSplit;
      program.Play("release " + button + "\nexpect \"Unlock 2 Components?\"\nclick \"UnlockPrompt > Cancel\"");
    }

  // Unlocked, the grip takes the part and the trigger the whole; and a part that was pointed at hides no component.
  Controller().ComponentGroupUnlock(0);
  // CanSplitComponents is still true from the last pass of the loop, so this checks that the
  // trigger takes the whole pallet even then.
  program.Play("point at \"<default>/Loaded pallet\"\nhold trigger");
  EXPECT_TRUE(Named("Loaded pallet").HasActiveGrabs());
  program.Play("release trigger");
  Controller().DeleteMode(true);
  program.Play("point at \"<default>/Tool trolley\"");
  // Read before the press, because the delete destroys the trolley.
  const int id = trolley.InstanceId();
  program.Play("press trigger");
  EXPECT_FALSE(Registry().HasInstance(id));
}

// On scenery a click of the stick chooses how much is taken: up goes from the part to its parent,
// down goes back. As long as a level is chosen, pushing the stick must not walk.
TEST_F(GrabTest, TheThumbstickClimbsASceneryOrMarksSeveralParts) {
  OpenAndGrab();
  // The stick is pushed before it is pressed, as the direction decides what the press means, and
  // it is centred again so that nothing walks afterwards.
  const auto click = [&](const std::string& y) { program.Play("push 0 " + y + "\npress thumbstick\npush 0 0"); };
  const std::string walk = "remember @head\npush 0 1\nwait 0.5\npush 0 0\n";
  program.Play("look at 0 8 3\npoint at \"Steelwork/Roof truss 4\"\n" + walk + "expect moved @head");
  // The walk before has moved the user, so the head is put back where it was before pointing
  // again.
  program.Play("stand at 0 0 0\nlook at 0 8 3\npoint at \"Steelwork/Roof truss 4\"");
  ComponentInstance* part = Right().Hover().Candidate();
  ASSERT_TRUE(part);
  click("1");
  ComponentInstance* assembly = Right().Hover().Candidate();
  EXPECT_EQ(&assembly->Owner(), part->Owner().Parent());
  // Same push as before, but now the head may not move at all.
  program.Play(walk + "expect moved @head by 0 0 0");
  click("-1");
  EXPECT_EQ(Right().Hover().Candidate(), part);
  EXPECT_FALSE(assembly->IsBoundingBoxShowing());

  const auto offersLevels = [&] { return Right().OverlayVM()->ActiveOverlay() == "SceneryGrab"; };
  EXPECT_TRUE(offersLevels());
  program.Play("press menu\npress menu\nwait 0.1");  // from Walk to Teleport, where a click is the jump
  EXPECT_FALSE(offersLevels());
  program.Play("press menu\nwait 0.1");
  EXPECT_TRUE(offersLevels());

  // With several to select, up marks the part under the ray and down clears the marks. The box of
  // truss 4 has to vanish although the ray rests on truss 5.
  Controller().MultiSelectMode(true);
  program.Play("wait 0.1");
  click("1");
  program.Play("point at \"Steelwork/Roof truss 5\"");
  click("1");
  EXPECT_EQ(Right().Hover().SelectedInstances().size(), 2u);
  EXPECT_TRUE(part->IsBoundingBoxShowing());
  click("-1");
  EXPECT_FALSE(part->IsBoundingBoxShowing());
}

TEST_F(GrabTest, OnATrackpadAShortPushChoosesALevelAndALongOneWalks) {
  OpenAndGrab();
  engine::ControllerState& hand =
      dynamic_cast<engine::SimulatedDevice&>(engine::Devices::Get().Current()).Edit(engine::Hand::Right);
  // The device is edited directly because direction, touch and click must change together, for an
  // exact time. Held for one second the push walks; held for 0.1 seconds it is a click that
  // chooses a level.
  hand.thumbInput = engine::ThumbInput::Trackpad;
  const auto push = [&](float seconds) {
    program.Play("stand at 0 0 0\nlook at 0 8 3\npoint at \"Steelwork/Roof truss 4\"\nremember @head");
    hand.thumbstick = {0, 1};
    hand.thumbstickTouch = hand.thumbstickClick = true;
    driver.Wait(seconds);
    hand.thumbstick = engine::Vec2(0);
    hand.thumbstickTouch = hand.thumbstickClick = false;
    // Gives the release a few frames to be handled before the result is read.
    driver.RunFrames(3);
    return Right().Hover().UsesThumbstick();
  };
  EXPECT_FALSE(push(1));
  program.Play("expect moved @head");
  EXPECT_TRUE(push(0.1f));
}

TEST_F(GrabTest, AFigureIsGrabbedWhole) {
  ComponentInstance& figure = AddFigure();
  const Vec3 start = figure.Owner().Position();
  // The ghost shows during the grab, which the script checks while the button is held. After 2
  // metres the figure is far from it, so the release must not snap back.
  Controller().GrabGhostSnapToggleValueChanged(true);
  program.Play("wait 1");
  for (const bool canSplit : {false, true})
    for (const std::string button : {"trigger", "grip"}) {
      LayoutState::Instance().CanSplitComponents = canSplit;
      program.Play("point at -0.5 1.5 2\nhold " + button +
                   "\nmove hand by -2 0 0\nexpect \"Grab Snap GHOST*\"\nrelease " + button + "\nrest right");
      EXPECT_LT(Distance(figure, start + Vec3(-2, 0, 0)), 0.005f) << button << canSplit;
      History().Undo();
      // The undo brings the figure back over some time. The next pass points at a fixed spot, so
      // the figure must have returned to it.
      driver.WaitFor("its way back", [&] { return Distance(figure, start) < 1e-4f; });
    }
}

TEST_F(GrabTest, StepsFollowTheUnitAndTypedOnesStayInRange) {
  using Units = ProductionLayoutConfiguration::UnitType;
  Open();
  // The increment is read after a short wait, so that the panel has had frames to pass a change
  // on.
  const auto step = [&] {
    program.Play("wait 0.1");
    return LayoutState::Instance().MoveIncrement;
  };
  EXPECT_EQ(step(), 0);
  program.Play("include layout-cell Manipulate Increments");
  EXPECT_FLOAT_EQ(step(), 0.1f);
  program.Play("slide \"IncrementalOptions > Dragged/Slider\" to 1");
  EXPECT_NEAR(step(), 1, 0.015f);  // the ray may end a notch short

  auto* options = engine::World::Get().Find<IncrementalOptionsViewModel>();
  // The text is in millimetres and is kept between 1 millimetre and 1 metre: 0 becomes 0.001, 5000
  // becomes 1, and 254 becomes 0.254. Text that is no number leaves the last value as it was.
  const std::pair<const char*, float> typed[] = {{"0", 0.001f}, {"5000", 1}, {"254", 0.254f}, {"far", 0.254f}};
  for (const auto& [text, metres] : typed) {
    options->OnIncrementalCustomValueChanged(text);
    EXPECT_FLOAT_EQ(step(), metres) << text;
  }
  ProductionLayoutConfiguration::DimensionUnits = Units::Inches;
  // Changing the unit changes what is shown, not the step: 0.254 metres appear as 10 inches. The
  // large step is then 0.3048 metres, which is 12 inches.
  EXPECT_FLOAT_EQ(step(), 0.254f);
  program.Play("expect text \"IncrementalOptions > Typed/Field\" 10\nswitch on \"IncrementalOptions > Large\"");
  EXPECT_FLOAT_EQ(step(), 0.3048f);
  // The unit is static, so it would stay in inches for the tests that run after this one.
  ProductionLayoutConfiguration::DimensionUnits = Units::Millimeters;
}

TEST_F(GrabTest, AHangingComponentIsLoweredToTheFloorNotIntoIt) {
  OpenAndGrab();
  ComponentInstance& trolley = Named("Tool trolley");
  const Vec3 start = trolley.Owner().Position();
  for (const bool isInSteps : {false, true}) {
    if (isInSteps)
      program.Play("rest right\npress trigger left\ninclude layout-cell Manipulate Increments\ninclude close-menu");
    // The trolley hangs 0.6 above its place, so each of these moves would push it 0.15 to 1.6
    // below. It must end on the floor each time, also when steps round the movement.
    for (const std::string down : {"0.75", "0.95", "1.2", "2.2"}) {
      trolley.Owner().SetPosition(start + Vec3(0, 0.6f, 0));
      program.Play("rest right\npoint at \"<default>/Tool trolley\"\nhold trigger\nmove hand by 0 -" + down +
                   " 0\nrelease trigger");
      EXPECT_NEAR(trolley.Owner().Position().y, start.y, 0.002f) << down << (isInSteps ? " in steps" : "");
    }
  }
}

TEST_F(GrabTest, AComponentKeepsToTheTableTopWhereTheHallHasNoFloor) {
  OpenAndGrab();
  ComponentInstance& trolley = Named("Tool trolley");
  // So far out that there is no floor of the hall below, so the height cannot come from one. The
  // second call starts 0.05 too low, with steps on.
  const Vec3 outside{0, trolley.Owner().LocalPosition().y, -30};
  ExpectKeepsToTheTableTop(trolley, outside);
  program.Play("press trigger left\ninclude layout-cell Manipulate Increments\ninclude close-menu");
  ExpectKeepsToTheTableTop(trolley, outside, 0.05f);
}

TEST_F(GrabTest, WithHeightOffsetAComponentKeepsToTheGroundAlsoOnTheTableTop) {
  OpenWithHeightOffset();
  program.Play("press trigger left");
  Controller().GrabModeEnabled(true);
  ComponentInstance& trolley = Named("Tool trolley");
  const float ground = -Registry().FloorLevel();
  // Without a real offset the two ways of measuring the height would agree and the test would show
  // nothing.
  ASSERT_GT(ground, 0.1f);
  ExpectKeepsToTheTableTop(trolley, {0, trolley.Owner().LocalPosition().y + ground, -10});
}

TEST_F(GrabTest, BothGripsScaleByTheDistanceOfTheHands) {
  Open();
  engine::SceneObject* shape = engine::World::Get().Create("Shape");
  int ends = 0;
  TransformScaler::Instance->SetScalingModeOn(TransformScaler::ScalingMode::ScaleY, shape, [&] { ++ends; });
  // The hands start 0.2 apart and only the right one grips while it moves away, so the shape must
  // not change yet.
  program.Play("move hand to -0.2 1.5 0.3 left\nmove hand to 0 1.5 0.3\nhold grip\nmove hand to 0.2 1.5 0.3");
  EXPECT_EQ(shape->LocalScale(), Vec3(1));
  // When the left hand grips too, they are 0.4 apart. The right moves to 0.6, which makes 0.8, so
  // the scale doubles, and only along y. After one grip is released, further moves must not scale.
  program.Play("hold grip left\nmove hand to 0.6 1.5 0.3\nrelease grip\nmove hand to 1 1.5 0.3\nrelease grip left");
  EXPECT_LT(glm::distance(shape->LocalScale(), Vec3(1, 2, 1)), 0.01f);
  EXPECT_EQ(ends, 1);
  // The callback refers to a local variable of this test, so the mode has to be off before the
  // test returns.
  TransformScaler::Instance->SetScalingModeOff();
}

TEST_F(GrabTest, AMarkerFollowsThePointerAndAButtonShowsTheTipOfAnotherText) {
  Open();
  engine::World& world = engine::World::Get();
  engine::SceneObject* marker = world.Create("Marker");
  world.Create("MarkerDot", marker);
  marker->Add<FollowPointer>();
  engine::SceneObject* label = world.Create("Elsewhere");
  label->Add<engine::UiText>()->SetText("Puts the panel away");
  // The tip sits on another object, which is switched off. The button must show its text all the
  // same.
  const engine::Ref tip(label->Add<TextTipBehaviour>());
  label->SetActive(false);
  engine::SceneObject* button = engine::View::Find("AddComponentPanel > Minimise");
  SetField(*button->Add<InvokeTipBehaviour>(), "textTip", tip);
  // The ray comes straight from a part, whose name must not take the button's tip away with it.
  program.Play("wait until idle\nwait 1");
  const auto corners = button->Get<engine::RectTransform>()->WorldCorners();
  // A point half a diagonal beyond a corner of the button, so the ray is off the panel and on a
  // part behind it. The next line makes sure of that.
  driver.PointAt(corners[3] + (corners[2] - corners[0]) * 0.5f);
  ASSERT_TRUE(GazeManager::Instance->PointerRay()->IsOnHologram() && !GazeManager::Instance->PointerRay()->IsOnUI());
  // Over the button the tip shows and the marker hides. After the press the tip has to go, and
  // over the floor the marker comes back at the point that the ray meets.
  program.Play(R"(point at "AddComponentPanel > Minimise"
    expect "Puts the panel away"
    expect no MarkerDot
    press trigger
    press trigger left
    point at 0 0 1
    expect no "Puts the panel away"
    expect position MarkerDot 0 0 1)");
  // On the floor the marker's forward direction points up, away from the surface.
  EXPECT_GT(marker->Forward().y, 0.99f);
}

}  // namespace
