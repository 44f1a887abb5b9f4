// What the hand holds in the sample guide when something else intervenes, and what an author's hand does.
#include "../support/WholeProgramTest.h"
#include "engine/devices/Devices.h"
#include "engine/devices/SimulatedDevice.h"
#include "engine/math/Math.h"
#include "guides/hands/GuidesGrabBehaviour.h"
#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/hands/tools/Tool.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/HighlightedObjectOutlineEffectManager.h"
#include "guides/objects/ToolActivator.h"
#include "guides/objects/Toolbox.h"
#include "guides/ui/comments/GuidesCommentsPanel.h"
#include "guides/ui/GuidesUI.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/constraints/TransformConstraints.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/box/ManipulationManager.h"
#include "manipulation/Pointer.h"
#include "model/outline/ActiveOutlineEffects.h"

namespace brindlow {
namespace {

// Counted from 1, as GoTo expects them: step 5 is Steps().at(4).
constexpr int kTrolleyStep = 2, kDrainStep = 5, kBreatherStep = 6;

// Puts the hand into a chosen step of the guide and lets scripts move it while the tests change
// something around it. Start opens the guide and GoTo changes the step by code, so neither depends
// on the step being completed. HoldTrolley is the usual beginning of a grab, and Named gives
// access to the object whose state is then checked.
class GuideHandsTest : public WholeProgramTest {
 protected:
  // The guide is chosen in the menu but started by code, which lets a test ask for any mode. The
  // first step must have loaded before GoTo may leave it.
  void Start(Mode mode, int step) {
    program.Play("click \"Work on your own\"\ninclude choose-guide \"Opening the gear unit\"");
    GuidesManager::Instance->StartGuide(mode, GuideDifficulty::Level1);
    driver.WaitFor(
        "the guide", [] { return StepTracker::Instance->IsStepLoaded(); }, 120);
    GoTo(step);
  }
  // A step number outside the guide throws from at(). The short wait lets the change of step take
  // effect before the hand acts.
  void GoTo(int step) {
    StepTracker::Instance->GoToStep(GuidesManager::Instance->DataManager().Steps().at(step - 1));
    program.Play("wait 0.1");
  }
  // The point aimed at lies on the trolley where it stands in the first two steps. A failed ASSERT
  // marks the test as failed and returns from this helper; the test body itself runs on.
  void HoldTrolley(const std::string& button) {
    program.Play("point at 2.2 0.8 1.2\nwait 0.2\nhold " + button);
    ASSERT_TRUE(GuidesGrabBehaviour::Instance->IsGrabbing());
  }
  static GuidesObject& Named(const std::string& name) {
    for (GuidesObject* object : GuidesManager::Instance->DataManager().AllObjects())
      if (object->Name() == name) return *object;
    throw std::out_of_range("The guide has no " + name);
  }
};

TEST_F(GuideHandsTest, AGrabEndsWithItsStepAndWithTheGuide) {
  Start(Mode::Operator, kTrolleyStep);
  HoldTrolley("trigger");
  GoTo(kTrolleyStep + 1);
  EXPECT_FALSE(GuidesGrabBehaviour::Instance->IsGrabbing());
  // The trigger is still down from the earlier grab. Moving on and letting go must leave the
  // trolley where the new step has put it.
  program.Play(
      "move hand by 0 0 0.3\nrelease trigger\nexpect position \"Models/Tool trolley\" 1.05 0.49 1.25\nrest right");

  GoTo(kTrolleyStep);
  HoldTrolley("grip");
  // A grip grab blocks the trigger for as long as it lasts, so leaving the guide in the middle of
  // it has to remove the holder and also lift the block.
  EXPECT_TRUE(Pointer::Hand()->BlockTrigger());
  GuidesManager::Instance->ExitGuides();
  program.Play("wait for ModelBrowser 30\nexpect no GrabbedComponentHolder");
  EXPECT_FALSE(Pointer::Hand()->BlockTrigger());
}

TEST_F(GuideHandsTest, ATraineeTakesAPartThatStandsBehindItsGhost) {
  Start(Mode::Operator, kTrolleyStep);
  // The outline sits on the parts that carry it, not on the guide object itself, so one outlined
  // carrier is enough.
  const auto isOutlined = [] {
    const auto carriers = HighlightedObjectOutlineEffectManager::OutlineCarriers(&Named("Tool trolley"));
    return std::ranges::any_of(carriers, [](IOutlinable* part) { return ActiveOutlineEffects::Contains(part); });
  };
  // The ray runs along x from 0 to the trolley at about 2.2. The later pull of 1.1 back towards
  // the hand reaches the ghost, which therefore stands between the two and must not catch the ray.
  program.Play("move hand to 0 0.8 1.2\npoint at 2.2 0.8 1.2\nwait 0.2");
  EXPECT_TRUE(isOutlined());
  HoldTrolley("trigger");
  program.Play("move hand by -1.1 0 0\nrelease trigger\nexpect text ActionsText \"1/1 ghosts.\"\nwait 0.2");
  // The part is in place now and has no ghost left, so it must lose its outline even with the hand
  // still near it.
  EXPECT_FALSE(isOutlined());
}

TEST_F(GuideHandsTest, AGripKeepsTheLockedAxesOfAPartThatLiesAskew) {
  Start(Mode::Operator, kTrolleyStep);
  HoldTrolley("grip");
  ComponentInstance& trolley = *Named("Tool trolley").CompInstance();
  const engine::Vec3 place = trolley.Owner().Position();
  const engine::Quat askew = engine::FromAngles({40, 120, 70});
  const auto constraints = std::make_shared<TransformConstraints>(place, askew, nullptr, place, askew);
  // X and Z are locked and Y is free; rotation is locked about all three axes. The constraints are
  // set while the grip already holds the trolley, so the running grab has to respect them.
  constraints->LockManipulation(true, false, true);
  constraints->LockRotation(true, true, true);
  trolley.SetTransformConstraints(constraints);

  // The hand moves along all three axes and then turns by two half turns, a full circle. What may
  // remain of this is the 0.3 upwards, although the part's own axes point elsewhere.
  program.Play("move hand by 0.2 0.3 0.2\ntwist 0 0 180\ntwist 0 0 180\nwait 0.1");
  // A quaternion and its negative mean the same rotation, hence the absolute value: 1 stands for
  // no turn at all.
  EXPECT_NEAR(std::abs(glm::dot(trolley.Owner().Rotation(), askew)), 1, 1e-4);
  EXPECT_LT(glm::distance(trolley.Owner().Position(), place + engine::Vec3(0, 0.3f, 0)), 0.01f);
}

TEST_F(GuideHandsTest, AToolAtWorkActivatesNothingOnceItsStepIsLeft) {
  Start(Mode::Operator, kBreatherStep);
  Toolbox::Instance->EquipTool(GuidesTool::Combiwrench);
  const Tool& wrench = *Toolbox::Instance->EquippedTool();
  // The touch starts the wrench's animation, which goes on when the hand is taken away. The step
  // can thus be left while the tool is still working.
  program.Play("include touch-with-tool 0.157 0.712 1.65");
  ASSERT_TRUE(wrench.AnimationPlaying());
  program.Play("rest right");
  ASSERT_TRUE(wrench.AnimationPlaying());

  GoTo(kBreatherStep - 1);
  // A tool at work is away from its holder. Leaving the step has to put it back at once.
  EXPECT_EQ(wrench.ToolObj()->Parent(), &wrench.Owner());
  GoTo(kBreatherStep);
  // Long enough for an animation that was still running to reach its end and activate the wrench
  // on the step that has been entered again.
  program.Play("wait 8");
  EXPECT_FALSE(Named("Combiwrench").AsToolActivator()->HasBeenActivated());
}

TEST_F(GuideHandsTest, AToolLiesInThePalmAndEndsOnTheRay) {
  Start(Mode::Operator, kBreatherStep);
  const engine::SceneObject& hand = Pointer::Hand()->Owner();
  // The simulated device lets the test set the grip pose apart from the aim pose, as real
  // controllers differ in how far the palm lies from the ray.
  engine::ControllerState& state =
      dynamic_cast<engine::SimulatedDevice&>(engine::Devices::Get().Current()).Edit(engine::Hand::Right);
  float length = 0;
  // With the palm on the ray's origin the tip's z is the tool's length. With the palm off the ray
  // the tip must still lie on the ray and at that same distance from the palm. A tool 0.3 long
  // would then end at z = sqrt(0.09 - 0.0026) - 0.06, about 0.236.
  for (const engine::Vec3 palm : {engine::Vec3(0), engine::Vec3(0.01f, -0.05f, -0.06f)}) {
    state.grip.pose.position = state.aim.pose.position + state.aim.pose.rotation * palm;
    Toolbox::Instance->EquipTool(GuidesTool::Combiwrench);
    const engine::Vec3 tip = hand.ToLocal(Toolbox::Instance->EquippedTool()->ToolObj()->Position());
    EXPECT_LT(glm::length(engine::Vec2(tip)), 1e-4f);
    // Zero means not measured yet, so the first round sets the length for both.
    if (length == 0) length = tip.z;
    EXPECT_NEAR(glm::distance(tip, palm), length, 1e-4f);
    // Put away, so that the next round equips the tool anew with the changed grip.
    Toolbox::Instance->EquippedTool()->SetEquippedState(false);
  }
}

TEST_F(GuideHandsTest, AClickReachesAnActivatorThroughAnArrowButNotThroughTheHousing) {
  Start(Mode::Operator, kDrainStep);
  // Both rays aim at the same point and differ in where the hand is. From the first place an arrow
  // lies in the way and is passed over; from the second the housing does, and it has to stop the
  // ray.
  program.Play("move hand to 0.55 1.3 0.7\npoint at 0.422 0.215 1.6\nwait 0.2");
  EXPECT_EQ(Tool::PointedActivator(), Named("AdjustableWrench").AsToolActivator());
  program.Play("move hand to -0.6 1.3 0.6\npoint at 0.422 0.215 1.6\nwait 0.2");
  EXPECT_EQ(Tool::PointedActivator(), nullptr);
}

TEST_F(GuideHandsTest, APictureCommentGivesTheTriggerBack) {
  Start(Mode::AuthorTest, kTrolleyStep);
  auto& panel = static_cast<GuidesCommentsPanel&>(*GuidesUI::CommentsPanel());
  // The panel can be closed, the comment rejected, or the mode set again, here to the one that is
  // already running. After each of them the trigger must grab the trolley again.
  const std::function<void()> endings[] = {
      [&] { panel.SetPanelIsShowing(false); },
      [&] { panel.RejectComment(); },
      [&] { GuidesManager::Instance->SetCurrentMode(Mode::AuthorTest, false); },
  };
  for (const auto& end : endings) {
    panel.ShowPanel();
    // The second press comes while the first has already claimed the trigger. One ending has to
    // release it all the same.
    for (int press = 0; press < 2; ++press) {
      panel.RecordPictureCommentClicked();
      program.Play("wait 0.7");
    }
    end();
    HoldTrolley("trigger");
    program.Play("release trigger");
  }
}

TEST_F(GuideHandsTest, APictureIsTakenWhileTheRayRestsOnItsButton) {
  Start(Mode::AuthorTest, kTrolleyStep);
  GuidesUI::CommentsPanel()->ShowPanel();
  // The hand does not move after the click, so the trigger is pressed with the ray still on
  // AddPicture. The press must take the photo and not count as another click on the button.
  program.Play(R"(
    click AddPicture
    clock real
    wait 1
    clock own
    press trigger
    wait for Photo)");
}

TEST_F(GuideHandsTest, CommentsAreReviewedAPageAtATime) {
  Start(Mode::Author, 1);
  // A page holds six rows, so 13 comments make pages of 6, 6 and 1. The last page then has Remark
  // 13 as its single row.
  for (int i = 1; i <= 13; ++i)
    GuidesManager::Instance->DataManager().AddComment(StepTracker::Instance->CurrentStep(), GuideCommentType::Text,
                                                      fmt::format("Remark {}", i), {});
  GuidesUI::CommentsPanel()->ShowPanel();
  // From an opened comment PreviousPage leads back to the list, still at page 3 of 3. Deleting the
  // one comment there leaves 12 on two pages, and the list begins again at the first.
  program.Play(R"(
    click "CommentsPanel > Review"
    expect no "CommentsPanel > PreviousPage"
    click "CommentsPanel > NextPage"
    click "CommentsPanel > NextPage"
    expect no "CommentsPanel > NextPage"
    expect no "CommentsPanel > Row2"
    click "Row1 > Open"
    expect text "CommentsPanel > CommentField" "Remark 13"
    click "CommentsPanel > PreviousPage"
    expect text "CommentsPanel > Page" "3 of 3"
    click "Row1 > Delete"
    click "Row1 > Confirm"
    expect text "CommentsPanel > Page" "1 of 2")");
}

TEST_F(GuideHandsTest, AnAuthorSetsAComponentDownAndBoxesANode) {
  Start(Mode::Author, 1);
  GuidesObject* shown = nullptr;
  // The listener writes to a local variable, so it has to be removed before the test returns; the
  // manager serves as the key for that.
  GuideObjectEvents::InfoRequested.Add(GuidesManager::Instance.Get(), [&](GuidesObject& object) { shown = &object; });
  HoldTrolley("trigger");
  EXPECT_EQ(shown, &Named("Tool trolley"));
  // Lifted by 0.3 the trolley still keeps its standing height of 0.49; lifted by 0.8 in all it
  // follows the hand to 1.29 and the drop point disappears. Lowered to 0.2 above the start it is
  // back within reach of the floor, and letting go sets it down there.
  program.Play(R"(
    move hand by 0.3 0.3 0
    expect position "GrabbedComponentHolder/Tool trolley" 2.4 0.49 1.4
    move hand by 0 0.5 0
    expect position "GrabbedComponentHolder/Tool trolley" 2.4 1.29 1.4
    expect no DropPoint
    move hand by 0 -0.6 0
    expect DropPoint
    release trigger
    expect position "Models/Tool trolley" 2.4 0.49 1.4
    include undo 1
    expect position "Models/Tool trolley" 2.1 0.49 1.4)");

  program.Play(R"(
    remember "Models/Tool trolley"
    press trigger
    expect moved "Models/Tool trolley" by 0 0 0 within 0.0001)");
  // Recording something new would have discarded the redo, so a redo that is still possible tells
  // that the press without a movement left no entry.
  EXPECT_TRUE(UndoManager::Instance().CanRedo());  // the press has recorded nothing
  HoldTrolley("trigger");
  program.Play("move hand by 0.3 0 0\nrelease trigger");
  EXPECT_TRUE(UndoManager::Instance().CanUndo());
  GoTo(2);
  EXPECT_FALSE(UndoManager::Instance().CanUndo());  // it would move the trolley on this step
  GoTo(1);

  GuideAssemblyNode& cover = *Named("Cover").AsAssemblyNode();
  // Boxing a node takes it out of its assembled state and switches grabbing off, so that the box's
  // handles have the trigger to themselves. Leaving the step undoes the latter.
  GuidesManipulationHandler::ManipulateObject(cover);
  driver.WaitFor("the box", [] { return ManipulationManager::Instance->ManipulationHandler()->SetupComplete(); });
  EXPECT_FALSE(cover.IsAssembled());
  EXPECT_FALSE(GuidesGrabBehaviour::Instance->GrabModeEnabled());
  GoTo(2);
  EXPECT_FALSE(GuidesManipulationHandler::IsManipulating());
  EXPECT_TRUE(GuidesGrabBehaviour::Instance->GrabModeEnabled());
  GuideObjectEvents::InfoRequested.RemoveAll(GuidesManager::Instance.Get());
}

}  // namespace
}  // namespace brindlow
