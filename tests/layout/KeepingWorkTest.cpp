// Nothing that users put into a layout is lost or altered by the running program.
#include <random>

#include "engine/data/Xml.h"
#include "engine/math/Math.h"
#include "input/gestures/GestureManager.h"
#include "layout/editing/poses/PoseController.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/undo/EditActions.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "LayoutTest.h"
#include "web/ExperienceLoading.h"

using namespace brindlow;
using engine::Vec3;
using KeepingWorkTest = LayoutTest;

namespace {

// A component with every field, one in a pose that Euler angles distort, a scenery with a part split off, a part
// of the hall, and four that can't be loaded: an unknown model, a damaged file, a figure, a part that is not there.
constexpr std::string_view kWrittenByHand = R"(<layout xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">
  <name>By hand</name><description>All kinds</description><source>xr_client_save</source>
  <BaseDisassembledParts>
    <DisassembledSceneryStruct><Name>&lt;default&gt;|Production hall_FixedOrigin|Production hall|Production hall|Crane</Name>
      <InstanceID>40</InstanceID><Position>2,0,0.5</Position><Orientation>1,0,0,0,1,0,0,0,1</Orientation></DisassembledSceneryStruct>
    <DisassembledSceneryStruct><Name>&lt;default&gt;|Production hall_FixedOrigin|Production hall|Gone</Name>
      <InstanceID>41</InstanceID><Position>1,2,3</Position><Orientation>1,0,0,0,1,0,0,0,1</Orientation></DisassembledSceneryStruct>
  </BaseDisassembledParts>
  <Component><Name>Workbench</Name><InstanceID>1</InstanceID><Type>Movable</Type><Class>Benches</Class>
    <GlobalPosition>1,2,3</GlobalPosition><Position>1.5,1.15,-2.25</Position><Orientation>1,0,0,0,1,0,0,0,1</Orientation>
    <Status>Unchanged</Status><Station>Station 10</Station><GUID>b21d1002-0000-4000-8000-000000000015</GUID>
    <UniqueOccurrenceID>occ-17</UniqueOccurrenceID>
    <AdditiveExperiences><guid>00000000-0000-0000-0000-0000000000a1</guid></AdditiveExperiences></Component>
  <Component><Name>Desk</Name><InstanceID>2</InstanceID><Type>Locked</Type><Position>4,1,2</Position>
    <Orientation>1,0,0,0,0,-1,0,1,0</Orientation><Status>Unchanged</Status><Station>Office</Station>
    <GUID>b21d1002-0000-4000-8000-000000000016</GUID></Component>
  <Component><Name>Gear drive GU 250</Name><InstanceID>3</InstanceID><Type>Scenery</Type><Position>0,0,0</Position>
    <Status>Unchanged</Status><Station>&lt;default&gt;</Station><GUID>b21d1002-0000-4000-8000-000000000001</GUID></Component>
  <Component><Name>Unknown</Name><InstanceID>7</InstanceID><Type>Rigid</Type><Position>7,0,7</Position>
    <Status>Added</Status><GUID>00000000-0000-0000-0000-000000000007</GUID></Component>
  <Component><Name>Damaged</Name><InstanceID>8</InstanceID><Type>Movable</Type><Position>8,0,8</Position>
    <Status>Moved</Status><GUID>b21d1002-0000-4000-8000-000000000022</GUID></Component>
  <Component xsi:type="LayoutComponentPoseable"><Name>Nobody</Name><InstanceID>9</InstanceID><Type>Movable</Type>
    <Position>9,0,9</Position><Status>Changed</Status><PoseableType>Kelvane</PoseableType><Pose>3</Pose></Component>
  <Component xsi:type="LayoutComponentPoseable"><Name>Worker</Name><InstanceID>10</InstanceID><Type>Movable</Type>
    <Position>1,1,9</Position><Orientation>1,0,0,0,1,0,0,0,1</Orientation><Status>Unchanged</Status>
    <Station>&lt;default&gt;</Station><PoseableType>Kelvane</PoseableType><Pose>2</Pose></Component>
</layout>)";
// These match the InstanceID values in the text above. The entries that can't be loaded, 7, 8, 9
// and 41, have no constant here.
constexpr int kBench = 1, kDesk = 2, kScenery = 3, kWorker = 10, kCrane = 40;

