// The load queue, the modes, and edits that travel in a session.
#include "../layoutmodel/MockLayoutListener.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiInput.h"
#include "experiences/animation/AnimationManager.h"
#include "input/gestures/GestureManager.h"
#include "layoutmodel/components/ComponentManager.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "LayoutTest.h"
#include "model/tree/MeshNodeViewModel.h"
#include "scenes/waypoints/WaypointsManager.h"
#include "scenes/waypoints/WaypointsPanel.h"
#include "shell/SessionState.h"

using namespace brindlow;
using engine::Vec3;
using testing::_;

namespace {

// These are instance ids, not model ids: FindComponent and the edits of the presenter take them
// directly.
constexpr int kCabinet = 5, kTrolley = 6;  // of the sample layout; the cabinet is locked

// The layout is already open when a test body starts, so the ids of its components can be used at
// once. An id read from CurrentInstanceId before a load is the one that load will take.
class EditingTest : public LayoutTest {
 protected:
  void SetUp() override {
    LayoutTest::SetUp();
    Open();
  }

  // Starts the task and returns without waiting for it, and the task's bool is dropped. The test
  // has to run frames afterwards, through WaitForLoads or WaitFor, before it can look at the
  // result.
  static void Run(engine::Task<bool> task) { engine::StartRoutine(Await(std::move(task))); }
  // The task is taken by value so that the coroutine's own frame keeps it alive. With a reference
  // it would dangle after the first suspension, as Run has returned by then.
  static engine::Routine Await(engine::Task<bool> task) { co_await task; }
};

// Writes its calls into one list. The mode test appends the mode numbers to the same list, so the
// order between the tool's calls and the event can be compared, which separate lists could not
// show.
struct NotingTool : engine::Object, ILayoutTool {
  void EnterMode() override { notes.push_back("enter"); }
  void LeaveMode() override { notes.push_back("leave"); }
  void ComponentPartSelected(ComponentInstance& component) override { notes.push_back(component.Owner().Name()); }
  std::vector<std::string> notes;
};

}  // namespace

// Three loads of the same model get the ids first, first + 1 and first + 2 in the order of the
// calls. The middle one is withdrawn while all three are under way, and the other two must still
// arrive under the ids they were given.
TEST_F(EditingTest, LoadsRunSideBySideAndOneIsWithdrawnWithoutTheOthers) {
  const int first = Registry().CurrentInstanceId();
  // The entries start as false, so the false expected in the middle says that no model was
  // delivered. It does not tell a callback with null from one that never came.
  std::vector<bool> outcomes(3);
  for (int i = 0; i < 3; ++i)
    Controller().LoadSelectedComponent(Model("16"), nullptr, false, [&, i](auto* model) { outcomes[i] = model; });
  EXPECT_TRUE(LayoutState::Instance().IsLoading());
  driver.RunFrames(2);  // the load manager has them
  Controller().ComponentRemove(first + 1, true);
  WaitForLoads();
  program.Play("wait until idle\nwait 1\nexpect count \"<default>/Desk\" 2");

  EXPECT_THAT(outcomes, testing::ElementsAre(true, false, true));
  EXPECT_FALSE(Registry().HasInstance(first + 1));
  // The text is looked up by id and name together: first + 2 with the name Desk finds the
  // component, while the same id with another name finds nothing. Text without a number leads to
  // the root, and a negative id to null.
  EXPECT_EQ(Manager().FindLayoutComponent(fmt::format("{}:Desk:", first + 2)), FindComponent(first + 2)->MeshNodeVM());
  EXPECT_EQ(Manager().FindLayoutComponent(fmt::format("{}:Loaded pallet:", first + 2)), nullptr);  // had this id before
  EXPECT_EQ(Manager().FindLayoutComponent("abc"), Manager().RootModel()->Get<MeshNodeViewModel>());
  EXPECT_EQ(Manager().FindLayoutComponent("-3:x"), nullptr);
  EXPECT_TRUE(GestureManager::Instance->IsActive());
}

