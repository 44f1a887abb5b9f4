// Copying, deleting, resetting and positioning by hand.
#include "../support/SetField.h"
#include "engine/math/Math.h"
#include "HandEditingTest.h"
#include "input/gestures/GestureManager.h"
#include "layout/editing/arrange/CopyPasteManager.h"
#include "layout/editing/arrange/DeleteBehaviour.h"
#include "layout/editing/arrange/ResetComponentManager.h"
#include "layoutmodel/undo/GroupingAction.h"

using namespace brindlow;
using engine::Vec3;

namespace {

// Drives copying, pasting, deleting, resetting and positioning with scripted hand movements and
// direct calls, then checks the registry, object positions, group indices and undo history. A
// paste loads its models over several frames, so its results are read after a wait. Where a copy
// must be found later, CurrentInstanceId is read before the paste, because the first pasted
// component receives that id. Undo and redo are part of what is checked: a restored component has
// to come back with its pose, place or group.
class ArrangeTest : public HandEditingTest {};

TEST_F(ArrangeTest, APasteKeepsItsSetAndGoesOnAfterAFailedLoad) {
  OpenAndGrab();
  Group({"Tool trolley", "Loaded pallet", "Conveyor"});
  Named("Loaded pallet").CADFile()->Id = engine::Guid::New();  // a model that the platform doesn't have
  const size_t before = Registry().GetComponentInstances().size();
  Controller().CopyPasteMode(true);
  CopyPasteManager& clipboard = *CopyPasteManager::Instance;
  clipboard.Copy(Named("Tool trolley"));
  program.Play("allow error \"\"\npoint at 0 0 1");
  Right().Gestures().GripPressed();
  ASSERT_TRUE(clipboard.IsPasting());
  // A second copy while the first paste is still loading. The running paste must go on with the
  // set it started with, not switch to the rack.
  clipboard.Copy(Named("Pallet rack"));
  driver.WaitFor(
      "the paste", [&] { return !clipboard.IsPasting(); }, 60);

  // Three components are grouped and one of them cannot load, so two copies are added.
  EXPECT_EQ(Registry().GetComponentInstances().size(), before + 2);
  const std::vector<ComponentInstance*> pasted = GroupingManager::Instance->GetGroupedComponentCollection(1);
  ASSERT_EQ(pasted.size(), 2u);
  // The copies must stand apart as their originals do: with the pallet missing, pasted[0] is the
  // trolley and pasted[1] the conveyor.
  const Vec3 spacing = Named("Conveyor").Owner().Position() - Named("Tool trolley").Owner().Position();
  EXPECT_LT(Distance(*pasted[1], pasted[0]->Owner().Position() + spacing), 1e-4f);
}

TEST_F(ArrangeTest, APasteBesideTheHallStandsOnTheTableTop) {
  Open();
  Controller().CopyPasteMode(true);
  CopyPasteManager::Instance->Copy(Named("Tool trolley"));
  // The trolley is copied at full size and pasted after the switch to the table, so the clipboard
  // has to cope with the change of view.
  Controller().TableView(true);
  program.Play("wait 1.5\nstand at 0 0 -4\nlook at 0 0 -2.5\npoint at 0 0 -2.5\npress grip\nwait until idle");
  const int copies = static_cast<int>(Registry().GetMatchingComponentInstances(Named("Tool trolley")).size());
  // Stops the test before front() is called on an empty list. The original is only the pattern and
  // is not counted.
  ASSERT_EQ(copies, 1);
  const ComponentInstance& copy = *Registry().GetMatchingComponentInstances(Named("Tool trolley")).front();
  EXPECT_NEAR(copy.Owner().LocalPosition().y, Named("Tool trolley").Owner().LocalPosition().y, 0.01f);
  // The hand points at z = -2.5 in the room, but in the layout's own coordinates the copy lies
  // beyond -25. Local positions are compared for that reason.
  EXPECT_LT(copy.Owner().LocalPosition().z, -25);
}

TEST_F(ArrangeTest, AFigureIsPastedInItsPose) {
  const float height = AddFigure().Owner().Position().y;
  Controller().CopyPasteMode(true);
  const int id = Registry().CurrentInstanceId();
  program.Play("point at -0.5 1.5 2\npress trigger\npoint at 0.6 0 2\npress grip");
  // The first pass checks the fresh paste and ends with undo and redo; the second checks what the
  // redo brought back. The wait covers a figure that is not there at once.
  for (const char* moment : {"pasted", "redone"}) {
    driver.WaitFor(moment, [&] { return FindComponent(id); });
    const ComponentInstance& copy = *FindComponent(id);
    EXPECT_EQ(copy.Owner().GetBelow<PoseController>()->CurrentPoseIndex(), kCarrying) << moment;
    EXPECT_EQ(dynamic_cast<LayoutComponentPoseable&>(*copy.LinkedLayoutData()).Pose, "5") << moment;
    EXPECT_NEAR(copy.Owner().Position().y, height, 0.02f) << moment;
    History().Undo();
    History().Redo();
  }
}

TEST_F(ArrangeTest, DeleteBehaviourMarksOnlyWhatCanBeDeleted) {
  Open();
  int presses = 0;
  auto* deleting = engine::World::Get().Create("Deleting")->Add<DeleteBehaviour>();
  SetField(*deleting, "boxDeleteMaterial", Right().BoxLockedMaterial());
  // Enabled twice on purpose: one press must still call the handler once, not twice.
  for (int i = 0; i < 2; ++i) deleting->EnableDelete([&] { ++presses; });
  program.Play(R"(click "AddComponentPanel > Minimise"
    press trigger left
    point at 0 0 1
    expect "The main layout model cannot be deleted!"
    point at "<default>/Tool trolley"
    expect "Tool trolley/<BoundingBox>"
    stand at -1 0 -6
    look at "<default>/Switch cabinet"
    point at "<default>/Switch cabinet"
    expect Locked
    expect no "<BoundingBox>")");
  // Drops whatever the script above has counted. Of the next two presses only the one before
  // DisableDelete may count, hence 1.
  presses = 0;
  program.Play("press trigger");
  deleting->DisableDelete();
  program.Play("press trigger");
  EXPECT_EQ(presses, 1);
}

TEST_F(ArrangeTest, ResettingPutsASceneryPartBackInOneStep) {
  OpenAndGrab();
  program.Play(R"(stand at 4 0 0
    look at 0 8 3
    remember "Roof truss 4/MESH_Tubes"
    point at "Steelwork/Roof truss 4"
    hold grip
    move hand by 0 -1 0
    release grip)");
  Controller().SetInteractionMode(InteractionMode::Reorient, true);
  ResetComponentManager::Instance->SetMode(ResetComponentMode::ResetPosition);
  // The truss was pulled down by 1. The reset brings it to offset 0, and a single undo returns it
  // to -1, so the reset is one step in the history.
  program.Play(R"(point at "Steelwork/Roof truss 4"
    press trigger
    expect moved "Roof truss 4/MESH_Tubes" by 0 0 0
    include undo 1
    expect moved "Roof truss 4/MESH_Tubes" by 0 -1 0)");
}

TEST_F(ArrangeTest, PositioningTakesTheUserToTheSceneryAndMovesNothing) {
  Open();
  // The user stands at (3, 0, 1) and points at (3, 0, 3). That target becomes the origin, so the
  // head ends at (3 - 3, 1.6, 1 - 3) = (0, 1.6, -2) while the floor stays put.
  program.Play(R"(remember "Production hall/Floor"
    include layout-cell Arrange PositionScenery
    press trigger left
    stand at 3 0 1
    look at 3 1.6 10
    point at 3 0 3
    hold trigger
    expect position "<BoundingBox>" 0 4.55 0 within 0.1
    wait 1
    expect position @head 0 1.6 -2 within 0.1
    expect moved "Production hall/Floor" by 0 0 0
    release trigger
    expect no "<BoundingBox>")");
}

TEST_F(ArrangeTest, RestoredComponentsAreInTheirGroupAgain) {
  OpenAndGrab();
  // Gives -1 both for a component that is gone and for one without a group.
  const auto groupOf = [](int id) {
    const auto* member = FindComponent(id) ? FindComponent(id)->Owner().Get<GroupedComponent>() : nullptr;
    return member ? member->GroupedIndex() : -1;
  };
  const int trolley = Named("Tool trolley").InstanceId(), pallet = Named("Loaded pallet").InstanceId();
  for (const int id : {trolley, pallet}) {
    // Moves the component from no group (-1) into group 0. Redo carries the action out and Record
    // only makes it undoable, so both calls are needed.
    const auto grouping = std::make_shared<GroupingAction>(id, -1, 0);
    grouping->Redo();
    History().Record(grouping);
  }
  Controller().DeleteComponentByInstance(FindComponent(pallet), false, false);
  History().Undo();
  WaitForLoads();
  EXPECT_EQ(groupOf(pallet), 0);

  Controller().CopyPasteMode(true);
  CopyPasteManager::Instance->Copy(Named("Tool trolley"));
  program.Play("point at 0 0 1");
  // The copies get this id and the next one, which is how they are found again after undo and
  // redo.
  const int first = Registry().CurrentInstanceId();
  Right().Gestures().GripPressed();
  driver.WaitFor(
      "the paste", [] { return !CopyPasteManager::Instance->IsPasting(); }, 60);
  for (const bool allAtOnce : {false, true}) {
    SCOPED_TRACE(allAtOnce ? "undone all at once" : "undone one by one");
    // After UndoAll the loop takes back whatever is left, so both passes start redoing from an
    // empty undo history.
    if (allAtOnce) UndoAll();
    while (History().CanUndo()) History().Undo();
    EXPECT_EQ(groupOf(trolley), -1);
    std::vector<int> groups;  // of the trolley, after each step
    // The push stands in the loop's last clause and so runs after the body, when the loads of that
    // step are done. The trolley must be in group 0 from the first of the four steps on.
    for (; History().CanRedo(); groups.push_back(groupOf(trolley))) {
      History().Redo();
      WaitForLoads();
    }
    EXPECT_THAT(groups, testing::ElementsAre(0, 0, 0, 0));
    EXPECT_EQ(groupOf(pallet), 0);
    EXPECT_EQ(groupOf(first), 1);
    EXPECT_EQ(groupOf(first + 1), 1);
  }
}

}  // namespace