// Each record as XML, by its id. A scenery's own pose and status are derived anew on every save.
std::map<int, std::string> Described(const Layout& layout) {
  std::map<int, std::string> texts;
  for (const auto& stored : layout.Components) {
    // The record is cloned into a layout of its own, so that blanking fields below leaves the
    // caller's layout as it was and the text holds one record.
    Layout alone{.Components = {stored->Clone()}};
    if (LayoutComponent& record = *alone.Components[0]; record.Type == LayoutComponent::ComponentType::Scenery) {
      record.Position = record.Orientation = "";
      record.Status = {};
    }
    texts[stored->InstanceID] = engine::WriteXml(alone);
  }
  for (const DisassembledSceneryStruct& part : layout.BaseDisassembledParts)
    texts[part.InstanceID] = part.Name + " " + part.Position + " " + part.Orientation;
  return texts;
}

// The components in the scene.
struct Standing {
  engine::Guid model;
  Vec3 position;
  engine::Quat rotation;
  bool isLocked;
  // The comparison is exact, floats included: a pose that comes back with a rounding error counts
  // as a different scene.
  bool operator==(const Standing&) const = default;
};

// Takes a snapshot by instance id, so the order in which the manager lists its components doesn't
// matter when two scenes are compared.
std::map<int, Standing> Scene() {
  std::map<int, Standing> all;
  for (ComponentInstance* component : BaseComponentManager::Instance->GetComponentInstances()) {
    // A component may still be gliding to its place. Ending the animation first makes the snapshot
    // hold the pose it was heading for, not one on the way.
    component->EndTransformAnimation();
    const engine::Pose pose = component->LayoutPose();
    all[component->InstanceId()] = {component->ModelId(), pose.position, pose.rotation,
                                    component->LinkedLayoutData()->IsLocked()};
  }
  return all;
}

// Moves a component as one undoable step. The recorder has to exist before the pose changes, so
// that the old pose is still there to go back to, and is committed once the new one is set.
void Move(ComponentInstance& component, const engine::Pose& pose) {
  MoveRecorder recorder(component);
  component.SetLocalPose(pose);
  component.UpdateTransform();
  recorder.Commit();
}

class HandWrittenLayoutTest : public LayoutTest {
 protected:
  void SetUp() override {
    LayoutTest::SetUp();
    driver.GetLog().AllowError("00000000-0000-0000-0000-000000000007");
    driver.GetLog().AllowError("holds a count beyond its end");
    StoreLayout(kWrittenByHand);
    // Read back from the store before the layout is opened, so later saves are compared with
    // records that went through the same reading and writing, not with the hand-written
    // formatting.
    written_ = Described(sample_layout::Stored());
    Open();
  }

  std::map<int, std::string> written_;
};

}  // namespace

TEST_F(HandWrittenLayoutTest, IsSavedAsItWasReadWithAllThatCouldNotBeLoaded) {
  // Three components fail, 7, 8 and 9, hence the first one's name "and 2 more". The part with id
  // 41 also has no place to go, but isn't in this count.
  program.Play("expect text LayoutMessage \"Unknown and 2 more could not be loaded*\"");
  ASSERT_TRUE(FindComponent(kCrane));
  EXPECT_EQ(FindComponent(kCrane)->Owner().LocalPosition(), Vec3(2, 0, 0.5f));
  EXPECT_TRUE(Registry().HasSceneryInstance(kScenery));
  // The save below happens in table view, so that the pose of the view would show up in the stored
  // records if it leaked into them.
  Controller().SetTableView(true);
  driver.Wait(1);

  ASSERT_TRUE(Save());
  EXPECT_EQ(Described(sample_layout::Stored()), written_);
  EXPECT_EQ(sample_layout::Stored().description, "All kinds");
}

