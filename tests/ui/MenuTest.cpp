/*
 * Works the interaction menu with simulated rays, triggers and head movements, and through its
 * manager, and checks what shows and what gets called. The fixture gives the menu one row whose
 * cells report to `told`, so a test can compare the order of events as well as the end state.
 * Fading, folding and destruction take frames, so many checks come after a wait or a few frames.
 * The row's slot, which repeats the last quick action, ties many of the tests together.
 */
#include "../engine/core/LoggedLines.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "input/player/DeviceManager.h"
#include "Interface.h"
#include "shell/IProgressIndicator.h"
#include "ui/menu/InteractionMenuButton.h"
#include "ui/menu/InteractionMenuRow.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/menu/MenuPinBehaviour.h"
#include "ui/menu/MenuPositionManager.h"
#include "ui/menu/QuickSelectableHandler.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelsManager.h"

using namespace brindlow;
using namespace engine;
using namespace testing;
using Mode = InteractionMenuMode;

namespace {

// A menu with the row "Tools": the quick toggles Saw and Drill, which exclude each other, the quick button Sweep and
// the plain toggle Lamp.
class MenuTest : public InterfaceTest {
 protected:
  // The row and its cells exist by now, since the member initialisers below run before this body.
  MenuTest() {
    for (InteractionMenuToggle* tool : {&saw, &drill}) {
      menu.AddToInteractionToggleGroup("tools", tool);
      tool->Changed.Add(nullptr,
                        [this, tool](bool isOn) { told.push_back(tool->Owner().Name() + (isOn ? " on" : " off")); });
    }
    sweep.Clicked.Add(nullptr, [this] { told.push_back("Sweep"); });
    // `AddCell` only puts cells under the row's object and sets their fields, so the row has to
    // gather them before it can use them. Tests that add cells later make the same call.
    row.UpdateInteractablesList();
    menu.SetInteractionMenuMode(Mode::SingleUserVisualisation);
    driver->Wait(0.3f);
  }

  InteractionMenuRow& AddRow(const char* kind, const char* name) {
    auto* added = Template::Get(kind)->Make()->Add<MenuRowTransitioning>();
    added->Owner().SetName(name);
    menu.AddMenuRowRelativeToBottom(added, 0);
    // The slot falls back to this name when it holds no action.
    added->LinkedQuickSelectable()->SetDefaultName(name);
    return *added;
  }
  template <class Cell>
  static Cell& AddCell(InteractionMenuRow& to, const char* name, bool isQuick) {
    const char* kind = std::is_same_v<Cell, InteractionMenuButton> ? "MenuButton" : "MenuToggle";
    Cell& cell = *Template::Get(kind)->Make(to.Owner().FindChild("Cells"))->template Get<Cell>();
    cell.Owner().SetName(name);
    cell.SetTextElements(name, std::string("About ") + name, name);
    // The field is set through the base class, so one line serves buttons and toggles alike.
    SetField<InteractionMenuSelectable>(cell, "isQuickSelectable", isQuick);
    return cell;
  }
  // The cells are folded away until a ray is on the row, so the slot has to be pointed at before a
  // cell can be clicked.
  void Use(const std::string& cell) {
    driver->PointAt("Tools/Slot");
    driver->Click("Cells/" + cell);
  }
  void PointAway(Hand hand = Hand::Right) { driver->PointAt(Vec3(0, 5, 1), hand); }
  std::string SlotText() const { return row.Owner().FindChild("Slot/Label")->Get<UiText>()->Text(); }
  bool IsUnfolded() const { return row.Owner().FindChild("Cells")->IsActiveInHierarchy(); }
  void PressLeftTrigger() { driver->Press(Driver::Button::Trigger, Hand::Left); }

