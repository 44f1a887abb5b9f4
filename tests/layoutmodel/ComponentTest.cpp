#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/constraints/ConstraintRules.h"
#include "layoutmodel/swap/AlternativeComponentModel.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "LayoutScene.h"
#include "MockLayoutListener.h"
#include "model/ModelTriangleDefinitionTracker.h"
#include "model/TriangleCountManager.h"

using testing::_;
using testing::ElementsAre;

namespace {

class ComponentTest : public LayoutScene {
 protected:
  // Tests call this after placing their components, so that the listener isn't told of the set-up.
  void Present() {
    SessionState::Instance().Enter("Review");
    SessionState::Instance().SetPresenter(true);
    ApplicationManager::Instance().SetLayoutActionListener(&listener);
  }
  // Swaps the component for a model of 10 triangles.
  ComponentInstance& Swap(ComponentInstance& component, bool isHost) {
    auto* original = component.Owner().Add<OriginalComponentModel>();
    original->SetOriginalComponentModel(component);
    // The record lies far from where the tests put the original, so finding the model at the
    // original's position proves that the swap moved it.
    ComponentInstance& shown = Add(Record(-1, "9,9,9"), File(2));
    shown.Owner().Child(0)->Add<ModelTriangleDefinitionTracker>()->Initialize(10, 10);
    auto* alternative = shown.Owner().Add<AlternativeComponentModel>();
    alternative->SetAlternativeProperties(*original, File(2), shown);
    original->AlternativeComponentModelLoaded(*alternative, isHost, true);
    return shown;
  }

  testing::NiceMock<MockLayoutListener> listener;
};

}  // namespace

TEST_F(ComponentTest, AHeldComponentIsPublishedTwiceASecondAndAtItsRelease) {
  ComponentInstance& component = AddStored(Record(1, "1,0,0"));
  Present();
  component.Owner().SetParent(world.Create("Holder"));
  component.SetTracking(true);
  // Sixty frames of 0.02 s make 1.2 s, which holds two half-second intervals, hence two calls and
  // not three.
  EXPECT_CALL(listener, ComponentTransform(1, IsNear(Vec3(1, 0, 0)), _)).Times(2);
  Frames(60);
  component.Owner().Parent()->SetPosition({0, 2, 0});
  // Without Times() this means exactly one call: the release publishes once, and the sixty frames
  // after it publish nothing.
  EXPECT_CALL(listener, ComponentTransform(1, IsNear(Vec3(1, 2, 0)), _));
  component.SetTracking(false);
  Frames(60);
  EXPECT_EQ(component.LinkedLayoutData()->Status, Status::Moved);

  // The expectation above is used up by now, so a publication from someone who isn't the presenter
  // would fail the test.
  SessionState::Instance().SetPresenter(false);
  component.UpdateTransform();
}

TEST_F(ComponentTest, ASplitIsAnnouncedOnce) {
  const ComponentInstance& component = Add(Record(4, ""));
  Present();
  auto* part =
      ComponentInstance::EnsureComponentInstance(*MakeNode("Bolt", component.Owner().Child(0)), component.Owner());
  EXPECT_CALL(listener, SubComponentAdd(4, 5, "<default>|Model 1|Frame|Bolt"));
  part->AssignInstanceId();
  // A part that has its id keeps it: the 7 is ignored, no second call goes out, and the part is
  // still found under 5, the number after its component's 4.
  part->AssignInstanceId(7);
  EXPECT_EQ(FindComponent(5), part);
}

TEST_F(ComponentTest, TheGhostShowsAtTheStartOnceTheComponentIsOutOfRange) {
  engine::Template::Get("GlobalMaterials")->Make(nullptr);
  ComponentInstance& component = Add(Record(1, "1,2,3"));
  ShrinkToTableTop();
  component.StartGhostsOnGrab();
  component.Owner().SetLocalPosition({3, 2, 3});  // the range is half the box's diagonal, 2.29
  Frames(2);
  EXPECT_FALSE(component.GhostCreated());
  // The component is now 3 from its start at (1, 2, 3), beyond 2.29; the step before left it 2
  // away.
  component.Owner().SetLocalPosition({4, 2, 3});
  Frames(2);
  EXPECT_TRUE(component.GhostCreated());
  const engine::Ref<SceneObject> ghost = world.FindObject("Grab Snap GHOST: (Model 1)");
  ASSERT_TRUE(ghost);
  // The start (1, 2, 3) under a root scaled to 0.1 and raised by 0.8 is (0.1, 0.2 + 0.8, 0.3) in
  // the world.
  EXPECT_THAT(ghost->Position(), IsNear(Vec3(0.1, 1, 0.3)));
  component.ResetToGhost();
  component.StopGhosts();
  EXPECT_EQ(component.Owner().Position(), ghost->Position());
  EXPECT_FALSE(component.GhostCreated());
  editor->ComponentDeleted(1, true);
  Frames(2);
  EXPECT_FALSE(ghost);
}

