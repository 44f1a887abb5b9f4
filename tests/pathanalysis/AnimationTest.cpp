// Straight-line animations of components.
#include "engine/math/Math.h"
#include "engine/ui/InputField.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "pathanalysis/animation/OrthogonalAnimationManager.h"
#include "pathanalysis/animation/PathAnalysisOrthogAnimModeInterface.h"
#include "PathsTest.h"
#include "shell/UnsavedWork.h"

using namespace brindlow;
using engine::Vec3;
using enum OrthogAnimState;

namespace {

// The trolley's height as the fixture loads it. Lift() subtracts it, so 0 means standing at the
// start and every expected lift below rests on this number.
constexpr float kStartHeight = 0.49f;  // of the trolley

class AnimationTest : public PathsTest {
 protected:
  void SetUp() override {
    PathsTest::SetUp();
    OpenPanel();
    // Both components go into one group, so an animation set up on the trolley is also found
    // through the pallet. Several tests set up one and read the other.
    for (const int id : {kTrolley, kPallet}) GroupingManager::Instance->GroupingComponent(id, 0);
    Animations().EnterOrthogonalAnimationMode();
  }

  static OrthogonalAnimationManager& Animations() { return *OrthogonalAnimationManager::Instance; }
  // Gives null where there is no animation, which the tests use to show that a set-up left nothing
  // behind.
  static OrthogonalAnimationComponent* Of(int id) { return Component(id).Owner().Get<OrthogonalAnimationComponent>(); }
  static float Lift() { return Component(kTrolley).Owner().Position().y - kStartHeight; }

  // Needs a component picked first. The end is relative: lift metres above wherever the component
  // stands when this is called, which also becomes the confirmed start.
  void ChooseEnd(float lift, int id = kTrolley) {
    Animations().ConfirmOrthogonalAnimationStartPosition();
    program.Play("wait for EndTop");
    // It is the parent of the component's object that is moved, not the object itself. Waiting for
    // EndTop comes first because the move has to fall into the step that chooses the end.
    engine::SceneObject& box = *Component(id).Owner().Parent();
    box.SetPosition(box.Position() + Vec3(0, lift, 0));
    Animations().ConfirmOrthogonalAnimationEndPosition();
  }

  // Stands in for pointing at a part: the state has to be SelectComponent before the part is
  // reported. If the component's group already has an animation, the program asks a question
  // instead of starting a new set-up.
  void Pick(int id) {
    Animations().SetCurrentState(SelectComponent);
    Animations().ComponentPartSelected(Component(id));
  }

  // Two metres upwards in four seconds.
  void SetUpLift() {
    Pick(kTrolley);
    // No speed is set, so the default applies: 2 m in 4 s is 0.5 m per second. The lifts expected
    // after a number of seconds follow from that.
    ChooseEnd(2);
    Animations().CompleteAnimationSetup();
  }
};

}  // namespace

TEST_F(AnimationTest, TheSpeedChangesOnlyToAUsableNumber) {
  Pick(kTrolley);
  ChooseEnd(2);
  auto& page = *Panel().Owner().GetBelow<PathAnalysisOrthogAnimModeInterface>();
  engine::InputField& field = *page.Owner().GetBelow<engine::InputField>();
  // The time is the 2 m divided by the speed: 0.25 gives 8 s and 2 gives 1 s. Unusable texts keep
  // the last good speed, so the order matters: "0" and "0." still show the default's 4 s, while ""
  // and "-1" show the 8 s of 0.25.
  const std::pair<const char*, float> cases[] = {{"0", 4}, {"0.", 4}, {"0.25", 8}, {"", 8}, {"-1", 8}, {"2", 1}};
  for (const auto& [text, seconds] : cases) {
    field.SetText(text);
    // The text stays as typed even when the speed ignores it; otherwise 0.25 could not be typed by
    // way of "0" and "0.".
    EXPECT_EQ(field.Text(), text);
    EXPECT_NEAR(Of(kPallet)->TargetTime(), seconds, 0.001f) << text;
  }
  program.Play("expect no PathError");

  field.SetText("2x");
  program.Play("expect \"Input Field Only Accepts Numbers\"");
  EXPECT_EQ(field.Text(), "2");
  EXPECT_NEAR(Of(kTrolley)->TargetTime(), 1, 0.001f);
}

