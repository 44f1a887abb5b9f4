/*
 * Checks the panel that lists a picked part's data, how it shares the space with the product
 * structure, and the hiding of a shrinkwrap's inner parts. Pick supplies the answer of a part as a
 * background job, so tests decide what comes back, when, and whether it fails. Most steps go
 * through scripts that act on and check what the user would see. The tests of placement compare
 * positions before and after a panel is opened, minimised or pinned.
 */
#include <future>

#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/data/Xml.h"
#include "engine/render/Camera.h"
#include "inspection/metadata/MetaDataManager.h"
#include "inspection/metadata/MetaDataPanelViewModel.h"
#include "inspection/shrinkwrap/ShrinkwrapDefinition.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "ui/menu/IMiscellaneousRow.h"
#include "ui/menu/InteractionMenuManager.h"

namespace brindlow {
namespace {

using Answer = std::function<std::optional<ItemData>()>;

class PartDataTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    program.OpenModel("Robot cell");
  }
  // The answer is captured by value because the job may run after this call has returned. An
  // exception thrown in it reaches the panel as the job's failure.
  static void Pick(const std::string& name, Answer answer) {
    engine::World::Get().Find<MetaDataManager>()->ShowData(name, [answer] { return engine::StartJob(answer); });
  }
};

// An item without data, no item at all and an exception each have a text of their own; the
// exception's message is appended to the last one.
TEST_F(PartDataTest, TellsWhyThereIsNothingToList) {
  Pick("Bolt", [] { return ItemData(); });
  program.Play(R"(expect "No Data Available for Bolt"
                  expect no OpenFilter)");
  Pick("Bolt", [] { return std::nullopt; });
  program.Play(R"(expect text PartName "Error: Failed to obtain data.")");
  Pick("Bolt", []() -> ItemData { throw std::runtime_error("Timed out"); });
  program.Play(R"(expect text PartName "Error: The metadata is not available at this time. Timed out")");
}

TEST_F(PartDataTest, ALateAnswerForAnEarlierPartIsNotShown) {
  driver.SetLockstep(false);
  for (const bool fails : {false, true}) {
    std::promise<void> release;
    // Answer is a std::function and needs a lambda that can be copied. A plain future can't be, so
    // a shared one is captured.
    Pick("Slow", [fails, released = release.get_future().share()] {
      // Blocks until this test releases it further down, so nothing before that point may wait for
      // the job to finish.
      released.wait();
      if (fails) throw std::runtime_error("Timed out");
      return ItemData{"Slow"};
    });
    Pick("Quick", [] { return ItemData{"Quick"}; });
    program.Play("expect text PartName Quick");
    release.set_value();
    // Waiting until idle lets the late answer or failure arrive first. Without it the check could
    // pass merely because it came too early.
    program.Play("wait until idle\nexpect text PartName Quick");
  }
}

TEST_F(PartDataTest, AFieldStaysHiddenInItsCategoryUntilTheModelChanges) {
  // Both categories have a field y, with different values, to show that the filter goes by
  // category and field together and not by the field's name alone.
  const ItemData second{"Second", {{"A", {{"y", "A-y"}, {"z", "A-z"}}}, {"B", {{"y", "B-y"}}}}};
  Pick("First", [] { return ItemData{"First", {{"A", {{"x", "1"}, {"y", "2"}}}}}; });
  program.Play("click OpenFilter\nclick \"Choices > y\"\nclick \"Filter > Done\"");
  Pick("Second", [second] { return second; });
  program.Play("expect A-z\nexpect B-y\nexpect no A-y");

  // Setting the same file again counts as a change of model: the selection and the hidden fields
  // are both forgotten.
  ApplicationManager::Instance().SetCurrentBaseCADFile(ApplicationManager::Instance().CurrentBaseCADFile());
  program.Play("expect \"No Part Selected\"\nexpect InfoHint");
  Pick("Second", [second] { return second; });
  program.Play("expect A-y\nexpect no InfoHint");
}

TEST_F(PartDataTest, InfoModeAndTheSharedPointerExcludeEachOther) {
  MetaDataPanelViewModel::Instance->ShowPanel();
  program.Play("click InfoMode");
  EXPECT_TRUE(ApplicationManager::Instance().IsShowInfoMode());
  IMiscellaneousRow::Instance->PointerValueChanged(true);
  EXPECT_FALSE(ApplicationManager::Instance().IsShowInfoMode());
  // The switch in the panel has to follow as well, not just the state behind it.
  program.Play("expect off InfoMode");
}

TEST_F(PartDataTest, OnlyOpeningItMovesTheProductStructureAside) {
  MetaDataPanelViewModel& panel = *MetaDataPanelViewModel::Instance;
  panel.ShowPanel();
  ProductStructurePanel& tree = *ProductStructurePanel::Instance;
  tree.ShowPanel();
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.SetMenuActive(true, false);
  const engine::Vec3 place = menu.Owner().Position();
  // The tree is put where the menu is, so that opening the panel has a reason to move it.
  // Minimising the panel must leave it there.
  tree.Owner().SetPosition(place);
  panel.MinimisePanel();
  EXPECT_EQ(tree.Owner().Position(), place);
  panel.ShowPanel();
  EXPECT_NE(tree.Owner().Position(), place);
}

