// Motion analysis, and the panel's grab tools.
#include "../layoutmodel/MockLayoutListener.h"
#include "engine/math/Math.h"
#include "engine/ui/Toggle.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "pathanalysis/analysis/AnalysisTargetComponent.h"
#include "pathanalysis/analysis/ComponentManipulationAnalysisManager.h"
#include "PathsTest.h"
#include "shell/SessionState.h"
#include "ui/menu/InteractionMenuManager.h"

using namespace brindlow;
using engine::Vec3;
using enum CMAState;
using testing::_;

namespace {

constexpr int kConveyor = 1, kCabinet = 5;  // the cabinet is locked

// The mode is entered once the panel is open. From there the tests drive the manager through the
// same steps as a user: parts are selected, and components are moved between the start and the end
// of their tracking.
class MotionAnalysisTest : public PathsTest {
 protected:
  void SetUp() override {
    PathsTest::SetUp();
    OpenPanel();
    Analysis().EnterCMAMode();
  }

  static ComponentManipulationAnalysisManager& Analysis() { return *ComponentManipulationAnalysisManager::Instance; }
  static CMAState State() { return Analysis().CurrentCMAState(); }
  static bool IsLocked(int id) { return Component(id).LinkedLayoutData()->IsLocked(); }

  // As a hand would, in one frame.
  void Carry(int id, Vec3 to, engine::Quat rotation) {
    Component(id).SetTracking(true);
    Component(id).Owner().SetPose(to, rotation);
    Component(id).SetTracking(false);
    // These frames give the manager time to react to the release before a test reads State() or
    // the pose.
    driver.RunFrames(3);
  }

  // Selects the parts, then lifts each one by 5 as its start position. The end pose is the one a
  // component had when it was selected, so a test that needs it has to read it before calling
  // this. The lift also sets the rotation to kNoRotation, so a component that stood turned starts
  // with a different rotation from the one it must end with.
  void Prepare(std::initializer_list<int> ids) {
    for (const int id : ids) Analysis().ComponentPartSelected(Component(id));
    Analysis().SetCurrentState(SetStartPosition);
    for (const int id : ids) Carry(id, Component(id).Owner().Position() + Vec3(0, 5, 0), engine::kNoRotation);
  }
};

}  // namespace

TEST_F(MotionAnalysisTest, SnapsByDistanceAndRequiredRotationWhateverThePoseRoundsTo) {
  engine::SceneObject& conveyor = Component(kConveyor).Owner();
  conveyor.SetPose({213.37f, 0.69f, -187.11f}, engine::FromAngles({89.9f, 359.9999f, 33.3f}));
  // Read back from the object and not taken from the literals, so the checks compare with the pose
  // as the object holds it.
  const engine::Pose end{conveyor.Position(), conveyor.Rotation()};
  Prepare({kConveyor});
  // Without the rotation being required, 0.1 m snaps even at 50 degrees off, while 20 m doesn't
  // snap at a perfect angle. With it required, 31 degrees is too much and 29 is enough, so the
  // limit lies between the two.
  const struct {
    bool isRotationRequired;
    float metres, degrees;
    bool snaps;
  } cases[] = {{false, 0.1f, 50, true}, {false, 20, 0, false}, {true, 0.1f, 31, false}, {true, 0.1f, 29, true}};
  bool isRequired = false;
  for (const auto& each : cases) {
    SCOPED_TRACE(fmt::format("{} m, {} degrees", each.metres, each.degrees));
    if (std::exchange(isRequired, each.isRotationRequired) != isRequired) program.Play("click Orientation");
    Analysis().ConfirmAnalysisTargetsStartPositions();
    // The offsets are applied to the end pose and not to the start, so the distance and the angle
    // left over are just the numbers of the case.
    Carry(kConveyor, end.position + Vec3(each.metres, 0, 0), end.rotation * engine::FromAngles({0, each.degrees, 0}));
    EXPECT_EQ(State(), each.snaps ? ManipulationSuccessfullyComplete : ManipulatingComponent);
    // The nearest case is let go 0.1 m away, so a distance below 0.001 can only come from the snap
    // itself.
    EXPECT_EQ(glm::distance(conveyor.Position(), end.position) < 0.001f, each.snaps);
    // Puts the component back at its lifted start, 5 above the end, so that the next case doesn't
    // begin from a snapped pose.
    Analysis().ReturnToEditStartPositionMode();
    EXPECT_NEAR(conveyor.Position().y, end.position.y + 5, 0.001f);
  }
}

