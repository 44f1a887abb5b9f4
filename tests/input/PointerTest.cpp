/*
 * Checks the controller rays: what they focus on, where a press goes, how the pointer is smoothed
 * and how its line is drawn. Parts record the enter, exit and select calls they receive in one
 * shared list, which the tests empty after each step to see only the newest calls. Aiming through
 * the driver takes effect as frames run, so frames follow each change before the results are read.
 * The smoothing and line tests call the handlers directly instead, to measure single steps.
 */
#include "engine/core/Clock.h"
#include "engine/math/Math.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Camera.h"
#include "engine/ui/Widgets.h"
#include "input/pointer/BezierCurveMesh.h"
#include "input/pointer/BezierCurvePath.h"
#include "input/pointer/EventSystemSwitcher.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/GazeRayTooltip.h"
#include "input/pointer/GazeRayTooltipHandler.h"
#include "input/pointer/GrabControllerProximityHandler.h"
#include "input/pointer/SmoothPointerHandler.h"
#include "input/pointer/SmoothPointerManager.h"
#include "Rig.h"
#include "shell/ApplicationManager.h"

using namespace brindlow;
using engine::Hand;
using engine::SceneObject;
using engine::Vec3;
using engine::World;
using testing::ElementsAre;
using testing::IsEmpty;
using Button = engine::Driver::Button;

namespace {

// A thing that tells when rays come, go and choose it.
class Part : public engine::Component, public IGazeEnterExitHandler, public ISelectionHandler {
 public:
  // Shared by all parts, so the list keeps the order of calls across objects, such as the exit
  // from one before the enter of the next.
  static inline std::vector<std::string> calls;
  static std::vector<std::string> Take() { return std::exchange(calls, {}); }

  void OnGazeEnter(IGazeRay*) override { calls.push_back("enter " + GetName()); }
  void OnGazeExit(IGazeRay*) override { calls.push_back("exit " + GetName()); }
  void OnSelect(IGazeRay*) override { calls.push_back("select " + GetName()); }
  // Names the owner, so an entry tells on which object the component sits even when the ray hit a
  // child of it.
  std::string GetName() const override { return Owner().Name(); }
};

void ExpectNear(Vec3 is, Vec3 expected, float within = 0.02f) {
  EXPECT_LT(glm::distance(is, expected), within) << is.x << " " << is.y << " " << is.z;
}

class PointerTest : public RigTest {
 protected:
  // The list is static and outlives a test, so calls left by an earlier one are dropped here.
  PointerTest() { Part::Take(); }

  // Makes a box 0.4 wide with no receiver of calls; a test adds Part where it wants to hear them.
  // The front face lies 0.2 before the centre, so a part at z = 3 is met at about 2.8.
  SceneObject& MakePart(const char* name, Vec3 place, SceneObject* parent = nullptr) {
    SceneObject* part = World::Get().Create(name, parent);
    part->SetPosition(place);
    part->Add<engine::BoxCollider>()->SetSize(Vec3(0.4f));
    return *part;
  }
  // The button is stretched over the whole panel, so aiming at the panel's middle aims at the
  // button too.
  engine::Button& MakePanel(Vec3 place) {
    engine::Canvas& panel = engine::widgets::MakeCanvas("Panel", {400, 400});
    panel.Owner().SetPosition(place);
    engine::Button& button = engine::widgets::MakeButton(panel.Owner(), "Start");
    engine::RectOf(button.Owner()).Stretch();
    return button;
  }
  GazeRayHandler& Ray(Hand hand = Hand::Right) { return *Controller(hand).GazeRayHandler(); }
};

}  // namespace