TEST_F(AnimationTest, APartOfAScaledAssemblyHasItsSpeedToo) {
  engine::SceneObject& trolley = Component(kTrolley).Owner();
  engine::SceneObject& mesh = *ComponentPicker::MeshesBelow(trolley).front();
  // With a parent at a tenth of the size, 2 m measured in the parent's units would be 20, and the
  // time 40 s instead of 4.
  mesh.Parent()->SetLocalScale(Vec3(0.1f));
  ComponentInstance& part = *ComponentInstance::EnsureComponentInstance(mesh, trolley);
  // Picking and looking up go by id, so the part needs its own before it can be used below.
  part.AssignInstanceId();
  Pick(part.InstanceId());
  ChooseEnd(2, part.InstanceId());
  EXPECT_NEAR(Of(part.InstanceId())->TargetTime(), 4, 0.01f);
}

TEST_F(AnimationTest, RunsAtItsSpeedLoopsEndsAndStopsForAGrab) {
  SetUpLift();
  Animations().ExitOrthogonalAnimationMode();
  Animations().StartAnimations();
  Animations().StartAnimations();  // in the same frame: still one run
  program.Play("wait 3");
  EXPECT_NEAR(Lift(), 1.5f, 0.05f);
  program.Play("wait 2");
  // Five seconds in all: one run of 4 s, then 1 s of the next, which is 0.5 m. The loop jumps back
  // to the start; running backwards would give 1.5 m here.
  EXPECT_NEAR(Lift(), 0.5f, 0.05f);

  // The pallet is grabbed, yet the trolley has to stop, since they share a group. Playing while it
  // is held must not start anything, and letting go must not resume it, hence the exact
  // comparison.
  Component(kPallet).SetTracking(true);
  const float held = Lift();
  Animations().PlayAllAnimations();
  Component(kPallet).SetTracking(false);
  program.Play("wait 1");
  EXPECT_EQ(Lift(), held);

  Of(kTrolley)->SetLooping(false);
  Animations().PlayAllAnimations();
  program.Play("wait 4");
  EXPECT_NEAR(Lift(), 2, 0.001f);
  ASSERT_TRUE(Save());  // no recording runs
  EXPECT_NEAR(Lift(), 2, 0.001f);

  // The trolley still stands at the end, 2 m up. Starting a recording brings it back to its start,
  // and with this switched off it stays there instead of running.
  Of(kTrolley)->SetOnPathStart(false);
  Paths().StartNewUserTransformRecording();
  program.Play("wait 1");
  EXPECT_NEAR(Lift(), 0, 0.001f);
}

TEST_F(AnimationTest, GrabbingAnAnimatedComponentCanStartTheRecording) {
  SetUpLift();
  program.Play("click RecordPath\nclick StartOnMove");
  Controller().GrabModeEnabled(true);
  program.Play("point at \"<default>/Tool trolley\"\nhold trigger\nwait 1");
  EXPECT_TRUE(Paths().IsRecordingInProgress());
  EXPECT_TRUE(Component(kTrolley).HasActiveGrabs());
  // Had the animation run on under the hand, the second of waiting would have lifted it by 0.5 m.
  EXPECT_NEAR(Lift(), 0, 0.02f);
  program.Play("release trigger");
}

