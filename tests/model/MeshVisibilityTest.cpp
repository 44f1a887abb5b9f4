/*
 * Hides and shows a mesh for various reasons and checks whether it is drawn and whether its
 * collider is on. Reasons add up on the mesh, and each must be taken back by itself. See-through
 * mode and Expose change what is drawn without taking any reason away.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "engine/scene/Copy.h"
#include "model/MeshVisibility.h"

namespace brindlow {
namespace {

using enum MeshVisibility::Reason;

class MeshVisibilityTest : public testing::Test {
 protected:
  MeshVisibilityTest() {
    renderer->SetMesh(engine::shapes::SharedBox());
    collider->SetMesh(engine::shapes::SharedBox());
  }
  // See-through mode is shared by all meshes and would carry over into the next test.
  ~MeshVisibilityTest() override { MeshVisibility::SetSeeThrough(false); }

  // "drawn", "met", both or nothing.
  static std::string StateOf(const engine::SceneObject& mesh) {
    // The space after "drawn" stays even when nothing follows it, so expected values need it too.
    return std::string(mesh.Get<engine::MeshRenderer>()->IsEnabled() ? "drawn " : "") +
           (mesh.Get<engine::MeshCollider>()->IsEnabled() ? "met" : "");
  }

  engine::World world;
  engine::SceneObject& mesh = *world.Create("Mesh");
  engine::MeshRenderer* renderer = mesh.Add<engine::MeshRenderer>();
  engine::MeshCollider* collider = mesh.Add<engine::MeshCollider>();
};

TEST_F(MeshVisibilityTest, EachReasonHoldsUntilItIsTakenBackInAnyOrder) {
  // What each reason leaves when it is the only one: some take away both drawing and collider,
  // others just one of them.
  const std::pair<MeshVisibility::Reason, std::string> alone[] = {
      {Person, ""},           {GuideStep, ""},      {Room, "met"},  {Scenery, "met"},
      {Animation, "drawn "}, {Carried, "drawn "}, {Unused, "met"}};
  for (const auto& [first, state] : alone) {
    // Both orders of each pair are tried, 42 in all for seven reasons.
    for (const auto& [second, otherState] : alone) {
      if (first == second) continue;
      SCOPED_TRACE(fmt::format("{} {}", static_cast<int>(first), static_cast<int>(second)));
      MeshVisibility::Hide(mesh, first);
      EXPECT_EQ(StateOf(mesh), state);
      MeshVisibility::Hide(mesh, second);
      // Hiding twice for one reason counts once, so a single Show takes it back.
      MeshVisibility::Hide(mesh, second);
      MeshVisibility::Show(mesh, first);
      EXPECT_EQ(StateOf(mesh), otherState);
      MeshVisibility::Show(mesh, second);
      EXPECT_EQ(StateOf(mesh), "drawn met");
      // Once the last reason is gone, the component that kept them is removed too.
      EXPECT_FALSE(mesh.Get<MeshVisibility>());
    }
  }
}

TEST_F(MeshVisibilityTest, WhatWasOffByItselfStaysOff) {
  // Show must bring back the state from before the hiding, not simply switch everything on.
  collider->SetEnabled(false);
  MeshVisibility::Hide(mesh, GuideStep);
  MeshVisibility::Show(mesh, GuideStep);
  EXPECT_EQ(StateOf(mesh), "drawn ");
}

TEST_F(MeshVisibilityTest, APictureShowsAHiddenMeshAsItIs) {
  const auto own = engine::Material::Opaque();
  renderer->SetSharedMaterials({own});
  MeshVisibility::SetSeeThrough(true);
  // In see-through mode this reason leaves the mesh drawn in another material, but its collider is
  // off. Room, added below, hides it completely even so.
  MeshVisibility::Hide(mesh, Person);
  EXPECT_EQ(StateOf(mesh), "drawn ");
  EXPECT_NE(renderer->SharedMaterial(), own);
  MeshVisibility::Hide(mesh, Room);
  EXPECT_EQ(StateOf(mesh), "");
  // Exposing all reasons draws the mesh in its own material, while the collider stays off.
  // Exposing none brings back the effect of both reasons, which were kept meanwhile.
  MeshVisibility::Expose(mesh, MeshVisibility::kAllReasons);
  EXPECT_EQ(StateOf(mesh), "drawn ");
  EXPECT_EQ(renderer->SharedMaterial(), own);
  MeshVisibility::Expose(mesh, 0);
  EXPECT_EQ(StateOf(mesh), "");
}

TEST_F(MeshVisibilityTest, TheCopyOfAHiddenMeshIsShown) {
  MeshVisibility::Hide(mesh, Person);
  // The reasons stay with the original: the copy starts out drawn and met, and hiding it later
  // doesn't touch the first mesh.
  engine::SceneObject& copy = *engine::Copy(mesh);
  EXPECT_EQ(StateOf(copy), "drawn met");
  MeshVisibility::Hide(copy, Animation);
  EXPECT_EQ(StateOf(copy), "drawn ");
  EXPECT_EQ(StateOf(mesh), "");
}

}  // namespace
}  // namespace brindlow