TEST_F(HandWrittenLayoutTest, UndoingADeleteBringsBackTheWholeRecord) {
  SceneryAssembly& scenery = *Registry().GetSceneryForInstance(kScenery);
  // A nested object of the scenery becomes a component with an id of its own here, which Move and
  // the lookups by id need.
  ComponentInstance& part =
      *ComponentInstance::EnsureComponentInstance(*scenery.Owner().Child(0)->Child(0), scenery.Owner());
  Move(part, {{0.5f, 0.25f, 0}, engine::kNoRotation});
  const int partId = part.InstanceId();
  ASSERT_TRUE(Save());
  const auto saved = Described(sample_layout::Stored());
  // Makes sure that the move reached the scenery's record. Without this, the comparison at the end
  // would also hold if moves of parts were never saved.
  ASSERT_NE(saved.at(kScenery), written_.at(kScenery));

  Controller().DeleteComponentByInstance(FindComponent(kBench), false, false);
  Controller().RemoveFocusedScenery(scenery);
  ASSERT_TRUE(Save());
  // Two entries go, the bench and the scenery. The moved part is kept inside the scenery's record;
  // with an entry of its own, three would be gone.
  EXPECT_EQ(Described(sample_layout::Stored()).size(), saved.size() - 2);

  // Undo runs backwards: the first call brings back the scenery, which was removed last, and the
  // second the bench.
  History().Undo();
  History().Undo();  // waits for the scenery
  driver.WaitFor("the bench", [] { return FindComponent(kBench); });
  // The part must return under its old id, since it is the id that ties it to its saved move.
  ASSERT_TRUE(FindComponent(partId));
  EXPECT_LT(glm::distance(FindComponent(partId)->Owner().LocalPosition(), Vec3(0.5f, 0.25f, 0)), 1e-6f);
  ASSERT_TRUE(Save());
  EXPECT_EQ(Described(sample_layout::Stored()), saved);
}

TEST_F(HandWrittenLayoutTest, UndoingAllGivesTheLayoutAsItWasOpened) {
  const SceneryAssembly& hall = *Registry().GetSceneryForInstance(0);
  // The walls have no entry in the written layout. After the undo they must not leave one behind
  // either, or the final comparison finds an id too many.
  ComponentInstance& walls =
      *ComponentInstance::EnsureComponentInstance(*Manager().RootModel()->FindChild("Walls"), hall.Owner());
  Move(walls, {{1, 2, 3}, engine::FromAngles({0, 40, 0})});
  Move(*FindComponent(kCrane), {{0, 1, 0}, engine::kNoRotation});
  // The figure is changed but not removed in this test, so the reference can be used again after
  // UndoAll.
  PoseController& poses = *FindComponent(kWorker)->Owner().GetBelow<PoseController>();
  poses.ChangePose(5);
  Controller().ComponentUnlocked(kDesk);
  // The desk is stored with a quarter turn about x, 1,0,0,0,0,-1,0,1,0. This move sets it upright,
  // so undoing has to bring back that turn precisely for the texts to match.
  Move(*FindComponent(kDesk), {{0, 3, 0}, engine::kNoRotation});
  Controller().DeleteComponentByInstance(FindComponent(kBench), false, false);
  Controller().RemoveFocusedScenery(*Registry().GetSceneryForInstance(kScenery));
  Controller().LoadSelectedComponent(Model("13"), nullptr, false, nullptr);
  Controller().LoadSelectedComponent(Model("02"), nullptr, false, nullptr);  // a scenery
  // Both additions have to be in the scene before the save, so that the undo starts from a stored
  // layout that differs from the written one.
  WaitForLoads();
  ASSERT_TRUE(Save());

  UndoAll();
  EXPECT_EQ(poses.CurrentPoseIndex(), 2);
  ASSERT_TRUE(Save());
  EXPECT_EQ(Described(sample_layout::Stored()), written_);
}