TEST_F(AnimationTest, IsReplacedOnlyWhenTheNewSetUpIsFinished) {
  SetUpLift();
  Pick(kPallet);
  // The pallet was picked, but the animation that becomes current is the one its group already
  // has.
  EXPECT_EQ(Animations().CurrentComponent(), Of(kTrolley));
  program.Play("expect \"This component already has an animation*\"\nclick \"PathQuestion > No\"");
  EXPECT_EQ(Animations().OrthogonalAnimationState(), SelectComponent);

  program.Play("click PageBack\nclick EditAnimations\nclick AnimatedRow\nexpect no PathQuestion");
  ChooseEnd(1);
  // Goes back through the steps and drops the component with a new end of 1 m already chosen. The
  // old animation must survive that with its 4 s.
  program.Play("click StepBack\nexpect no SpeedGhost\nclick StepBack\nexpect no \"*GHOST*\"\nclick DropComponent");
  EXPECT_EQ(Animations().OrthogonalAnimationState(), Edit);
  EXPECT_NEAR(Of(kPallet)->TargetTime(), 4, 0.001f);

  program.Play("click AnimatedRow");
  ChooseEnd(1);
  program.Play("click FinishAnimation\nclick EditAnimations\nexpect count AnimatedRow 1");
  // Now the set-up is finished: 1 m at 0.5 m per second takes 2 s, and the single row shows that
  // the old animation was replaced, not joined by a second.
  EXPECT_NEAR(Of(kPallet)->TargetTime(), 2, 0.001f);
  program.Play("click DeleteAnimation\nexpect NoAnimations");
  EXPECT_EQ(Of(kPallet), nullptr);
}

TEST_F(AnimationTest, AChangeThatIsLeftUnfinishedLeavesItAsItWas) {
  SetUpLift();
  const Vec3 place = Component(kTrolley).Owner().Position();
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"exit", [] { Animations().ExitOrthogonalAnimationMode(); }},
      {"save", [&] { ASSERT_TRUE(Save()); }},
      {"leave", [] { UnsavedWork::Instance().Leaving(); }}};
  for (const auto& [name, end] : ends) {
    SCOPED_TRACE(name);
    // The ways to end differ in whether they also leave the mode, so it is entered again only
    // where needed.
    if (!Animations().InOrthogonalAnimationMode()) Animations().EnterOrthogonalAnimationMode();
    Pick(kTrolley);
    Component(kTrolley).Owner().SetPosition(place + Vec3(1, 0, 0));
    end();
    // Sends the trolley to the start that the animation holds. If the unfinished move had got into
    // it, the trolley would land 1 m to the side.
    Animations().AllAnimationsToStart();
    EXPECT_LT(glm::distance(Component(kTrolley).Owner().Position(), place), 1e-4f);
    EXPECT_LT(glm::distance(Of(kTrolley)->EndPosition(), place + Vec3(0, 2, 0)), 1e-3f);
  }
}

TEST_F(AnimationTest, HoweverASetUpEndsItsComponentsStandWhereTheyStoodBefore) {
  const engine::Pose trolley = Component(kTrolley).LayoutPose(), pallet = Component(kPallet).LayoutPose();
  Vec3 saved(0);
  // Notes where the trolley stands while the layout is being saved. The zero it begins with lets
  // the last check fail if no save came by.
  LayoutState::Instance().Saving.Add(&Animations(), [&] { saved = Component(kTrolley).Owner().Position(); });
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"cancel", [] { Animations().ClearSelectedComponent(); }},
      {"exit", [] { Animations().ExitOrthogonalAnimationMode(); }},
      {"save", [&] { ASSERT_TRUE(Save()); }},
      {"leave", [] { UnsavedWork::Instance().Leaving(); }},
      {"close", [] { LayoutState::Instance().Unloading(); }},
      {"hand over", [] { Paths().OnPresenterStateChanged(false), Paths().OnPresenterStateChanged(true); }},
      {"delete", [] { Controller().RemoveComponent(kPallet, true); }}};
  for (const auto& [name, end] : ends)
    for (const bool isEndChosen : {false, true}) {
      SCOPED_TRACE(fmt::format("{}, {}", name, isEndChosen ? "at the settings" : "at the start"));
      if (!FindComponent(kPallet)) continue;
      if (!Animations().InOrthogonalAnimationMode()) Animations().EnterOrthogonalAnimationMode();
      Pick(kTrolley);
      // Both members of the group are moved and turned, so each round shows whether position and
      // rotation are put back, for the trolley as well as for its companion.
      for (const int id : {kTrolley, kPallet})
        Component(id).Owner().SetPose(Component(id).Owner().Position() + Vec3(1, 0, 0),
                                      engine::AngleAxis(30, engine::kUp));
      if (isEndChosen) ChooseEnd(2);
      end();
      EXPECT_TRUE(engine::AreEqual(Component(kTrolley).LayoutPose().position, trolley.position));
      EXPECT_TRUE(engine::AreEqual(Component(kTrolley).LayoutPose().rotation, trolley.rotation));
      if (FindComponent(kPallet))
        EXPECT_TRUE(engine::AreEqual(Component(kPallet).LayoutPose().position, pallet.position));
      EXPECT_EQ(Of(kTrolley), nullptr);
      EXPECT_FALSE(Animations().CurrentComponent());
    }
  EXPECT_TRUE(engine::AreEqual(saved, Component(kTrolley).Owner().Position()));
}

