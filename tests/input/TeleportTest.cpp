/*
 * Checks teleporting, both by aiming with the thumbstick and by direct requests. Touching the
 * stick shows an arc and a marker, a push chooses the facing or the height, and a click performs
 * the move. The fixture counts completed teleports, and the tests compare that count with where
 * the head and feet ended up and how dark the view is. Requests run over time, so tests wait
 * before reading their results, and a request made while another is under way is dropped.
 */
#include "engine/render/LineRenderer.h"
#include "engine/ui/RectTransform.h"
#include "input/locomotion/TeleportationArea.h"
#include "input/locomotion/TeleportControlBehaviour.h"
#include "input/locomotion/TeleportController.h"
#include "shell/ExperienceState.h"
#include "Walker.h"

using namespace brindlow;
using engine::Hand;
using engine::SceneObject;
using engine::Vec3;
using Where = PlayerPositioningType;

namespace {

class TeleportTest : public WalkerTest {
 protected:
  TeleportTest() {
    // One unit thick and centred at -0.5, so its top is at height 0. It is the area that the arc
    // can aim at in most tests.
    floor = &MakeSlab({0, -0.5f, 0}, {40, 1, 40});
    floor->Add<TeleportationArea>();
    Choose(Mode::Teleport);
    Navigation().OnTeleportPerformed.Add(nullptr, [this] { ++teleports; });
  }
  SceneObject& Marker() const { return Part("TeleportMarker"); }
  const engine::LineRenderer& Arc() const { return *Part("TeleportRay").Get<engine::LineRenderer>(); }

