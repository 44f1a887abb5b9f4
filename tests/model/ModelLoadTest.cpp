/*
 * Loads small sample models into a scene and checks the objects, meshes, materials and colliders
 * that come out, then the ways a load can fail, be cancelled or be repeated. A test alters a
 * samples::ModelDescription, hands it to Load and looks up the parts by path below the container.
 * The container and whatever the factory has kept carry over from one Load to the next, so tests
 * that compare two loads switch to a new container, and clear the factory where a fresh read is
 * wanted. Most expected numbers rest on the Cart sample: a frame with two bolts, an empty
 * sub-assembly and a plate with two meshes.
 */
#include <gmock/gmock.h>

#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "LoadedModel.h"

namespace brindlow {
namespace {

using engine::MeshRenderer;
using engine::Vec3;
using testing::HasSubstr;

class ModelLoadTest : public testing::Test, protected LoadedModel {
 protected:
  // A missing path is reported with its text but does not end the test, and the result is then
  // null. Callers that use the renderer at once therefore need a path that exists.
  MeshRenderer* Find(const char* path) {
    engine::SceneObject* object = container->FindChild(path);
    EXPECT_NE(object, nullptr) << path;
    return object ? object->Get<MeshRenderer>() : nullptr;
  }
};

TEST_F(ModelLoadTest, PlacesPartsAndSharesWhatTheyAreMadeOf) {
  const CreateModelResult result = Load(samples::Cart());
  ASSERT_TRUE(result.hasCompletedSuccessfully) << result.errorMessage;
  // The two bolts share one mesh, which counts once as defined and twice as placed. With the
  // plate's two meshes, of one triangle each like the bolt's, that gives 1 + 2 = 3 defined and 2 +
  // 2 = 4 instanced.
  EXPECT_EQ(result.trianglesDefined, 3);
  EXPECT_EQ(result.trianglesInstanced, 4);
  EXPECT_FLOAT_EQ(result.unitScale, 0.001f);
  // The diameter is the diagonal of the box around the whole model: for 2 by 3 by 2 it is the root
  // of 17, about 4.12.
  EXPECT_NEAR(result.modelDiameter, glm::length(Vec3(2, 3, 2)), 1e-5);

  MeshRenderer *bolt = Find("Cart/Frame/Bolt/MESH_Shank"), *other = Find("Cart/Frame/Bolt 2/MESH_Shank");
  // These compare identity, not content: equal but separate meshes or materials would fail here.
  EXPECT_EQ(bolt->Mesh(), other->Mesh());
  EXPECT_EQ(bolt->SharedMaterial(), other->SharedMaterial());
  EXPECT_EQ(bolt->SharedMaterial(), Find("Cart/Plate/MESH_Top")->SharedMaterial());
  EXPECT_TRUE(engine::AreEqual(other->Owner().Position() - bolt->Owner().Position(), Vec3(0, 0, 2)));
  EXPECT_EQ(container->FindChild("Cart/Nothing"), nullptr);
  EXPECT_NE(container->FindChild("Cart/Empty"), nullptr);

  engine::Bounds box;  // its middle is the container's place
  for (const auto* renderer : container->GetAllBelow<MeshRenderer>()) box.Grow(renderer->WorldBounds());
  EXPECT_TRUE(engine::AreEqual(box.Centre(), Vec3(0)));
  // The start is given in the bolt's space, the direction in the world's, which agrees as long as
  // the bolt is not turned. The second bolt lies 2 further along the same line, so the ray has to
  // meet this one first.
  const engine::Ray ray{bolt->Owner().ToWorld({0.2f, 0.2f, -5}), engine::kForward};
  const auto hit = engine::Physics::CastRay(ray, 100);
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->object, &bolt->Owner());
}

TEST_F(ModelLoadTest, MeasuresSubAssembliesByTheirParts) {
  samples::ModelDescription model = samples::Cart();
  // The turn swaps x and z and the scale doubles the result, so the frame's own size of (1, 1, 2)
  // becomes (2, 1, 1) and then (4, 2, 2) in the world. The mesh bounds below must stay free of
  // both.
  model.instances[0].rotation = glm::angleAxis(glm::radians(90.0f), engine::kUp);  // the frame
  model.instances[0].scale = Vec3(2);
  const CreateModelResult result = Load(model);
  std::map<std::string, BoundsData> bounds;
  for (const NodeBounds& node : result.nodeBounds) bounds[node.object->Name()] = node.bounds;
  // Has to come before the lookups, because operator[] adds an entry for a name that is missing.
  // The six are Cart, Frame, Bolt, Bolt 2, Empty and Plate.
  EXPECT_EQ(bounds.size(), 6u);  // also for the sub-assembly that holds nothing
  EXPECT_TRUE(engine::AreEqual(bounds["Frame"].meshBounds.Size(), Vec3(1, 1, 2)));
  EXPECT_TRUE(engine::AreEqual(bounds["Frame"].rendererBounds.Size(), Vec3(4, 2, 2)));
  // The bolt takes this scale from the frame above it.
  EXPECT_FLOAT_EQ(bounds["Bolt"].scale, 2);
  EXPECT_EQ(bounds["Empty"].rendererBounds.Size(), Vec3(0));
}

TEST_F(ModelLoadTest, DoubleSidedModelsAreSeenAndHitFromBehind) {
  // Must be set before Load, which builds both the triangles and the material by it.
  isDoubleSided = true;
  // Twice the 4 triangles of the one-sided cart.
  EXPECT_EQ(Load(samples::Cart()).trianglesInstanced, 8);
  MeshRenderer* bolt = Find("Cart/Frame/Bolt/MESH_Shank");
  EXPECT_EQ(bolt->SharedMaterial()->GetInt("_Cull"), 0);
  EXPECT_TRUE(bolt->Owner().Get<engine::MeshCollider>()->IsTwoSided());
}

TEST_F(ModelLoadTest, GeometryOfTheOnlyPartMayHaveAnotherName) {
  samples::ModelDescription model{"Part"};
  // The part is called Body while the model is called Part, and the object in the scene goes by
  // the model's name.
  model.parts = {{"Body", {samples::Triangle("Face")}, {}}};
  EXPECT_TRUE(Load(model).hasCompletedSuccessfully);
  EXPECT_NE(Find("Part/MESH_Face"), nullptr);
}

TEST_F(ModelLoadTest, ShowsLargePointSetsInTheirColours) {
  samples::ModelDescription model{"Scan"};
  model.parts = {{"Scan", {{"Points", ""}}, {}}};
  auto& points = model.parts[0].meshes[0];
  // 70,000 points are more than the 65,536 that 16-bit indices can tell apart, so the last index
  // below shows that wider ones are in use.
  for (int i = 0; i < 70'000; ++i) points.positions.emplace_back(i * 0.001f, i % 10, 0);
  // Needs the finished positions, as there must be one colour for each point.
  points.colours.assign(points.positions.size(), {1, 0, 0, 1});
  EXPECT_TRUE(Load(model).hasCompletedSuccessfully);
  const MeshRenderer* renderer = Find("Scan/MESH_Points");
  EXPECT_EQ(renderer->Mesh()->Indices().back(), 69'999u);
  EXPECT_EQ(renderer->Mesh()->Vertices().back().color, (engine::Color32{255, 0, 0, 255}));
  EXPECT_EQ(renderer->SharedMaterial(), ModelMaterials::Current().PointCloudMaterial);
  // Points have no surface to hit, so they get no collider.
  EXPECT_EQ(renderer->Owner().Get<engine::MeshCollider>(), nullptr);
}

// The height is fixed at 2; tests vary the width to get pictures whose sizes do or do not match.
std::vector<uint8_t> Picture(int width, engine::Color32 color) {
  return engine::Image(width, 2, color).EncodePng();
}

TEST_F(ModelLoadTest, MaterialsLookAsTheirRecordsSay) {
  samples::ModelDescription model = samples::Cart();
  model.materials[0].specular = Vec3(0.5f);
  model.materials[0].shininess = 0.75f;
  model.materials[0].emission = Vec3(0, 1, 0);
  auto& glass = model.materials[1];
  glass.specular = Vec3(0.5f);
  // The first two pictures are merged into one: the colour comes from Texture and the opacity from
  // the red channel of TextureAlpha, hence (10, 20, 30) with alpha 99 below. The three bytes of
  // the bump map are no picture, and they must cost the material that map without failing the
  // load.
  glass.maps = {{"Texture", "a.png", Picture(2, {10, 20, 30, 255})},
                {"TextureAlpha", "b.png", Picture(2, {99, 0, 0, 255})},
                {"BumpMap", "c.png", {1, 2, 3}}};
  ASSERT_TRUE(Load(model).hasCompletedSuccessfully);
  const auto steel = Find("Cart/Plate/MESH_Top")->SharedMaterial();
  EXPECT_EQ(steel->Name(), "Steel");
  EXPECT_EQ(steel->MainColor(), (engine::Color{0.5f, 0.6f, 0.7f, 1}));
  EXPECT_FLOAT_EQ(steel->GetFloat("_Metallic"), 0.5f);
  EXPECT_FLOAT_EQ(steel->GetFloat("_Smoothness"), 0.75f);
  EXPECT_EQ(steel->GetColor("_EmissionColor"), (engine::Color{0, 1, 0, 1}));
  // Steel has no transparency, so it keeps the place of the opaque template in the drawing order,
  // while the cover takes that of the transparent one.
  EXPECT_EQ(steel->RenderOrder(), ModelMaterials::Current().OpaqueMaterial->RenderOrder());
  const auto seeThrough = Find("Cart/Plate/MESH_Cover")->SharedMaterial();
  EXPECT_EQ(seeThrough->RenderOrder(), ModelMaterials::Current().TransparentMaterial->RenderOrder());
  EXPECT_FLOAT_EQ(seeThrough->MainColor().a, 0.4f);
  EXPECT_EQ(seeThrough->GetFloat("_Metallic"), 0);  // pictures show no shine of their own
  EXPECT_EQ(seeThrough->MainTexture()->Picture().At(0, 0), (engine::Color32{10, 20, 30, 99}));
  EXPECT_EQ(seeThrough->GetTexture("_BumpMap"), nullptr);  // damaged

  // A picture of another size gives no opacity; without any materials all parts look alike.
  glass.maps[1].bytes = Picture(4, {99, 0, 0, 255});
  // The factory keeps what it has read, so it is emptied before the changed model is loaded. The
  // new container makes Find look at the second cart and not at the first.
  factory.Clear();
  container = world.Create("Second");
  ASSERT_TRUE(Load(model).hasCompletedSuccessfully);
  EXPECT_EQ(Find("Cart/Plate/MESH_Cover")->SharedMaterial()->MainTexture()->Picture().At(0, 0).a, 255);
  // This also ends the life of the material that glass refers to, so glass must not be used from
  // here on.
  model.materials.clear();
  factory.Clear();
  container = world.Create("Third");
  ASSERT_TRUE(Load(model).hasCompletedSuccessfully);
  EXPECT_EQ(Find("Cart/Plate/MESH_Cover")->SharedMaterial()->Name(), BuildModelResult::FALLBACK_MATERIAL);
}

TEST_F(ModelLoadTest, FailuresAreToldLeaveNothingAndAreNotRemembered) {
  // Pairs a change that spoils a good cart with the start of the message it must lead to. The
  // first words tell whether reading or building gave up.
  struct Case {
    const char* error;
    std::function<void(samples::ModelDescription&)> damage;
  };
  // Index 7 points past the three corners of the mesh. Taking out one material is an error because
  // others remain, whereas a model with no materials at all gets the fallback.
  const Case cases[] = {
      {"Load failed (The mesh 'Shank' has an index", [](auto& m) { m.parts[2].meshes[0].indices[0] = 7; }},
      {"Load failed (assembly not valid)", [](auto& m) { m.root = ""; }},
      {"Build failed (The model file has no material 'Steel'", [](auto& m) { m.materials.erase(m.materials.begin()); }},
      {"Build failed (The model 'Plates' has two meshes", [](auto& m) { m.parts[4].meshes[1].name = "Top"; }},
      {"Build failed (Failed to build assembly - ", [](auto& m) { m.parts[0].children.push_back("Gone"); }},
      {"Build failed (No geometry was found for Cart",
       [](auto& m) {
         // Three equal points give triangles without area, so nothing is left that could be shown.
         for (auto& part : m.parts)
           for (auto& mesh : part.meshes) mesh.positions.assign(3, Vec3(1));
       }},
  };
  for (const Case& fault : cases) {
    // A fresh cart for each case keeps the damage from adding up.
    samples::ModelDescription model = samples::Cart();
    fault.damage(model);
    const CreateModelResult result = Load(model);
    EXPECT_FALSE(result.hasCompletedSuccessfully);
    EXPECT_THAT(result.errorMessage, HasSubstr(fault.error));
    // The container is shared by the cases, so remains of one failure would show up here in the
    // later ones too.
    EXPECT_EQ(container->ChildCount(), 0) << fault.error;
  }
  // The same factory must still load a sound cart after the failures.
  EXPECT_TRUE(Load(samples::Cart()).hasCompletedSuccessfully);
}

TEST_F(ModelLoadTest, CanBeCancelledInEachStageAndBegunAgain) {
  for (const auto stage :
       {EProgressStage::Loading, EProgressStage::Building, EProgressStage::Creating, EProgressStage::Rendering}) {
    // A stop cannot be taken back, so each stage needs its own source.
    std::stop_source cancel;
    // Asks for the stop from within the progress report, which places it inside the wanted stage.
    // Further reports of that stage ask again, which has no effect.
    const auto stopThere = [&](EProgressStage now, int) {
      if (now == stage) cancel.request_stop();
    };
    const CreateModelResult result = Load(samples::Cart(), cancel.get_token(), stopThere);
    EXPECT_FALSE(result.hasCompletedSuccessfully) << engine::EnumText(stage);
    // The first letter is left out so that the word matches at the start of a sentence and within
    // one.
    EXPECT_THAT(result.errorMessage, HasSubstr("ancelled"));
    EXPECT_EQ(container->ChildCount(), 0);
  }
  EXPECT_TRUE(LoadAgain().hasCompletedSuccessfully);
}

TEST_F(ModelLoadTest, ReadsAFileOnceUntilItIsCleared) {
  ASSERT_TRUE(Load(samples::Cart()).hasCompletedSuccessfully);
  const auto mesh = Find("Cart/Plate/MESH_Top")->Mesh();
  // A set drops repeated reports and sorts the stages, so the check below does not depend on how
  // often progress is told.
  std::set<EProgressStage> stages;
  container = world.Create("Second");
  LoadAgain({}, [&](EProgressStage stage, int) { stages.insert(stage); });
  // Loading and Building are missing: the second run creates objects from what the first one read.
  EXPECT_THAT(stages, testing::ElementsAre(EProgressStage::Creating, EProgressStage::Rendering));
  EXPECT_EQ(Find("Cart/Plate/MESH_Top")->Mesh(), mesh);
  factory.Clear();
  container = world.Create("Third");
  LoadAgain();
  EXPECT_NE(Find("Cart/Plate/MESH_Top")->Mesh(), mesh);
}

}  // namespace
}  // namespace brindlow