TEST_F(AnimationTest, FollowsItsComponentWhoeverMovesIt) {
  SetUpLift();
  Animations().ExitOrthogonalAnimationMode();
  const auto record = [&] {
    Paths().StartNewUserTransformRecording();
    program.Play("wait 1");
    // Read before the recording is completed, because completing it takes the trolley back to its
    // place.
    const float lift = Lift();
    Complete();
    program.Play("click PageBack\nclick \"PathQuestion > No\"");
    return lift;
  };
  ComponentInstance& trolley = Component(kTrolley);
  const Vec3 first = trolley.Owner().Position();
  // Has to exist before the pose is set, so that the commit can tell the old place from the new
  // one and Undo has somewhere to return to.
  MoveRecorder move(trolley);
  trolley.SetWorldPose({first + Vec3(3, 0, 1), engine::AngleAxis(90, engine::kUp)});
  move.Commit();
  EXPECT_NEAR(record(), 0.5f, 0.05f);
  EXPECT_TRUE(engine::AreEqual(trolley.Owner().Position(), first + Vec3(3, 0, 1)));
  EXPECT_NEAR(engine::AngleBetween(trolley.Owner().Rotation(), engine::AngleAxis(90, engine::kUp)), 0, 0.1f);

  History().Undo();
  EXPECT_NEAR(record(), 0.5f, 0.05f);
  EXPECT_LT(glm::distance(trolley.Owner().Position(), first), 1e-4f);

  // One that is taken along in the middle of its run stays where it is put down.
  Paths().StartNewUserTransformRecording();
  program.Play("wait 1");
  // Tracking is switched on and off around the move, as in a grab, which ends the run. Completing
  // the recording must then leave the trolley here and not return it to the start.
  trolley.SetTracking(true);
  trolley.SetWorldPose({first + Vec3(0, 0, 2), trolley.Owner().Rotation()});
  trolley.SetTracking(false);
  Complete();
  EXPECT_LT(glm::distance(trolley.Owner().Position(), first + Vec3(0, 0, 2)), 1e-4f);
}

TEST_F(AnimationTest, UndoLeadsBackToThePlaceNotToAPointOfTheAnimation) {
  SetUpLift();
  Animations().ExitOrthogonalAnimationMode();
  const Vec3 trolley = Component(kTrolley).Owner().Position(), pallet = Component(kPallet).Owner().Position();
  const auto move = [&] {
    MoveRecorder recorder(Component(kTrolley));
    Component(kTrolley).SetWorldPose({trolley + Vec3(3, 0, 0), Component(kTrolley).Owner().Rotation()});
    recorder.Commit();
  };
  const auto remove = [] { Controller().DeleteComponentByInstance(&Component(kTrolley), false, false); };
  const std::pair<const char*, std::function<void()>> edits[] = {{"move", move}, {"delete", remove}};
  for (const auto& [name, edit] : edits) {
    SCOPED_TRACE(name);
    Paths().StartNewUserTransformRecording();
    program.Play("wait 1");
    EXPECT_NEAR(Lift(), 0.5f, 0.05f);
    // Happens with the trolley 0.5 m up. Undo must lead to its place on the ground, not to the
    // height at which the edit found it.
    edit();
    Complete();
    program.Play("click PageBack\nclick \"PathQuestion > No\"");
    History().Undo();
    // Undoing the deletion has to load the trolley again before it can be looked up.
    WaitForLoads();
    EXPECT_LT(glm::distance(Component(kTrolley).Owner().Position(), trolley), 1e-4f);
    EXPECT_LT(glm::distance(Component(kPallet).Owner().Position(), pallet), 1e-4f) << "its group";
  }
}