// The request is held back by the switch, so the five frames run while the answer is still
// outstanding. The panel has to stay hidden in just that time; looking after the answer would
// prove nothing.
TEST_F(EditingTest, NothingCoversTheMenuWhileTheWaypointsAreAwaited) {
  driver.SetLockstep(false);
  program.Platform().SetSwitch("hold", "1");
  WaypointsManager::Instance->ProcessWaypoints();
  driver.RunFrames(5);
  EXPECT_FALSE(WaypointsManager::Instance->WaypointsPanel()->Owner().IsActiveInHierarchy());
  // Lets the held request finish, so that it is not still pending when the test ends.
  program.Platform().SetSwitch("hold", "0");
  program.Play("wait until idle");
}

TEST_F(EditingTest, AnUnfoldedRowLeavesTheButtonsOfThePanelForAddingInSight) {
  program.Play("point at \"Manipulate/Slot\"\nwait 1");
  const Vec3 eyes = engine::Camera::Main()->Owner().Position();
  for (const char* name : {"AddComponentPanel > Minimise", "AddComponentPanel > Lock"}) {
    const engine::SceneObject& button = driver.Require(name);
    // The ray runs from the eyes through the middle of the button. Whatever it meets first must be
    // the button or one of its children; if the unfolded row stood in front, the cast would return
    // an object of that row.
    const engine::Ray sight{eyes, glm::normalize(button.Position() - eyes)};
    EXPECT_TRUE(engine::UiInput::Get().Cast({.ray = sight}).object->IsSelfOrBelow(&button)) << name;
  }
}

// Paint has an undo of its own, on its panel.
TEST_F(EditingTest, UndoRestsWhilePaintingAlsoWhenAnotherToolWasOn) {
  // Starting and ending a manipulation leaves a record without the trolley having to move. This
  // one record stays in the history for the whole test, so each change of CanUndo below comes from
  // the tool that is on and not from a new edit.
  Named("Tool trolley").ManipulationStart(false);
  Named("Tool trolley").ManipulationEnd();
  ASSERT_TRUE(History().CanUndo());
  program.Play(R"(click "AddComponentPanel > Minimise"
    include layout-cell Miscellaneous MaterialSwap
    click "Pre-Set Materials"
    click "MaterialSwapPanel > Gloss"
    click "Gloss red")");
  EXPECT_FALSE(History().CanUndo());
  // Choosing another tool ends the painting, and the old record can be undone again.
  program.Play("include layout-cell Manipulate Grab");
  EXPECT_TRUE(History().CanUndo());
  // The second way into painting: the wall tool is on first and the paint comes from the materials
  // panel. Undo has to rest here too, and this time it is the Paint switch that brings it back.
  program.Play(R"(include layout-cell Manage DrawWalls
    include show-panel Materials
    click "Gloss red")");
  EXPECT_FALSE(History().CanUndo());
  program.Play("switch off \"MaterialSwapPanel > Paint\"");
  EXPECT_TRUE(History().CanUndo());
}

TEST_F(EditingTest, AModelThatFailsIsReportedAndWithdrawnFromTheSession) {
  testing::NiceMock<MockLayoutListener> listener;
  ApplicationManager::Instance().SetLayoutActionListener(&listener);
  // Read before the load, because the failing load takes this id and the listener must hear the
  // same one in the add and in the remove.
  const int id = Registry().CurrentInstanceId();
  // The session hears of the component before its file turns out to be unreadable. The remove has
  // to follow, or the other users would keep a component that this user does not have.
  EXPECT_CALL(listener, ComponentAdd(id, sample_layout::ModelId("22"), true, _));
  EXPECT_CALL(listener, ComponentRemove(id, true));
  driver.GetLog().ExpectError("holds a count beyond its end");

  Controller().LoadCopiedComponent(Model("22"), nullptr, false, nullptr);
  program.Play("expect text LayoutError \"*can't be read*\"\nclick \"LayoutError > Close\"");
  // An add that failed must leave no record, since undoing it would have nothing to remove.
  EXPECT_FALSE(History().CanUndo());
}

