/*
 * Checks which hints appear beside a controller and when. They depend on several things at once:
 * the person looking at the controller, the setting, an open overlay menu, an override by a tool,
 * and the message chosen for a button. The tests move a simulated hand into view or out of it,
 * raise menu events through empty menu types, and read the titles found below the controller.
 */
#include "engine/scene/Assets.h"
#include "engine/ui/UiText.h"
#include "input/hints/ControllerTooltip.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "input/IMenuModes.h"
#include "input/IOverlayMenu.h"
#include "Rig.h"
#include "shell/ApplicationManager.h"

using namespace brindlow;
using engine::Hand;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using Type = ControllerTooltipType;

namespace {

struct OverlayMenu : IOverlayMenu {};
struct Menu : IMenuModes {};

constexpr auto kRight = ControllerHandedness::Right, kLeft = ControllerHandedness::Left;

class HintsTest : public RigTest {
 protected:
  // The setting lives in a singleton that outlasts the fixture, so the destructor switches it off
  // again for the tests that follow.
  HintsTest() { ApplicationManager::Instance().SetControllerTooltipsEnabled(true); }
  ~HintsTest() override { ApplicationManager::Instance().SetControllerTooltipsEnabled(false); }

  // The default place is in front of the face, where the person looks. The frames give the hints
  // time to react.
  void HoldUp(Hand hand, engine::Vec3 place = {0, 1.62f, 0.45f}) {
    Device().SetHand(hand, {place, engine::kNoRotation});
    driver->RunFrames(3);
  }
  // Puts the hand down at its own side, at a height of 0.9, which is out of view.
  void LetDown(Hand hand) { HoldUp(hand, {hand == Hand::Left ? -0.3f : 0.3f, 0.9f, 0.1f}); }
  // The titles that a person sees beside a controller.
  static std::vector<std::string> Shown(Hand hand) {
    std::vector<std::string> titles;
    for (const auto* hint : Controller(hand).ControllerHolderTransform()->GetAllBelow<ControllerTooltip>())
      titles.push_back(hint->Owner().GetBelow<engine::UiText>()->Text());
    return titles;
  }
  static std::shared_ptr<ControllerTooltipMessage> Message(const char* name) {
    return engine::Assets::Get<ControllerTooltipMessage>(name);
  }
  static ControllerTooltipsManager& Hints() { return *ControllerTooltipsManager::Instance; }
};

}  // namespace

TEST_F(HintsTest, ShowWhileThePersonLooksAtTheController) {
  EXPECT_THAT(Shown(Hand::Right), IsEmpty());
  HoldUp(Hand::Right);
  // Compared without order, since the order in the hierarchy doesn't matter to the person.
  EXPECT_THAT(Shown(Hand::Right), UnorderedElementsAre("Select", "Way of moving", "Turn right"));
  EXPECT_THAT(Shown(Hand::Left), IsEmpty());

  OverlayMenu menu;
  Hints().LinkOverlayMenuManager(&menu);
  menu.OverlayMenuActiveStateChanged(true);
  EXPECT_THAT(Shown(Hand::Right), IsEmpty());
  ApplicationManager::Instance().SetControllerTooltipsEnabled(true);
  EXPECT_THAT(Shown(Hand::Right), IsEmpty()) << "the setting counts once the menu is closed";
  menu.OverlayMenuActiveStateChanged(false);
  driver->RunFrames(2);
  EXPECT_EQ(Shown(Hand::Right).size(), 3u);

  LetDown(Hand::Right);
  EXPECT_THAT(Shown(Hand::Right), IsEmpty());
}

TEST_F(HintsTest, StayAwayWhenThePersonLooksElsewhereMeanwhile) {
  OverlayMenu menu;
  Hints().LinkOverlayMenuManager(&menu);
  struct Case {
    const char* what;
    // Called with true to hide the hints and with false to allow them again. The last two cases
    // turn the value round because their calls ask for visibility.
    std::function<void(bool)> hide;
  };
  const Case cases[] = {
      {"menu", [&](bool isHidden) { menu.OverlayMenuActiveStateChanged(isHidden); }},
      {"setting", [](bool isHidden) { ApplicationManager::Instance().SetControllerTooltipsEnabled(!isHidden); }},
      {"another tool", [](bool isHidden) { Hints().SetControllerTooltipVisibilityOverride(kRight, !isHidden); }},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.what);
    HoldUp(Hand::Right);
    EXPECT_EQ(Shown(Hand::Right).size(), 3u);
    each.hide(true);
    // The hand goes down while the hints are hidden for another reason. When that reason ends,
    // they must go by where the controller is now and not return from an earlier state.
    LetDown(Hand::Right);
    each.hide(false);
    driver->RunFrames(2);
    EXPECT_THAT(Shown(Hand::Right), IsEmpty());
  }
}

TEST_F(HintsTest, ChangeWithTheToolAndComeBack) {
  HoldUp(Hand::Right);
  Manager().StartZoomGesture(&Manager());
  EXPECT_THAT(Shown(Hand::Right), testing::Contains("Scale the model"));
  // Ending the gesture brings back the messages that were there before, without a call from the
  // test.
  Manager().EndGesture();
  EXPECT_THAT(Shown(Hand::Right), testing::Not(testing::Contains("Scale the model")));

  // The last argument makes a message the button's default. "Hide or show" covers it without
  // replacing it, so restoring gives "Show all" again. Once the default is cleared, restoring
  // leaves nothing to show.
  Hints().SetControllerTooltipMessage(kRight, Type::Grip, Message("Show all"), true);
  Hints().SetControllerTooltipMessage(kRight, Type::Grip, Message("Hide or show"), false);
  EXPECT_THAT(Shown(Hand::Right), testing::Contains("Hide"));
  Hints().RestoreDefaultControllerTooltipMessage(kRight, Type::Grip);
  EXPECT_THAT(Shown(Hand::Right), testing::Contains("Show all"));
  Hints().ClearDefaultControllerTooltipMessage(kRight, Type::Grip);
  Hints().RestoreDefaultControllerTooltipMessage(kRight, Type::Grip);
  EXPECT_THAT(Shown(Hand::Right), testing::Not(testing::Contains("Show all")));
}

TEST_F(HintsTest, FollowTheMenusMode) {
  Menu menu;
  Hints().LinkInteractionMenuManager(&menu);
  HoldUp(Hand::Left);
  // Changing the mode while the hand is in view must change the hints at once, with no frame in
  // between.
  menu.MenuModeChanged(InteractionMenuMode::SelectModel);
  EXPECT_THAT(Shown(Hand::Left), UnorderedElementsAre("Menu", "Turn left"));
  menu.MenuModeChanged(InteractionMenuMode::NoInteraction);
  EXPECT_THAT(Shown(Hand::Left), ElementsAre("Turn left"));
}

TEST_F(HintsTest, WaitForTheControllerToBeFound) {
  // The new rig has run no frame yet, so the messages are set before its controller is found and
  // have to be kept until then.
  engine::World::Get().DestroyNow(rig);
  rig = engine::Template::Get("PlayerRig")->Make();
  Hints().SetControllerTooltipMessage(kLeft, Type::Grip, Message("Show all"), false);
  // A message for an unknown button must do no harm, and the grip's message still has to appear.
  Hints().SetControllerTooltipMessage(kLeft, Type::Unknown, Message("Show all"), false);
  HoldUp(Hand::Left);
  EXPECT_THAT(Shown(Hand::Left), testing::Contains("Show all"));
}