TEST_F(PointerTest, TheFocusMovesBetweenPartsPanelsAndNothing) {
  MakePart("Pump", {-1, 1.6f, 3}).Add<Part>();
  // Found on the parent, as for the meshes of a part.
  SceneObject* valve = World::Get().Create("Valve");
  valve->Add<Part>();
  MakePart("Valve mesh", {1, 1.6f, 3}, valve);
  MakePanel({0, 1.6f, 2});
  // Stands behind the panel and would be entered if the ray went through it. Its name must not
  // turn up in the calls below.
  MakePart("Wall", {0, 1.6f, 4}).Add<Part>();

  driver->PointAt("Pump");
  driver->RunFrames(5);
  EXPECT_EQ(Ray().FocusedObject()->Name(), "Pump");
  EXPECT_TRUE(Ray().IsHit());
  EXPECT_FALSE(Ray().IsOnUI());
  // The ray reaches the front face at an angle, so x and y can be off by more than the default
  // tolerance allows.
  ExpectNear(Ray().Position(), {-1, 1.6f, 2.8f}, 0.15f);
  driver->PointAt("Valve mesh");
  driver->RunFrames(5);
  // The exit from the old part comes before the enter of the new one. The valve is named and not
  // its mesh, because the receiver sits on the parent.
  EXPECT_THAT(Part::Take(), ElementsAre("enter Pump", "exit Pump", "enter Valve"));

  driver->PointAt(Vec3(0, 1.6f, 2));
  driver->RunFrames(5);
  EXPECT_THAT(Part::Take(), ElementsAre("exit Valve"));
  // A panel counts as UI and not as a hit, so the two flags exclude each other here; over the pump
  // they were the other way round.
  EXPECT_TRUE(Ray().IsOnUI());
  EXPECT_FALSE(Ray().IsHit());
  ExpectNear(Controller(Hand::Right).SmoothPointerHandler()->RayEndPosition(), {0, 1.6f, 2});

  driver->PointAt(Vec3(0, 5, 1));
  driver->RunFrames(5);
  EXPECT_EQ(Ray().FocusedObject(), nullptr);
  // With nothing in the way the ray reports a distance of 5, while the end of the pointer's line
  // lies 10 from its origin.
  EXPECT_FLOAT_EQ(Ray().Distance(), 5);
  const SmoothPointerHandler& pointer = *Controller(Hand::Right).SmoothPointerHandler();
  EXPECT_NEAR(glm::distance(pointer.RayEndPosition(), pointer.RayOrigin()->Position()), 10, 1e-3f);
}

// Models are built where they are pointed at, and get their components only then.
TEST_F(PointerTest, PartsAreEnteredWhenTheyAreShown) {
  SceneObject& pump = MakePart("Pump", {0, 1.6f, 3});
  pump.SetLayer(engine::kHiddenLayer);
  driver->PointAt("Pump");
  driver->RunFrames(5);
  EXPECT_EQ(Ray().FocusedObject(), nullptr);
  // The ray is not aimed again from here on. The part has to be noticed although only its layer
  // and components changed under a resting ray.
  pump.Add<Part>();
  pump.SetLayer(engine::kCadModelLayer);
  driver->RunFrames(5);
  EXPECT_THAT(Part::Take(), ElementsAre("enter Pump"));
}

TEST_F(PointerTest, APressGoesToWhatIsNearerWhicheverCanvasesAreInUse) {
  using Module = EventSystemSwitcher::UIInputModuleType;
  int clicks = 0;
  // The depths decide this test: the flat panel is at 2, the bent canvas at 2.5 and the part at 3.
  // Later another part comes in front of them all.
  engine::Button& button = MakePanel({0, 1.6f, 2});
  button.Clicked.Add(&button, [&] { ++clicks; });
  MakePart("Behind", {0, 1.6f, 3}).Add<Part>();
  engine::Canvas& bent = engine::widgets::MakeCanvas("Bent", {400, 400});
  bent.SetBendRadius(1000);
  bent.Owner().SetPosition({0, 1.6f, 2.5f});
  // Gives the bent canvas a body that a physics ray can meet, directly behind the flat panel.
  bent.Owner().Add<engine::BoxCollider>()->SetSize({400, 400, 10});
  for (const Module module : {Module::XR, Module::CurvedCanvas}) {
    EventSystemSwitcher::Instance->SetUIInputModuleType(module);
    driver->PointAt(Vec3(0, 1.6f, 2));
    driver->RunFrames(3);
    // Drops the calls caused by aiming, so the empty list below speaks of the press alone.
    Part::Take();
    driver->Press(Button::Trigger);
    // Reads and resets the count, so the second input module starts from zero as well.
    EXPECT_EQ(std::exchange(clicks, 0), 1);
    ExpectNear(Controller(Hand::Right).SmoothPointerHandler()->RayEndPosition(), {0, 1.6f, 2});
    EXPECT_THAT(Part::Take(), IsEmpty());
  }
  // This box spans x from -0.1 to 0.3, y from 1.25 to 1.65 and z from 1 to 1.4, which puts it
  // across the ray on its way to the panel. The button must then stay silent.
  SceneObject& before = MakePart("Before", {0.1f, 1.45f, 1.2f});
  before.Add<Part>();
  driver->RunFrames(3);
  driver->Press(Button::Trigger);
  EXPECT_EQ(clicks, 0);
  EXPECT_THAT(Part::Take(), ElementsAre("enter Before", "select Before"));
}