TEST_F(KeepingWorkTest, TheHeightOffsetLowersTheWholeLayoutAndChangesNothingThatIsSaved) {
  const engine::Guid id = OpenWithHeightOffset();
  // Reads the positions as stored text, which makes the comparison at the end strict to the last
  // digit.
  const auto positions = [&] {
    std::map<int, std::string> texts;
    for (const auto& record : sample_layout::Stored(sample_layout::kPump, id).Components)
      texts[record->InstanceID] = record->Position;
    return texts;
  };
  const std::map<int, std::string> stored = positions();
  EXPECT_NEAR(Registry().GetSceneryForInstance(0)->Owner().Position().y, 0, 1e-4f);
  const float floor = Registry().FloorLevel();
  EXPECT_LT(floor, -0.01f);
  // Table view is switched on and off again, and the floor has to come back to the level it had
  // before. The offset must survive the round trip without being applied twice or dropped.
  for (const bool isOn : {true, false}) {
    Controller().SetTableView(isOn);
    driver.Wait(1);
  }
  EXPECT_FLOAT_EQ(Registry().FloorLevel(), floor);
  ASSERT_TRUE(Save());
  EXPECT_EQ(positions(), stored);
}

TEST_F(KeepingWorkTest, MovesOfASceneryPartAreRedoneAfterTheSceneryWasTakenOut) {
  Open();
  // Read before the load, because the scenery added next takes this id.
  const int sceneryId = Registry().CurrentInstanceId();
  Controller().LoadSelectedComponent(Model("01"), nullptr, false, nullptr);
  WaitForLoads();
  const SceneryAssembly& scenery = *Registry().GetSceneryForInstance(sceneryId);
  ComponentInstance& part =
      *ComponentInstance::EnsureComponentInstance(*scenery.Owner().Child(0)->Child(0), scenery.Owner());
  // Both positions are noted as values, since the scenery and its part are taken out of the scene
  // and brought back further down.
  const Vec3 start = part.Owner().LocalPosition(), moved(0.5f, 0.25f, 0);
  Move(part, {moved, engine::kNoRotation});
  const int partId = part.InstanceId();

  // The first pass undoes step by step in the while loop. The second calls UndoAll first, and the
  // loop then picks up whatever could still be undone. Both have to end with the scenery gone.
  for (const bool allAtOnce : {false, true}) {
    SCOPED_TRACE(allAtOnce ? "undone all at once" : "undone one by one");
    if (allAtOnce) UndoAll();
    while (History().CanUndo()) History().Undo();
    ASSERT_FALSE(Registry().HasInstance(sceneryId));

    // The first redo brings back the scenery with the part where it stood at the start, and the
    // second redoes the move. The part is looked up by id each time, as the one moved originally
    // went away with its scenery.
    History().Redo();
    WaitForLoads();
    ASSERT_TRUE(FindComponent(partId));
    EXPECT_EQ(FindComponent(partId)->Owner().LocalPosition(), start);
    History().Redo();
    EXPECT_EQ(FindComponent(partId)->Owner().LocalPosition(), moved);
  }
}