TEST_F(PartDataTest, TheProductStructureMovesItAsideUnlessItIsPinned) {
  MetaDataPanelViewModel& panel = *MetaDataPanelViewModel::Instance;
  ProductStructurePanel& tree = *ProductStructurePanel::Instance;
  panel.ShowPanel();
  for (const bool isPinned : {true, false}) {
    panel.SetIsLocked(isPinned);
    tree.ShowPanel();
    // So near that the two would overlap. An unpinned panel has to give way when the tree opens,
    // and a pinned one keeps exactly this place.
    const engine::Vec3 beside = tree.Owner().Position() + engine::Vec3(0.3f, 0, 0);
    tree.MinimisePanel();
    panel.Owner().SetPosition(beside);
    tree.ShowPanel();
    EXPECT_EQ(panel.Owner().Position() == beside, isPinned);
  }
  panel.Owner().SetPosition(tree.Owner().Position());
  // The second round starts from where the first one left the panels, so small shifts that add up
  // would be noticed.
  for (int twice = 0; twice < 2; ++twice) {
    tree.MinimisePanel();
    tree.ShowPanel();
    EXPECT_LT(glm::distance(panel.Owner().Position(), tree.Owner().Position()), 0.25f) << "or others would hide it";
  }
}

TEST_F(PartDataTest, ThePanelComesIntoViewForEachPartUnlessItIsPinned) {
  const auto pick = [] { Pick("Bolt", [] { return ItemData(); }); };
  pick();
  // The view turns away from the panel, and its place is remembered for the "moved" check after
  // the next pick.
  program.Play("look at 0 1.6 -3\nwait 0.5\nremember MetaDataPanel");
  pick();
  program.Play("wait 0.5\nexpect in view MetaDataPanel\nexpect moved MetaDataPanel\nremember MetaDataPanel");
  // Now the panel is already in view, so another pick must not move it at all.
  pick();
  program.Play("wait 0.5\nexpect moved MetaDataPanel by 0 0 0\nclick MetaDataPanel/TitleBar/Lock\nlook at 0 1.6 3");
  // Pinned and out of view, it still stays where the user put it.
  pick();
  program.Play("wait 0.5\nexpect moved MetaDataPanel by 0 0 0");
}

TEST_F(PartDataTest, ThePanelLeavesTheMachineFreeAndInALayoutTheRightOfTheView) {
  const engine::SceneObject& panel = MetaDataPanelViewModel::Instance->Owner();
  engine::Camera& eyes = *engine::Camera::Main();
  const auto open = [] {
    // Minimised first, so that each pick opens the panel anew and chooses a place for it.
    MetaDataPanelViewModel::Instance->MinimisePanel();
    Pick("Bolt", [] { return ItemData(); });
  };
  for (const bool isLayout : {true, false}) {
    ExperienceState::Instance().SetIsLayoutOpen(isLayout);
    open();
    // In the space of the eyes, x grows to the right. In a layout the panel must stay left of 0.3,
    // and otherwise at 0.3 or beyond. The loop ends outside a layout, which the rest of the test
    // builds on.
    EXPECT_EQ(eyes.Owner().ToLocal(panel.Position()).x < 0.3f, isLayout);
  }
  const engine::Vec3 place = panel.Position();
  program.Play("click MetaDataPanel/TitleBar/Lock");
  open();
  EXPECT_LT(glm::distance(panel.Position(), place), 0.02f) << "locked to the menu";
  program.Play("click MetaDataPanel/TitleBar/Lock");
  ProductStructurePanel* tree = ProductStructurePanel::Instance;
  tree->ShowPanel();
  tree->Owner().SetPosition(eyes.Owner().ToWorld({0.9f, 0, 1}));  // so there is no room at the right
  open();
  program.Play("expect in view \"MetaDataPanel > PartName\"");
  tree->MinimisePanel();
  program.Play("desk on");
  // With so narrow a view the usual place at the side could lie outside it, so the panel has to
  // come closer to the middle.
  eyes.SetFieldOfView(35);  // as narrow as a small window
  open();
  program.Play("expect in view \"MetaDataPanel > Minimise\"");
}

using ShrinkwrapTest = WholeProgramTest;

TEST_F(ShrinkwrapTest, PartsAreFoundByTheirOwnAndTheirParentsName) {
  engine::World& world = engine::World::Get();
  engine::SceneObject* model = world.Create("Model");
  engine::SceneObject* root = world.Create("Drive", model);
  // Outer and inner have the same name and the same parent's name, and differ only in depth. The
  // third "Gear" is directly below the root and so matches no entry.
  engine::SceneObject* outer = world.Create("Gear", world.Create("Shaft", root));
  engine::SceneObject* inner = world.Create("Gear", world.Create("Shaft", outer));
  engine::SceneObject* other = world.Create("Gear", root);
  engine::SceneObject* inactive = world.CreateInactive("Key", root);
  auto shrinkwrap = engine::ReadXml<ShrinkwrapDefinition>(std::string_view(R"(
    <Shrinkwrap><ArrayOfInternalObject Root="Drive">
      <InternalObject Parent="Shaft" Name="Gear"/><InternalObject Parent="Shaft" Name="Gear"/>
      <InternalObject Parent="Drive" Name="Key"/><InternalObject Parent="Housing" Name="Gear"/>
    </ArrayOfInternalObject></Shrinkwrap>)"));
  // References are looked up once, before toggling. The entry with the parent "Housing" finds
  // nothing and must not disturb the others.
  shrinkwrap.InitializeReferences(*model);
  shrinkwrap.ToggleInternalObjectsVisibility();
  // The key was inactive from the start and stays so: the first toggle hides the listed parts
  // together instead of reversing each one's own state. Of the two gears below a shaft, only the
  // inner one is hidden.
  EXPECT_FALSE(inner->IsActive() || inactive->IsActive());
  EXPECT_TRUE(outer->IsActive() && other->IsActive());
  shrinkwrap.ToggleInternalObjectsVisibility();
  EXPECT_TRUE(inner->IsActive() && inactive->IsActive());
}

}  // namespace
}  // namespace brindlow