TEST_F(PointerTest, APressWithoutAToolSelectsOnThePartOrItsParent) {
  SceneObject* assembly = World::Get().Create("Assembly");
  // Two receivers on one object, while the bolt has none. Both must hear of the press, so delivery
  // may not stop at the first receiver found.
  assembly->Add<Part>();
  assembly->Add<Part>();
  MakePart("Bolt", {0, 1.6f, 3}, assembly);
  driver->PointAt("Bolt", Hand::Left);
  driver->RunFrames(5);
  Part::Take();
  driver->Press(Button::Trigger, Hand::Left);
  EXPECT_THAT(Part::Take(), ElementsAre("select Assembly", "select Assembly"));
}

TEST_F(PointerTest, APartsNameLiesBehindThePanelsThatItWouldCover) {
  GazeRayTooltipHandler& tooltips = *ApplicationManager::Instance().PointerTooltip();
  MakePart("Door", {0, 1.5f, 3});
  driver->PointAt("Door");
  tooltips.ShowTooltip(GazeRayTooltipHandler::GazeRayTooltipType::Close, "Door", true);
  driver->Wait(1.1f);
  const auto& name = *tooltips.CloseTooltip()->Owner().GetBelow<engine::Canvas>();
  EXPECT_TRUE(name.IsOnTop());

  const Vec3 eyes = engine::Camera::Main()->Owner().Position();
  // Lies on the line from the eyes through the name, three times as far away, so the name would
  // cover the panel. If the name were 1 unit ahead, the panel would be 3 units ahead.
  const engine::Button& start = MakePanel(eyes + 3.0f * (name.Owner().Position() - eyes));
  driver->RunFrames(2);
  EXPECT_FALSE(name.IsOnTop());
  // A lower order than that of the panel's root canvas puts the name behind the panel.
  EXPECT_LT(name.Order(), engine::Canvas::RootOf(start.Owner())->Order());
}

TEST_F(PointerTest, SmallMovementsAreSmoothed) {
  SmoothPointerHandler& pointer = *Controller(Hand::Right).SmoothPointerHandler();
  // The numbers below fit a limit of 0.005 for position and 1.5 degrees for rotation. A step of
  // 0.001 is a fifth of the limit and is followed by a fifth, 0.0002; 0.3 degrees likewise gives
  // 0.06.
  pointer.SetPointerSmoothingSetting({true, 0.005f, 1.5f});
  SceneObject* target = World::Get().Create("Target");
  SceneObject* seen = rig->FindChild("XROrigin/RightPointer");
  pointer.MoveRayOrigin(target);
  // Called by hand with no frames in between, so each call is exactly one step of smoothing.
  pointer.Follow();
  ExpectNear(seen->Position(), Vec3(0), 1e-5f);
  target->SetPose({0.001f, 0, 0}, engine::FromAngles({0, 0.3f, 0}));
  pointer.Follow();
  ExpectNear(seen->Position(), {0.0002f, 0, 0}, 1e-6f);
  EXPECT_NEAR(seen->Angles().y, 0.06f, 0.01f);
  // Both changes are beyond the limits, so the pointer goes the whole way in one step and does not
  // lag behind large movements.
  target->SetPose({0.1f, 0, 0}, engine::FromAngles({0, 5, 0}));
  pointer.Follow();
  ExpectNear(seen->Position(), {0.1f, 0, 0}, 1e-6f);
  EXPECT_NEAR(seen->Angles().y, 5, 0.01f);

  SmoothPointerManager::Instance->SetPointerSmoothingSetting(-1);  // off
  // A step of 0.001, which was held back before, now has to arrive in full.
  target->SetPosition({0.101f, 0, 0});
  pointer.Follow();
  ExpectNear(seen->Position(), {0.101f, 0, 0}, 1e-6f);
  SmoothPointerManager::Instance->SetPointerSmoothingSetting(7);  // the strongest
  target->SetPosition({0.1f, 0, 0});
  pointer.Follow();
  // The target moved back from 0.101 to 0.1. Staying above 0.1005 means that less than half of the
  // way was covered.
  EXPECT_GT(seen->Position().x, 0.1005f);

  World::Get().DestroyNow(target);
  EXPECT_EQ(pointer.RayOrigin()->Name(), "Pointer target") << "back on the controller when the tool is gone";
}