// Written by another program, before the hall was renamed.
TEST_F(KeepingWorkTest, PartsWithClashingIdsOrAnOldModelNameArePlacedAndSaved) {
  // Builds one entry for a part, with the model's name in it twice. For "Hall | 2" and "Gallery"
  // the name becomes "<default>|Hall | 2_FixedOrigin|Hall | 2|Production hall|Gallery", so the
  // separator also occurs inside the model's name.
  const auto entry = [](const char* model, const char* part, int id, int x) {
    return fmt::format(
        "<DisassembledSceneryStruct><Name>&lt;default&gt;|{0}_FixedOrigin|{0}|Production hall|{1}</Name>"
        "<InstanceID>{2}</InstanceID><Position>{3},0,0</Position></DisassembledSceneryStruct>",
        model, part, id, x);
  };
  // Ids clash in two ways: Crane and Walls both have 5, and Gallery has the same 1 as the
  // component.
  StoreLayout("<layout><BaseDisassembledParts>" + entry("Production hall", "Crane", 5, 1) +
              entry("Production hall", "Walls", 5, 2) + entry("Hall | 2", "Gallery", 1, 3) +
              "</BaseDisassembledParts><Component><InstanceID>1</InstanceID><Type>Rigid</Type><GUID>" +
              sample_layout::ModelId("15").ToText() + "</GUID></Component></layout>");
  Open();
  EXPECT_EQ(Manager().RootModel()->FindChild("Walls")->LocalPosition(), Vec3(2, 0, 0));
  EXPECT_EQ(Manager().RootModel()->FindChild("Gallery")->LocalPosition(), Vec3(3, 0, 0));

  // The component with id 1 is stored as Rigid. Undoing the unlock has to give it that type back,
  // not turn it into a locked one.
  History().Add(std::make_shared<UnlockAction>(1));
  Controller().ComponentUnlocked(1);
  UndoAll();
  ASSERT_TRUE(Save());
  const Layout saved = sample_layout::Stored();
  std::vector<std::string> positions;
  for (const DisassembledSceneryStruct& part : saved.BaseDisassembledParts) positions.push_back(part.Position);
  // Checks order as well as values, and that the two parts with id 5 are still two entries.
  // Described would not show this, because its map keeps one text per id.
  EXPECT_THAT(positions, testing::ElementsAre("1,0,0", "2,0,0", "3,0,0"));
  EXPECT_EQ(saved.Components.at(0)->Type, LayoutComponent::ComponentType::Rigid);
}

TEST_F(KeepingWorkTest, NothingIsAddedBetweenTheLastSaveAndLeaving) {
  Open();
  Manager().SaveCurrentExperience(true, nullptr, true);
  Controller().LoadSelectedComponent(Model("13"), nullptr, false, nullptr);
  // Checked directly after the call, without waiting: a load that had been accepted would still be
  // running and show up here.
  EXPECT_FALSE(Manager().IsLoading());
}

TEST_F(KeepingWorkTest, ASaveWhileComponentsAreStillLoadingKeepsThem) {
  sample_layout::Find(program);
  // The layout has been found but not opened yet, so these are the records as they were before the
  // program touched them.
  const auto before = Described(sample_layout::Stored());
  program.Platform().SetSwitch("delay", "300");
  driver.SetLockstep(false);
  sample_layout::Choose(program);
  driver.WaitFor(
      "the first request", [] { return LayoutState::Instance().IsLoading(); }, 60);
  size_t unplacedAtSave = 0;
  // Counts the components without a place at the moment of saving. A count above zero proves that
  // the save really fell into the loading; otherwise the test could pass on a layout that was
  // already complete.
  LayoutState::Instance().Saving.Add(&Manager(), [&] { unplacedAtSave = Registry().UnplacedComponents().size(); });

  ASSERT_TRUE(Save());
  EXPECT_GT(unplacedAtSave, 0u);
  EXPECT_THAT(Described(sample_layout::Stored()), testing::SizeIs(before.size()));
}

TEST_F(KeepingWorkTest, ASaveGoesToTheOpenLayoutWhateverExperienceIsCurrent) {
  Open();
  // Loading a copy together with one of its experiences makes that experience the current one. It
  // is no layout, which is logged as this error.
  driver.GetLog().ExpectError("Experience not recognised for Layouts: Snapshots");
  Controller().LoadCopiedComponent(Model("01"), Model("01")->GetExperienceByName("Opening the gear unit"), false,
                                   nullptr);
  WaitForLoads();
  // The precondition of the test: the current experience is now something other than the layout.
  // The save must still add the new component to the layout's own records.
  ASSERT_EQ(ExperienceData::Experience->Type, "Snapshots");

  ASSERT_TRUE(Save());
  EXPECT_EQ(sample_layout::Stored().Components.back()->Name, "Gear drive GU 250");
}