TEST_F(MotionAnalysisTest, CompletesWithTheLastTargetAndNotByClearing) {
  const Vec3 trolley = Component(kTrolley).Owner().Position(), pallet = Component(kPallet).Owner().Position();
  // The recording has to outlast the completed manipulation, because the test checks that it still
  // runs and then ends it through Complete().
  ComponentManipulationAnalysisManager::SetEndPathAnalysisRecordingOnCMACompletion(false);
  Prepare({kTrolley, kPallet});
  program.Play("click ConfirmStart\nclick RecordAttempt\nexpect off EndWithAnalysis\nclick StartNow");
  // An offset of 0.1 on each axis is about 0.17 m, near enough to snap, yet the state must not
  // change while the pallet is still at its start.
  Carry(kTrolley, trolley + Vec3(0.1f), engine::kNoRotation);
  EXPECT_EQ(State(), ManipulatingComponent);
  Carry(kPallet, pallet, engine::kNoRotation);
  EXPECT_EQ(State(), ManipulationSuccessfullyComplete);
  EXPECT_FALSE(Analysis().CanBeGrabbed(Component(kPallet).Owner()));
  EXPECT_TRUE(Paths().IsRecordingInProgress());
  Complete();
  Keep();

  EXPECT_EQ(State(), ReadyToMoveToEnd);
  // The pallet is left 4 above its end, so nothing is complete when the targets are cleared. An
  // empty list of targets must lead back to selection and not pass for one whose targets have all
  // arrived.
  Carry(kPallet, pallet + Vec3(0, 4, 0), engine::kNoRotation);
  Analysis().ClearCurrentAnalysisTargets();
  driver.RunFrames(3);
  EXPECT_EQ(State(), SelectComponent);
  program.Play("expect no TargetRow\nexpect disabled ConfirmTargets\nexpect on Pick");
}

TEST_F(MotionAnalysisTest, ACancelledRecordingBeginsAgainAtTheConfirmedStart) {
  Prepare({kTrolley});
  // Read after Prepare, so this is the lifted start and not the place where the trolley stood in
  // the layout.
  const Vec3 start = Component(kTrolley).Owner().Position();
  program.Play("click ConfirmStart\nclick RecordAttempt\nclick StartNow");
  Carry(kTrolley, start + Vec3(3, 0, 0), engine::kNoRotation);
  program.Play("click CancelRecording");
  EXPECT_TRUE(engine::AreEqual(Component(kTrolley).Owner().Position(), start));
  EXPECT_FALSE(Analysis().CanBeGrabbed(Component(kTrolley).Owner()));
  program.Play("click StartNow");
  EXPECT_EQ(State(), ManipulatingComponent);
  // Cancelling while the recording still waits for a movement must lock the trolley again, just as
  // cancelling a running one does.
  program.Play("click CancelRecording\nclick StartOnMove\nclick CancelWaiting");
  EXPECT_FALSE(Analysis().CanBeGrabbed(Component(kTrolley).Owner()));
}