TEST_F(ComponentTest, Groups) {
  for (int id = 1; id <= 3; ++id) Add(Record(id, fmt::format("{},0,0", 2 * id)));
  groups.GroupingComponent(1, 1);
  groups.GroupingComponent(2, 2);
  // The lowest unused index is offered: 0 while 1 and 2 are taken, 3 once 0 to 2 are, and 2 again
  // when its last member moves to group 1.
  EXPECT_EQ(groups.GetNextGroupIndex(), 0);
  groups.GroupingComponent(3, 0);
  EXPECT_EQ(groups.GetNextGroupIndex(), 3);
  groups.GroupingComponent(2, 1);
  EXPECT_EQ(groups.GetNextGroupIndex(), 2);
  // Boxes one metre wide at x = 2 and x = 4 span 1.5 to 4.5, so 3 by 2 by 4 together; the bounds
  // add 0.002 on each axis.
  EXPECT_THAT(groups.CalculateCollectiveBounds(1).Size(), IsNear(Vec3(3.002, 2.002, 4.002)));
  EXPECT_EQ(groups.GetMaterial(100)->MainColor(), groups.GetMaterial(100)->MainColor());
  EXPECT_NE(groups.GetMaterial(0)->MainColor(), groups.GetMaterial(1)->MainColor());

  const auto& member = *FindComponent(1)->Owner().Get<GroupedComponent>();
  EXPECT_FALSE(member.IsGroupingIndicatorVisible());
  groups.SetGroupingVisibility(true);
  groups.SetGroupingVisibility(1, false);
  EXPECT_TRUE(member.IsGroupingIndicatorVisible());

  FindComponent(2)->LinkedLayoutData()->Type = Type::Rigid;
  const PickedComponent picked = ComponentPicker::At(FindComponent(1)->Owner().FindChild("Frame/Mesh"));
  EXPECT_TRUE(picked.IsLocked);
  EXPECT_THAT(picked.Members(), ElementsAre(FindComponent(1), FindComponent(2)));
  editor->ComponentDeleted(2, true);
  Frames(1);
  EXPECT_EQ(groups.GetGroupedCollectionCount(1), 1);
}

TEST_F(ComponentTest, AnAlternativeMovesAndIsSavedAsItsOriginal) {
  ComponentInstance& component = AddStored(Record(1, "1,0,0"));
  ComponentInstance& shown = Swap(component, true);
  Present();
  EXPECT_THAT(shown.Owner().Position(), IsNear(Vec3(1, 0, 0)));
  EXPECT_FALSE(component.MeshNodeVM()->Owner().IsActive());

  MoveRecorder recorder(shown);
  shown.AssignInstanceId();
  shown.Owner().SetPosition({4, 0, 0});
  EXPECT_CALL(listener, ComponentTransform(1, IsNear(Vec3(4, 0, 0)), _));
  shown.UpdateTransform();
  recorder.Commit();
  const LayoutComponents saved = registry.GetUpdatedLayoutComponents();
  ASSERT_EQ(saved.size(), 1u);
  EXPECT_EQ(saved[0]->Position, "4,0,0");

  EXPECT_CALL(listener, ComponentTransform(1, IsNear(Vec3(1, 0, 0)), _));
  undo.Undo();
  Frames(2);
  EXPECT_THAT(shown.Owner().Position(), IsNear(Vec3(1, 0, 0)));

  // From here the link runs the other way: moving the original carries the shown model along by
  // the next frame.
  component.OriginalComponentModel()->ChangeActiveParentConstraint(false);
  component.Owner().SetPosition({0, 0, 6});
  Frames(1);
  EXPECT_THAT(shown.Owner().Position(), IsNear(Vec3(0, 0, 6)));
}