  SceneObject* floor;
  int teleports = 0;
};

TEST_F(TeleportTest, ThePersonArrivesOnTheMarkerFacingAsTheArrowShowed) {
  driver->StandAt({1, 0, -1});  // away from the middle of the tracking space
  Touch(true);
  EXPECT_FALSE(Part("XROrigin/RightHand/Line").IsActive());
  ASSERT_TRUE(Marker().IsActive());
  const Vec3 target = Marker().Position();
  // The last point of the arc and the marker must agree, since the person is brought to the
  // marker.
  EXPECT_THAT(Arc().Points().back(), IsWithin(1e-4f, target));
  driver->PushThumbstick({1, 0});
  // Taken before the click, because the feet move with it. Up crossed with the direction to the
  // target points to its right, matching the push to the right.
  const Vec3 toTheRight = glm::cross(engine::kUp, glm::normalize(target - Feet()));
  ClickStick();
  EXPECT_THAT(Feet(), IsWithin(1e-3f, target));
  EXPECT_THAT(Head().Forward(), IsWithin(1e-3f, toTheRight));
  // Read straight after the click: a teleport by the stick leaves no darkness behind.
  EXPECT_EQ(Darkness(), 0);
  EXPECT_EQ(teleports, 1);

  // The push is released before aiming again, so the second teleport has no facing to apply.
  driver->PushThumbstick({0, 0});
  Touch(false);
  EXPECT_TRUE(Part("XROrigin/RightHand/Line").IsActive());
  Touch(true);
  ClickStick();
  EXPECT_EQ(teleports, 2);
  EXPECT_THAT(Head().Forward(), IsWithin(1e-3f, toTheRight)) << "without a push the facing stays";
}

TEST_F(TeleportTest, TheArrowGoesWithThePushUnlessTheStickIsClicked) {
  engine::ControllerState& controller = Device().Edit(Hand::Right);
  // Writes push and click into the same device state, so both change within one frame. That cannot
  // be had by separate presses.
  const auto hold = [&](float push, bool isClicked) {
    controller.thumbstick.x = push;
    controller.thumbstickClick = isClicked;
    driver->RunFrames(2);
  };
  const auto isArrowShown = [this] { return Part("TeleportMarker/Direction").IsActive(); };
  Touch(true);
  hold(-1, false);
  EXPECT_TRUE(isArrowShown());
  hold(0, false);
  EXPECT_FALSE(isArrowShown());

  hold(-1, false);
  hold(-1, true);
  // The click is still held while the push is gone. The arrow has to keep its last state, or the
  // chosen facing would be lost at the click.
  hold(0, true);  // as when an arrow key comes up before X
  EXPECT_TRUE(isArrowShown());
}

TEST_F(TeleportTest, OnlyAreasAndLevelScansAreTargets) {
  Touch(true);
  // Lies over the floor in the path of the arc, so it is met first. An invalid obstacle must hide
  // the marker and not let the arc go on to the floor.
  SceneObject& obstacle = MakeSlab({0, 0.2f, 6}, {6, 0.1f, 6});
  const struct {
    const char* tag;
    float tilt;
    bool isValid;
  } cases[] = {{"", 0, false}, {"Cintoo", 0, true}, {"Cintoo", 24, true}, {"Cintoo", 28, false}};
  for (const auto& one : cases) {
    obstacle.SetTag(one.tag);
    obstacle.SetAngles({-one.tilt, 0, 0});
    driver->RunFrames(1);
    EXPECT_EQ(Marker().IsActive(), one.isValid) << one.tag << one.tilt;
  }
  // The last row left an invalid target, so the click must do nothing.
  ClickStick();
  EXPECT_EQ(teleports, 0);
}

TEST_F(TeleportTest, APanelInFrontOfTheFloorIsNoTarget) {
  SceneObject& panel = *engine::Template::Get("Board")->Make();
  // Made large enough to stand between the person and the floor ahead. The arc has to end on it,
  // at a depth of 3.
  panel.Get<engine::RectTransform>()->SetSizeDelta({2000, 2000});
  panel.SetPosition({0, 1.3f, 3});
  driver->RunFrames(2);
  Touch(true);
  EXPECT_FALSE(Marker().IsActive());
  EXPECT_NEAR(Arc().Points().back().z, 3, 0.01f);
}

TEST_F(TeleportTest, HoweverAimingEndsTriggerAndGripWorkAgainAndNobodyMoves) {
  int presses = 0;
  Gestures(Hand::Right).TriggerPressed.Add(nullptr, [&] { ++presses; });
  Gestures(Hand::Right).GripPressed.Add(nullptr, [&] { ++presses; });
  // Returns how many of the two presses were heard and resets the count. While aiming it must be
  // 0, as trigger and grip are held back then; afterwards it must be 2.
  const auto pressBoth = [&] {
    driver->Press(Button::Trigger);
    driver->Press(Button::Grip);
    return std::exchange(presses, 0);
  };
  // The ways in which aiming is cut short: a press of the menu button, a controller lost and
  // found, a headset taken off while the stick is let go, and a gesture that takes over.
  const std::function<void()> endings[] = {
      [&] { driver->Press(Button::Menu); },
      [&] { driver->LoseController(Hand::Right), driver->FindController(Hand::Right); },
      [&] { driver->TakeOff(), driver->Release(Button::Thumbstick), Touch(false), driver->PutOn(); },
      [&] { Manager().StartRotateGesture(); },
  };
  for (const auto& end : endings) {
    Choose(Mode::Teleport);
    Touch(true);
    // The stick is held down when the ending comes and released only later. That late release must
    // not count as the click that teleports.
    driver->Hold(Button::Thumbstick);
    ASSERT_TRUE(Marker().IsActive());
    EXPECT_EQ(pressBoth(), 0);
    end();
    EXPECT_EQ(pressBoth(), 2);
    driver->Release(Button::Thumbstick);
    Touch(false);
    // Leaves time for a wrongly started teleport to finish and be counted.
    driver->Wait(0.3f);
    EXPECT_EQ(teleports, 0);
  }
  // The last ending started a rotate gesture that nothing here has ended, so touching the stick
  // must not begin aiming.
  Touch(true);
  EXPECT_FALSE(Navigation().IsPerformingTeleportSelection()) << "the stick belongs to the gesture";
}

TEST_F(TeleportTest, NoArcWhileTheTriggerIsHeld) {
  // Held before the touch, so the arc has to be refused from the start and not merely hidden
  // later.
  driver->Hold(Button::Trigger);
  Touch(true);
  EXPECT_FALSE(Part("TeleportRay").IsActive());
}

TEST_F(TeleportTest, InAScanTheGripSetsTheHeightOfArrivalWithinTheBounds) {
  // The upper bound of 2.5 is what the head is held to below, although the stick is pushed up for
  // two seconds.
  Navigation().SetNavigationBounds({{-20, 0, -20}, {20, 2.5f, 20}});
  Navigation().OnTurboMeshStateChanged(true);
  Touch(true);
  EXPECT_FALSE(Part("TeleportMarker/Head").IsActive());
  // While the grip is held, the push sets the height instead of the facing, and the marker shows a
  // head for it.
  driver->Hold(Button::Grip);
  driver->PushThumbstick({0, 1});
  driver->Wait(2);
  EXPECT_TRUE(Part("TeleportMarker/Head").IsActive());
  ClickStick();
  EXPECT_NEAR(Head().Position().y, 2.5f, 0.02f);
}

TEST_F(TeleportTest, UnderALowCeilingThePersonStillLandsOnTheFeet) {
  // The bound at height 1 is below the eyes of a standing person. Holding the head under it would
  // push the feet through the floor, so the feet take precedence.
  Navigation().SetNavigationBounds({{-20, 0, -20}, {20, 1, 20}});
  Touch(true);
  ClickStick();
  EXPECT_EQ(teleports, 1);
  EXPECT_NEAR(Feet().y, 0, 1e-3f);
}

TEST_F(TeleportTest, RequestsPlaceHeadOrFeetAndTurnOnlyWhenAsked) {
  driver->StandAt({0.5f, 0, 0.5f});
  const engine::Quat east = engine::FromAngles({0, 90, 0});
  // The last argument is false, so the rotation to the east must be ignored and the person keeps
  // looking forward.
  Navigation().TeleportToPoint(Where::HeadPosition, {3, 4, 5}, east, 0.2f, 1.0f, false);
  Navigation().TeleportToPoint(Where::HeadPosition, {9, 9, 9});  // dropped: one is under way
  // Stops as soon as the move is reported, so the darkness read next is that of the moment of
  // moving.
  driver->WaitFor("the teleport", [&] { return teleports == 1; });
  EXPECT_GT(Darkness(), 0.95f);
  EXPECT_THAT(Head().Position(), IsWithin(1e-4f, Vec3(3, 4, 5)));
  EXPECT_THAT(Head().Forward(), IsWithin(1e-4f, engine::kForward));
  // Of the 1.0 s given, fading in takes 0.5 s, so after 0.25 s about half of the darkness is left.
  driver->Wait(0.25f);
  EXPECT_NEAR(Darkness(), 0.5f, 0.08f) << "fading in takes half of the time given";

  Navigation().TeleportToPoint(Where::FeetPosition, {1, 2, 3}, east, {}, {}, true);
  driver->Wait(0.6f);
  EXPECT_THAT(Feet(), IsWithin(1e-4f, Vec3(1, 2, 3)));
  EXPECT_THAT(Head().Forward(), IsWithin(1e-4f, engine::kRight));
  // Moves and turns the head within the tracking space, which shifts the person in the world until
  // recentring brings feet and facing back.
  Device().SetHead({{-1, 1.7f, 2}, engine::FromAngles({0, 70, 0})});
  Device().AskForPlacement(engine::XrDevice::Placement::Recentre);
  driver->RunFrames(2);
  EXPECT_THAT(Feet(), IsWithin(1e-4f, Vec3(1, 2, 3))) << "recentring leads back to where the person arrived";
  EXPECT_THAT(Head().Forward(), IsWithin(1e-4f, engine::kRight));

  ExperienceState::Instance().SetIsTableTop(true);
  // The head is asked for at 0.9, yet with the table-top state on the feet must arrive at height
  // 0, below the same x and z.
  Navigation().TeleportIntoModel(Where::HeadPosition, {4, 0.9f, 3}, {}, 0.1f, 0.1f);
  driver->Wait(0.6f);
  ExperienceState::Instance().SetIsTableTop(false);
  EXPECT_THAT(Feet(), IsWithin(1e-4f, Vec3(4, 0, 3)));

  int changes = 0;
  Navigation().TeleportIsAllowedStateChanged.Add(nullptr, [&](bool) { ++changes; });
  // Teleporting is allowed at first, so true changes nothing, the first false is the one change
  // and the second false is none.
  for (bool isAllowed : {true, false, false}) Navigation().SetTeleportIsAllowed(isAllowed);
  Navigation().TeleportToPoint(Where::FeetPosition, {0, 0, 0});
  driver->Wait(0.4f);
  EXPECT_EQ(changes, 1);
  // The three are the head, feet and model requests. The dropped one and the refused one are not
  // counted.
  EXPECT_EQ(teleports, 3);
}

TEST_F(TeleportTest, AFailedTeleportNeverLeavesTheViewBlack) {
  engine::World& world = engine::World::Get();
  // Keeps the rig out of the scene that is unloaded below, so that it is still there to be
  // checked.
  world.KeepAcrossLoads(rig);
  // A position that is not a number must not reach the origin, yet the fade has to run to its end.
  Navigation().TeleportToPoint(Where::FeetPosition, {std::nanf(""), 0, 0});
  driver->Wait(0.4f);
  world.SetActiveScene(world.CreateScene("Left behind"));
  Navigation().TeleportToPoint(Where::FeetPosition, {5, 0, 5});
  // The active scene goes away right after the request, while the teleport is under way. The event
  // is still raised, the view clears and the origin stays where it was.
  world.Unload(world.ActiveScene());
  driver->Wait(0.4f);
  EXPECT_EQ(teleports, 2);
  EXPECT_EQ(Darkness(), 0);
  EXPECT_EQ(Origin().Position(), Vec3(0));
}

TEST_F(TeleportTest, ASceneShowsItsAreasOnlyInTeleportMode) {
  Choose(Mode::Walk);
  SceneObject* navigation = engine::Template::Get("ModelNavigation")->Make();
  // Starts inactive below a parent with the control behaviour, so being active later shows that
  // the mode switched it on.
  SceneObject* sign = engine::World::Get().CreateInactive("Sign", navigation->World().Create("Signs"));
  sign->Parent()->Add<TeleportControlBehaviour>();
  const engine::Ref<SceneObject> area[] = {&MakeSlab({0, 0.2f, 6}, {6, 0.1f, 6})}, point[] = {floor};
  // Areas and points are handed over while walking, so both have to be hidden at once, before any
  // change of mode.
  TeleportController::Instance->SetTeleportAreas(area);
  TeleportController::Instance->SetTeleportPoints(point);
  EXPECT_FALSE(area[0]->IsActive() || floor->IsActive());

  Choose(Mode::Teleport);
  EXPECT_TRUE(sign->IsActive());
  Touch(true);
  ClickStick();
  // The slab is centred at 0.2 and 0.1 thick, so its top is at 0.25. Arriving there shows that the
  // area was active again as a target.
  EXPECT_NEAR(Feet().y, 0.25f, 1e-3f);
  Choose(Mode::Walk);
  EXPECT_FALSE(area[0]->IsActive() || sign->IsActive());
}

}  // namespace