TEST_F(PointerTest, TheLineEndsWhereTheRayDoesAndGrowsWithAPress) {
  auto* path = rig->FindChild("XROrigin/RightHand/Line")->Get<BezierCurvePath>();
  // The search includes inactive objects, since the tube is hidden whenever its line has no
  // length.
  auto* tube = path->Owner().GetBelow<BezierCurveMesh>(engine::Reach::InactiveToo);
  // The points and the direction all lie at height 0, so the height of the bounds is the thickness
  // of the tube: 0.002 at rest and 0.004 when pressed.
  path->RecalculateCurve({0, 0, 0}, engine::kForward, {1, 0, 2});
  const engine::Bounds bounds = tube->LocalBounds();
  ExpectNear(bounds.max, {1, 0, 2}, 0.003f);
  ExpectNear(bounds.min, {0, 0, 0}, 0.003f);
  EXPECT_NEAR(bounds.Size().y, 0.002f, 1e-5f);
  // Reports the press directly to the gesture manager. The curve is calculated again before it is
  // measured.
  Manager().PointerTriggerStateHasChanged(true, ControllerPriority::Primary);
  path->RecalculateCurve({0, 0, 0}, engine::kForward, {1, 0, 2});
  EXPECT_NEAR(tube->LocalBounds().Size().y, 0.004f, 1e-5f);

  // Start and end are the same point. The next call with a real length must bring the tube back.
  path->RecalculateCurve({1, 0, 2}, engine::kForward, {1, 0, 2});
  EXPECT_FALSE(tube->Owner().IsActive()) << "a line without length is hidden";
  path->RecalculateCurve({0, 0, 0}, engine::kForward, {1, 0, 2});
  EXPECT_TRUE(tube->Owner().IsActive());
}

TEST_F(PointerTest, NearGrabbingLeavesWhatTheRayIsOn) {
  MakePart("Pump", {0, 1.6f, 3}).Add<Part>();
  driver->PointAt("Pump");
  driver->RunFrames(3);
  EXPECT_THAT(Part::Take(), ElementsAre("enter Pump"));
  // The controller keeps pointing at the pump, so only the change of source can cause the exit,
  // and changing back must enter it again.
  Ray().ChangeGazeFocusSource(GazeManager::FocusedObjectSource::ProximitySourced);
  driver->RunFrames(3);
  EXPECT_THAT(Part::Take(), ElementsAre("exit Pump"));
  Ray().ChangeGazeFocusSource(GazeManager::FocusedObjectSource::LaserSourced);
  driver->RunFrames(3);
  EXPECT_THAT(Part::Take(), ElementsAre("enter Pump"));
}

TEST_F(PointerTest, NearGrabbingFindsTheThingThatIsMeant) {
  struct Thing {
    Vec3 place;
    float radius;
  };
  struct Case {
    const char* what;
    std::vector<Thing> things;
    int found;  // -1: none
  };
  // Places are relative to the hand. In the first case the surface is 0.19 away and out of reach.
  // With the hand inside both spheres their surfaces cannot tell them apart, and the nearer centre
  // at 0.02 wins over 0.03. In the last case the surfaces are at 0.097 and 0.095, so the second is
  // meant.
  const Case cases[] = {
      {"nothing in reach", {{{0.2f, 0, 0}, 0.01f}}, -1},
      {"one at the edge", {{{0.1f, 0, 0}, 0.01f}}, 0},
      {"the nearer of two", {{{0.09f, 0, 0}, 0.01f}, {{0, 0.04f, 0}, 0.01f}}, 1},
      {"both around the hand", {{{0.03f, 0, 0}, 0.05f}, {{0, 0.02f, 0}, 0.05f}}, 1},
      {"both at the edge", {{{0.107f, 0, 0}, 0.01f}, {{0, 0.105f, 0}, 0.01f}}, 1},
  };
  auto* reach = Controller(Hand::Right).Owner().Get<GrabControllerProximityHandler>();
  for (const Case& each : cases) {
    SCOPED_TRACE(each.what);
    std::vector<SceneObject*> made;
    for (const Thing& thing : each.things) {
      made.push_back(World::Get().Create("Thing"));
      made.back()->SetPosition(reach->Owner().Position() + thing.place);
      made.back()->Add<engine::SphereCollider>()->SetRadius(thing.radius);
    }
    // Near grabbing is switched on anew in each case, after the things are in place, and off again
    // before they are destroyed.
    Ray().ChangeGazeFocusSource(GazeManager::FocusedObjectSource::ProximitySourced);
    driver->RunFrames(2);
    EXPECT_EQ(reach->HitTransform(), each.found < 0 ? nullptr : made[each.found]);
    EXPECT_EQ(Ray().FocusedObject(), reach->HitTransform());
    Ray().ChangeGazeFocusSource(GazeManager::FocusedObjectSource::LaserSourced);
    // Without this the things of one case would be found in the next.
    for (SceneObject* thing : made) World::Get().DestroyNow(thing);
  }
}
