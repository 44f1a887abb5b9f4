/*
 * Tests recordings from their first sample to the stored package: what is tracked and when, what
 * ends a recording, how it is displayed, and which recordings survive a save. The recording tests
 * start one through the manager or the panel, set components in motion by switching their
 * tracking, and check the definition that Complete returns. The saving tests compare the manager's
 * account of unsaved changes with what Stored reads back. NewPresenterTest starts out from a save
 * that has already failed, so the order of the saves in its tests matters.
 */
#include "engine/core/ClockControl.h"
#include "engine/core/World.h"
#include "engine/render/Camera.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/player/VQPlayerManager.h"
#include "layout/alignment/swap/SwapComponentManager.h"
#include "layoutmodel/package/SaveLayout.h"
#include "pathanalysis/analysis/ComponentManipulationAnalysisManager.h"
#include "pathanalysis/display/PathDisplay.h"
#include "pathanalysis/recording/PathAnalysisTransformTracker.h"
#include "PathsTest.h"
#include "shell/SessionState.h"
#include "ui/menu/InteractionMenuManager.h"

namespace {

using namespace brindlow;
using testing::ElementsAre;

// Components are found by their instance id as text, such as "6" for the trolley. A missing path
// throws with its name. The result refers into the recording, so the caller must keep hold of
// that.
const Path& PathOf(const PathAnalysisDefinition& recording, std::string_view name) {
  const auto path = std::ranges::find(recording.Paths, name, &Path::ObjectName);
  if (path == recording.Paths.end()) throw std::runtime_error(fmt::format("no path of {}", name));
  return **path;
}

bool MayTeleport() {
  return NavigationBehaviour::Instance->TeleportIsAllowed();
}

TEST_F(PathsTest, SamplesOnScheduleAndFollowsWhatComesAndGoes) {
  OpenPanel();
  Paths().StartNewUserTransformRecording();
  // The hand is missing for the samples at 0, 0.5 and 1 s, so node 2 of its path, checked below,
  // must lie at the idle place.
  program.Play("lose left\nwait 1.2");
  const engine::Vec3 idle =
      GestureManager::Instance->SecondaryControllerGestureHandler()->HandIdleTransformLocation()->Position();
  Component(kTrolley).SetTracking(true);
  Component(kPallet).SetTracking(true);
  driver.Wait(0.6f);
  Component(kTrolley).SetTracking(false);  // from one hand into the other, in one frame
  Component(kTrolley).SetTracking(true);
  // Deleted while still held, about 1.8 s into the recording. Its path must end there, before 2 s,
  // while the trolley's path runs on to the end of the recording.
  Controller().DeleteComponentByInstance(&Component(kPallet), false, false);
  program.Play("find left\nmove hand to -0.5 2 0.5 left\nwait 1");
  const Definition recording = Complete();

  // The user's head and hands, and the two components. The trolley's change of hands must not add
  // a sixth path.
  EXPECT_EQ(recording->Paths.size(), 5u);
  const Path& head = PathOf(*recording, "User Position");
  // The waits add up to 2.8 s, which gives six samples from 0 to 2.5 s and one more node at the
  // end. That last node falls when the recording stops and not on the half second, so the loop
  // leaves it out.
  ASSERT_GE(head.Nodes.size(), 7u);
  for (size_t i = 0; i + 1 < head.Nodes.size(); ++i) EXPECT_NEAR(head.Nodes[i]->TimeSinceStart, 0.5 * i, 0.02);
  const Path& hand = PathOf(*recording, "User Left Hand Position");
  EXPECT_LT(glm::distance(hand.Nodes[2]->Position(), idle), 0.01f);
  EXPECT_LT(glm::distance(hand.LastNode()->Position(), {-0.5f, 2, 0.5f}), 0.1f);
  EXPECT_NEAR(PathOf(*recording, "6").StartTime(), 1.2, 0.1);
  EXPECT_NEAR(PathOf(*recording, "6").EndTime(), head.EndTime(), 1e-6);
  EXPECT_LT(PathOf(*recording, "7").EndTime(), 2);
  // The pallet no longer exists, so its row can't take a name from the component.
  program.Play("expect \"PathRow > Unknown Component\"\nexpect UnknownComponent");
}

TEST_F(PathsTest, APathStaysWithTheComponentWhateverTheHeightOfTheFloor) {
  OpenWithHeightOffset();
  program.Play("include open-paths");
  // With the floor at 0, a mix-up of layout and scene heights would go unnoticed and the checks
  // below would prove nothing.
  ASSERT_NE(Registry().FloorLevel(), 0);
  Paths().StartNewUserTransformRecording();
  Component(kTrolley).SetTracking(true);
  driver.Wait(0.6f);
  Component(kTrolley).SetTracking(false);
  const Definition recording = Complete();
  const Path& path = PathOf(*recording, "6");
  // The node is compared with the layout pose, but the display further down with the position in
  // the scene.
  EXPECT_LT(glm::distance(path.StartNode()->Position(), Component(kTrolley).LayoutPose().position), 1e-3f);
  ASSERT_TRUE(path.CurrentPathDisplay);
  EXPECT_LT(glm::distance(path.CurrentPathDisplay->Owner().Position(), Component(kTrolley).Owner().Position()), 1e-3f);
}

TEST_F(PathsTest, RecordsWhatIsHeldAlreadyAndCountsDelaysOfTheProgram) {
  OpenPanel();
  Component(kTrolley).SetTracking(true);
  Component(kPallet).SetTracking(true);
  // Let go before the recording starts, so the pallet gets no path, and only four are expected.
  Component(kPallet).SetTracking(false);
  Paths().StartNewUserTransformRecording();
  // One single frame that lasts 20 s. With the second waited afterwards, the carried path must end
  // at about 21 s.
  engine::ClockControl::NextFrame(20);
  program.Play("wait 1");
  const Definition recording = Complete();
  EXPECT_EQ(recording->Paths.size(), 4u);
  const Path& carried = PathOf(*recording, std::to_string(kTrolley));
  EXPECT_EQ(carried.StartTime(), 0);
  EXPECT_NEAR(carried.EndTime(), 21, 0.3);
  // A node for each half second of 21 s would make more than forty.
  EXPECT_LE(carried.Nodes.size(), 6u) << "samples that were missed are left out";

  Paths().StartNewRecordingAfterComponentManipulation();
  EXPECT_TRUE(Paths().IsRecordingInProgress());
}

TEST_F(PathsTest, LosingThePresenterRoleEndsWhateverWasBegun) {
  OpenPanel();
  SessionState& session = SessionState::Instance();
  session.Enter("Teamwork");
  session.SetPresenter(true);
  RecordAndKeep();

  for (const std::string start : {"Start now", "In 3 seconds", "When a component is moved"}) {
    SCOPED_TRACE(start);
    program.Play("click \"Record new path\"\nclick \"" + start + "\"");
    EXPECT_FALSE(MayTeleport());
    session.SetPresenter(false);
    // A movement after the role is lost must not set off the recording that was waiting for one.
    Component(kTrolley).SetTracking(true);
    Component(kTrolley).SetTracking(false);
    // Waits longer than the countdown of 3 seconds, so a countdown that had survived would have
    // started its recording by now.
    program.Play("wait 3.5\nexpect \"Select Mode\"\nexpect disabled RecordNewPath\nexpect count \"Presenter only\" 3");
    EXPECT_TRUE(MayTeleport());
    EXPECT_FALSE(PathRecordingManager::Instance->CurrentGroup());
    EXPECT_FALSE(Paths().HasUnsavedChanges());
    // Given back only after the checks, because the next round needs the button for a new
    // recording enabled again.
    session.SetPresenter(true);
  }
  session.Leave();
}

TEST_F(PathsTest, LeavingDuringARecordingLeavesNothingBehind) {
  OpenPanel();
  Paths().StartNewUserTransformRecording();
  program.Play(R"(click "PathPanel > Minimise"
      include toggle-menu
      include layout-cell Miscellaneous LeaveLayout
      click "SaveQuestion > Buttons/Save"
      wait until gone LayoutRoot)");
  EXPECT_TRUE(MayTeleport());
  // The player's head is still there after the layout has gone, so a tracker left on it would stay
  // as well.
  EXPECT_FALSE(VQPlayerManager::Instance->HeadTransform()->Get<PathAnalysisTransformTracker>());
  EXPECT_FALSE(engine::World::Get().Find<PathAnalysisPanel>());
}

TEST_F(PathsTest, StoredRecordingsWithClashingIdsAndEmptyPathsAreAllKept) {
  PathAnalysisDefinitionList stored;
  const std::string shared = engine::Guid::New().ToText();
  // The ids are two that are equal, two that are empty, one that is no GUID and one that is valid.
  // Each recording holds a single path without nodes.
  for (const std::string& id :
       {shared, shared, std::string(), std::string(), std::string("none"), engine::Guid::New().ToText()}) {
    const Definition definition = stored.emplace_back(std::make_shared<PathAnalysisDefinition>());
    definition->Name = fmt::format("Old {}", stored.size());
    definition->GuidString = id;
    definition->Paths = {std::make_shared<Path>()};
  }
  // The package is replaced before the layout opens, so the recordings come in by the normal way
  // of loading.
  sample_layout::Replace(SaveLayout::SaveToZipBytes(Layout(), false, stored, nullptr));
  OpenPanel();
  program.Play("click \"Review paths\"\nswitch on CompareMode");
  for (int i = 1; i <= 6; ++i) program.Play(fmt::format("click \"Recording: Old {}\"", i));
  // Six are selected where five are allowed, so comparing is disabled until Old 1 is taken out
  // again. Paths without nodes have no duration, so playback must cope with a total time of zero.
  program.Play(R"(expect text PageTitle "Compare 6 / 5 Instances!"
      expect disabled "Modes/Compare"
      click "Recording: Old 1"
      click "Modes/Compare"
      click PlayPause
      expect text PlaybackTime "0:00.000 / 0:00.000")");
  // Index 1 is Old 2, which was stored with the same id as Old 1. If the two still shared it, the
  // deletion could hit the wrong one or both.
  Paths().DeletePathAnalysisDefinition(Paths().GetInstanceDefinitionsToList()[1]);
  ASSERT_TRUE(Save());
  EXPECT_THAT(NamesOf(Stored()), ElementsAre("Old 1", "Old 3", "Old 4", "Old 5", "Old 6"));
}

TEST_F(PathsTest, OnlyWhatASaveHasWrittenCountsAsSaved) {
  OpenPanel();
  const Definition first = RecordAndKeep(), second = RecordAndKeep();
  ASSERT_TRUE(Save());
  EXPECT_FALSE(Paths().HasUnsavedChanges());

  // Marks a recording that is already stored as changed. Once it is deleted, only the deletion may
  // be counted, and not a recording as well.
  Paths().SavePathAnalysisDefinitionToLayout(second);  // as for a new video
  Paths().DeletePathAnalysisDefinition(second);
  EXPECT_EQ(Paths().GetUnsavedContentString(), "1 unsaved Path Analysis deletion");

  // The package is written, and more is changed before the platform has answered.
  Registry().GetUpdatedLayout();
  Paths().DeletePathAnalysisDefinition(first);
  const Definition late = RecordAndKeep();
  // Stands for the platform's answer. It may settle only what the package contained, which
  // includes the deletion of the second recording. The deletion of the first and the late
  // recording came afterwards and must stay unsaved.
  LayoutState::Instance().Saved();
  EXPECT_EQ(Paths().GetUnsavedContentString(),
            "1 unsaved Path Analysis recording and 1 unsaved Path Analysis deletion");
  ASSERT_TRUE(Save());
  ASSERT_EQ(Stored().size(), 1u);
  EXPECT_EQ(Stored()[0]->GUID(), late->GUID());
}

class NewPresenterTest : public PathsTest {
 protected:
  // The user's own recording is not saved yet. What the presenter before has saved can't be read.
  void SetUp() override {
    PathsTest::SetUp();
    OpenPanel();
    RecordAndKeep();
    // Records a save made just now for the same experience, so the next save has to fetch the
    // stored recordings before it can write its own.
    const LayoutSaveInfo opened = *Manager().LastLayoutSaveInfo();
    Manager().StoreLayoutSavedInfo(opened.ExperienceName, opened.ExperienceID, engine::DateTime::UtcNow(), true, false);
    // Ten bytes are too few for even an empty zip archive, so the fetch succeeds but the reading
    // fails, and the save with it.
    sample_layout::Replace(engine::Bytes(10));
    driver.GetLog().ExpectError("Not a zip archive");
    driver.GetLog().ExpectError("could not be fetched");
    EXPECT_FALSE(Save());
  }
};

TEST_F(NewPresenterTest, KeepsTheRecordingsThatTheOneBeforeSaved) {
  const Definition theirs = std::make_shared<PathAnalysisDefinition>();
  theirs->Name = "Theirs";
  theirs->SetGUID(engine::Guid::New());
  // Now the package can be read, so the second attempt must merge: the stored recordings come
  // first, then the user's own.
  sample_layout::Replace(SaveLayout::SaveToZipBytes(Layout(), false, PathAnalysisDefinitionList{theirs}, nullptr));
  ASSERT_TRUE(Save());
  EXPECT_THAT(NamesOf(Stored()), ElementsAre("Theirs", "Path 1"));
  EXPECT_FALSE(Paths().HasUnsavedChanges());
}

TEST_F(NewPresenterTest, SavesWithoutThemWhenTheyCantBeFetchedTwice) {
  // The package is still unreadable, but a second failure must not block the user for good, so
  // this save goes ahead with the user's own recording alone.
  ASSERT_TRUE(Save());
  EXPECT_THAT(NamesOf(Stored()), ElementsAre("Path 1"));
  EXPECT_FALSE(Paths().HasUnsavedChanges());
  // Saving once more must neither fail again nor store the recording twice.
  ASSERT_TRUE(Save());
  EXPECT_THAT(NamesOf(Stored()), ElementsAre("Path 1"));
}

TEST_F(PathsTest, ANewPresenterReadsWhyTheSaveHasFailed) {
  Open();
  const LayoutSaveInfo opened = *Manager().LastLayoutSaveInfo();
  const auto takeOver = [&] {
    Manager().StoreLayoutSavedInfo(opened.ExperienceName, opened.ExperienceID, engine::DateTime::UtcNow(), true, false);
  };
  takeOver();
  ASSERT_TRUE(Save());
  takeOver();  // from somebody who has saved since: the copy that was fetched for the first save won't do
  // The switches below make every request fail, so those still under way have to finish first or
  // they would fail too.
  program.Play("wait until idle");  // the layout still asks for its waypoints and more
  program.Platform().SetSwitch("fail-status", "502");
  program.Platform().SetSwitch("fail-every", "1");
  driver.GetLog().ExpectError("could not be fetched");
  EXPECT_FALSE(Save());
  program.Play("expect text LayoutError \"*Bad Gateway*could not be fetched*\"");
}

TEST_F(PathsTest, TheGhostOfASwappedComponentIsItsAlternative) {
  OpenPanel();
  SwapComponentManager::Instance->SwapComponentForAlternative(Component(kTrolley), Model("16"), {});
  WaitForLoads();
  Paths().StartNewUserTransformRecording();
  // Never released, so the component is still held when the recording ends. The ghost must carry
  // the name of the alternative and not that of the original model.
  Component(kTrolley).SetTracking(true);
  Complete();
  program.Play("expect \"PathDisplays > Duplicate: Desk\"");
}

// The menu was put away, and the user has walked up to where its list of panels stands.
TEST_F(PathsTest, ThePanelOpensAtArmsLengthAndStaysThere) {
  OpenPanel();
  const engine::Vec3 list = InteractionMenuManager::Instance->Owner().FindChild("Body")->FindChild("List")->Position();
  // Only 0.2 in front of the list, so a panel that opened at the list's place would be much too
  // near. It must open 1 m from the camera instead.
  program.Play(fmt::format("stand at {} 0 {}", list.x, list.z - 0.2f));
  Panel().ShowPanel();
  const engine::SceneObject& panel = Panel().Owner();
  EXPECT_NEAR(glm::distance(panel.Position(), engine::Camera::Main()->Owner().Position()), 1, 0.01);
  const engine::Vec3 place = panel.Position();
  // Neither walking away nor entering the mode may move the open panel, so its position is
  // compared exactly.
  program.Play("stand at 0 0 0");
  ComponentManipulationAnalysisManager::Instance->EnterCMAMode();
  EXPECT_EQ(panel.Position(), place);
}

TEST_F(PathsTest, ALongPathIsMeasuredWholeAndGivesItsMarkersBack) {
  OpenPanel();
  const auto path = std::make_shared<Path>();
  // The index folds into a zigzag: i % 60 - 30 runs from -30 to 29, and its absolute value changes
  // by 1 at each step, also from 59 to 60. So 1200 steps of 0.125 m make 150 m, with 1201 nodes.
  for (int i = 0; i <= 1200; ++i) {  // to and fro in steps of an eighth of a metre
    path->AddPathNode(std::make_shared<PathNode>());
    path->Nodes.back()->InitialiseAsFirstInPath({std::abs(i % 60 - 30) / 8.0f - 2, 0.7f, 2}, engine::kNoRotation, i);
  }
  const auto recording = std::make_shared<PathAnalysisDefinition>();
  const auto carried = std::make_shared<Path>();  // its spheres are dots
  carried->SetType(TrackedObjectType::Component);
  carried->SetObjectName(std::to_string(kTrolley));
  for (int i = 0; i <= 600; ++i) {
    carried->AddPathNode(std::make_shared<PathNode>());
    carried->Nodes.back()->InitialiseAsFirstInPath({std::abs(i % 30 - 15) / 5.0f - 3, 1.2f, 2}, engine::kNoRotation, i);
  }
  recording->Paths = {path, carried};
  Paths().SetInitialPathAnalysisDefinitions({recording});
  Paths().DisplayPathAnalysisDefinitionOverview(recording, false);
  // The markers are not all there as soon as the overview is shown, so counting them has to wait
  // until the building is done.
  driver.WaitFor(
      "the markers", [] { return !PathDisplayManager::Instance->IsBuilding(); }, 60);
  // The count of 1201 is that of the first path alone, since the dots of the carried one are no
  // PathMarker. Hiding the path and leaving the page must each remove all markers.
  program.Play(R"(expect text "PathRow/Distance" "150m"
      expect count PathMarker 1201
      picture long-path
      click ShowPath
      expect no PathMarker
      click ShowPath
      click PageBack
      expect no PathMarker)");
}

TEST_F(PathsTest, AColourIsStoredOnlyWhenConfirmed) {
  OpenPanel();
  Paths().StartNewUserTransformRecording();
  const Path& head = *Complete()->Paths.front();
  // The same clicks are made twice and differ only in the last, so the change of colour can be put
  // down to the confirmation.
  program.Play("click Swatch\nclick \"Picker > Shades\"\nclick CancelColour");
  EXPECT_EQ(head.Color, "0.38,0.843,1,1");
  program.Play("click Swatch\nclick \"Picker > Shades\"\nclick ConfirmColour");
  EXPECT_NE(head.Color, "0.38,0.843,1,1");
}

}  // namespace
