// The overlay menu, and what rides on the controllers.
#include "../engine/core/LoggedLines.h"
#include "engine/devices/Devices.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiImage.h"
#include "input/gestures/GestureManager.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "Interface.h"
#include "shell/ApplicationManager.h"
#include "ui/controllers/ControllerCanvasManager.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/menu/IOverlayPage.h"
#include "ui/menu/OverlayMenuManager.h"
#include "ui/space/BoxLookBehaviour.h"
#include "ui/space/CameraViewFollowerBehaviour.h"
#include "ui/tooltips/CurvedCanvasTooltipManager.h"

using namespace brindlow;
using namespace engine;
using namespace testing;

namespace {

// A page whose pending changes are switched on by hand. It stores the action it is given instead
// of running it, so a test can stop between the wish to close and the user's choice, then call
// afterChoice to go on.
struct GraphicsPage : Component, IOverlayPage {
  void CloseUI() override { OnClosed(); }
  bool PendingChanges() const override { return hasChanges; }
  void RequirePendingChangesAction(std::function<void()> action) override { afterChoice = std::move(action); }
  bool hasChanges = false;
  std::function<void()> afterChoice;
};

// Reports grab mode from the start, so a test has to supply only the press of the two-handed
// toggle.
struct OpenLayout : Component, ILayoutGrabMode {
  bool IsInComponentGrabMode() const override { return true; }
};

class OverlaysTest : public InterfaceTest {
 protected:
  OverlaysTest() {
    Template::Get("OverlayMenu")->Make(nullptr, [this](SceneObject& made) {
      graphics = World::Get().Create("Page", made.FindChild("Graphics"))->Add<GraphicsPage>();
    });
    // menu is a member with an initialiser, so it is bound before this body runs and can be the
    // receiver. Without this link the interaction menu would not hear that the overlay menu
    // opened, and would not step aside.
    OverlayMenuManager::Instance->OverlayMenuActiveStateChanged.Add(
        &menu, &InteractionMenuManager::OnOverlayMenuActiveStateChanged);  // it woke first here
    Make("ControllerInterface");
    driver->RunFrames(2);
  }
  void PressMenuButton() { driver->Press(Driver::Button::Menu, Hand::Left); }
  static bool IsOpen() { return OverlayMenuManager::Instance->MenuActive(); }
  // Looked up anew on each call and dereferenced unchecked, so the controllers' overlays must
  // exist by then.
  static ControllerOverlayViewModel& Left() { return *ControllerOverlayManager::OtherController(); }
  // The region may be a path of its own: "Pad/Lower" is read from Face/Pad/Lower. The result is
  // the alpha of the image's colour at this moment, so it can be caught halfway through a fade.
  static float Opacity(const char* region) {
    return Left().Owner().FindChild(std::string("Face/") + region)->Get<UiImage>()->Color().a;
  }

  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  GraphicsPage* graphics = nullptr;
};

TEST_F(OverlaysTest, TheOverlayMenuTakesThePlaceOfTheInteractionMenuForAWhile) {
  menu.SetInteractionMenuMode(InteractionMenuMode::SingleUserVisualisation);
  const Vec3 place = menu.Owner().Position();
  // The head turns away before the overlay menu opens. A menu that was placed afresh on its return
  // would land elsewhere and fail the comparison with place.
  driver->LookAt(Vec3(-4, 1, 0));
  PressMenuButton();
  driver->WaitFor("the menu to go", [&] { return !menu.InteractionMenuActive(); });
  driver->Click("Bar/Close");
  EXPECT_TRUE(menu.InteractionMenuActive());
  EXPECT_EQ(menu.Owner().Position(), place);

  // Now the menu is hidden beforehand. Opening and closing the overlay menu must restore the state
  // it found, not simply show the interaction menu; the wait gives a wrong return time to happen.
  menu.SetMenuActive(false, true);
  PressMenuButton();
  PressMenuButton();
  driver->Wait(0.3f);
  EXPECT_FALSE(menu.InteractionMenuActive()) << "a hidden menu stays hidden";
}

TEST_F(OverlaysTest, TheMenusComeAlongWhenTheUserIsPlacedElsewhere) {
  const SceneObject& head = Camera::Main()->Owner();
  const SceneObject& overlay = OverlayMenuManager::Instance->Owner();
  menu.SetInteractionMenuMode(InteractionMenuMode::SingleUserVisualisation);
  PressMenuButton();
  driver->StandAt({1, 0, 1});
  // Standing elsewhere is followed by a request to recentre, raised here by hand. The positions
  // are compared exactly: the overlay menu sits at the head itself, not near it.
  Devices::Get().PlacementAsked(XrDevice::Placement::Recentre);
  EXPECT_EQ(overlay.Position(), head.Position());
  NavigationBehaviour::Instance->TeleportToPoint(PlayerPositioningType::FeetPosition, {8, 0, 8});
  driver->Wait(0.5f);
  EXPECT_NEAR(head.Position().x, 8, 0.01f);
  EXPECT_EQ(overlay.Position(), head.Position());
  // The interaction menu was placed before the user went from (1, 1) to (8, 8) on the floor,
  // almost ten metres. Being within 1.5 of the head therefore shows that it was placed again on
  // its return.
  PressMenuButton();
  EXPECT_LT(glm::distance(menu.Owner().Position(), head.Position()), 1.5f);
}

TEST_F(OverlaysTest, ChangedGraphicsSettingsAreSettledBeforeTheMenuCloses) {
  PressMenuButton();
  driver->Click("Bar/Graphics");
  EXPECT_TRUE(graphics->Owner().IsActiveInHierarchy());
  EXPECT_FALSE(driver->IsShown("System menu"));
  // From here a press of the menu button has to ask the open page first, which answers through
  // PendingChanges.
  graphics->hasChanges = true;
  PressMenuButton();
  // This has to be an ASSERT. Had the menu closed without asking, afterChoice could be empty, and
  // calling an empty std::function throws.
  ASSERT_TRUE(IsOpen());
  graphics->afterChoice();
  EXPECT_FALSE(IsOpen());

  // hasChanges is still true, but reopening begins at the system menu and not at the page that was
  // open last.
  PressMenuButton();
  EXPECT_TRUE(driver->IsShown("System menu"));
  EXPECT_FALSE(graphics->Owner().IsActiveInHierarchy());
}

TEST_F(OverlaysTest, TheFirstSetKeepsAControllerUntilItIsReleasedOrForcedAway) {
  LoggedLines log;
  Left().SetOverlayDataSet("HideShow", true);
  Left().SetOverlayDataSet("UndoRedo", true);
  // Releasing a set that does not hold the controller changes nothing, and is silent too:
  // ElementsAre accepts exactly one logged line, the one for the refused request.
  Left().SetOverlayDataSet("UndoRedo", false);
  EXPECT_EQ(Left().ActiveOverlay(), "HideShow");
  EXPECT_THAT(log.lines, ElementsAre(HasSubstr("Ignoring overlay change (active=HideShow, ignored=UndoRedo)")));

  // The third argument forces a set in although another is active. The names follow one another
  // without a release, so each round replaces the set of the round before.
  for (const char* name :
       {"UndoRedo", "SceneryGrab", "SceneryGrabMulti", "ComponentGrab", "ComponentManipulationBoxGrab"}) {
    Left().SetOverlayDataSet(name, true, true);
    EXPECT_EQ(Left().ActiveOverlay(), name);
  }
  Left().SetLowerState(true);
  EXPECT_FALSE(Left().IsLowerEnabled()) << "this set has no lower half";
  // Forcing in a name without a set does not keep the previous one: the overlay is switched off.
  Left().SetOverlayDataSet("Unknown", true, true);
  EXPECT_FALSE(Left().Owner().IsActive());
}

TEST_F(OverlaysTest, RegionsFadeAndTheGripFollowsItsHalf) {
  Left().SetOverlayDataSet("HideShow", true);
  // The resting opacity, read before a half is switched on; the later checks are relative to it.
  const float grey = Opacity("Pad/Lower");
  Left().SetLowerState(true);
  // 0.2 seconds ends in the middle of the fade, hence strictly between grey and 1. The grip's icon
  // must have the very same value as the lower half, while the upper half has not moved.
  driver->Wait(0.2f);
  EXPECT_THAT(Opacity("Pad/Lower"), AllOf(Gt(grey), Lt(1)));
  EXPECT_EQ(Opacity("LeftGrip/Icon"), Opacity("Pad/Lower"));
  EXPECT_EQ(Opacity("Pad/Upper"), grey);
  Left().SetLowerState(false);
  // The fade had run for 0.2 seconds, so turning round needs about as long and 0.25 is enough. A
  // fade back that took its full length from here would not have arrived.
  driver->Wait(0.25f);
  EXPECT_FLOAT_EQ(Opacity("Pad/Lower"), grey) << "back in the time it had run";

  Left().SetOverlayDataSet("HideShow", true);
  EXPECT_EQ(Opacity("Pad/Upper"), grey) << "asking for the set again must not lose its icon";
}

TEST_F(OverlaysTest, OverlaysWaitForTheOverlayMenuAndAreRightAfterIt) {
  Left().SetOverlayDataSet("UndoRedo", true);
  PressMenuButton();
  EXPECT_FALSE(Left().Owner().IsActive());
  // The state changes while the overlay is hidden. It must not be lost: after the menu closes the
  // upper half is fully opaque.
  Left().SetUpperState(true);
  driver->Wait(0.6f);
  PressMenuButton();
  EXPECT_TRUE(Left().Owner().IsActiveInHierarchy());
  EXPECT_FLOAT_EQ(Opacity("Pad/Upper"), 1);
  // This controller was given no set, so closing the menu must not switch its overlay on.
  EXPECT_FALSE(ControllerOverlayManager::PointerController()->Owner().IsActive());
}

TEST_F(OverlaysTest, ATwoHandedGrabBringsTogglesThatSummonTheMenu) {
  menu.SetInteractionMenuMode(InteractionMenuMode::SingleUserLayouts);
  menu.SetMenuActive(false, true);
  auto* layout = World::Get().Create("Layout")->Add<OpenLayout>();
  ControllerCanvasManager::Instance->SetLayoutBehaviour(layout);
  driver->Wait(0.3f);
  EXPECT_FALSE(driver->IsShown("Summon/Toggle"));
  // Grab mode alone, which the layout reported all along, did not bring the toggle; the two-handed
  // press does. The hand is raised before the click because the toggle is on the left hand's
  // canvas.
  layout->OnGrabModeTwoHandedTogglePressed(true);
  driver->Raise(Hand::Left);
  driver->Click("LeftCanvas/Canvas/Summon/Toggle");
  EXPECT_TRUE(menu.InteractionMenuActive());
}

TEST_F(OverlaysTest, TheRunningGestureShowsOnTheRightController) {
  EXPECT_FALSE(driver->IsShown("Gesture/Badge"));
  GestureManager::Instance->StartRotateGesture();
  driver->WaitUntilShown("Gesture/Badge");
  GestureManager::Instance->EndGesture();
  driver->WaitUntilGone("Gesture/Badge");
}

TEST_F(OverlaysTest, ATooltipStaysInsideABentCanvas) {
  SceneObject& board = Make("Board");
  RectOf(board).SetSize({2000, 1000});
  Canvas& canvas = *board.Get<Canvas>();
  canvas.SetBendRadius(1500);
  RectTransform& control = RectOf(*World::Get().Create("Control", &board));
  // With both anchors in the middle, anchored positions count from the centre of the board, which
  // reaches 1000 to either side and 500 up and down.
  control.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  CurvedCanvasTooltipManager& tooltips = *CurvedCanvasTooltipManager::Instance;
  tooltips.ShowTooltipTooltip({"Shadows", "Cast by the sun", &control});
  driver->WaitUntilShown("Cast by the sun");
  const Vec2 size = RectOf(*tooltips.Owner().FindChild("Panel")).Size();
  // Pairs of the control's place and the expected upper left corner of the tooltip. The first has
  // room and stays at the control. The second would run over the edge, so it is moved to end 50
  // units inside: were the panel 400 by 200, its corner would be at (550, -250).
  const std::pair<Vec2, Vec2> cases[] = {{{-600, 100}, {-600, 100}}, {{900, -480}, {950 - size.x, -450 + size.y}}};
  for (const auto& [at, corner] : cases) {
    control.SetAnchoredPosition(at);
    driver->RunFrames(1);
    EXPECT_LT(glm::distance(tooltips.Owner().Position(), canvas.ToWorld(corner)), 1e-3f);
  }
}

TEST_F(OverlaysTest, BoxesTurnInQuartersAndFollowersKeepLooselyAhead) {
  const SceneObject& eyes = Camera::Main()->Owner();
  SceneObject& box = World::Get().Create("Box")->Add<BoxLookBehaviour>()->Owner();
  // Pairs of the way from the box to the eyes and the nearest quarter turn. For (2, 0, 1) the
  // angle is about 63 degrees, which goes to 90; (-2, 0, -1) is about 243 and goes to 270; (1, 0,
  // -2) is about 153 and goes to 180.
  const std::pair<Vec3, float> cases[] = {{{0, 0, 2}, 0}, {{2, 0, 1}, 90}, {{-2, 0, -1}, 270}, {{1, 0, -2}, 180}};
  for (const auto& [toEyes, yaw] : cases) {
    box.SetPosition(eyes.Position() - toEyes);
    driver->Wait(0.6f);
    EXPECT_NEAR(box.LocalAngles().y, yaw, 0.01f);
  }

  auto& follower = *World::Get().Create("Follower")->Add<CameraViewFollowerBehaviour>();
  follower.SetInitialPosition();
  driver->LookAt(Vec3(0, 1.6f, -5));
  driver->Wait(4);
  // The follower does not reach the point 1.5 ahead of the eyes. It stops once it is half a metre
  // away, so that slack is the expected distance, not zero.
  EXPECT_NEAR(glm::distance(follower.Owner().Position(), eyes.Position() + eyes.Forward() * 1.5f), 0.5f, 0.02f);
}

}  // namespace
