/*
 * Checks which parts of a model are drawn as meshes, as boxes or not at all, depending on how far
 * the viewer stands from them. Each test fills a model under one root, has the transition manager
 * lay a grid of cells over it, waits until the cells are built, and then moves the viewer or a
 * part. What is drawn comes back as a string with one letter per part, in the order in which the
 * parts were added. The manager and the experience state are singletons shared by the fixture and
 * the tests.
 */
#include <gtest/gtest.h>

#include "../support/StartProgram.h"
#include "engine/core/World.h"
#include "engine/driver/Driver.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "engine/scene/Copy.h"
#include "engine/scene/Template.h"
#include "manipulation/box/RoomTransitionPause.h"
#include "model/MeshVisibility.h"
#include "model/tree/MeshNodeViewModel.h"
#include "scenes/transition/AllPartsNear.h"
#include "scenes/transition/QuadTree.h"
#include "scenes/transition/QuadTreeBoxContainer.h"
#include "scenes/transition/QuadTreeItem.h"
#include "scenes/transition/QuadTreeManager.h"
#include "scenes/transition/TransitionManager.h"
#include "shell/ExperienceState.h"

using namespace brindlow;
using namespace engine;

namespace {

// A row of eight parts along x, 4 m apart, each in a cell of its own. The spheres reach 3 and 9 m.
class RoomTransitionTest : public testing::Test {
 protected:
  RoomTransitionTest() {
    Template::Get("PlayerPlace")->Make();
    Template::Get("RoomTransition")->Make();
    driver.RunFrames(3);
    TransitionManager::Instance->UpdateSpheres(3, 9);
    root->Add<MeshNodeViewModel>();
    for (int i = 0; i < 8; ++i) AddPart({PlaceOf(i), 1, 1}, Vec3(0.5f));
  }
  // The experience state is a singleton, so a layout opened by one test is closed here before the
  // next one begins.
  ~RoomTransitionTest() override { ExperienceState::Instance().SetIsLayoutOpen(false); }

  static float PlaceOf(int part) { return -14 + 4.0f * static_cast<float>(part); }

  void AddPart(Vec3 position, Vec3 size) {
    SceneObject* node = World::Get().Create("Part", root);
    node->Add<MeshNodeViewModel>();
    node->SetLocalPosition(position);
    SceneObject* mesh = World::Get().Create("Mesh", node);
    mesh->SetLocalScale(size);
    mesh->SetLayer(kCadModelLayer);
    meshes.push_back(mesh->Add<MeshRenderer>());
    meshes.back()->Show(shapes::SharedBox(), Material::Opaque());
    mesh->Add<MeshCollider>()->SetMesh(shapes::SharedBox());
  }

  // The bounds have no height or depth, so their diagonal equals the length, which is what the
  // cell size is tested against. Nothing may be read before the wait ends, because the cells are
  // built over several frames.
  void Build(SceneObject& model, float length = 30, bool isBaseScenery = false) {
    TransitionManager::Instance->Initialise(Bounds::Around(Vec3(0), {length, 0, 0}), model, isBaseScenery);
    driver.WaitFor(
        "the cells", [&] { return !model.Get<QuadTreeManager>()->IsBuilding(); }, 60);
  }

  // A letter for each part: M for its mesh, b for its box, ! for both, . for nothing.
  std::string SeenFrom(int part) {
    driver.StandAt({PlaceOf(part), 0, 1});
    driver.RunFrames(3);
    return Seen();
  }
  // The two flags form an index into ".Mb!": a mesh that is off (0) with its box shown (2) gives
  // 2, which is b. The container is dereferenced unchecked, so each mesh needs one among its
  // parents, and Build has to come first.
  std::string Seen() const {
    std::string seen;
    for (const MeshRenderer* mesh : meshes)
      seen += ".Mb!"[mesh->IsEnabled() + 2 * mesh->Owner().GetInParents<QuadTreeBoxContainer>()->IsProxyShown()];
    return seen;
  }