// An output has an id of its own but is made from the file of its drive. The restored component
// must therefore be announced with both ids, through SliceComponentAdd; a plain ComponentAdd would
// fail the strict mock.
TEST_F(EditingTest, AnOutputFileComesBackAsOneWhenItsDeleteIsUndone) {
  const std::shared_ptr<CADFile> drive = Model("01"), output = drive->Outputs.at(0)->MakeCADFile(drive);
  const int id = Registry().CurrentInstanceId();
  Controller().LoadCopiedComponent(output, nullptr, false, nullptr);
  WaitForLoads();
  testing::StrictMock<MockLayoutListener> listener;
  // The listener is set only after the first load has finished. The strict mock fails on calls
  // that are not expected, and the add of that load would be one.
  ApplicationManager::Instance().SetLayoutActionListener(&listener);
  // The expectations declared after this line must be met in their order: remove, add, transform.
  const testing::InSequence inOrder;
  EXPECT_CALL(listener, ComponentRemove(id, true));
  EXPECT_CALL(listener, SliceComponentAdd(id, output->Id, drive->Id, true));
  // The position is read here, while the component still exists. After the delete FindComponent
  // has nothing to return until the undo has loaded it again.
  EXPECT_CALL(listener, ComponentTransform(id, FindComponent(id)->Owner().LocalPosition(), _));

  Controller().DeleteComponentByInstance(FindComponent(id), false, false);
  History().Undo();
  WaitForLoads();
  // Stops the test if the component did not come back, as the next line would dereference null.
  ASSERT_TRUE(FindComponent(id));
  EXPECT_EQ(FindComponent(id)->ModelId(), output->Id);
}

// Edits may arrive before the component they are for. They are kept by id and applied when it is
// there, the later one replacing the earlier: 50 is sent to (1, 1, 1) and then to (2, 1, 3), and
// must end at (2, 1, 3) and locked.
TEST_F(EditingTest, ThePresentersEditsWaitForTheirComponent) {
  Controller().Remote().ComponentTransform(50, {1, 1, 1}, {0, 0, 0}, true);
  Controller().Remote().ComponentTransform(50, {2, 1, 3}, {0, 90, 0}, true);
  Controller().ComponentLock(50);
  // The lock and the unlock that follows it both wait for 51, and together they must leave it
  // unlocked.
  Controller().ComponentLock(51);
  Controller().ComponentUnlock(51);
  Controller().Remote().ComponentTransform(51, {9, 9, 9}, {0, 0, 0}, true);
  // An edit whose component never arrives must not keep those for 50 and 51 from being applied.
  Controller().ComponentLock(99);  // which never comes
  for (const int id : {50, 51}) Run(Controller().Remote().ComponentAdd(id, sample_layout::ModelId("16"), true, {}));
  // Part 60 is asked for while desk 50 is still loading, so this waits as well. Once it is there,
  // it must hang below desk 50 and not below desk 51, which has the same model.
  Controller().Remote().SubComponentAdd(50, 60, "<default>|Desk|Desk");
  driver.WaitFor("the second desk", [] { return FindComponent(51); });
  // Sent once 51 exists. The older move to (9, 9, 9) must not be applied after it, so 51 has to
  // end at (4, 1, 4).
  Controller().Remote().ComponentTransform(51, {4, 1, 4}, {0, 0, 0}, false);  // overtakes the one that waits
  program.Play("clock real");
  driver.WaitFor("the lock", [] { return FindComponent(50) && FindComponent(50)->LinkedLayoutData()->IsLocked(); });

  // Transforms of the presenter are animated. Ending both animations first lets the exact
  // comparisons see the targets and not a place on the way.
  FindComponent(50)->EndTransformAnimation();
  FindComponent(51)->EndTransformAnimation();
  EXPECT_EQ(FindComponent(50)->Owner().LocalPosition(), Vec3(2, 1, 3));
  EXPECT_EQ(FindComponent(51)->Owner().LocalPosition(), Vec3(4, 1, 4));
  EXPECT_FALSE(FindComponent(51)->LinkedLayoutData()->IsLocked());
  EXPECT_TRUE(Controller().IsProcessingActions());
  // Edits that came from the presenter leave no record in the history of this user.
  EXPECT_FALSE(History().CanUndo());
  driver.WaitFor("the desk's part", [] { return FindComponent(60); });
  EXPECT_EQ(FindComponent(60)->Owner().Parent(), &FindComponent(50)->Owner());
}

