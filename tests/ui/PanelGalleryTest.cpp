// A person goes through the gallery of panels, with both hands.
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollBar.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "Interface.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/lists/ScrollViewContentVisibilityHandler.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelsManager.h"
#include "ui/panels/PanelTransformManager.h"

using namespace brindlow;
using engine::Hand;
using engine::SceneObject;
using engine::Vec3;
using testing::FloatNear;
using Button = engine::Driver::Button;

namespace {

constexpr Hand kHands[] = {Hand::Right, Hand::Left};

class PanelGalleryTest : public InterfaceTest {
 protected:
  PanelGalleryTest() : InterfaceTest("PanelGallery") { driver->LookAt(Vec3(0, 1.6f, 2)); }

  // Finds the panel by its name in the scene and dereferences the result at once, so the name must
  // exist there.
  static BasePanelBehaviour& Panel(std::string_view name) { return *Find(name).Get<BasePanelBehaviour>(); }
  static size_t Carried() { return PanelTransformManager::Instance->CurrentlyGrabbedPanels().size(); }
  // Leaves the trigger held, so the caller must release it with the same hand. Pointing comes
  // before holding, because the press takes whatever the hand points at.
  void Take(std::string_view panel, Hand hand) {
    driver->PointAt(Find(panel).FindChild("TitleBar/Grip")->Position(), hand);
    driver->Hold(Button::Trigger, hand);
  }
};

TEST_F(PanelGalleryTest, DialogsAreAnsweredWithEitherHand) {
  // The opener is what gets clicked and the answer is the button that must appear. "Question" is
  // listed three times because each of its answers closes the dialog, which then has to be opened
  // again.
  const struct {
    const char *opener, *answer;
  } dialogs[] = {{"Message", "Message/Buttons/Close"},
                 {"Error", "Error/Buttons/Close"},
                 {"Question", "Leaving/Buttons/Yes"},
                 {"Question", "Leaving/Buttons/No"},
                 {"Question", "Leaving/Buttons/Cancel"}};
  for (const Hand hand : kHands)
    for (const auto& dialog : dialogs) {
      driver->Click(dialog.opener, hand);
      EXPECT_TRUE(driver->IsShown(dialog.answer)) << dialog.opener;
      driver->Click(dialog.answer, hand);
      EXPECT_FALSE(driver->IsShown(dialog.answer));
    }
}

TEST_F(PanelGalleryTest, PanelsAreCarriedByTheirTitleBars) {
  driver->Click("Fields");
  SceneObject& panel = Panel("Fields").Owner();
  for (const Hand hand : kHands) {
    // Read anew for each hand, as the round before has already moved the panel.
    const Vec3 before = panel.Position();
    Take("Fields", hand);
    ASSERT_EQ(Carried(), 1u);
    driver->PointAt(panel.FindChild("TitleBar/Grip")->Position() + Vec3(0.3f, 0, 0), hand);
    // Taken after the sideways move and before the stick is pushed, so the growth checked below
    // comes from the stick alone. The stick is centred again before the release, or it would go on
    // pushing in the next round.
    const float distance = PanelTransformManager::Instance->CurrentlyGrabbedPanels()[0].PanelDistance;
    driver->PushThumbstick({0, 1}, hand);
    driver->RunFrames(10);
    driver->PushThumbstick({0, 0}, hand);
    EXPECT_GT(PanelTransformManager::Instance->CurrentlyGrabbedPanels()[0].PanelDistance, distance + 0.15f);
    driver->Release(Button::Trigger, hand);
    driver->RunFrames(2);
    EXPECT_EQ(Carried(), 0u);
    EXPECT_GT(panel.Position().x, before.x + 0.2f);
    // A carried panel that is let go must end up under Panels again, or the next hand would start
    // from a different parent.
    EXPECT_EQ(panel.Parent(), &Find("Panels"));
  }
}

TEST_F(PanelGalleryTest, APanelWithoutATitleBarIsCarriedByItsHeader) {
  driver->Click("Legend");
  const Vec3 before = Find("Legend").Position();
  driver->PointAt("Header/Title");
  driver->Hold(Button::Trigger, Hand::Right);
  // The panel is held by its header and not by its centre, so it need not land exactly at the
  // place pointed at. The check therefore asks for 0.3 of the 0.5 to the left.
  driver->PointAt(before - Vec3(0.5f, 0, 0));
  driver->Release(Button::Trigger, Hand::Right);
  EXPECT_LT(Find("Legend").Position().x, before.x - 0.3f);
}

TEST_F(PanelGalleryTest, APanelIsHandedOverAndMayVanishInTheHand) {
  driver->Click("Fields");
  Take("Fields", Hand::Right);
  const SceneObject& panel = Panel("Fields").Owner();
  const Vec3 place = panel.Position();
  // The left hand takes the grip 0.1 beside its middle. The panel must not jump to the new ray,
  // which is why its place is compared to within a centimetre, and the grab must pass on instead
  // of adding a second entry.
  driver->PointAt(panel.FindChild("TitleBar/Grip")->Position() + Vec3(0.1f, 0, 0), Hand::Left);
  driver->Hold(Button::Trigger, Hand::Left);
  driver->RunFrames(2);
  ASSERT_EQ(Carried(), 1u);
  EXPECT_LT(glm::distance(panel.Position(), place), 0.01f);
  EXPECT_EQ(PanelTransformManager::Instance->CurrentlyGrabbedPanels()[0].GrabbingControllerPriority,
            ControllerPriority::Secondary);
  driver->Release(Button::Trigger, Hand::Right);
  EXPECT_EQ(Carried(), 1u) << "the first hand let go of nothing";
  // The panel goes while the left hand still holds it. Releasing afterwards must cope with that
  // and leave no entry behind. The reference named panel must not be used past this point.
  Panel("Fields").DestroyPanel();
  driver->RunFrames(2);
  driver->Release(Button::Trigger, Hand::Left);
  driver->RunFrames(2);
  EXPECT_EQ(Carried(), 0u);
}

TEST_F(PanelGalleryTest, APanelLockedByTheOtherHandStaysLocked) {
  driver->Click("Fields");
  Take("Fields", Hand::Right);
  // The lock is pressed while the right hand is still carrying. The release that follows would
  // normally put the panel back under Panels; a locked one has to stay under Carrying.
  driver->Click("Fields/TitleBar/Lock", Hand::Left);
  driver->Release(Button::Trigger, Hand::Right);
  driver->RunFrames(2);
  EXPECT_EQ(Carried(), 0u);
  EXPECT_EQ(Panel("Fields").Owner().Parent(), &Find("Carrying"));
}

TEST_F(PanelGalleryTest, PanelsAreLockedToTheMenuFromTheirBarAndFromTheList) {
  driver->Click("Fields");
  SceneObject& panel = Panel("Fields").Owner();
  const Vec3 place = panel.Position();
  driver->Click("Fields/TitleBar/Lock", Hand::Left);
  EXPECT_EQ(panel.Parent(), &Find("Carrying"));
  EXPECT_TRUE(Panel("Fields").IsLocked());
  // Locking changes the parent but must keep the place in the world.
  EXPECT_LT(glm::distance(panel.Position(), place), 1e-4f);

  PanelsManager::Instance->SetPanelsDisplayActiveState(true);
  // The row is found by its caption, since its index depends on the other panels listed. The
  // ASSERT below stops the test before a null row is used.
  SceneObject* row = nullptr;
  for (SceneObject* each : Find("List").FindChild("Content/Body/Rows/Window/Content")->Children())
    if (each->FindChild("Text")->Get<engine::UiText>()->Text() == "Fields") row = each;
  ASSERT_TRUE(row);
  auto* pin = row->FindChild("Buttons/Pin")->Get<engine::Toggle>();
  EXPECT_TRUE(pin->IsOn());
  // Switching the pin off from code has to work like a press: the panel returns to Panels, and the
  // toggle in its title bar follows, so the two controls cannot disagree.
  pin->SetOn(false);
  EXPECT_EQ(panel.Parent(), &Find("Panels"));
  EXPECT_FALSE(panel.FindChild("TitleBar/Lock")->Get<engine::Toggle>()->IsOn());
  EXPECT_FALSE(Panel("Fields").IsLocked());
}

TEST_F(PanelGalleryTest, PanelsAreMinimisedClosedAndArranged) {
  for (const char* name : {"Lists", "Document", "Fields"}) Panel(name).ShowPanel();
  // Minimising hides a panel but keeps it available, while closing also ends its availability.
  // That is why bringing it back after Close takes two calls, SetPanelIsAvailable and then
  // ShowPanel.
  driver->Click("Fields/TitleBar/Minimise", Hand::Left);
  EXPECT_FALSE(Panel("Fields").IsShowing());
  EXPECT_TRUE(Panel("Fields").IsAvailable());
  Panel("Fields").ShowPanel();
  driver->Click("Fields/TitleBar/Close");
  EXPECT_FALSE(Panel("Fields").IsAvailable());
  Panel("Fields").SetPanelIsAvailable(true);
  Panel("Fields").ShowPanel();

  PanelsManager::Instance->SetPanelsDisplayActiveState(true);
  driver->Click("Arrange around me");
  const Vec3 first = Panel("Fields").Owner().Position(), second = Panel("Lists").Owner().Position(),
             third = Panel("Document").Owner().Position();
  EXPECT_THAT(second.y, FloatNear(first.y, 1e-4f));
  // Three pairs are compared, not just neighbours, because panels arranged around the user could
  // otherwise meet at the ends.
  for (const float apart : {glm::distance(first, second), glm::distance(second, third), glm::distance(first, third)})
    EXPECT_GT(apart, 0.8f) << "as wide as a panel";
}

TEST_F(PanelGalleryTest, ASentenceIsTypedWithTheKeyboardInTheScene) {
  driver->Click("Fields");
  driver->Click("Remark field/Field");
  const engine::InputField& field = *Find("Remark field").FindChild("Field")->Get<engine::InputField>();
  const auto press = [&](std::initializer_list<const char*> keys) {
    for (const char* key : keys) driver->Click(std::string("Keyboard/Panel/Full/") + key);
  };
  // Clicks one key for each character, so a capital needs shift or caps lock pressed beforehand.
  const auto type = [&](std::string_view text) {
    for (const char c : text) driver->Click(std::string(1, c));
  };
  // Shift counts for one character, so "alve" follows in small letters without another press. The
  // x after the 7 is there to be removed by Backspace.
  press({"Fourth/Left shift"});
  type("Valve");
  press({"Fifth/Space"});
  type("7x");
  press({"First/Backspace", "Fifth/Space"});
  type("leaks");
  press({"Fourth/Right shift"});
  driver->Click("!");
  // Home and Delete take off the first letter, leaving "alve 7 leaks!". Caps lock stays on until
  // it is pressed again, so it is switched off after the V. The caret is now behind that V, which
  // is where the next space goes.
  press({"Fifth/Home", "Fifth/Delete"});
  press({"Third/Caps lock"});
  type("V");
  press({"Third/Caps lock"});
  EXPECT_EQ(field.Text(), "Valve 7 leaks!");
  driver->Type(" ");
  EXPECT_EQ(field.Text(), "V alve 7 leaks!") << "the computer's keyboard types at the same place";
  // Backspace removes the space just typed. Return closes the keyboard and adds nothing to the
  // text.
  press({"First/Backspace", "Third/Return"});
  EXPECT_EQ(field.Text(), "Valve 7 leaks!");
  EXPECT_FALSE(Find("Keyboard").IsActive());
}

TEST_F(PanelGalleryTest, ScrollsThroughFiveThousandRows) {
  SceneObject& panel = *engine::Template::Get("FloatingPanel")->Make();
  panel.SetPosition({0, 1.6f, 1});
  SceneObject& list = *engine::Template::Get("LongList")->Make(panel.FindChild("Content"));
  ScrollViewContentVisibilityHandler::Rows rows;
  for (int i = 0; i < 5000; ++i) {
    SceneObject* row = engine::Template::Get("LongListRow")->Make(list.FindChild("Window/Content"));
    row->FindChild("Shown/Text")->Get<engine::UiText>()->SetText(fmt::format("Part {}", i));
    rows.emplace_back(row->Get<ScrollViewElementActiveStateHandler>());
  }
  list.Get<ScrollViewContentVisibilityHandler>()->SetViewContent(rows);
  driver->RunFrames(4);
  // Looks at the part of the row that is switched on and off, not at the row object itself.
  const auto isActive = [](const auto& row) { return row->VisibilityElementRectTransform()->Owner().IsActive(); };
  EXPECT_TRUE(driver->IsShown("Part 0"));
  // Thirty is an upper limit for what is active at one time: the number of rows in view matters,
  // not the 5000 in the list.
  EXPECT_LT(std::ranges::count_if(rows, isActive), 30);

  driver->PointAt("Part 3");
  // Thirty steps down from the row under the pointer should bring Part 33 into view, as 3 + 30 =
  // 33.
  driver->Scroll({0, -30});
  driver->RunFrames(3);
  EXPECT_TRUE(driver->IsShown("Part 33")) << driver->DescribeScreen();
  // Position 0 is the lower end of the list, so the last row must show. Jumping there must also
  // switch off the rows left behind, hence the second count.
  list.Get<engine::ScrollView>()->SetVerticalPosition(0);
  driver->RunFrames(3);
  EXPECT_TRUE(driver->IsShown("Part 4999"));
  EXPECT_LT(std::ranges::count_if(rows, isActive), 30);
}

}  // namespace
