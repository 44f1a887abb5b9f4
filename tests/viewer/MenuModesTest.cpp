/*
 * Runs the whole program and checks its interaction menu from outside: which rows and cells a mode
 * switches on, what the cells do to a session, and how panels and the menu behave when the person
 * walks off or a wall stands in the way. The tests set a mode through InteractionMenuManager or
 * play scripts of pointing and clicking, then look at scene objects by name. The fixture's
 * look-ups start from MenuRowMiscellaneous::Instance, so the menu has to exist before they are
 * used.
 */
#include <gmock/gmock.h>

#include "../support/WholeProgramTest.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "shell/ApplicationManager.h"
#include "shell/ISessionControl.h"
#include "ui/IModelSelection.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "viewer/menu/MenuRowMiscellaneous.h"

using namespace brindlow;
using engine::SceneObject;
using testing::ElementsAre;
using testing::UnorderedElementsAreArray;
using Mode = InteractionMenuMode;

namespace {

// Records two kinds of call in one list, so that their order can be checked too. The other members
// do nothing or answer false, and the coroutines end without waiting. Being a Component, it can be
// added to an object of the scene.
struct Session : engine::Component, ISessionControl {
  void ExitSession() override { calls.push_back("exit"); }
  bool IsTakingOver() const override { return false; }
  bool IsLastPresenterHere() const override { return false; }
  void ForceSaveSession() override {}
  engine::Task<> AutoSaveCurrentSession() override { co_return; }
  engine::Task<std::string> SaveSession() override { co_return ""; }
  void TransmitClientPointer(bool isShown) override { calls.push_back(isShown ? "pointer on" : "pointer off"); }
  void RequestState() override {}
  void RepeatLoad() override {}
  std::vector<std::string> calls;
};

class MenuModesTest : public WholeProgramTest {
 protected:
  using Names = std::vector<std::string>;