// The guest of a session has opened an older copy than its presenter, and gets the role before that has come out.
TEST_F(KeepingWorkTest, TheNextPresentersOlderCopyReplacesNothingUnasked) {
  Open();
  program.Play("wait until idle");
  // Takes the save information out and leaves none behind, so the program no longer knows which
  // copy it has open. The calls below hand it back with a later time.
  const LayoutSaveInfo opened = *std::exchange(LayoutState::Instance().LastLayoutSaveInfo, std::nullopt);
  StoreLayout(kWrittenByHand);
  program.Platform().SetSwitch("delay", "500");
  // The two notices are for the same layout, differ in hasBeenSaved and come without a wait
  // between them, while the platform answers slowly.
  for (const bool hasBeenSaved : {false, true})
    Manager().StoreLayoutSavedInfo(opened.ExperienceName, opened.ExperienceID, engine::DateTime::UtcNow(), hasBeenSaved,
                                   false);
  program.Platform().SetSwitch("delay", "0");
  Manager().SaveCurrentExperience(false, nullptr, false);
  // The click needs the NewerCopy prompt to be there, so this step is also the check that saving
  // asks before it replaces the other copy.
  program.Play("click \"NewerCopy > Go back\"");
}

TEST_F(KeepingWorkTest, WithoutAPlatformTheLayoutStaysOpenAndUsable) {
  Open();
  program.Play("wait until idle");  // else the waypoints, which are still loading, fail too and show their error
  bool hasLeft = false;
  Controller().ShowClosePrompt([&] { hasLeft = true; });
  // Stopped once the prompt is open and before Save is clicked, so it is the save itself that
  // fails.
  program.Platform().Stop();
  driver.GetLog().AllowError("[WebServer]");
  driver.GetLog().AllowError("GetCADFileAsync");
  program.Play(R"(click "SaveQuestion > Buttons/Save"
                  wait for "SaveQuestion > Failure" 60
                  picture not-saved
                  click "SaveQuestion > Cancel")");

  // The callback stands for leaving the layout. It must not run after a failed save that was then
  // cancelled, and the save information must not claim success.
  EXPECT_FALSE(hasLeft);
  EXPECT_TRUE(GestureManager::Instance->IsActive());
  EXPECT_FALSE(Manager().LastLayoutSaveInfo()->HasBeenSaved);
}

TEST_F(KeepingWorkTest, ADamagedPackageGivesAMessageAndLeavesTheViewerUsable) {
  // Half of the text ends before the closing layout tag, so it can't be read as XML.
  StoreLayout(kWrittenByHand.substr(0, kWrittenByHand.size() / 2));
  driver.GetLog().AllowError("layout.xml");
  sample_layout::Find(program);
  sample_layout::Choose(program);
  program.Play("wait for LayoutError 60\nexpect text LayoutError \"Factory Layout\"\npicture damaged");
  program.Play(R"(click "LayoutError > Close"
                  wait until gone LayoutRoot
                  include choose-model "Production hall")");

  // The same layout is chosen again after a model was opened in between. The message must come a
  // second time, and now stays up while a save is tried.
  sample_layout::Choose(program);
  program.Play("wait for LayoutError 60");
  driver.GetLog().ExpectError("The layout is not open");
  EXPECT_FALSE(Save());  // which would put an empty layout in its place
  // After the refused save, leaving and opening another layout has to work as usual.
  program.Play(R"(click "LayoutError > Close"
                  include layout-cell Miscellaneous LeaveLayout
                  wait until gone LayoutRoot
                  include choose-layout "Safety review"
                  expect "<default>/Robot cell")");
}