TEST_F(ComponentTest, AnAlternativeSharesLockGroupAndEnd) {
  // The counter is process-wide, so the test compares with the total from before. The original has
  // no tracker, so just the 10 triangles of the swapped model come on top.
  const int triangles = TriangleCountManager::Instance().TrianglesTotal();
  ComponentInstance& component = Add(Record(1, "1,0,0"));
  const engine::Ref<ComponentInstance> shown = &Swap(component, true);
  editor->ComponentLocked(1);
  EXPECT_TRUE(shown->LinkedLayoutData()->IsLocked());
  EXPECT_TRUE(shown->IsBoundingBoxShowing() && !component.IsBoundingBoxShowing());
  groups.GroupingComponent(1, 0);
  EXPECT_THAT(groups.GetGroupedComponentCollection(0), ElementsAre(shown.Get()));
  EXPECT_EQ(TriangleCountManager::Instance().TrianglesTotal(), triangles + 10);

  component.OriginalComponentModel()->ReturnToOriginalModel();
  EXPECT_THAT(groups.GetGroupedComponentCollection(0), ElementsAre(&component));
  EXPECT_EQ(TriangleCountManager::Instance().TrianglesTotal(), triangles);

  component.OriginalComponentModel()->EnableExistingAlternativeModel(0, true);
  editor->ComponentDeleted(1, true);
  Frames(2);
  EXPECT_FALSE(shown);
  EXPECT_EQ(groups.GetGroupedCollectionCount(0), 0);
  EXPECT_EQ(TriangleCountManager::Instance().TrianglesTotal(), triangles);
}

TEST_F(ComponentTest, LocksAndLimits) {
  ComponentInstance& component = Add(Record(1, "1,2,3"));
  TransformConstraints& constraints = *component.Constraints();
  EXPECT_FALSE(constraints.HasConstraint());
  // A minimum without a maximum doesn't count as a limit on X, so releasing Y further down leaves
  // no constraint.
  constraints.SetXAxisMinLimit(10);
  constraints.SetYAxisMaxLimit(90);
  EXPECT_TRUE(constraints.LimitRotationInY() && !constraints.LimitRotationInX());
  constraints.ConstrainYAxisRotation(false);
  EXPECT_FALSE(constraints.HasConstraint());

  constraints.ConstrainYAxisManipulation(true);
  constraints.UseLocalOriginalPositions = true;
  root->SetPosition({0, 10, 0});
  component.Owner().SetPosition({5, 5, 5});
  ConstraintRules::EnsureObjectIsWithinConstraints(component);
  // Y is held at the original local height of 2, and the root now stands at 10, which makes 12 in
  // the world; x and z keep their 5.
  EXPECT_EQ(component.Owner().Position(), Vec3(5, 12, 5));
}

TEST(ConstraintRulesTest, ClampedAngles) {
  // Each row is value, minimum, maximum and result. A minimum above the maximum is a range across
  // zero: 300 to 60 holds 20, while 200 goes to 300, which is 100 away, and not to 60, which is
  // 140 away. Distances wrap too, so 5 goes to 360 and not to 30.
  const float cases[][4] = {{-30, 10, 90, 90},   {-30, 0, 90, 0}, {5, 30, 360, 360},
                            {200, 300, 60, 300}, {7, 45, 45, 45}, {20, 300, 60, 20}};
  for (const auto& [value, min, max, clamped] : cases)
    EXPECT_EQ(ConstraintRules::GetClampedValue(value, min, max), clamped) << value << " in " << min << ".." << max;
}

TEST(ConstraintRulesTest, LimitsCountFromTheOriginalRotationAndLeaveOtherAxesFree) {
  const auto yaw = [](float degrees) { return engine::FromAngles({0, degrees, 0}); };
  TransformConstraints constraints({}, yaw(350), nullptr, {}, engine::kNoRotation);
  const auto clamp = [&](Quat q) { return engine::Normalized(ConstraintRules::ClampRotation(q, constraints)); };
  for (const Quat free : {yaw(10), Quat(0, 0, 1, 0), engine::FromAngles({20, 200, 70})})
    EXPECT_EQ(engine::AngleBetween(clamp(free), free), 0);
  // The limits count from the original 350: from 0 up to 90 gives 350 to 80. So 10 and 355 lie
  // inside, 100 and 180 go to 80, and 340 goes to 350.
  constraints.SetYAxisMaxLimit(90);
  for (const auto& [angle, clamped] : {std::pair{10.f, 10.f}, {355, 355}, {100, 80}, {180, 80}, {340, 350}})
    EXPECT_EQ(engine::AngleBetween(clamp(yaw(angle)), yaw(clamped)), 0) << angle;
}