  void Enter(Mode mode) {
    InteractionMenuManager::Instance->SetInteractionMenuMode(mode);
    driver.Wait(0.3f);
  }
  static SceneObject& Miscellaneous() { return MenuRowMiscellaneous::Instance->Owner(); }
  // Looks at the direct children and their own switches, not at whether a parent is off. So cells
  // can be listed while their row is hidden: SelectModel expects no rows, yet "Panels" and
  // "PartInfo" below "Cells".
  static Names SwitchedOnBelow(const SceneObject& parent) {
    Names names;
    for (const SceneObject* child : parent.Children())
      if (child->IsActive()) names.push_back(child->Name());
    return names;
  }
  // The menu as a whole is asked first, as the rows' own switches don't tell whether it is on.
  static Names ShownRows() {
    return InteractionMenuManager::Instance->InteractionMenuActive() ? SwitchedOnBelow(*Miscellaneous().Parent())
                                                                     : Names();
  }
  static InteractionMenuToggle& Toggle(const std::string& name) {
    return *Miscellaneous().FindChild("Cells/" + name)->Get<InteractionMenuToggle>();
  }
};

TEST_F(MenuModesTest, EachModeShowsItsRowsAndCells) {
  const Names viewing = {"NavigationRow", "ViewsRow", "Miscellaneous"};
  const Names inspecting = {"NavigationRow", "ViewsRow", "MeasureRow", "Miscellaneous"};
  const Names measuring = {"MeasureRow", "Miscellaneous"};
  const Names miscellaneous = {"Miscellaneous"};
  // Rows are compared in their order in the scene, cells in any order. An empty list means that
  // nothing may be on.
  const struct {
    Mode mode;
    Names rows, cells;
  } cases[] = {
      {Mode::SelectModel, {}, {"Panels", "PartInfo"}},
      {Mode::SingleUserVisualisation, inspecting, {"Panels", "PartInfo", "MaterialSwap", "Shrinkwrap", "ChooseModel"}},
      {Mode::SingleUserExperience, viewing, {"Panels", "PartInfo", "ChooseModel"}},
      {Mode::SingleUserLayouts, measuring, {"Panels", "PartInfo", "MaterialSwap"}},
      {Mode::SingleUserGuides, {}, {}},
      {Mode::MultiUserHost,
       inspecting,
       {"Panels", "PartInfo", "MaterialSwap", "Microphone", "Avatars", "NewLayout", "ChooseModel"}},
      {Mode::MultiUserHostLayouts,
       measuring,
       {"Panels", "PartInfo", "MaterialSwap", "Microphone", "Avatars", "NewLayout"}},
      {Mode::MultiUserClient, measuring, {"Panels", "PartInfo", "Microphone", "Pointer", "Avatars", "LeaveSession"}},
      {Mode::MultiUserConnecting, {}, {"Panels", "PartInfo"}},
      {Mode::PanoramicImages, miscellaneous, {"Panels", "ChooseModel"}},
      {Mode::NoInteraction, {}, {"Panels", "PartInfo"}},
  };
  // Set once for all modes, although "Shrinkwrap" is expected in just one of them: being available
  // isn't enough to show it.
  ApplicationManager::Instance().SetShrinkwrapAvailable(true);
  ApplicationManager::Instance().SetTransitionMode(false);
  const auto& browser = dynamic_cast<engine::Component&>(*ApplicationManager::Instance().ModelSelectionMenu());
  for (const auto& [mode, rows, cells] : cases) {
    SCOPED_TRACE(static_cast<int>(mode));
    Enter(mode);
    EXPECT_EQ(ShownRows(), rows);
    EXPECT_THAT(SwitchedOnBelow(*Miscellaneous().FindChild("Cells")), UnorderedElementsAreArray(cells));
    EXPECT_EQ(browser.Owner().IsActiveInHierarchy(), mode == Mode::SelectModel);
  }

  // The last case left the menu in NoInteraction, so PanoramicImages is entered anew. This time
  // "ChooseModel" has to be gone and the toggle for transitions has to be there.
  ApplicationManager::Instance().SetIsInPanoramicKioskMode(true);
  ApplicationManager::Instance().SetTransitionMode(true);
  Enter(Mode::PanoramicImages);
  EXPECT_THAT(SwitchedOnBelow(*Miscellaneous().FindChild("Cells")), ElementsAre("Panels", "TransitionToggle"));
  EXPECT_TRUE(Toggle("TransitionToggle").IsOn()) << "switched on at the start of a visit";
}

TEST_F(MenuModesTest, TheCellsOfASessionReachItAndOutlastTheResetsThatTheyShould) {
  auto* session = Miscellaneous().World().Create("Session")->Add<Session>();
  ISessionControl::Instance = session;
  Enter(Mode::MultiUserClient);
  // "Pointer" is clicked once. The expected "pointer off" therefore has to come without a second
  // click, and before "exit".
  program.Play(R"(point at "Miscellaneous/Slot"
                  click "Cells/Microphone"
                  click "Cells/Pointer"
                  picture session
                  click "Cells/LeaveSession")");
  EXPECT_THAT(session->calls, ElementsAre("pointer on", "pointer off", "exit"));

  // The microphone, switched on above, outlasts the choice of a model but not NoInteraction.
  // "Avatars" is on without having been clicked.
  Enter(Mode::SelectModel);
  EXPECT_TRUE(Toggle("Microphone").IsOn());
  Enter(Mode::NoInteraction);
  EXPECT_FALSE(Toggle("Microphone").IsOn());
  EXPECT_TRUE(Toggle("Avatars").IsOn());
}

TEST_F(MenuModesTest, APanelThatIsLockedToTheMenuComesAlongWhenTheMenuIsCalled) {
  program.OpenModel("Workbench");
  // The menu is closed and called once before "remember", so the panel's place is taken after a
  // call has had its effect. The later comparison then measures only the walk.
  program.Play(R"(include open-panel "Product structure"
                  click "ProductStructure/TitleBar/Lock"
                  include toggle-menu
                  wait until gone "NavigationRow"
                  include toggle-menu
                  wait 0.5
                  remember "ProductStructure"
                  include toggle-menu
                  wait until gone "NavigationRow")");
  const engine::Vec3 eye = engine::Camera::Main()->Owner().Position();
  // The person walks 3 along x while the menu is closed, say from x = 1 to x = 4. The panel must
  // stay until the menu is called, and then shift by the same 3.
  driver.StandAt({eye.x + 3, 0, eye.z});
  program.Play(R"(expect moved "ProductStructure" by 0 0 0
                  include toggle-menu
                  expect moved "ProductStructure" by 3 0 0 within 0.05)");
}

TEST_F(MenuModesTest, APanelBehindAWallComesBeforeItAndIsCarriedByItsTitleBar) {
  program.OpenModel("Workbench");
  program.Play(R"(include open-panel "Product structure"
                  wait for "ProductStructure"
                  wait 1)");
  const SceneObject& grip = driver.Require("ProductStructure/TitleBar/Grip");
  SceneObject* wall = Miscellaneous().World().Create("Wall");
  const SceneObject& eyes = engine::Camera::Main()->Owner();
  wall->SetPose(eyes.Position() + eyes.Forward() * 0.6f, eyes.Rotation());
  wall->SetLocalScale({4, 4, 0.1f});
  wall->Add<engine::BoxCollider>();
  // The wall's centre is 0.6 before the eyes, so the grip has to come nearer than that. It is held
  // by reference, so each look reads its present place.
  driver.WaitFor("the panel to come nearer", [&] { return glm::distance(grip.Position(), eyes.Position()) < 0.6f; });

  driver.PointAt(grip.Position());
  program.Play(R"(remember "ProductStructure"
                  hold trigger
                  move hand by 0 0.2 0
                  release trigger
                  expect moved "ProductStructure" by 0 0.2 0 within 0.05)");
}

TEST_F(MenuModesTest, AMenuThatOpensBehindAWallCanBeUsed) {
  SceneObject* wall = Miscellaneous().World().Create("Wall");
  const SceneObject& eyes = engine::Camera::Main()->Owner();
  wall->SetPose(eyes.Position() + eyes.Forward() * 0.8f, eyes.Rotation());
  wall->SetLocalScale({4, 4, 0.1f});
  wall->Add<engine::BoxCollider>();
  Enter(Mode::SingleUserVisualisation);
  program.Play(R"(point at "Miscellaneous/Slot"
                  click "Cells/Panels"
                  click "Arrange around me")");

  // With the wall gone the canvas has to give up being on top, or it would go on covering the
  // hands.
  wall->SetActive(false);
  const auto& canvas = *InteractionMenuManager::Instance->CanvasTransform()->Get<engine::Canvas>();
  driver.WaitFor("the hands to show before it again", [&] { return !canvas.IsOnTop(); });
}

}  // namespace