TEST_F(KeepingWorkTest, ARandomRunOfEditsIsUndoneAndRedoneOneByOne) {
  Open();
  const std::string kModels[] = {"13", "14", "16", "17", "19", "1b"};
  // The seed is fixed, so a failure can be repeated with the same build. The standard prescribes
  // the engine's numbers but not those of the distribution, so the poses may differ with another
  // standard library.
  std::mt19937 random(7);
  const auto number = [&](float most) { return std::uniform_real_distribution(-most, most)(random); };
  // The first entry is the scene before any edit, and entry n the scene after n edits. The loop
  // makes 300 edits and so ends with 301 states.
  std::vector<std::map<int, Standing>> states{Scene()};
  while (states.size() <= 300) {
    const std::vector<ComponentInstance*> all = Registry().GetComponentInstances();
    ComponentInstance* picked = all.empty() ? nullptr : all[random() % all.size()];
    // 0 adds a component, 1 locks, 2 deletes and 3 moves the picked one. An empty scene leaves
    // adding as the one choice, and a locked component is unlocked for 1, 2 and 3 alike.
    const int edit = picked ? random() % 4 : 0;
    if (edit == 0) {
      Controller().LoadSelectedComponent(Model(kModels[random() % std::size(kModels)]), nullptr, false, nullptr);
      WaitForLoads();
    } else if (const int id = picked->InstanceId(); picked->LinkedLayoutData()->IsLocked()) {
      // Locking and unlocking are put into the history here by the test, while the other edits get
      // there through the controller or Move. Each pass has to add exactly one undoable step, or
      // the states no longer line up with the undos.
      History().Add(std::make_shared<UnlockAction>(id));
      Controller().ComponentUnlocked(id);
    } else if (edit == 1) {
      History().Add(std::make_shared<LockAction>(id));
      Controller().ComponentLocked(id);
    } else if (edit == 2) {
      Controller().DeleteComponentByInstance(picked, false, false);
    } else {
      // Values in braces are evaluated from left to right, so the random numbers go to the same
      // coordinates each time. They reach 15, 3 and 8 either way, and the angles a half turn.
      Move(*picked, {{number(15), number(3), number(8)}, engine::FromAngles({number(180), number(180), number(180)})});
    }
    states.push_back(Scene());
  }

  // With 301 states, step starts at 300 and is lowered before the body runs: the first undo is
  // compared with state 299 and the last with state 0.
  for (size_t step = states.size() - 1; step-- > 0;) {
    History().Undo();
    // Undoing a deletion loads the component again, so the scene is compared after that has
    // finished.
    WaitForLoads();
    ASSERT_TRUE(Scene() == states[step]) << "undoing back to state " << step;
  }
  // Runs forward from state 1, the first edit, to state 300, which also shows that the undos above
  // left the whole redo history in place.
  for (size_t step = 1; step < states.size(); ++step) {
    History().Redo();
    WaitForLoads();
    ASSERT_TRUE(Scene() == states[step]) << "redoing to state " << step;
  }
}

TEST_F(KeepingWorkTest, TheBaseModelOfADesignReviewKeepsThePoseThatItsBoxGaveIt) {
  // Opens the review by the given script and returns where its base model stands once the box is
  // there, as the box is what places it.
  const auto open = [&](const char* script) {
    program.Play(fmt::format("include {} \"Safety review\"\nwait for BoxBody", script));
    return Registry().FirstScenery()->Position();
  };
  const Vec3 stored = open("open-layout");
  Move(*FindComponent(0), {{1, 0.5f, -2}, engine::FromAngles({0, 30, 0})});
  const Vec3 moved = Registry().FirstScenery()->Position();
  // The move has to be clearly larger than the tolerances below, so that the old and the new place
  // can't be mistaken for each other.
  ASSERT_GT(glm::distance(stored, moved), 1);
  ASSERT_TRUE(Save());
  ApplicationManager::Instance().ShowModelSelection();
  program.Play("wait until gone LayoutRoot");

  // Opened anew, the model has to stand where it was saved, not where it stood on the first
  // opening.
  EXPECT_LT(glm::distance(open("choose-layout"), moved), 1e-5f);
  // Replaces the pose with a default one, so that UndoAll has something to put back. It must
  // return to the pose that this opening gave, with the turn of 30 degrees as well as the
  // position.
  Move(*FindComponent(0), {});
  UndoAll();
  EXPECT_LT(glm::distance(Registry().FirstScenery()->Position(), moved), 1e-5f);
  EXPECT_NEAR(Registry().FirstScenery()->Angles().y, 30, 1e-3f);
}