// Two cases differ in what counts as the place to return to. The trolley was only lifted, so it
// goes back to where it stood. The pallet's move was recorded before it was lifted again, so it
// goes back to the recorded place, 3 along x from the first one, and not to the start.
TEST_F(EditingTest, WhatALostPresenterHeldOrAnimatedReturnsToItsPlace) {
  constexpr int kPallet = 7;
  const int moved[] = {kPallet};
  const Vec3 trolley = FindComponent(kTrolley)->Owner().LocalPosition();
  const engine::Pose pallet = FindComponent(kPallet)->LayoutPose();
  const Vec3 palletsNewPlace = pallet.position + Vec3(3, 0, 0);
  // From here to the matching call with true this user only follows; the second call stands for
  // taking over after the presenter was lost.
  Controller().SetActiveState(false);
  RemoteActions& edits = Controller().Remote();
  edits.ComponentTransform(kTrolley, trolley + Vec3(0, 2, 0), {0, 0, 0}, true);
  edits.ComponentTransform(kPallet, palletsNewPlace, {0, 0, 0}, true);
  // The arrays hold the positions and rotations before the move, then those after it. With this
  // record the new place becomes the one that the pallet returns to.
  History().NetworkedMultiModelMove(moved, {{pallet.position}, {pallet.rotation}, {palletsNewPlace}, {pallet.rotation}},
                                    false);
  edits.ComponentTransform(kPallet, palletsNewPlace + Vec3(0, 1, 0), {0, 0, 0}, true);
  Controller().SetActiveState(true);
  // The return takes some time, hence the wait for both positions and not a check right after
  // taking over.
  driver.WaitFor("their way back", [&] {
    return glm::distance(FindComponent(kTrolley)->Owner().LocalPosition(), trolley) < 1e-3f &&
           glm::distance(FindComponent(kPallet)->Owner().LocalPosition(), palletsNewPlace) < 1e-3f;
  });
}

// As scenery it would stand unseen at the hall's origin, once more with each click.
TEST_F(EditingTest, ATileUnderLoadedAddsAnotherComponent) {
  // The first load puts the workshop among the loaded models, so that the tab has a tile for it.
  Controller().LoadCopiedComponent(LibraryManager::Instance->GetCADFileFromGUID(sample_layout::kWorkshop), nullptr,
                                   false, nullptr);
  WaitForLoads();
  program.Play(R"(
    look at AddComponentPanel
    click "AddComponentPanel > Tabs/Loaded"
    wait until idle
    click "AddComponentPanel > Tiles/Workshop corner")");
  WaitForLoads();
  // Two, as the component from the first load stays beside the one from the click. An object with
  // the _FixedOrigin name would mean that the click had added scenery.
  program.Play("expect count \"<default>/Workshop corner\" 2\nexpect no \"Workshop corner_FixedOrigin\"");
}

// Undoing all leads back to the version that the presenter had opened. This user may have opened an older one.
TEST_F(EditingTest, WhoTakesOverFromALostPresenterLeavesAddedSceneryAndWhatWasUndoneWithAll) {
  const int workshop = Registry().CurrentInstanceId();
  // LoadSelectedComponent makes scenery of this file, which is why it is found through
  // GetSceneryForInstance. LoadCopiedComponent, used for the same file in the test before, makes a
  // component.
  Controller().LoadSelectedComponent(LibraryManager::Instance->GetCADFileFromGUID(sample_layout::kWorkshop), nullptr,
                                     false, nullptr);
  WaitForLoads();
  engine::SceneObject& top = *Registry().GetSceneryForInstance(workshop)->Owner().Child(0);
  // Gives the top object of the scenery the scenery's own id, so that an edit addressed to that id
  // can reach it.
  ComponentInstance::EnsureComponentInstance(top, *top.Parent())->AssignInstanceId(workshop);
  const engine::Quat upright = top.Rotation();
  const Vec3 trolley = FindComponent(kTrolley)->Owner().LocalPosition() + Vec3(0, 0, 2);
  RemoteActions& edits = Controller().Remote();
  // Plays one loss of the presenter: follow, receive a transform that is still under way, take
  // over. The second of waiting gives a wrong return time to show, as it would not be visible in
  // the same frame.
  const auto losePresenter = [&](int component, Vec3 position) {
    Controller().SetActiveState(false);
    edits.ComponentTransform(component, position, {0, 0, 0}, true);
    Controller().SetActiveState(true);
    driver.Wait(1);
  };
  losePresenter(workshop, Vec3(0));
  EXPECT_LT(engine::AngleBetween(top.Rotation(), upright), 0.1f);
  // After this the trolley's older place is no longer one to return to. It must stay where the
  // presenter left it, 2 further along z.
  History().NetworkedUndoAll();
  losePresenter(kTrolley, trolley);
  EXPECT_LT(glm::distance(FindComponent(kTrolley)->Owner().LocalPosition(), trolley), 1e-3f);
}