  // Members are made in this order: the program has to run before the driver is taken from it and
  // the root is created in its world.
  std::unique_ptr<Application> application = StartProgram({.fixedStep = 1.0 / 60});
  Driver& driver = application->GetDriver();
  SceneObject* root = World::Get().Create("Model");
  std::vector<MeshRenderer*> meshes;
};

TEST_F(RoomTransitionTest, NearPartsAreMeshesFurtherOnesBoxesAndTheRestIsGone) {
  AddPart({0, 1, 1}, {5, 0.2f, 0.2f});  // a pipe through several cells
  Build(*root);
  // Parts stand 4 m apart, so 2.5 takes in the viewer's own part and 9.5 those at 4 and 8 m, but
  // not the one at 12 m.
  TransitionManager::Instance->UpdateSpheres(2.5f, 9.5f);
  EXPECT_EQ(SeenFrom(0), "Mbb......");
  EXPECT_EQ(SeenFrom(1), "bMbb....b");
  EXPECT_EQ(SeenFrom(4), "..bbMbb.M");
  EXPECT_EQ(SeenFrom(7), ".....bbM.");
  EXPECT_EQ(SeenFrom(3), ".bbMbb..M");

  // From part 3, part 5 is 8 m away and would be a box. Hidden by the user, it shows neither form,
  // not even while all parts count as near.
  MeshVisibility::Hide(meshes[5]->Owner(), MeshVisibility::Person);
  {
    const AllPartsNear forThePlan;
    EXPECT_EQ(Seen(), "MMMMM.MMM");
  }
  EXPECT_EQ(Seen(), ".bbMb...M");
  MeshVisibility::Show(meshes[5]->Owner(), MeshVisibility::Person);
  EXPECT_EQ(Seen(), ".bbMbb..M");

  TransitionManager::Instance->DisableQuadTrees();
  EXPECT_EQ(SeenFrom(0), "MMMMMMMMM");
  TransitionManager::Instance->EnableQuadTrees();
  EXPECT_EQ(SeenFrom(0), "Mbb......");
  TransitionManager::Instance->UpdateSpheres(5000, 5000);
  EXPECT_EQ(SeenFrom(0), "MMMMMMMMM");
}

// RendererDisabled tells what the cells have switched off, not what the user has: close to the
// hidden part it is false, though nothing is drawn.
TEST_F(RoomTransitionTest, APartThatTheUserHasHiddenStaysHidden) {
  Build(*root);
  SeenFrom(0);
  const auto& item = *meshes[7]->Owner().Get<QuadTreeItem>();
  EXPECT_TRUE(item.RendererDisabled());
  MeshVisibility::Hide(meshes[7]->Owner(), MeshVisibility::Person);
  EXPECT_EQ(SeenFrom(7)[7], '.');
  EXPECT_FALSE(item.RendererDisabled());
}

TEST_F(RoomTransitionTest, WhatIsCarriedIsShownAndThenBelongsToTheCellsThatItTouches) {
  // It runs from x = -13 to 13. From -14 its near end is 1 m away and its centre 14 m, so it must
  // count by the cells it touches, not by its centre.
  AddPart({0, 0, 1}, {26, 0.1f, 0.1f});  // a floor
  Build(*root);
  TransitionManager::Instance->UpdateSpheres(2.5f, 9.5f);
  RoomTransitionPause pause;
  // Frames and updates of the pause alternate, both while something is carried and after End, so
  // that the cells can take the object back.
  const auto seenAfterFrames = [&] {
    for (int frame = 0; frame < 10; ++frame) {
      pause.Update();
      driver.RunFrames(1);
    }
    return Seen();
  };
  const auto carry = [&](SceneObject& object, const std::function<void()>& move) {
    pause.Begin(object);
    pause.Update();
    move();
    const std::string whileCarried = seenAfterFrames();
    pause.End();
    return whileCarried;
  };
  SeenFrom(0);
  SceneObject& floor = *meshes[8]->Owner().Parent();
  for (const float way : {2, -2}) {
    EXPECT_EQ(carry(floor, [&] { floor.SetPosition(floor.Position() + Vec3(way, 0, 0)); }), "Mbb.....M");
    EXPECT_EQ(seenAfterFrames(), "Mbb.....M");
  }
  floor.SetPosition(floor.Position() + Vec3(2, 0, 0));  // as an undo does
  EXPECT_EQ(SeenFrom(0), "Mbb.....M");

  // Carrying the root shows all parts as meshes. Part 7 is set down 2 m above part 0 and stays a
  // mesh there, while the parts between are boxes or gone again.
  EXPECT_EQ(carry(*root, [&] { meshes[7]->Owner().Parent()->SetPosition({PlaceOf(0), 2, 1}); }), "MMMMMMMMM");
  EXPECT_EQ(seenAfterFrames(), "Mbb....MM");
}

// The original is 8 m away, with its mesh off and its box on. The copy must not inherit that
// state.
TEST_F(RoomTransitionTest, TheCopyOfAPartThatIsABoxShowsItsMesh) {
  Build(*root);
  ASSERT_EQ(SeenFrom(0)[2], 'b');
  const SceneObject* copy = Copy(*meshes[2]->Owner().Parent());
  EXPECT_TRUE(copy->FindChild("Mesh")->Get<MeshRenderer>()->IsEnabled());
  EXPECT_FALSE(copy->Get<QuadTreeBoxContainer>()->IsProxyShown());
}

// The bounds lie around the origin while the model is 60 m off. Eight dots mean that each mesh was
// found by the cells and switched off, including the one directly under the root.
TEST_F(RoomTransitionTest, AModelAwayFromTheOriginIsCoveredWithAllItsMeshes) {
  root->SetPosition({0, 0, 60});
  meshes[3]->Owner().SetParent(root);  // a mesh of the assembly itself
  Build(*root);
  EXPECT_EQ(SeenFrom(0), "........");
}

// The extra part floats at a height of 20 m and must keep its mesh. The first three letters are
// cut off, so the parts near the viewer are not judged here.
TEST_F(RoomTransitionTest, InALayoutAPartOutsideTheGridIsNotLost) {
  ExperienceState::Instance().SetIsLayoutOpen(true);
  AddPart({0, 20, 0}, Vec3(1));
  Build(*root, 30, true);
  EXPECT_EQ(SeenFrom(0).substr(3), ".....M");
}

TEST_F(RoomTransitionTest, CellsGrowWithTheModelAndAreLimited) {
  // The number per side is the diagonal divided by the cell, rounded up: 31 / 2 gives 16, so 256
  // cells. A model without extent gets none.
  const struct {
    float diagonal, cell;
    size_t perSide;
  } cases[] = {{30, 2, 15}, {31, 2, 16}, {50, 2, 25}, {120, 5, 24}, {150, 10, 15}, {20'000, 200, 100}, {0, 2, 0}};
  for (const auto& [diagonal, cell, perSide] : cases) {
    SceneObject* model = World::Get().Create("Other");
    Build(*model, diagonal);
    // Building again must replace the first cells; if they were kept, the count would double.
    Build(*model, diagonal);
    EXPECT_EQ(model->Get<QuadTreeManager>()->QuadTreeWidth(), cell);
    EXPECT_EQ(model->GetAllBelow<QuadTree>().size(), perSide * perSide) << diagonal;
    World::Get().DestroyNow(model);
  }
}

}  // namespace
