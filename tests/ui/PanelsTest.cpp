/*
 * Checks how panels enter and leave the manager's list, where they open in relation to the eyes,
 * the interaction menu and one another, and when they hide. A panel from MakePanel is not listed
 * until InitialisePanel is called, so tests that need it managed do that before showing,
 * minimising or locking it. PanelsManager keeps the list, while InteractionMenuManager supplies
 * the modes and overrides that panels react to. Many places are compared in the menu's local
 * space, where a positive z lies behind the menu as the user sees it.
 */
#include "engine/math/Math.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiInput.h"
#include "Interface.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/menu/MenuPinBehaviour.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelBackingPlateBehaviour.h"
#include "ui/panels/PanelPlacement.h"
#include "ui/panels/PanelsManager.h"
#include "ui/panels/PanelTitleBar.h"
#include "ui/panels/SinglePanelManager.h"
#include "ui/space/BuriedCanvasHandler.h"

using namespace brindlow;
using engine::SceneObject;
using engine::Vec3;
using testing::ElementsAre;
using testing::IsEmpty;
using State = InteractionMenuOverrideState;

namespace {

class PanelsTest : public InterfaceTest {
 protected:
  // Gives the panel its name but does not initialise it, so a test can first change the menu or
  // the scene that the panel will meet.
  static BasePanelBehaviour& MakePanel(const char* name) {
    auto* panel = Make("FloatingPanel").Add<BasePanelBehaviour>();
    panel->SetDisplayName(name);
    return *panel;
  }
  // Returns the names in the manager's own order, so a check with ElementsAre covers the sorting
  // as well as the membership.
  static std::vector<std::string> Listed() {
    std::vector<std::string> names;
    for (const BasePanelBehaviour* panel : PanelsManager::Instance->GetAvailablePanelsSorted())
      names.push_back(panel->DisplayName());
    return names;
  }
};

TEST_F(PanelsTest, RegistersOnceAndLeavesForGood) {
  BasePanelBehaviour& second = MakePanel("Seals");
  BasePanelBehaviour& first = MakePanel("motor");
  // Initialising twice must have the effect of once: one entry in the list and one handler for
  // each of the two panels, hence the count of 2. "motor" comes before "Seals" because case is
  // ignored; plain character order would put the capital first.
  for (int i = 0; i < 2; ++i) {
    second.InitialisePanel();
    first.InitialisePanel();
  }
  EXPECT_THAT(Listed(), ElementsAre("motor", "Seals"));
  EXPECT_EQ(InteractionMenuManager::Instance->MenuOverrideStateChanged.Count(), 2);
  second.ClosePanel();
  EXPECT_THAT(Listed(), ElementsAre("motor"));
  // Becoming available again puts the panel at the user's disposal but does not show it.
  second.SetPanelIsAvailable(true);
  EXPECT_FALSE(second.IsShowing());
  // One panel is destroyed through the world and the other through its own method. Both ways must
  // take it off AllPanels, and neither reference may be used afterwards.
  engine::World::Get().Destroy(&second.Owner());
  driver->RunFrames(1);
  first.DestroyPanel();
  driver->RunFrames(1);
  EXPECT_THAT(PanelsManager::Instance->AllPanels(), IsEmpty());
}

TEST_F(PanelsTest, PanelsStepBackForOneThatOpensInTheirPlace) {
  std::vector<Vec3> places;
  BasePanelBehaviour* panels[] = {&MakePanel("Seals"), &MakePanel("Motor"), &MakePanel("Pump")};
  for (BasePanelBehaviour* panel : panels) {
    panel->InitialisePanel();
    panel->ShowPanel();
    // The place is noted at the moment of opening, since a panel opened later may push this one
    // back. The third must open exactly where the first did.
    places.push_back(panel->Owner().Position());
  }
  EXPECT_EQ(places[2], places[0]) << "the newest comes before the eyes";
  // The remainder closes the ring, so the pairs are 0 and 1, 1 and 2, 2 and 0.
  for (int i = 0; i < 3; ++i)
    EXPECT_GT(glm::distance(panels[i]->Owner().Position(), panels[(i + 1) % 3]->Owner().Position()), 0.15f);
}

TEST_F(PanelsTest, ToolsThatTakeTheMenuHidePanels) {
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  // The override is set before the panel exists. InitialisePanel must therefore look at the
  // current state, as the event for this change has already passed.
  menu.SetInteractionMenuModeOverride(State::ComponentAnimationSetup);
  BasePanelBehaviour& panel = MakePanel("Seals");
  panel.InitialisePanel();
  EXPECT_TRUE(panel.IsTempBlocked());
  EXPECT_FALSE(panel.Owner().IsActive());
  // Going from one override to another must not lift the block; returning to None does.
  menu.SetInteractionMenuModeOverride(State(7));
  EXPECT_TRUE(panel.IsTempBlocked());
  menu.SetInteractionMenuModeOverride(State::None);
  EXPECT_FALSE(panel.IsTempBlocked());
  EXPECT_FALSE(panel.IsShowing()) << "it stays hidden until it is shown";
}

TEST_F(PanelsTest, APanelThatSleepsCanBeShownFirst) {
  // The object is switched off before the behaviour is added, so ShowPanel reaches a behaviour
  // that has not been active yet. Waking up as a result of that call must not undo the showing.
  SceneObject* panel = engine::Template::Get("FloatingPanel")->Make(nullptr, [](SceneObject& object) {
    object.SetActive(false);
    object.Add<SelfControllingPanelBehaviour>();
  });
  panel->Get<BasePanelBehaviour>()->ShowPanel();
  EXPECT_TRUE(panel->IsActive());
  EXPECT_TRUE(panel->Get<BasePanelBehaviour>()->IsShowing());
  EXPECT_FALSE(MakePanel("x").Owner().Add<SelfControllingPanelBehaviour>()->IsShowing()) << "others start hidden";
}

TEST_F(PanelsTest, SummonedBeforeTheEyesOrBetweenThemAndTheList) {
  BasePanelBehaviour& panel = MakePanel("Seals");
  panel.InitialisePanel();
  const SceneObject& eyes = engine::Camera::Main()->Owner();
  SceneObject& list = Find("List");
  // The list is farther away than the panel's usual place one metre ahead, so it has no say in
  // where the panel goes.
  list.SetPosition(eyes.Position() + Vec3(0, 0, 2));
  panel.ShowPanel();
  EXPECT_LT(glm::distance(panel.Owner().Position(), eyes.Position() + eyes.Forward()), 1e-4f);
  list.SetPosition(eyes.Position() + Vec3(0.5f, 0, 0));
  panel.ShowPanel();
  EXPECT_LT(glm::distance(panel.Owner().Position(), eyes.Position() + eyes.Forward()), 1e-4f) << "no menu is shown";
  // With the menu shown, the list 0.5 to the side decides: the panel goes to 0.4 on the line from
  // the eyes to the list, 0.1 in front of it. Minimising uses this place too.
  InteractionMenuManager::Instance->SetMenuActive(true, false);
  panel.MinimisePanel();
  EXPECT_LT(glm::distance(panel.Owner().Position(), eyes.Position() + Vec3(0.4f, 0, 0)), 1e-4f);
  MenuPinBehaviour::Instance->Unpin();
  panel.ShowPanel();
  EXPECT_LT(glm::distance(panel.Owner().Position(), eyes.Position() + eyes.Forward()), 1e-4f) << "behind the hand";
}

TEST_F(PanelsTest, BesideTheMenuNoPanelHidesItsRows) {
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.SetInteractionMenuMode(InteractionMenuMode::SingleUserVisualisation);
  driver->Wait(0.5f);
  BasePanelBehaviour& panel = MakePanel("Seals");
  panel.InitialisePanel();
  OpenBesideMenu(panel);
  // The wide size checks that the placing allows for the panel's width: a fixed offset that suits
  // 600 could let the left edge of 1600 reach over the rows.
  for (const float width : {600.0f, 1600.0f}) {
    panel.FullPanelRectTransform()->SetSize({width, 1000});
    panel.ShowPanel();
    driver->RunFrames(2);
    for (const Vec3 corner : panel.FullPanelRectTransform()->WorldCorners()) {
      const Vec3 place = menu.Owner().ToLocal(corner);
      EXPECT_GT(place.z, 0) << width;
      // The division projects the corner onto the menu's plane. A corner at x = -0.2 and z = 0.5
      // appears at about -0.13 and passes; at z = 0.1 it appears at about -0.18 and would cover
      // the rows.
      EXPECT_GT(place.x / (1 + place.z), -0.15f) << width;  // as seen from a metre before the menu
    }
  }
}

TEST_F(PanelsTest, APanelThatWouldHideTheMenusColumnMovesBehindTheMenuThatIsCalled) {
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.SetInteractionMenuMode(InteractionMenuMode::SingleUserVisualisation);
  const SceneObject& eyes = engine::Camera::Main()->Owner();
  BasePanelBehaviour& panel = MakePanel("Seals");
  panel.InitialisePanel();
  panel.ShowPanel();
  // Angles from the line of sight, and whether a panel there covers the menu's column. The two at
  // 60 degrees are clear of it and must not be put behind the menu.
  const std::pair<float, bool> cases[] = {{0, true}, {-26, true}, {-60, false}, {60, false}};
  for (const auto& [degrees, hidesColumn] : cases) {
    const Vec3 direction = eyes.Rotation() * engine::AngleAxis(degrees, engine::kUp) * engine::kForward;
    panel.Owner().SetPosition(eyes.Position() + direction * 0.95f);
    menu.SetMenuActive(true, true);
    const Vec3 toPanel = panel.Owner().Position() - eyes.Position();
    EXPECT_EQ(menu.Owner().ToLocal(panel.Owner().Position()).z > 0, hidesColumn) << degrees;
    // Whether or not the panel was moved, its direction from the eyes is the same. It may slide
    // along the line of sight but not sideways, so the user finds it where it was.
    EXPECT_LT(glm::distance(glm::normalize(toPanel), direction), 1e-4f) << degrees;
  }
}

TEST_F(PanelsTest, APanelThatHangsOnTheMenuAtAnyAngleStaysBehindTheModelBrowser) {
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.SetInteractionMenuMode(InteractionMenuMode::SingleUserVisualisation);
  BasePanelBehaviour& panel = MakePanel("Seals");
  panel.InitialisePanel();
  panel.ShowPanel();
  panel.PanelTitleBar()->SetLockedState(true);
  // Set after locking, since a local rotation counts from the parent and locking changes the
  // parent. With such a tilt the centre could lie behind the menu while a corner sticks out in
  // front, so the corners are checked.
  panel.Owner().SetLocalRotation(engine::FromAngles({20, 80, 30}));
  menu.SetInteractionMenuMode(InteractionMenuMode::SelectModel);
  driver->RunFrames(2);
  for (const Vec3 corner : panel.FullPanelRectTransform()->WorldCorners()) EXPECT_GT(menu.Owner().ToLocal(corner).z, 0);
}

TEST_F(PanelsTest, APanelBesideTheViewIsNotHiddenByALargerOne) {
  const Vec3 eyes = engine::Camera::Main()->Owner().Position();
  BasePanelBehaviour &large = MakePanel("Seals"), &late = MakePanel("Bearings");
  for (BasePanelBehaviour* panel : {&large, &late}) panel->InitialisePanel();
  large.FullPanelRectTransform()->SetSize({1600, 1100});
  // The large panel gets a place that is partly to the side and is shown first, so the late one
  // has to find a place with it already there.
  SetOpeningPlace(large, {0.3f, 0, 1.15f});
  OpenBesideView(late);
  for (BasePanelBehaviour* panel : {&large, &late}) panel->ShowPanel();
  driver->RunFrames(2);
  for (const Vec3 corner : late.FullPanelRectTransform()->WorldCorners()) {
    // Moves the target 5 percent from the corner towards the panel's position, so that the ray
    // does not graze the very edge. The canvas it meets first must be the late panel's own.
    const Vec3 inwards = glm::mix(corner, late.Owner().Position(), 0.05f);
    const engine::PointerHit seen = engine::UiInput::Get().Cast({.ray = {eyes, glm::normalize(inwards - eyes)}});
    EXPECT_EQ(&seen.canvas->Owner(), &late.Owner());
  }
}

TEST_F(PanelsTest, MinimisedTogetherAndBroughtBack) {
  std::vector<BasePanelBehaviour*> panels;
  for (const char* name : {"A", "B", "C"}) {
    panels.push_back(&MakePanel(name));
    panels.back()->InitialisePanel();
  }
  panels[2]->MinimisePanel();
  // C is minimised already and B is excepted, so the answer holds A alone. It lists what this call
  // minimised, which makes it fit to hand straight to ShowSelectedPanels.
  const auto minimised = PanelsManager::Instance->MinimiseAvailablePanels({panels[1]});
  EXPECT_THAT(minimised, ElementsAre(panels[0]));
  PanelsManager::Instance->ShowSelectedPanels(minimised);
  EXPECT_TRUE(panels[0]->IsShowing());
}

TEST_F(PanelsTest, TheGripEndsBeforeTheButtonsAndFollowsTheSize) {
  BasePanelBehaviour& panel = MakePanel("Seals");
  panel.InitialisePanel();
  driver->RunFrames(2);
  const SceneObject& bar = panel.PanelTitleBar()->Owner();
  // Compares the ends of the collider with the ends of the grip's rectangle and returns the width
  // in the world. It reads x alone, so the panel must stand without rotation when this is called.
  const auto fits = [&] {
    const auto& box = *bar.Get<engine::BoxCollider>();
    const auto& grip = *bar.Parent()->Get<engine::RectTransform>();
    const float left = bar.ToWorld(box.Centre() - box.Size() * 0.5f).x;
    const float right = bar.ToWorld(box.Centre() + box.Size() * 0.5f).x;
    EXPECT_NEAR(left, grip.WorldCorners()[0].x, 1e-4f);
    EXPECT_NEAR(right, grip.WorldCorners()[2].x, 1e-4f);
    return right - left;
  };
  panel.Owner().SetRotation(engine::kNoRotation);
  const float before = fits();
  panel.Owner().Get<engine::RectTransform>()->SetSize({1200, 1000});
  driver->RunFrames(1);
  // The rotation is cleared again because a frame has run since, and a turned panel would make the
  // measured width too small.
  panel.Owner().SetRotation(engine::kNoRotation);
  // The width went from 900 to 1200, so the grip must gain 300 units, scaled to the world. The
  // buttons keep their size and the whole gain goes to the grip.
  EXPECT_NEAR(fits(), before + 300 * panel.Owner().LocalScale().x, 1e-3f);
  const auto& plates = *panel.Owner().Get<PanelBackingPlateBehaviour>();
  // The plate is 18 smaller than the panel both ways: 1200 - 18 = 1182 and 1000 - 18 = 982.
  EXPECT_EQ(plates.FullPanelBacking()->LocalScale(), Vec3(1182, 982, 10));
}

TEST_F(PanelsTest, ItsOwnGripDoesNotCountAsSomethingThatHidesAPanel) {
  BasePanelBehaviour& panel = MakePanel("Seals");
  panel.InitialisePanel();
  panel.Owner().SetPosition({0, 1.5f, 1});
  auto* handler = panel.Owner().Add<BuriedCanvasHandler>();
  // The fields are reached by their names as text, so renaming them in the handler means changing
  // them here too.
  SetField(*handler, "watched", std::vector{engine::Ref(&panel.Owner())});
  SetField(*handler, "obstacleLayers", engine::LayerMask::Of(engine::kDefaultLayer));
  const float size = panel.Owner().LocalScale().x;
  driver->Wait(0.3f);
  // Compared exactly, because a handler that finds nothing in the way should leave the scale
  // untouched.
  EXPECT_EQ(panel.Owner().LocalScale().x, size);
  EXPECT_FALSE(panel.Owner().Get<engine::Canvas>()->IsOnTop());
}

TEST_F(PanelsTest, OneOfSeveralPanelsIsShownAtATime) {
  auto& manager = *engine::World::Get().Create("Slot")->Add<SinglePanelManager>();
  SceneObject* panels[3];
  for (SceneObject*& panel : panels) {
    panel = engine::World::Get().CreateInactive("Panel");
    manager.AddPanel(panel);
  }
  // Returns the indices of the panels that are active, so a check shows at once both which one is
  // visible and that no other is.
  const auto shown = [&] {
    std::vector<int> indices;
    for (int i = 0; i < 3; ++i)
      if (panels[i]->IsActive()) indices.push_back(i);
    return indices;
  };
  for (SceneObject* panel : panels) manager.ShowPanel(panel);
  EXPECT_THAT(shown(), ElementsAre(2));
  // Hiding a panel that is not in front leaves the visible one alone, but also takes it out of
  // those that can come back. So hiding 2 brings back 1, and hiding 1 leaves nothing, as 0 was
  // withdrawn here.
  manager.HidePanel(panels[0]);
  EXPECT_THAT(shown(), ElementsAre(2));
  manager.HidePanel(panels[2]);
  EXPECT_THAT(shown(), ElementsAre(1));
  manager.HidePanel(panels[1]);
  EXPECT_THAT(shown(), IsEmpty());
}

}  // namespace