// This user never had id 800, so no local record can supply its name or station. The message
// carries just the model and the pose, and yet the saved record must have both.
TEST_F(EditingTest, WhoJoinedAfterItsDeletionRestoresAComponentWithNameAndStation) {
  constexpr int kDeletedBefore = 800;
  const engine::Guid model = FindComponent(kTrolley)->ModelId();
  Controller().ComponentAdded(kDeletedBefore, model, true, Vec3(0), engine::kNoRotation, {});
  WaitForLoads();
  const LayoutComponents saved = Registry().GetUpdatedLayout().ProductionLayout->Components;
  // The records are searched by their InstanceID through the projection. The assertion after it is
  // needed because the end iterator must not be dereferenced.
  const auto found = std::ranges::find(saved, kDeletedBefore, [](const auto& record) { return record->InstanceID; });
  ASSERT_NE(found, saved.end());
  EXPECT_EQ((*found)->Name, "Tool trolley");
  EXPECT_EQ((*found)->Station, "<default>");
}

TEST_F(EditingTest, AComponentThatThePresenterRestoresIsLockedOnlyIfHeSaysSo) {
  ASSERT_TRUE(FindComponent(kCabinet)->LinkedLayoutData()->IsLocked());
  const engine::Guid model = FindComponent(kCabinet)->ModelId();
  // The order matters. The cabinet starts locked, so the first round shows that the old lock is
  // not taken over. The second round then starts from an unlocked cabinet, so the lock can only
  // come from the message.
  for (const bool isLocked : {false, true}) {
    Controller().ComponentRemove(kCabinet, true);
    Run(Controller().Remote().ComponentAdd(kCabinet, model, true, {}));
    // Sent while the component is still loading, so the lock has to wait for it.
    if (isLocked) Controller().ComponentLock(kCabinet);
    WaitForLoads();
    driver.WaitFor("the lock", [=] { return FindComponent(kCabinet)->LinkedLayoutData()->IsLocked() == isLocked; });
  }
}

TEST_F(EditingTest, APlaceholderStandsInForAModelThatOnlyThePresenterHas) {
  const engine::Guid unknown = sample_layout::ModelId("ff");
  driver.GetLog().ExpectError(unknown.ToText());
  Run(Controller().Remote().ComponentAdd(50, unknown, true, {}));
  Run(Controller().Remote().ComponentAdd(51, unknown, true, {}));
  // The lookup still runs when 51 is removed. No placeholder may appear for it when the lookup has
  // failed.
  Controller().ComponentRemove(51, true);  // while it is looked up
  driver.WaitFor("the placeholder", [] { return FindComponent(50); });
  // The bounds are half sizes: (0.5, 0.25, 0.1) gives the placeholder a scale of (1, 0.5, 0.2).
  // The same message for the trolley must change nothing, since it is a real model and no
  // placeholder.
  Controller().Remote().MissingComponentBounds(50, {0.5f, 0.25f, 0.1f});
  Controller().Remote().MissingComponentBounds(kTrolley, {0.5f, 0.25f, 0.1f});
  program.Play("wait until idle");

  EXPECT_EQ(FindComponent(50)->Owner().LocalScale(), Vec3(1, 0.5f, 0.2f));
  EXPECT_EQ(FindComponent(kTrolley)->Owner().LocalScale(), Vec3(1));
  EXPECT_FALSE(FindComponent(51));
  ASSERT_TRUE(Save());
  // The save must keep the id of the model that could not be found, so that the layout still
  // refers to it.
  EXPECT_EQ(sample_layout::Stored().Components.back()->GUID, unknown);
}

