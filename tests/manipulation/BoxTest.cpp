/*
 * Checks the box with which a user moves and turns components, in two layers. The first tests
 * build a grab on a bare object, feed it hand positions measured from the grab's start and look at
 * where the root ends up, with snapping, limits, locks and a floor in play. The later ones go
 * through the manager, which builds the box over several frames, so they run frames or wait before
 * they check. They also cover groups, a box mirrored from a presenter and the panel that sets the
 * limits.
 */
#include "manipulation/box/FreeMoveGrab.h"
#include "manipulation/constraints/TransformConstraintsPanel.h"
#include "manipulation/MoveSteps.h"
#include "ManipulationScene.h"

namespace {

using Axis = TransformConstraints::Axis;
using engine::kForward;
using engine::kRight;
using engine::kUp;

class BoxTest : public ManipulationScene {
 protected:
  // A box of size 1 about the origin of its root.
  GrabbedBox Grabbed(Vec3 position, Vec3 angles = Vec3(0)) {
    SceneObject* held = world.Create("Held");
    // The pose is set before the constraints are made; the limits in the turning tests count from
    // this pose, not from zero.
    held->SetPose(position, engine::FromAngles(angles));
    return {held, world.Create("Frame", held), std::make_shared<TransformConstraints>(*held)};
  }
  FreeMoveGrab::Setup AboveFloor() {
    SceneObject* floor = world.Create("Floor");
    // The cube is scaled to 100 and its centre lies at -50, so the top of the floor is at height
    // 0.
    floor->SetPosition({0, -50, 0});
    floor->SetLocalScale(Vec3(100));
    floor->Add<engine::BoxCollider>();
    return {.surfaces = engine::LayerMask(), .landingMark = world.CreateInactive("Indicator")};
  }
};

TEST_F(BoxTest, AnAxisMoveSnapsItsDistanceToTheIncrement) {
  const struct {
    float increment, travel, moved;
  } cases[] = {{0.5f, 1.25f, 1}, {0.5f, 1.75f, 2}, {0.5f, -1.25f, -1}, {0, 0.3f, 0.3f}};
  // The distance is snapped, not the position, so a box that starts at 0.1 stays off the grid. A
  // tie goes to the even step: 1.25 / 0.5 = 2.5 gives 2 steps, 1.75 / 0.5 = 3.5 gives 4. An
  // increment of 0 turns snapping off.
  for (const auto& [increment, travel, moved] : cases) {
    GrabbedBox grabbed = Grabbed({0.1f, 0, 0});
    grabbed.increment = increment;
    // The 3 and 4 lie off the axis and must have no effect.
    AxisMoveGrab(grabbed, Vec3(0), kRight).MoveTo({travel, 3, 4});
    EXPECT_THAT(grabbed.root->Position(), IsNear(Vec3(0.1f + moved, 0, 0)));
  }
}

TEST_F(BoxTest, ATurnStaysWithinALimitThatRunsThroughZero) {
  // The limit counts from the start at 350: a turn of 20 passes zero and ends at 10, and one of
  // 120 stops at 350 + 90 = 440, which is 80. No minimum is set, so a turn backwards stays at 350.
  for (const auto& [turn, angle] : {std::pair(20.f, 10.f), {120.f, 80.f}, {-30.f, 350.f}}) {
    const GrabbedBox grabbed = Grabbed(Vec3(0), {0, 350, 0});
    grabbed.constraints->SetMaxLimit(Axis::Y, 90);
    AxisRotateGrab(grabbed, kForward, kUp).MoveTo(engine::AngleAxis(turn, kUp) * kForward);
    EXPECT_NEAR(grabbed.root->Angles().y, angle, 0.01f);
  }
}

TEST_F(BoxTest, ALimitIsAboutTheAxisOfAnObjectThatWasTurnedBefore) {
  // The first pose has a pitch of 270, where Euler angles are ambiguous, so a limit read from them
  // would go wrong.
  for (const Vec3 angles : {Vec3(270, 0, 0), Vec3(0, 180, 0), Vec3(20, 140, 70)}) {
    const GrabbedBox grabbed = Grabbed(Vec3(0), angles);
    grabbed.constraints->SetMaxLimit(Axis::Z, 90);
    const engine::Quat original = grabbed.root->Rotation();
    const Vec3 axis = original * kForward, start = original * kRight;
    for (const auto& [turn, angle] : {std::pair(60.f, 60.f), {120.f, 90.f}, {-30.f, 0.f}}) {
      // Each turn starts again from the original pose, or the earlier turns would use up part of
      // the limit.
      grabbed.root->SetRotation(original);
      AxisRotateGrab(grabbed, start, axis).MoveTo(engine::AngleAxis(turn, axis) * start);
      EXPECT_NEAR(engine::AngleBetween(grabbed.root->Rotation(), engine::AngleAxis(angle, axis) * original), 0, 0.05f);
    }
  }
}

TEST_F(BoxTest, AQuarterTurnIsLeftOutWhereALockForbidsIt) {
  for (const bool isLocked : {false, true}) {
    const GrabbedBox grabbed = Grabbed(Vec3(0));
    grabbed.constraints->ConstrainRotation(Axis::Y, isLocked);
    FreeMoveGrab grab(grabbed, Vec3(0), {});
    float degrees = 0;
    grab.BeginQuarterTurn({-1, 0}, engine::kNoRotation, degrees);
    // Ending the grab completes the quarter turn at once, without waiting for frames.
    grab.End();
    EXPECT_THAT(grabbed.root->Forward(), IsNear(isLocked ? kForward : kRight));
  }
}

TEST_F(BoxTest, ADroppedBoxStandsFlatUnlessItsTiltIsLocked) {
  const FreeMoveGrab::Setup setup = AboveFloor();
  constexpr float kJustAbove = -2.2f, kHalfThrough = -2.9f;
  // From height 3 the two depths bring the centre to 0.8, just clear of the floor, and to 0.1,
  // where the box is sunk well into it. The second must still land on top.
  for (const auto& [isLocked, depth] : {std::pair(false, kJustAbove), {true, kJustAbove}, {false, kHalfThrough}}) {
    const GrabbedBox grabbed = Grabbed({0, 3, 0}, {30, 0, 0});
    grabbed.constraints->ConstrainRotation(Axis::X, isLocked);
    FreeMoveGrab grab(grabbed, Vec3(0), setup);
    grab.MoveTo({1, -1, 0});
    // At height 2 the floor is too far below to be offered as a landing place.
    EXPECT_FALSE(setup.landingMark->IsActive());
    grab.MoveTo({1, depth, 0});
    EXPECT_TRUE(setup.landingMark->IsActive());
    grab.End();
    // A flat box of size 1 rests with its centre at 0.5. Tilted by 30 degrees it reaches 0.5 *
    // (cos 30 + sin 30) = 0.68301 below its centre, so it stands on its edge at that height.
    EXPECT_THAT(grabbed.root->Position(), IsNear(Vec3(1, isLocked ? 0.68301f : 0.5f, 0)));
    EXPECT_NEAR(engine::AngleBetween(grabbed.root->Up(), kUp), isLocked ? 30 : 0, 0.1f);
  }
}

TEST_F(BoxTest, ABoxSlidesOnItsSurfaceUntilItIsLiftedClear) {
  const GrabbedBox grabbed = Grabbed({0, 0.5f, 0});
  FreeMoveGrab grab(grabbed, Vec3(0), AboveFloor());
  grab.MoveTo({1, 0.4f, 0});
  // A lift of 0.4 is not enough to leave the surface, so the box follows the hand sideways and
  // keeps its height. At 0.6 it comes free and takes the full height of 0.5 + 0.6 = 1.1.
  EXPECT_THAT(grabbed.root->Position(), IsNear(Vec3(1, 0.5f, 0)));
  grab.MoveTo({1, 0.6f, 0});
  EXPECT_THAT(grabbed.root->Position(), IsNear(Vec3(1, 1.1f, 0)));
}

TEST_F(BoxTest, AClickMovesNothingHoweverTheBoxHangs) {
  const FreeMoveGrab::Setup setup = AboveFloor();
  for (const float increment : {0.0f, 0.5f}) {
    // The lowest edge hangs about 0.017 above the floor, so any real move would make the box land
    // and straighten.
    GrabbedBox grabbed = Grabbed({0.2f, 0.7f, 0}, {30, 0, 0});
    grabbed.increment = increment;
    const engine::Quat rotation = grabbed.root->Rotation();
    FreeMoveGrab grab(grabbed, Vec3(0), setup);
    // A hand trembles during a click. These few millimetres must not count as a move, or the box
    // would snap or drop when it is let go.
    for (const float tremor : {0.004f, -0.004f}) grab.MoveTo(Vec3(tremor));
    EXPECT_FALSE(setup.landingMark->IsActive());
    grab.End();
    // Compared exactly, since a click must not even rewrite the pose with rounding.
    EXPECT_EQ(grabbed.root->Position(), Vec3(0.2f, 0.7f, 0));
    EXPECT_EQ(grabbed.root->Rotation(), rotation);
  }
}

TEST_F(BoxTest, ABoxThatIsTurnedOverStaysOnItsFloor) {
  const GrabbedBox grabbed = Grabbed({0, 1, 0});
  FreeMoveGrab::Setup setup = AboveFloor();
  setup.size = {1, 2, 4};
  FreeMoveGrab grab(grabbed, Vec3(0), setup);
  float degrees = 0;
  grab.BeginQuarterTurn({0, 1}, engine::kNoRotation, degrees);
  grab.End();
  // The turn stands the side of length 4 upright, so the centre must rise from 1 to 2 to keep the
  // box out of the floor.
  EXPECT_THAT(grabbed.root->Position(), IsNear(Vec3(0, 2, 0)));
}

TEST_F(BoxTest, OnTheTableTopStepsAreATenth) {
  LayoutState::Instance().MoveIncrement = 0.5f;
  ShrinkToTableTop();
  GrabbedBox grabbed = Grabbed({0.05f, 1.5f, 0});
  // Read after the table top is set up, because the step of 0.5 shrinks with it to 0.05.
  grabbed.increment = MoveSteps::Current();
  AxisMoveGrab(grabbed, Vec3(0), kRight).MoveTo({0.12f, 0, 0});
  // 0.12 / 0.05 = 2.4 gives two steps, so x goes from 0.05 to 0.15.
  EXPECT_THAT(grabbed.root->Position(), IsNear(Vec3(0.15f, 1.5f, 0)));
  FreeMoveGrab(grabbed, Vec3(0), AboveFloor()).MoveTo({0.02f, 0.28f, 0.06f});
  // A free move snaps each axis by itself: 0.02 gives no step, 0.28 gives six and 0.06 gives one.
  EXPECT_THAT(grabbed.root->Position(), IsNear(Vec3(0.15f, 1.8f, 0.05f)));
  // The state is shared between tests, so the increment has to be put back.
  LayoutState::Instance().MoveIncrement = 0;
}

TEST_F(BoxTest, TheLastRequestDuringABuildWinsAndComponentsReturnToTheirParents) {
  ComponentInstance &first = Add(Record(1, "0,0,0")), &second = Add(Record(2, "5,0,0"));
  const SceneObject* parent = first.Owner().Parent();
  manager.ManipulateSpecifiedModel(first, nullptr, true);
  // The reset arrives while the box is still being built and must cancel that build.
  manager.ForceManipulationReset();
  Frames(3);
  EXPECT_FALSE(box.SetupComplete() || box.ProcessingEncapsulate());

  manager.ManipulateSpecifiedModel(first, nullptr, true);
  manager.ForceManipulationReset();
  manager.ManipulateSpecifiedModel(second, nullptr, true);
  Frames(4);
  EXPECT_TRUE(box.SetupComplete() && box.DetermineActiveObject(&second));
  // The first component was dropped in mid-build and must not be left hanging under the box.
  EXPECT_EQ(first.Owner().Parent(), parent);
  // The body is 0.01 larger than the model along each axis.
  EXPECT_THAT(Find("BoxBody").WorldScale(), IsNear(Vec3(1.01f, 2.01f, 4.01f)));

  editor->ComponentDeleted(2, true);
  Frames(2);
  EXPECT_FALSE(manager.ManipulationOn() || Find("BoxVisuals").IsActive());
}

TEST_F(BoxTest, AComponentThatIsStillGlidingIsBoxedAtItsTarget) {
  ComponentInstance& component = Add(Record(1, "5,0,0"));
  component.SetTransform({2, 1, 3}, {0, 90, 0}, true);
  manager.ManipulateSpecifiedModel(component, nullptr, true);
  Frames(200);
  // Boxing takes over in mid-glide; the component must end at its target, neither where it was
  // caught nor where it began.
  EXPECT_THAT(component.LayoutPose().position, IsNear(Vec3(2, 1, 3)));
}

TEST_F(BoxTest, ABuildWithoutAModelEnds) {
  box.DisableManipulationBox(world.Create("Empty holder"));
  manager.ToggleManipulationVisibility(true, false);
  // With nothing to enclose the build has to give up by itself rather than stay in progress.
  Wait(20);
  EXPECT_FALSE(box.ProcessingEncapsulate() || box.SetupComplete());
}

TEST_F(BoxTest, AGroupIsBoxedWholeUnlessAMemberIsLocked) {
  ComponentInstance& first = Add(Record(1, "0,0,0"));
  Add(Record(2, "5,0,0"));
  for (const int id : {1, 2}) groups.GroupingComponent(id, 0);
  editor->ComponentLock(2);
  const auto failure = manager.ManipulateSpecifiedModel(first, nullptr, true);
  // The result is empty on success, so it is checked before its message is read.
  ASSERT_TRUE(failure);
  EXPECT_EQ(failure->message, "Selected Component is part of a locked grouping");
  editor->ComponentUnlock(2);
  EXPECT_FALSE(manager.ManipulateSpecifiedModel(first, nullptr, true));
  EXPECT_EQ(box.ActiveObjects().size(), 2u);
}

TEST_F(BoxTest, OnlyAComponentsOwnLockKeepsItOutOfTheBox) {
  ComponentInstance &locked = Add(Record(1, "0,0,0")), &free = Add(Record(2, "5,0,0"));
  editor->ComponentLock(1);
  const auto failure = manager.ManipulateSpecifiedModel(locked, nullptr, true);
  ASSERT_TRUE(failure);
  EXPECT_EQ(failure->message, "Selected Component is locked");
  // The two components share no group, so the lock on the first does not hold back the second.
  EXPECT_FALSE(manager.ManipulateSpecifiedModel(free, nullptr, true));
}

TEST_F(BoxTest, ThePresentersBoxWaitsForItsComponentsAndIgnoresBadData) {
  ExperienceState::Instance().SetIsLayoutOpen(true);
  materials.ProcessedLateJoinState();
  // The group has no members yet. The request is kept, along with the transforms that follow,
  // until its components arrive.
  manager.NetworkedEncapsulateModels(0, true);
  manager.NetworkedManipulationBoxTransform({Vec3(1), Vec3(0)});
  // The longer message also carries a scale of 6; the shorter one after it moves the box to 3 and
  // leaves the scale alone.
  manager.NetworkedManipulationBoxTransform({Vec3(2), Vec3(0), Vec3(6), Vec3(0), Vec3(0)});
  manager.NetworkedManipulationBoxTransform({Vec3(3), Vec3(0)});
  // A position that is not a number is dropped, so 3 remains the last valid one.
  manager.NetworkedManipulationBoxTransform({Vec3(NAN), Vec3(0)});
  manager.NetworkedPositionSectioningPlane(1, {0.25f, 0, 0});
  manager.NetworkedPositionSectioningPlane(6, Vec3(0));
  Wait(10);
  const SceneObject* parent = Add(Record(1, "0,0,0")).Owner().Parent();
  Add(Record(2, "5,0,0"));
  for (const int id : {1, 2}) groups.GroupingComponent(id, 0);
  Wait(1.5);
  ASSERT_TRUE(box.SetupComplete());
  // On the viewer's side the components keep their parents while the presenter's box is shown.
  EXPECT_EQ(FindComponent(1)->Owner().Parent(), parent);
  EXPECT_THAT(Find("BoundsBox").Position(), IsNear(Vec3(3)));
  EXPECT_THAT(Find("BoundsBox").WorldScale(), IsNear(Vec3(6)));
  EXPECT_NEAR(engine::ShaderGlobals::GetVector("_SectionScale").x, 3.2575f, 1e-3f);

  manager.NetworkedClearManipulationBox();
  manager.NetworkedEncapsulateModels(7, false);
  Wait(70);
  // Component 7 turns up after the wait has been abandoned, so it must not bring up a box.
  Add(Record(7, "9,0,0"));
  Wait(2);
  EXPECT_FALSE(box.SetupComplete()) << "given up after about a minute";
}

TEST_F(BoxTest, TheConstraintsPanelLimitsOneAxisAndHidesLockedHandles) {
  ComponentInstance& component = Add(Record(1, "0,0,0"));
  manager.ManipulateSpecifiedModel(component, &component, true);
  SceneObject& controls = *engine::Template::Get("ConstraintControls")->Make(engine::Template::Get("Board")->Make());
  Frames(3);
  controls.Get<TransformConstraintsPanel>()->UpdateActiveConstrainableObject(&component);
  const auto& x = *controls.FindChild("X")->Get<AxisConstraintControls>();
  const auto& y = *controls.FindChild("Y")->Get<AxisConstraintControls>();
  const TransformConstraints& constraints = *component.Constraints();

  y.limitSlider->Owner().FindChild("Minimum")->Get<engine::Slider>()->SetValue(30 / 360.0f);
  // The second slider runs from the other end, so together they mark the range from 30 to 120.
  y.limitSlider->Owner().FindChild("Maximum")->Get<engine::Slider>()->SetValue(1 - 120 / 360.0f);
  // Swapping the colours selects the rest of the circle, from 120 through zero to 30. That is 270
  // degrees, drawn with about one point per degree.
  y.limitSlider->InverseColors();
  EXPECT_NEAR(constraints.LocalMinYRotation(), 120, 0.01f);
  EXPECT_NEAR(constraints.LocalMaxYRotation(), 30, 0.01f);
  EXPECT_NEAR(controls.GetBelow<engine::LineRenderer>()->PointCount(), 270, 1);
  // While y has a limit, x cannot be given one, and the corner handles are hidden.
  EXPECT_FALSE(x.limitControls->IsInteractable() || Find("Corner0").IsActive());
  // The drawn arc is a passing hint and disappears after about two seconds.
  Wait(2.1);
  EXPECT_FALSE(controls.GetBelow<engine::LineRenderer>()->IsEnabled());

  // Refreshing y clears its limit, which frees x and brings the corners back.
  y.refresh->Clicked();
  EXPECT_TRUE(x.limitControls->IsInteractable() && Find("Corner0").IsActive());
  x.lockRotation->SetOn(true);
  y.lockManipulation->SetOn(true);
  EXPECT_FALSE(x.limitControls->IsInteractable() || Find("TurnX0").IsActive() || Find("MoveFront").IsActive());
  // The lock on y movement takes away the front handle but leaves the top one.
  EXPECT_TRUE(Find("MoveTop").IsActive());
}

}  // namespace