  // The order of these members matters: `AddRow` uses `menu`, and each cell is made inside `row`.
  // Reordering them would use a reference before it is bound.
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  InteractionMenuRow& row = AddRow("MenuRow", "Tools");
  InteractionMenuToggle& saw = AddCell<InteractionMenuToggle>(row, "Saw", true);
  InteractionMenuToggle& drill = AddCell<InteractionMenuToggle>(row, "Drill", true);
  InteractionMenuButton& sweep = AddCell<InteractionMenuButton>(row, "Sweep", true);
  InteractionMenuToggle& lamp = AddCell<InteractionMenuToggle>(row, "Lamp", false);
  std::vector<std::string> told;
};

TEST_F(MenuTest, TheLeftTriggerHidesItAndCallsItUpInFrontOfTheUser) {
  // The left ray has to be off everything first, because a trigger press on a button goes to that
  // button and leaves the menu as it is.
  PointAway(Hand::Left);
  PressLeftTrigger();
  driver->WaitFor("the menu to go", [&] { return !menu.Owner().IsActive(); });
  EXPECT_EQ(menu.CurrentFadeState(), FadeState::FullyHidden);

  driver->LookAt(Vec3(5, 1, 0));
  PressLeftTrigger();
  driver->WaitFor("the menu", [&] { return menu.CurrentFadeState() == FadeState::FullyVisible; });
  const SceneObject& eyes = Camera::Main()->Owner();
  // The menu has to stand one unit straight ahead of the eyes, although the user has turned since
  // it was hidden.
  EXPECT_LT(glm::distance(menu.Owner().Position(), eyes.Position() + eyes.Forward()), 1e-3f);

  // In these two modes the menu stays hidden, and the trigger must not bring it up either.
  for (const Mode mode : {Mode::NoInteraction, Mode::SingleUserGuides}) {
    menu.SetInteractionMenuMode(mode);
    PressLeftTrigger();
    driver->Wait(0.3f);
    EXPECT_FALSE(menu.Owner().IsActive());
  }
}

TEST_F(MenuTest, TheLeftTriggerPressesNoCellAndCallsAMenuThatIsOutOfView) {
  // Presses the left trigger, leaves half a second for the fade and tells whether the menu is
  // active after it.
  const auto press = [this] {
    PressLeftTrigger();
    driver->Wait(0.5f);
    return menu.Owner().IsActive();
  };
  // This puts Sweep into the slot. If the left trigger then pressed the slot that its ray is on,
  // "Sweep" would turn up in `told`, which is cleared for that reason.
  Use("Sweep");
  told.clear();
  driver->PointAt("Tools/Slot", Hand::Left);
  EXPECT_FALSE(press());
  EXPECT_TRUE(press());
  EXPECT_THAT(told, IsEmpty());

  PointAway(Hand::Left);
  PointAway();
  const SceneObject& eyes = Camera::Main()->Owner();
  const auto expectBeforeTheEyes = [&] {
    // The menu is still active but out of view, behind the user or far away. A press then has to
    // fetch it instead of hiding it, so it is active afterwards and stands before the eyes.
    EXPECT_TRUE(press());
    EXPECT_LT(glm::distance(menu.Owner().Position(), eyes.Position() + eyes.Forward()), 1e-3f);
  };
  driver->LookAt(Vec3(0, 1.5f, -5));
  expectBeforeTheEyes();
  driver->StandAt({0, 0, 8});
  expectBeforeTheEyes();

  // A panel's button is pressed, and the menu stays as it is.
  int clicks = 0;
  // At 0.7 ahead the board is nearer than the menu, which stands at 1, and it is shifted to the
  // right.
  SceneObject& board = Make("Board", eyes.Position() + eyes.Forward() * 0.7f + eyes.Right() * 0.3f);
  board.SetRotation(eyes.Rotation());
  RectOf(board).SetSize({200, 150});
  SceneObject& button = *Template::Get("PanelButton")->Make(board.FindChild("Content"));
  button.Get<Button>()->Clicked.Add(nullptr, [&] { ++clicks; });
  driver->PointAt("PanelButton", Hand::Left);
  EXPECT_TRUE(press());
  EXPECT_EQ(clicks, 1);
}

TEST_F(MenuTest, AReversedFadeGoesOnFromWhereItIs) {
  const CanvasGroup& group = *menu.CanvasTransform()->Get<CanvasGroup>();
  menu.ToggleMenuActiveState();
  // Four frames of a sixtieth of a second stop the fade partway. The assertion below makes sure of
  // that, since a fade that had ended or hardly begun would prove nothing about reversing.
  driver->RunFrames(4);
  const float midway = group.Alpha();
  ASSERT_THAT(midway, AllOf(Gt(0.3f), Lt(0.9f)));
  menu.ToggleMenuActiveState();
  // Turning back must go on from the present alpha: a fade-in that started again from 0 would make
  // the menu flicker.
  EXPECT_GE(group.Alpha(), midway);
  driver->Wait(0.5f);
  EXPECT_TRUE(menu.InteractionMenuActive()) << "the fade-out must not end later";
  EXPECT_EQ(group.Alpha(), 1);
}

TEST_F(MenuTest, AHandlerThatSetsAnotherModeHasTheLastWord) {
  // The handler sets a mode while the outer call is still announcing its own. The outer call must
  // not go on to hide the menu once the inner one has chosen a mode that shows it.
  menu.MenuModeChanged.Add(nullptr, [&](Mode mode) {
    if (mode == Mode::NoInteraction) menu.SetInteractionMenuMode(Mode::MultiUserClient);
  });
  menu.SetInteractionMenuMode(Mode::NoInteraction);
  driver->Wait(0.3f);
  EXPECT_TRUE(menu.InteractionMenuActive());
}

TEST_F(MenuTest, ModesShowCloseAndDestroyThePanelThatAddsComponents) {
  const engine::Ref<BasePanelBehaviour> panel = Make("FloatingPanel").Add<SelfControllingPanelBehaviour>();
  menu.SetAddComponentPanel(panel);
  menu.SetInteractionMenuMode(Mode::SingleUserLayouts);
  EXPECT_TRUE(panel->IsShowing() && panel->IsAvailable());
  menu.SetInteractionMenuMode(Mode::MultiUserClient);
  EXPECT_FALSE(panel->IsAvailable());
  menu.SetInteractionMenuMode(Mode::MultiUserHost);
  // The panel is gone after one more frame. The reference then tests false, which is why a `Ref`
  // is kept here and not a plain pointer.
  driver->RunFrames(1);
  EXPECT_FALSE(panel);
}

TEST_F(MenuTest, DialogsShowWhileTheMenuIsHiddenAndAfterAnotherHasClosed) {
  menu.SetInteractionMenuMode(Mode::NoInteraction);
  driver->Wait(0.3f);
  // The second round starts from whatever closing the first dialog has left hidden, so it shows
  // that a dialog can be opened again.
  for (int time = 0; time < 2; ++time) {
    menu.ErrorDisplayInterface()->ShowError("No luck", "It failed.");
    driver->Click("Error/Buttons/Close");
    driver->WaitUntilGone("No luck");
  }
}

TEST_F(MenuTest, AQuestionTakesTheMiddleFromTheProgressThatItHoldsUp) {
  menu.ProgressIndicatorInterface()->ShowProgress("Saving", nullptr, true);
  driver->RunFrames(2);
  menu.QuestionDlg()->Show("Go on?", QuestionDialogViewModel::Buttons::YesCancel, nullptr, nullptr, nullptr);
  driver->RunFrames(2);
  const float middle = Find("Dialogs").Position().y;
  // The question has to sit at the centre of the dialogs, and the progress panel, which was there
  // first, has to make room by more than 0.1.
  EXPECT_NEAR(driver->Require("Dialogs/Question").Position().y, middle, 0.01f);
  EXPECT_GT(std::abs(driver->Require("Dialogs/Progress").Position().y - middle), 0.1f);
}

TEST_F(MenuTest, AnOpenDialogComesAlongWhenItIsCalled) {
  menu.ErrorDisplayInterface()->ShowError("No luck", "It failed.");
  // The user turns round after the dialog has opened, so its button can be in view only if the
  // dialog moved with the menu.
  driver->LookAt(engine::Vec3(0, 1.6f, -5));
  menu.SummonMenuInFrontOfUser();
  driver->RunFrames(1);
  driver->ExpectInView("Error/Buttons/Close");
}

TEST_F(MenuTest, ARowIsUnfoldedWhileAnyRayIsOnIt) {
  EXPECT_FALSE(IsUnfolded());
  driver->PointAt("Tools/Slot");
  driver->PointAt("Tools/Slot", Hand::Left);
  PointAway();
  // Long enough for a wrongly started fold to finish: the right ray has left, but the left one
  // alone must keep the row open.
  driver->Wait(0.5f);
  EXPECT_TRUE(IsUnfolded());
  PointAway(Hand::Left);
  driver->WaitFor("the row to fold", [&] { return !IsUnfolded(); });
}

TEST_F(MenuTest, TheQuickSlotRepeatsTheLastAction) {
  Use("Sweep");
  // While an action sits in the slot, its own cell can't be pressed. It is freed as soon as
  // another action takes the slot, as Saw does below.
  EXPECT_FALSE(sweep.IsInteractable());
  driver->Click("Tools/Slot");
  EXPECT_THAT(told, ElementsAre("Sweep", "Sweep"));

  Use("Lamp");
  EXPECT_EQ(row.QuickAction(), &sweep) << "the lamp is not marked for the slot";
  Use("Saw");
  EXPECT_TRUE(sweep.IsInteractable());
  // For a toggle, repeating means switching over: Saw was turned on in its cell, so the slot turns
  // it off.
  driver->Click("Tools/Slot");
  EXPECT_FALSE(saw.IsOn());

  // A cell that is switched off can't stay in the slot, which empties and shows the row's default
  // name again.
  saw.SetSelectableActiveState(false);
  EXPECT_EQ(row.QuickAction(), nullptr);
  EXPECT_EQ(SlotText(), "Tools");
}

TEST_F(MenuTest, OneToolOfAGroupEndsBeforeTheNextBeginsAndLeavesItTheSlot) {
  Use("Saw");
  Use("Drill");
  // Saw has to report its end before Drill reports its start, so that two tools of a group are
  // never on together for a listener.
  EXPECT_THAT(told, ElementsAre("Saw on", "Saw off", "Drill on"));
  EXPECT_EQ(row.QuickAction(), &drill);
  EXPECT_TRUE(saw.IsInteractable());

  menu.TurnOffAllInInteractionToggleGroup("tools");
  EXPECT_FALSE(drill.IsOn());
  EXPECT_FALSE(row.Owner().FindChild("Slot/Outline")->IsActive());

  LoggedLines log;
  menu.RemoveFromInteractionToggleGroup("tools", {&saw, &drill});
  // Taking out the last member already removes the group, so this call finds no such key and logs
  // that.
  menu.RemoveInteractionToggleGroup("tools");
  EXPECT_THAT(log.lines, ElementsAre(HasSubstr("key \"tools\", but this key does not exist")));
}

TEST_F(MenuTest, AToggleThatLeavesAGroupStaysInTheOneItHasJoinedSince) {
  // Saw is still in "tools" when it joins "lights", which moves it there. Leaving "tools"
  // afterwards must not touch the new membership, so Saw and Lamp exclude each other below while
  // Drill no longer affects Saw.
  menu.AddToInteractionToggleGroup("lights", {&saw, &lamp});
  menu.RemoveFromInteractionToggleGroup("tools", {&saw, &drill});
  saw.SetToggleState(true, false);
  drill.SetToggleState(true, false);
  EXPECT_TRUE(saw.IsOn());
  lamp.SetToggleState(true, false);
  EXPECT_FALSE(saw.IsOn());
  saw.SetToggleState(true, false);
  EXPECT_FALSE(lamp.IsOn());
}

TEST_F(MenuTest, ResetsAndSwitchingOffLeaveTheTogglesThatAskForIt) {
  lamp.SetCanIgnoreResetRequests(true);
  // Two separate exemptions: the call above covers resets, this field covers the row being
  // switched off. Saw has neither and serves as the comparison.
  SetField(lamp, "setToggleOffWhenRowTurnedOff", false);
  lamp.SetToggleState(true, false);
  saw.SetToggleState(true, false);
  row.SetRowInteractableState(false);
  EXPECT_FALSE(saw.IsOn());
  driver->PointAt("Tools/Slot");
  driver->RunFrames(2);
  // A row that is switched off doesn't unfold, even with a ray on its slot.
  EXPECT_FALSE(IsUnfolded());

  row.SetRowInteractableState(true);
  saw.SetToggleState(true, false);
  // This mode resets the toggles and empties the slot. Lamp has been on since before the row was
  // switched off and gets through both.
  menu.SetInteractionMenuMode(Mode::SelectModel);
  EXPECT_FALSE(saw.IsOn());
  EXPECT_EQ(row.QuickAction(), nullptr);
  EXPECT_TRUE(lamp.IsOn());
  // The exemption has a limit: without any interaction even Lamp goes off.
  menu.SetInteractionMenuMode(Mode::NoInteraction);
  EXPECT_FALSE(lamp.IsOn());
}

TEST_F(MenuTest, TogglesShowTheirStateByTheirType) {
  // The three flags say what changes when the toggle is turned on. SpriteSwapOutline, for example,
  // shows the outline and the "eye" icon but keeps the label "Hidden".
  struct Case {
    ToggleType type;
    bool outline, otherIcon, otherText;
  };
  const auto off = Sprite::Icon("eye-off"), on = Sprite::Icon("eye");
  for (const Case& wanted : {Case{ToggleType::Outline, true, false, false},
                             {ToggleType::SpriteSwap, false, true, false},
                             {ToggleType::StringSwap, false, false, true},
                             {ToggleType::BothSwap, false, true, true},
                             {ToggleType::SpriteSwapOutline, true, true, false}}) {
    SCOPED_TRACE(EnumText(wanted.type));
    auto& toggle = AddCell<InteractionMenuToggle>(row, "Hidden", true);
    toggle.SetIconSprite(off);
    SetField(toggle, "toggleType", wanted.type);
    SetField(toggle, "toggleOffSprite", off);
    SetField(toggle, "toggleOnSprite", on);
    SetField(toggle, "toggleOnString", std::string("Shown"));
    row.UpdateInteractablesList();
    toggle.SetToggleState(true, false);
    // The slot has to mirror the cell, so both are held to the same expectations. Each pass adds a
    // fresh toggle, and turning it on puts it into the slot.
    for (const SceneObject* cell : {&toggle.Owner(), row.Owner().FindChild("Slot")}) {
      EXPECT_EQ(cell->FindChild("Outline")->IsActive(), wanted.outline);
      EXPECT_EQ(cell->FindChild("Icon")->Get<UiImage>()->Sprite(), wanted.otherIcon ? on : off);
      EXPECT_EQ(cell->FindChild("Label")->Get<UiText>()->Text(), wanted.otherText ? "Shown" : "Hidden");
    }
  }
}

TEST_F(MenuTest, TheCellsOfAnExclusiveRowWorkOnlyWhileItsToggleIsOn) {
  InteractionMenuRow& align = AddRow("ExclusiveMenuRow", "Align");
  SetField(align, "exclusiveMenuRowType", ExclusiveMenuRowType::Alignment);
  const auto& face = AddCell<InteractionMenuButton>(align, "Face", false);
  align.UpdateInteractablesList();
  menu.ExclusiveMenuRowStateChanged.Add(nullptr, [&](ExclusiveMenuRowType type, bool isOn) {
    told.push_back(fmt::format("{} {}", EnumText(type), isOn));
  });
  driver->RunFrames(2);
  driver->PointAt("Align/Slot");
  driver->WaitUntilShown("Cells/Face");
  // The row unfolds as usual, but its cells stay blocked until a click on the slot turns the row's
  // own toggle on.
  EXPECT_FALSE(face.IsInteractable());
  driver->Click("Align/Slot");
  EXPECT_TRUE(face.IsInteractable());
  // Align is made the displayed row first, so that passing the display on to Tools takes it away
  // from Align and turns its toggle off.
  menu.SetCurrentDisplayedPanelRow(&align);
  menu.SetCurrentDisplayedPanelRow(&row);
  EXPECT_THAT(told, ElementsAre("Alignment true", "Alignment false"));
}

TEST_F(MenuTest, ACellOfAnotherFeatureGoesBeforeTheLastAndIsLeftAlone) {
  const engine::Ref<InteractionMenuToggle> guest = Template::Get("MenuToggle")->Make()->Get<InteractionMenuToggle>();
  // Position 0 from the right is still in front of the row's own last cell, so the new toggle
  // lands just before Lamp.
  row.AddSelectableRelativeToRight(guest, 0);
  EXPECT_EQ(guest->Owner().SiblingIndex(), lamp.Owner().SiblingIndex() - 1);
  // Reaches only the row's own cells: the guest belongs to another feature and stays active.
  row.SetAllSelectablesActiveState(false);
  EXPECT_TRUE(guest->Owner().IsActive());
  EXPECT_FALSE(lamp.Owner().IsActive());

  guest->SetToggleState(true, false);
  // A toggle that is on is turned off before its object goes, so whatever it controls isn't left
  // running. The object itself is gone a frame later.
  guest->RemoveSelectable();
  EXPECT_FALSE(guest->IsOn());
  driver->RunFrames(1);
  EXPECT_FALSE(guest);
}

TEST_F(MenuTest, ACellsTooltipComesAfterAMomentAndGoesWhenTheCellIsSwitchedOff) {
  driver->PointAt("Tools/Slot");
  driver->PointAt("Cells/Lamp");
  driver->Wait(0.3f);
  // 0.3 seconds of pointing is still too short for the tooltip; it has to follow within the next
  // half second.
  EXPECT_FALSE(driver->IsShown("About Lamp"));
  driver->WaitUntilShown("About Lamp", 0.5f);
  lamp.SetInteractable(false);
  driver->RunFrames(1);
  EXPECT_FALSE(driver->IsShown("About Lamp"));
}

TEST_F(MenuTest, AnUnpinnedMenuRidesOnTheLeftController) {
  const SceneObject& hand = Find("LeftHand");
  driver->Click("Header/Pin");
  // The positions are compared exactly: the unpinned menu sits at the hand itself, not merely near
  // it.
  driver->WaitFor("the menu at the hand", [&] { return menu.Owner().Position() == hand.Position(); });
  menu.SetMenuActive(true, true);
  // Showing an unpinned menu must not move it in front of the user.
  EXPECT_EQ(menu.Owner().Position(), hand.Position());

  // Changing to this mode pins the menu again, which also returns it to its usual parent and its
  // body to scale 1.
  menu.SetInteractionMenuMode(Mode::SelectModel);
  EXPECT_TRUE(MenuPinBehaviour::Instance->IsPinned());
  EXPECT_EQ(menu.Owner().Parent(), &Find("MenuPlace"));
  EXPECT_EQ(menu.Owner().FindChild("Body")->LocalScale(), Vec3(1));
}

TEST_F(MenuTest, ItsPartsTakeTheAnchorsOfTheHeadsetFamily) {
  const std::pair<DevicePlatform, const char*> cases[] = {{DevicePlatform::Index, "Anchors/OculusList"},
                                                          {DevicePlatform::WindowsMR, "Anchors/MSVQList"}};
  for (const auto& [platform, anchor] : cases) {
    DeviceManager::Instance->SetDevicePlatform(platform);
    // A new interface is made for each platform, after the platform is set, so that its parts
    // start out under that platform.
    const SceneObject& other = *Make("PanelInterface").FindChild("MenuPlace/Menu");
    // If the list already stood at its anchor, the comparison after the two frames would pass
    // without anything having moved.
    ASSERT_NE(other.FindChild("Body/List")->LocalPosition(), other.FindChild(anchor)->LocalPosition());
    driver->RunFrames(2);
    EXPECT_EQ(other.FindChild("Body/List")->LocalPosition(), other.FindChild(anchor)->LocalPosition());
  }
}

TEST_F(MenuTest, TheListOfPanelsFacesTheUserAndStandsAsStraightAsTheColumn) {
  PanelsManager::Instance->SetPanelsDisplayActiveState(true);
  const SceneObject& eyes = Camera::Main()->Owner();
  const SceneObject& list = Find("List");
  // A look straight ahead, one down and one up, since tilting the head is what could bring the
  // list out of line.
  for (const float height : {1.6f, 0.0f, 3.2f}) {
    driver->LookAt(Vec3(0.3f, height, 1.2f));
    menu.SetMenuActive(true, true);
    driver->RunFrames(2);
    // The list's up direction at a right angle to the menu's right means that neither is rolled
    // against the other.
    EXPECT_NEAR(glm::dot(list.Rotation() * kUp, menu.Owner().Rotation() * kRight), 0, 1e-3f) << height;
    // Forward points away from the user, along the line from the eyes to the list. A product above
    // 0.999 allows less than three degrees of error.
    EXPECT_GT(glm::dot(list.Forward(), glm::normalize(list.Position() - eyes.Position())), 0.999f) << height;
  }
}

}  // namespace