TEST_F(MotionAnalysisTest, ASaveFindsPosesAndLocksAsTheyWere) {
  for (const int id : {kTrolley, kCabinet}) GroupingManager::Instance->GroupingComponent(id, 0);
  const Vec3 place = Component(kCabinet).Owner().Position();

  // With the trolley selected, the cabinet of the same group can't be grabbed by itself. Selecting
  // the cabinet then deselects the whole group, and its lock and its Unchanged status show that
  // the analysis left no edit behind.
  Analysis().ComponentPartSelected(Component(kTrolley));
  EXPECT_FALSE(Component(kCabinet).Owner().Get<AnalysisTargetComponent>()->CanBeGrabbed());
  Analysis().ComponentPartSelected(Component(kCabinet));  // stands for its group's target
  EXPECT_THAT(Analysis().CurrentAnalysisTargets(), testing::IsEmpty());
  EXPECT_TRUE(IsLocked(kCabinet));
  EXPECT_EQ(Component(kCabinet).LinkedLayoutData()->Status, LayoutComponent::ComponentStatus::Unchanged);

  Prepare({kCabinet});
  EXPECT_FALSE(IsLocked(kCabinet));
  Vec3 saved(0);
  // The position is caught while the save is under way, since a look after Save() couldn't tell
  // what the save had found. It must be the place from before the lift.
  LayoutState::Instance().Saving.Add(&Analysis(), [&] { saved = Component(kCabinet).Owner().Position(); });
  ASSERT_TRUE(Save());
  EXPECT_TRUE(engine::AreEqual(saved, place));
  EXPECT_TRUE(IsLocked(kCabinet));
  EXPECT_FALSE(Analysis().InCMAMode());
  EXPECT_FALSE(History().IsIgnoringMoveActions());
  program.Play("expect no \"CMA GHOST*\"\nexpect \"Select Mode\"");
}

TEST_F(MotionAnalysisTest, TheOthersSeeResetsAndLosingTheRoleEndsTheMode) {
  SessionState::Instance().Enter("Planning");
  SessionState::Instance().SetPresenter(true);
  Prepare({kTrolley});
  testing::NiceMock<MockLayoutListener> listener;
  ApplicationManager::Instance().SetLayoutActionListener(&listener);
  // The lift took the trolley 5 up, so a height below 1 can only be the reset pose. The
  // expectation also allows just one such call, and a transform of anything else fails the test.
  EXPECT_CALL(listener, ComponentTransform(kTrolley, testing::Truly([](Vec3 at) { return at.y < 1; }), _));
  Analysis().ResetAnalysisTargetsPositions();
  // The listener is a local object, so it is taken out before the role changes and before it goes
  // out of scope.
  ApplicationManager::Instance().SetLayoutActionListener(nullptr);

  SessionState::Instance().SetPresenter(false);
  EXPECT_FALSE(Analysis().InCMAMode());
  EXPECT_EQ(InteractionMenuManager::Instance->MenuOverrideState(), InteractionMenuOverrideState::None);
}

TEST_F(MotionAnalysisTest, ThePanelsGrabToolsAndTheLayoutsFollowEachOther) {
  Prepare({kTrolley});
  const auto choose = [&](const std::string& way) { program.Play("point at GrabModes/Switch\nclick " + way); };
  choose("ByBox");
  EXPECT_EQ(Controller().CurrentInteractionMode(), InteractionMode::ManipulationBox);
  program.Play("expect text GrabModes/Switch Box\nexpect on GrabModes/Switch\nexpect disabled ByBox");

  // Two hands can't go with the box, so this choice returns to grabbing by ray, which together
  // with two hands makes LaserDouble.
  choose("TwoHands");
  EXPECT_TRUE(Controller().IsInComponentGrabMode());
  EXPECT_EQ(ApplicationManager::Instance().PreviousGrabMode(), GrabMode::LaserDouble);
  program.Play("expect text GrabModes/Switch Grab\nexpect on ByRay\nexpect off ByBox\nclick GrabModes/Switch");
  EXPECT_FALSE(Controller().InteractionActive());
  program.Play("expect enabled ByRay");

  // Now the other way round: the layout's own toggle is set and the panel must follow. TwoHands
  // stays on from before, hence ProximityDouble.
  Controller().GrabModeProximityManipulationToggle()->SetOn(true);
  program.Play("expect on GrabModes/Switch\nexpect on ByReach\nexpect off ByRay\nexpect on TwoHands");
  EXPECT_EQ(ApplicationManager::Instance().PreviousGrabMode(), GrabMode::ProximityDouble);
}