TEST_F(EditingTest, WhatThePresenterAddsIsKeptWhereItsDownloadFails) {
  const engine::Guid desk = sample_layout::ModelId("16");
  program.Play("wait until idle");  // the layout still asks for its waypoints and more
  // With 1 the requests fail, with 0 they work again. The switch is set after the wait so that
  // only the download of the desk is hit.
  program.Platform().SetSwitch("fail-every", "1");
  Run(Controller().Remote().ComponentAdd(50, desk, true, {}));
  driver.WaitFor("the placeholder", [] { return FindComponent(50); });
  program.Platform().SetSwitch("fail-every", "0");
  Controller().Remote().ComponentTransform(50, {2, 1, 3}, {0, 0, 0}, false);
  // A clone, because the id is changed next and the record of component 50 must keep its own.
  const auto stored = FindComponent(50)->LinkedLayoutData()->Clone();
  stored->InstanceID = 51;
  Registry().Owner().Get<ComponentManager>()->KeepUnplacedComponent(stored);  // as when the layout was opened
  // Component 51 has a record but nothing in the scene. The transform must still reach that
  // record, or the save would write the old position.
  Controller().Remote().ComponentTransform(51, {4, 1, 3}, {0, 0, 0}, false);
  ASSERT_TRUE(Save());
  // The map sorts by id, so the result does not depend on the order in which the records were
  // stored.
  std::map<int, std::string> positions;
  for (const auto& record : sample_layout::Stored().Components)
    if (record->GUID == desk) positions[record->InstanceID] = record->Position;
  EXPECT_THAT(positions, testing::ElementsAre(testing::Pair(50, "2,1,3"), testing::Pair(51, "4,1,3")));
}

// DeleteMode gives "2". The change to part selection gives "enter" and then "14", so the tool is
// entered before the event is sent. The click gives the trolley's name. Switching off gives
// "leave" and then "0".
TEST_F(EditingTest, OneModeIsLeftBeforeTheNextBegins) {
  NotingTool tool;
  Controller().SetTool(InteractionMode::CMASelectPart, &tool);
  Controller().InteractionModeChanged.Add(
      &tool, [&](InteractionMode mode) { tool.notes.push_back(std::to_string(static_cast<int>(mode))); });

  Controller().DeleteMode(true);
  EXPECT_TRUE(FindComponent(kCabinet)->IsBoundingBoxShowing());
  // Switching off a mode that is not on must add no note and must leave the delete mode running.
  Controller().LockMode(false);  // not the active one
  Controller().ComponentManipulationAnalysisPartSelect(true);
  EXPECT_FALSE(FindComponent(kCabinet)->IsBoundingBoxShowing());
  // The first press meets scenery and must not reach the tool; the second does, which is why the
  // list holds one name.
  program.Play(R"(point at 0 0 2
                  expect "Scenery cannot be selected."
                  press trigger
                  point at "<default>/Tool trolley"
                  press trigger)");
  EXPECT_TRUE(FindComponent(kTrolley)->IsBoundingBoxShowing());
  Controller().ComponentManipulationAnalysisPartSelect(false);

  EXPECT_FALSE(FindComponent(kTrolley)->IsBoundingBoxShowing());
  EXPECT_THAT(tool.notes, testing::ElementsAre("2", "enter", "14", "Tool trolley", "leave", "0"));
}

TEST_F(EditingTest, AFollowerCanNeitherDeleteNorUndo) {
  // Deleted while this user may still edit, so that there is something to undo when the rights are
  // gone.
  Controller().DeleteComponentByInstance(FindComponent(1), false, false);
  Controller().DeleteMode(true);
  Controller().SetActiveState(false);
  program.Play(
      "point at \"<default>/Tool trolley\"\npress trigger\ninclude undo 1\npress grip left\nexpect no LayoutQuestion");

  EXPECT_TRUE(FindComponent(kTrolley));
  // An undo would first load component 1 again. Both are checked, since a load that had only just
  // begun would not show in FindComponent yet.
  EXPECT_FALSE(Manager().IsLoading() || FindComponent(1));
}

