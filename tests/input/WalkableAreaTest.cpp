/*
 * Checks the surface a person can teleport to, which is built in the background from registered
 * model meshes. The fixture registers one slab; each test then picks a mode or changes the slab,
 * waits with FinishBuild and looks at the area object or its mesh. The area is expected to be
 * active only when a finished build has something to show and teleport mode wants it. The managers
 * are shared instances, so the order of registering, changing and waiting decides what a build
 * sees.
 */
#include "input/locomotion/NavigationManager.h"
#include "Walker.h"

using namespace brindlow;
using engine::SceneObject;
using engine::Vec3;

namespace {

class WalkableAreaTest : public WalkerTest {
 protected:
  // The slab is 0.3 high and centred at 0.15, so its top lies at y = 0.3. Its layer is changed
  // only after AddMeshes, so registering has to cope with a model that is still on the hidden
  // layer.
  WalkableAreaTest() {
    area = engine::Template::Get("ModelNavigation")->Make()->Child(0);
    model = &MakeSlab({0, 0.15f, 5}, {8, 0.3f, 8}, engine::kHiddenLayer);  // as a model is when it registers
    Areas().AddMeshes(model);
    model->SetLayer(engine::kCadModelLayer);
  }
  static NavigationManager& Areas() { return *NavigationManager::Instance; }
  void FinishBuild() {
    driver->WaitFor(
        "the build", [] { return !Areas().IsUpdating(); }, 120);
  }
  const engine::Mesh& Mesh() const { return *area->Get<engine::MeshRenderer>()->Mesh(); }

  SceneObject* area;
  engine::Ref<SceneObject> model;
};

TEST_F(WalkableAreaTest, IsBuiltForTeleportModeAndFollowsTheModel) {
  EXPECT_FALSE(Areas().IsUpdating());
  Choose(Mode::Teleport);
  FinishBuild();
  Touch(true);
  ClickStick();
  // The feet land on the built area, which is expected about 0.01 above the slab's top at 0.3.
  EXPECT_NEAR(Feet().y, 0.31f, 0.02f);

  Choose(Mode::Walk);
  EXPECT_FALSE(area->IsActive());
  Choose(Mode::Teleport);
  EXPECT_TRUE(area->IsActive()) << "unchanged, so it shows at once";

  for (float height : {1.15f, 2.15f}) {  // the second move comes during the build
    model->SetPosition({0, height, 5});
    Areas().ModifyMeshes(model, model);
    EXPECT_FALSE(area->IsActive());
    driver->RunFrames(1);
  }
  FinishBuild();
  EXPECT_TRUE(area->IsActive());
  // Only the last move may count: centre 2.15 plus half the height, 0.15, gives a top of 2.30, and
  // the area lies about 0.01 above it. A result from the first move would be near 1.31.
  EXPECT_NEAR(Mesh().LocalBounds().min.y, 2.31f, 0.02f);

  Navigation().SetNavigationBounds({{-2, 0, -20}, {2, 10, 20}});
  FinishBuild();
  // The slab reaches x = 4 but the bounds end at 2, so the area must be cut there, with a margin
  // of roughly 0.15.
  EXPECT_NEAR(Mesh().LocalBounds().max.x, 1.85f, 0.1f);
}

TEST_F(WalkableAreaTest, StaysHiddenWhenItIsNoLongerWantedAtTheEndOfABuild) {
  const std::function<void()> interruptions[] = {[] { Navigation().StopNavigation(); },
                                                 [] { Areas().SetCanAutoGenerate(false); }};
  Choose(Mode::Teleport);
  for (const auto& interrupt : interruptions) {
    Areas().RefreshMeshes();
    // Without a build under way the interruption would test nothing, hence the fatal check.
    ASSERT_TRUE(Areas().IsUpdating());
    interrupt();
    FinishBuild();
    EXPECT_FALSE(area->IsActive());
    Navigation().StartNavigation();
    Areas().SetCanAutoGenerate(true);
    FinishBuild();
    EXPECT_TRUE(area->IsActive());
  }
}

TEST_F(WalkableAreaTest, AModelUnloadedDuringTheBuildLeavesNothingBehind) {
  // A weak pointer watches the arrays without keeping them alive, so it expires only once the
  // build, too, has let go of them.
  const std::weak_ptr<const void> arrays = model->Get<engine::MeshRenderer>()->Mesh()->DataOwner();
  Choose(Mode::Teleport);
  Areas().RemoveMeshes(model, true);
  engine::World::Get().Destroy(model.Get());
  FinishBuild();
  EXPECT_FALSE(area->IsActive());
  EXPECT_TRUE(Mesh().Indices().empty());
  driver->WaitFor("the model's memory to be freed", [&] { return arrays.expired(); });
}

TEST_F(WalkableAreaTest, OnlyModelLayersCountAndAMoveRetriesARoot) {
  // The fixture has already registered the slab, so it is cleared first and added again on a layer
  // that must not count.
  Areas().ClearMeshes();
  model->SetLayer(engine::kDefaultLayer);
  Areas().AddMeshes(model);
  Choose(Mode::Teleport);
  FinishBuild();
  EXPECT_FALSE(area->IsActive());
  model->SetLayer(engine::kCadModelLayer);
  // The layer alone changed; passing the same model as old and new makes the manager look at it
  // again.
  Areas().ModifyMeshes(model, model);
  FinishBuild();
  EXPECT_TRUE(area->IsActive());
}

}  // namespace
