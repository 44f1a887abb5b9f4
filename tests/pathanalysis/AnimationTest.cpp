// Straight-line animations of components.
#include "engine/ui/InputField.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "pathanalysis/animation/OrthogonalAnimationManager.h"
#include "pathanalysis/animation/PathAnalysisOrthogAnimModeInterface.h"
#include "PathsTest.h"

using namespace brindlow;
using engine::Vec3;
using enum OrthogAnimState;

namespace {

constexpr float kStartHeight = 0.79f;  // of the trolley

class AnimationTest : public PathsTest {
 protected:
  void SetUp() override {
    PathsTest::SetUp();
    OpenPanel();
    for (const int id : {kTrolley, kPallet}) GroupingManager::Instance->GroupingComponent(id, 0);
    Animations().EnterOrthogonalAnimationMode();
  }

  static OrthogonalAnimationManager& Animations() { return *OrthogonalAnimationManager::Instance; }
  static OrthogonalAnimationComponent* Of(int id) { return Component(id).Owner().Get<OrthogonalAnimationComponent>(); }
  static float Lift() { return Component(kTrolley).Owner().Position().y - kStartHeight; }

  void ChooseEnd(float lift) {
    Animations().ConfirmOrthogonalAnimationStartPosition();
    program.Play("wait for EndTop");
    engine::SceneObject& box = *Component(kTrolley).Owner().Parent();
    box.SetPosition(box.Position() + Vec3(0, lift, 0));
    Animations().ConfirmOrthogonalAnimationEndPosition();
  }

  void Pick(int id) {
    Animations().SetCurrentState(SelectComponent);
    Animations().ComponentPartSelected(Component(id));
  }

  // Two metres upwards in four seconds.
  void SetUpLift() {
    Pick(kTrolley);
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
  const std::pair<const char*, float> cases[] = {{"0", 4}, {"0.", 4}, {"0.25", 8}, {"", 8}, {"-1", 8}, {"2", 1}};
  for (const auto& [text, seconds] : cases) {
    field.SetText(text);
    EXPECT_EQ(field.Text(), text);
    EXPECT_NEAR(Of(kPallet)->TargetTime(), seconds, 0.001f) << text;
  }
  program.Play("expect no PathError");

  field.SetText("2x");
  program.Play("expect \"Input Field Only Accepts Numbers\"");
  EXPECT_EQ(field.Text(), "2");
  EXPECT_NEAR(Of(kTrolley)->TargetTime(), 1, 0.001f);
}

TEST_F(AnimationTest, RunsAtItsSpeedLoopsEndsAndStopsForAGrab) {
  SetUpLift();
  Animations().ExitOrthogonalAnimationMode();
  Animations().StartAnimations();
  Animations().StartAnimations();  // in the same frame: still one run
  program.Play("wait 3");
  EXPECT_NEAR(Lift(), 1.5f, 0.05f);
  program.Play("wait 2");
  EXPECT_NEAR(Lift(), 0.5f, 0.05f);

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
  EXPECT_NEAR(Lift(), 0, 0.02f);
  program.Play("release trigger");
}

TEST_F(AnimationTest, IsReplacedOnlyWhenTheNewSetUpIsFinished) {
  SetUpLift();
  Pick(kPallet);
  EXPECT_EQ(Animations().CurrentComponent(), Of(kTrolley));
  program.Play("expect \"This component already has an animation*\"\nclick \"PathQuestion > No\"");
  EXPECT_EQ(Animations().OrthogonalAnimationState(), SelectComponent);

  program.Play("click PageBack\nclick EditAnimations\nclick AnimatedRow\nexpect no PathQuestion");
  ChooseEnd(1);
  program.Play("click StepBack\nexpect no SpeedGhost\nclick StepBack\nexpect no \"*GHOST*\"\nclick DropComponent");
  EXPECT_EQ(Animations().OrthogonalAnimationState(), Edit);
  EXPECT_NEAR(Of(kPallet)->TargetTime(), 4, 0.001f);

  program.Play("click AnimatedRow");
  ChooseEnd(1);
  program.Play("click FinishAnimation\nclick EditAnimations\nexpect count AnimatedRow 1");
  EXPECT_NEAR(Of(kPallet)->TargetTime(), 2, 0.001f);
  program.Play("click DeleteAnimation\nexpect NoAnimations");
  EXPECT_EQ(Of(kPallet), nullptr);
}

TEST_F(AnimationTest, LeavesNothingBehindWhenTheRoleOrTheComponentIsLost) {
  Pick(kTrolley);
  ChooseEnd(2);
  Paths().OnPresenterStateChanged(false);
  program.Play("expect no SpeedGhost\nexpect no \"*GHOST*\"");
  EXPECT_FALSE(Animations().InOrthogonalAnimationMode());
  EXPECT_EQ(Of(kTrolley), nullptr);

  Paths().OnPresenterStateChanged(true);
  Animations().EnterOrthogonalAnimationMode();
  SetUpLift();
  program.Play("click RecordPath\nclick StartNow\nclick AnimationsView\nclick AnimatedRow");
  Controller().RemoveComponent(kTrolley, true);
  program.Play("click \"One > ToEnd\"\nclick BackToAll\nexpect NoAnimations");
  EXPECT_EQ(Of(kPallet), nullptr);
}