TEST_F(EditingTest, ThePromptUnlocksAComponentOrGivesUp) {
  Controller().ShowUnlockPrompt(*FindComponent(kCabinet));
  // The prompt is still there for the picture after 5 seconds and gone after 16 without an answer,
  // and the cabinet stays locked.
  program.Play("expect \"Unlock Switch cabinet?\"\nwait 5\npicture prompt\nwait 11\nexpect no UnlockPrompt");
  EXPECT_TRUE(FindComponent(kCabinet)->LinkedLayoutData()->IsLocked());

  Controller().ShowUnlockPrompt(*FindComponent(kCabinet));
  program.Play("click \"UnlockPrompt > Buttons/Unlock\"\nexpect no UnlockPrompt");
  EXPECT_FALSE(FindComponent(kCabinet)->LinkedLayoutData()->IsLocked());
}

TEST_F(EditingTest, EachComponentPlaysItsOwnAnimationWhereItStands) {
  const int first = Registry().CurrentInstanceId();
  std::vector<engine::SceneObject*> covers;
  const auto onPlaced = [&](engine::SceneObject* model) {
    // The count is taken before this model's cover is added, so the first model stands at x = 0
    // and the second at x = 2. Both are turned by 70 degrees.
    model->SetPose({covers.size() * 2.0f, 1, 2}, engine::FromAngles({0, 70, 0}));
    for (const auto* part : model->GetAllBelow<MeshNodeViewModel>())
      if (part->Owner().Name() == "Cover") covers.push_back(&part->Owner());
  };
  // Each load is finished before the next starts, so the covers are in the order of the ids and
  // covers[1] belongs to first + 1.
  for (int i = 0; i < 2; ++i) {
    Controller().LoadCopiedComponent(Model("40"), nullptr, false, onPlaced);
    WaitForLoads();
  }
  program.Play("expect count \"AnimationRow > Gear drive in motion\" 2");
  ASSERT_EQ(covers.size(), 2);
  const Vec3 closed[] = {covers[0]->Position(), covers[1]->Position()};
  // Only the second component is played. The cover of the first must not move at all, and that of
  // the second must rise by 0.36 from where it stands.
  AnimationViewModel& player = AnimationManager::Instance->Controller(first + 1)->AnimationVM();
  player.ChangeSelectedAnimationFrameset(1);
  player.End();
  driver.Wait(0.2f);
  EXPECT_EQ(covers[0]->Position(), closed[0]);
  EXPECT_LT(glm::distance(covers[1]->Position(), closed[1] + Vec3(0, 0.36f, 0)), 1e-4);

  player.Rewind();
  // The row in the panel goes with its component; leaving the layout then takes the whole panel
  // away.
  Controller().ComponentRemove(first + 1, true);
  program.Play("expect count AnimationRow 1");
  ApplicationManager::Instance().ShowModelSelection();
  program.Play("expect no AnimationsPanel");
}

TEST_F(EditingTest, LeavingWhileModelsLoadGivesTheMenuAndTheControllersBack) {
  Controller().DeleteMode(true);
  Controller().SetTableView(true);
  Controller().LoadSelectedComponent(Model("11"), nullptr, false, nullptr);
  // A few frames only, so that the layout is left while the load is still under way.
  driver.RunFrames(3);
  driver.GetLog().AllowError("ancelled");  // as whichever stage it has reached spells it
  ApplicationManager::Instance().ShowModelSelection();
  // After leaving, a single model is opened. The menu must offer to choose a model and no longer
  // to leave a layout, and nothing of the layout may remain in the scene.
  program.Play(R"(wait until gone LayoutRoot
                  include choose-model "Gear drive GU 250"
                  click "ModelOverlay > Visualisation"
                  include place-model
                  point at "Miscellaneous/Slot"
                  expect "Miscellaneous/Cells/ChooseModel"
                  expect no "Miscellaneous/Cells/LeaveLayout"
                  expect no Manipulate
                  expect no AddComponentPanel
                  expect no "Robot cell")");
  EXPECT_TRUE(ApplicationManager::Instance().ProgressIndicator());
  EXPECT_FALSE(ApplicationManager::Instance().HasChooseModelCheck());
}
