/*
 * Copies a part of the scene with ObjectDuplicator and checks what is taken over and what is left
 * out. The fixture builds a pump below a holder, and AddMesh hangs boxes on it whose layer decides
 * how they are treated. The members depend on their order: world comes first, then the holder,
 * then the pump that is created below it.
 */
#include "model/ObjectDuplicator.h"

#include <gmock/gmock.h>

#include "../engine/core/LoggedLines.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"

namespace brindlow {
namespace {

using namespace engine;

class ObjectDuplicatorTest : public testing::Test {
 protected:
  // Both objects are moved and turned and the pump is scaled, so a copy that skipped one of these
  // steps would land in the wrong place.
  ObjectDuplicatorTest() {
    holder->SetPose({1, 2, 3}, FromAngles({0, 90, 0}));
    pump->SetLocalPose({0, 0, 1}, FromAngles({30, 0, 0}));
    pump->SetLocalScale(Vec3(2));
  }
  SceneObject* AddMesh(const char* name, SceneObject* parent, int layer = kCadModelLayer) {
    SceneObject* object = world.Create(name, parent);
    object->SetLayer(layer);
    object->SetLocalPosition({1, 0, 0});
    auto* renderer = object->Add<MeshRenderer>();
    renderer->SetMesh(shapes::SharedBox());
    // Gives two materials on purpose: a copy is expected to carry just the first, or the ghost in
    // its stead.
    renderer->SetSharedMaterials({steel, Material::Opaque()});
    return object;
  }

  World world;
  SceneObject* holder = world.Create("Holder");
  SceneObject* pump = world.Create("Pump", holder);
  std::shared_ptr<Material> steel = Material::Opaque();
};

TEST_F(ObjectDuplicatorTest, CopiesTheMeshesOfTheModelAtTheirPlaces) {
  const SceneObject* housing = AddMesh("Housing", world.Create("Body", pump));
  AddMesh("Label", pump, kDefaultLayer);
  AddMesh("Spare", pump)->SetActive(false);

  const SceneObject* copy = ObjectDuplicator::DuplicateObject(*pump, false);
  EXPECT_EQ(copy->Name(), "Duplicate: Pump");
  EXPECT_EQ(copy->Parent(), holder);
  const SceneObject* copied = copy->FindChild("Body/Housing");
  EXPECT_TRUE(AreEqual(copied->Position(), housing->Position()));
  EXPECT_THAT(copied->Get<MeshRenderer>()->SharedMaterials(), testing::ElementsAre(steel));
  // An object outside the model layer is copied without its renderer, while the inactive Spare is
  // not copied at all.
  EXPECT_FALSE(copy->FindChild("Label")->Get<MeshRenderer>());
  EXPECT_FALSE(copy->FindChild("Spare"));
  EXPECT_FALSE(copy->GetBelow<Collider>());

  const auto ghost = Material::SeeThrough({});
  // The first copy is a sibling below the holder and not part of the pump, so it does not get into
  // this one.
  copied = ObjectDuplicator::DuplicateObject(*pump, true, ghost)->FindChild("Body/Housing");
  EXPECT_THAT(copied->Get<MeshRenderer>()->SharedMaterials(), testing::ElementsAre(ghost));
  EXPECT_EQ(copied->Get<MeshCollider>()->Mesh(), shapes::SharedBox());
}

TEST_F(ObjectDuplicatorTest, LeavesNothingBehindOfWhatLiesBelowAnotherLayer) {
  SceneObject* panel = AddMesh("Panel", pump, kUiLayer);
  // The knob is on the model layer, but its parent is not and so has no counterpart in the copy.
  // It must be reported and dropped.
  AddMesh("Knob", panel);
  const LoggedLines log;
  EXPECT_EQ(ObjectDuplicator::DuplicateObject(*pump, false)->ChildCount(), 0);
  EXPECT_THAT(log.lines, testing::ElementsAre("ObjectDuplicator cannot find parent 'Panel' for 'Knob'"));
  // A start object on another layer gives no copy at all.
  EXPECT_FALSE(ObjectDuplicator::DuplicateObject(*panel, false));
  // A half-made object without a parent would appear here as a further root.
  EXPECT_THAT(world.ActiveScene()->Roots(), testing::ElementsAre(holder));
}

}  // namespace
}  // namespace brindlow