TEST_F(AnimationTest, ASaveStoresThePlacesWhileTheAnimationsRunOn) {
  SetUpLift();
  Animations().ExitOrthogonalAnimationMode();
  Paths().StartNewUserTransformRecording();
  program.Play("wait 1");
  const LayoutPackage saved = Registry().GetUpdatedLayout();
  const auto& records = saved.ProductionLayout->Components;
  const auto trolley = std::ranges::find(records, kTrolley, [](const auto& record) { return record->InstanceID; });
  // The trolley is half a metre up when the layout is gathered, but that must not count as a move
  // by the user.
  EXPECT_EQ((*trolley)->Status, LayoutComponent::ComponentStatus::Unchanged);
  driver.RunFrames(1);
  // Gathering the layout may put things in their places for a moment; a frame later the trolley
  // has to be back in its run, which reaches 1 m after 2 s.
  EXPECT_NEAR(Lift(), 0.5f, 0.05f);
  program.Play("wait 1");
  EXPECT_NEAR(Lift(), 1, 0.05f);
}

TEST_F(AnimationTest, TheStartThatWasChosenIsTheComponentsPlaceUntilThatIsUndone) {
  const Vec3 first = Component(kTrolley).Owner().Position();
  Pick(kTrolley);
  Component(kTrolley).Owner().SetPosition(first + Vec3(1, 0, 0));
  ChooseEnd(2);
  Animations().CompleteAnimationSetup();
  Animations().ExitOrthogonalAnimationMode();
  EXPECT_LT(glm::distance(Component(kTrolley).Owner().Position(), first + Vec3(1, 0, 0)), 1e-4f);
  ASSERT_TRUE(History().CanUndo());
  History().Undo();
  // The trolley does not arrive at once, so the test waits for it. Nothing is left to undo
  // afterwards: the whole set-up is a single step in the history.
  driver.WaitFor("the way back", [&] { return glm::distance(Component(kTrolley).Owner().Position(), first) < 1e-4f; });
  EXPECT_FALSE(History().CanUndo());
}

TEST_F(AnimationTest, LeavesNothingBehindWhenTheRoleOrTheComponentIsLost) {
  Pick(kTrolley);
  ChooseEnd(2);
  // The role is lost in the middle of a set-up, after the end was chosen, when the ghosts and the
  // unfinished animation are still about.
  Paths().OnPresenterStateChanged(false);
  program.Play("expect no SpeedGhost\nexpect no \"*GHOST*\"");
  EXPECT_FALSE(Animations().InOrthogonalAnimationMode());
  EXPECT_EQ(Of(kTrolley), nullptr);

  Paths().OnPresenterStateChanged(true);
  Animations().EnterOrthogonalAnimationMode();
  SetUpLift();
  program.Play("click RecordPath\nclick StartNow\nclick AnimationsView\nclick AnimatedRow");
  // Removed while a recording runs and the page shows its animation. The page's buttons must still
  // work, and the pallet, though it stays, must not keep the animation.
  Controller().RemoveComponent(kTrolley, true);
  program.Play("click \"One > ToEnd\"\nclick BackToAll\nexpect NoAnimations");
  EXPECT_EQ(Of(kPallet), nullptr);
}
