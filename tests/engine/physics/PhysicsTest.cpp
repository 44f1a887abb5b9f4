/*
 * Checks ray casts, overlaps, closest points and trigger events against distances worked out by
 * hand or by a plain search through all triangles. The fixtures build a fresh world for each test,
 * and queries go through Physics without naming that world. Queries must reflect a change at once,
 * with no frame in between, whereas enter and exit events come only when a frame runs. That is why
 * the trigger tests move something, call Frame() and compare the events it returns. Several tests
 * repeat a query after a short sleep, so that it is answered both before and after search trees
 * had time to be built.
 */
#include <fstream>

#include <gmock/gmock.h>

#include "../../support/TempFolder.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/SightRay.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Scenes.h"
#include "Scenery.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

MATCHER_P(Near, expected, "") {
  return glm::distance(Vec3(arg), Vec3(expected)) < 1e-3f;
}

class PhysicsTest : public testing::Test {
 protected:
  template <class T>
  T* Make(Vec3 position = Vec3(0), SceneObject* parent = nullptr) {
    SceneObject* object = world.Create("object", parent);
    object->SetPosition(position);
    return object->Add<T>();
  }
  // The mesh fills -1 to 1 on each axis around the position, so a part at x = 5 starts at x = 4.
  MeshCollider* MakeMesh(Vec3 position = Vec3(0)) {
    auto* collider = Make<MeshCollider>(position);
    collider->SetMesh(BoxMesh());
    return collider;
  }
  // Gives the nearest collider within 100 units, or null if the ray meets none.
  static Collider* HitBy(Vec3 origin, Vec3 direction, LayerMask layers = {}) {
    auto hit = Physics::CastRay({origin, direction}, 100, layers);
    return hit ? hit->collider.Get() : nullptr;
  }
  World world;
};

// Every collider fills the space from -1 to 1 before its owner is turned and stretched.
TEST_F(PhysicsTest, RaysHitEachKindOfCollider) {
  auto* sphere = Make<SphereCollider>();
  sphere->SetRadius(1);
  auto* capsule = Make<CapsuleCollider>();
  capsule->SetRadius(0.5f);
  auto* box = Make<BoxCollider>();
  box->SetSize(Vec3(2));
  auto* mesh = MakeMesh();
  struct Case {
    const char* name;
    Collider* collider;
    Vec3 scale, angles, origin, direction;
    // 0 stands for a ray that must miss.
    float distance;
    Vec3 normal;
  };
  const Vec3 one(1), none(0), down(0, -1, 0);
  // Sine and cosine of 45 degrees, about 0.707. On a sphere of radius 1 it is both the x and the y
  // of the point halfway up the flank.
  const float slope = std::sqrt(0.5f);
  // A sphere takes the largest scale, so {1, 3, 1} gives radius 3 and a ray from x = 5 travels 2.
  // At the shoulder the ray is 0.64 from the capsule's axis, outside its radius of 0.5 though
  // inside its bounding box. A box turned by 45 degrees has its edge at height 1.414, and half a
  // unit to the side its surface is at 0.914, which is 4.086 below the ray's start.
  for (const Case& c : std::initializer_list<Case>{
           {"sphere", sphere, one, none, {0, 5, 0}, down, 4, kUp},
           {"sphere at its flank", sphere, one, none, {slope, 5, 0}, down, 5 - slope, {slope, slope, 0}},
           {"sphere keeps round", sphere, {1, 3, 1}, none, {5, 0, 0}, -kRight, 2, kRight},
           {"sphere from within", sphere, one, none, {0, 0.5f, 0}, down, 0, none},
           {"capsule's end", capsule, one, none, {0, 5, 0}, down, 4, kUp},
           {"capsule's side", capsule, one, none, {5, 0.2f, 0}, -kRight, 4.5f, kRight},
           {"capsule's axis is turned", capsule, one, {0, 0, 90}, {5, 0, 0}, -kRight, 4, kRight},
           {"capsule is missed at its shoulder", capsule, one, none, {0.45f, 5, 0.45f}, down, 0, none},
           {"capsule stretched", capsule, {1, 2, 1}, none, {0, 5, 0}, down, 3, kUp},
           {"box", box, {1, 2, 1}, none, {0.9f, 5, 0.9f}, down, 3, kUp},
           {"box turned", box, one, {45, 0, 0}, {0, 5, 0.5f}, down, 5 - std::sqrt(2.f) + 0.5f, {0, slope, slope}},
           {"box from within", box, one, none, none, down, 0, none},
           {"box behind", box, one, none, {0, 5, 0}, kUp, 0, none},
           {"mesh", mesh, {1, 2, 1}, none, {0.9f, 5, 0.9f}, down, 3, kUp},
           {"mesh turned", mesh, one, {45, 0, 0}, {0, 5, 0.5f}, down, 5 - std::sqrt(2.f) + 0.5f, {0, slope, slope}},
           {"mesh mirrored", mesh, {-1, 2, 1}, none, {0.9f, 5, 0.9f}, down, 3, kUp},
           {"mesh from behind its faces", mesh, one, none, none, down, 0, none},
       }) {
    SCOPED_TRACE(c.name);
    // Only the collider under test stays on, as all four share the same place at first.
    for (Collider* other : std::initializer_list<Collider*>{sphere, capsule, box, mesh})
      other->SetEnabled(other == c.collider);
    SceneObject& owner = c.collider->Owner();
    // Scale and angles are set in every case, because the owners keep those of the case before.
    // The place far from the origin shows up a mix of local and world coordinates.
    owner.SetLocalScale(c.scale);
    owner.SetLocalAngles(c.angles);
    owner.SetPosition({100, 50, -30});
    auto hit = Physics::CastRay({owner.Position() + c.origin, c.direction}, 100);
    ASSERT_EQ(hit.has_value(), c.distance > 0);
    // The collider's own cast must agree with the one through the whole world.
    EXPECT_EQ(c.collider->CastRay({owner.Position() + c.origin, c.direction}, 100).has_value(), hit.has_value());
    if (!hit) continue;
    EXPECT_NEAR(hit->distance, c.distance, 1e-3f);
    EXPECT_THAT(hit->normal, Near(c.normal));
    EXPECT_EQ(hit->collider, c.collider);
    // A ray that ends a centimetre before the surface must not hit.
    EXPECT_FALSE(Physics::CastRay({owner.Position() + c.origin, c.direction}, c.distance - 0.01f));
  }
}

// A box from -1 to 1 with a wall at 5 behind it, seen along x while a plane, a box or a sphere removes what is not
// within.
TEST_F(PhysicsTest, SightPassesWhatIsCutAwayAndMeetsTheInside) {
  MeshCollider* part = MakeMesh();
  MakeMesh({6, 0, 0});
  auto material = std::make_shared<Material>("Unlit");
  part->Owner().Add<MeshRenderer>()->SetSharedMaterial(material);
  // Gives 0 when nothing is seen. The ray starts at x = -5, so a distance of 4 means x = -1, the
  // near face of the box.
  const auto distance = [] {
    const auto hit = CastSightRay({{-5, 0.1f, 0.2f}, {1, 0, 0}}, 100);
    return hit ? hit->distance : 0;
  };
  ShaderGlobals::SetVector("_SectionPoint", Vec4(0));
  ShaderGlobals::SetVector("_SectionPlane", Vec4(-1, 0, 0, 0));  // removes x < 0
  ShaderGlobals::EnableKeyword("CLIP_PLANE");
  EXPECT_FLOAT_EQ(distance(), 4) << "its material isn't cut";
  material->SetInt("_PerformSectioning", 1);
  // The ray enters the box where it is cut open, at x = 0, and meets the far face at x = 1 from
  // behind, 6 away.
  EXPECT_FLOAT_EQ(distance(), 6) << "the far side, from within";
  EXPECT_FLOAT_EQ(Physics::CastRay({{-5, 0, 0}, {1, 0, 0}}, 100)->distance, 4) << "things fall as before";
  // Now all of x < 3 is removed and the box with it, so the ray goes on to the wall at x = 5.
  ShaderGlobals::SetVector("_SectionPoint", Vec4(3, 0, 0, 0));
  EXPECT_FLOAT_EQ(distance(), 10) << "the wall";
  ShaderGlobals::DisableKeyword("CLIP_PLANE");
  // A sphere of radius 0.5 around the far face: the near face lies outside and is removed, while
  // the far face is met 0.22 from the centre and stays.
  ShaderGlobals::SetVector("_SectionPoint", Vec4(1, 0, 0, 0));
  ShaderGlobals::SetFloat("_Radius", 0.5f);
  ShaderGlobals::EnableKeyword("CLIP_SPHERE");
  EXPECT_FLOAT_EQ(distance(), 6);
  // The keywords are global and don't go with the test's world, so both have to be off again at
  // the end.
  ShaderGlobals::DisableKeyword("CLIP_SPHERE");
  EXPECT_FLOAT_EQ(distance(), 4);
}

TEST_F(PhysicsTest, TheTriangleOfAMeshIsNamed) {
  std::vector<Vertex> vertices(6);
  const Vec3 corners[] = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {5, 0, 0}, {5, 1, 0}, {6, 0, 0}};
  for (int i = 0; i < 6; ++i) vertices[i].position = corners[i];
  auto* collider = Make<MeshCollider>();
  collider->SetMesh(std::make_shared<Mesh>("two", MeshData::Take(vertices, {0, 1, 2, 3, 4, 5})));
  // Passes x = 5.2, over the second triangle only, whose index is 1.
  auto hit = Physics::CastRay({{5.2f, 0.2f, -3}, kForward}, 10);
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->triangle, 1);
  EXPECT_THAT(hit->normal, Near(-kForward));

  // Swapping two corners reverses the winding and so the side a triangle can be hit from.
  std::swap(vertices[1], vertices[2]);  // the first now looks away
  collider->Mesh()->SetData(MeshData::Take(vertices, {0, 1, 2, 3, 4, 5}));
  EXPECT_FALSE(HitBy({0.2f, 0.2f, -3}, kForward));
  EXPECT_TRUE(HitBy({0.2f, 0.2f, 3}, -kForward));
  collider->SetTwoSided(true);
  hit = Physics::CastRay({{0.2f, 0.2f, -3}, kForward}, 10);
  ASSERT_TRUE(hit);
  // A two-sided face gives the normal that looks towards the ray, even when it is hit from behind.
  EXPECT_THAT(hit->normal, Near(-kForward));
  // New data for the same mesh object must reach the collider: the old place is empty and the new
  // one, 50 higher, is hit.
  for (Vertex& vertex : vertices) vertex.position.y += 50;
  collider->Mesh()->SetData(MeshData::Take(vertices, {0, 1, 2, 3, 4, 5}));
  EXPECT_FALSE(HitBy({5.2f, 0.2f, -3}, kForward));
  EXPECT_TRUE(HitBy({5.2f, 50.2f, -3}, kForward));
}

TEST_F(PhysicsTest, ChangesCountInTheSameFrame) {
  SceneObject* root = world.Create("root");
  auto* near = Make<BoxCollider>({0, 0, 5}, root);
  auto* far = Make<BoxCollider>({0, 0, 8});
  // Runs along z at height 0. It meets near if that is in the way, and otherwise far behind it.
  auto hit = [] { return HitBy(Vec3(0), kForward, LayerMask::Of(0, 2, 9)); };
  EXPECT_EQ(hit(), near);
  root->SetPosition({0, 5, 0});
  EXPECT_EQ(hit(), far);
  // At height 0.9 the default box ends above the ray. With size 2 it reaches down to -0.1 and is
  // hit.
  root->SetPosition({0, 0.9f, 0});
  EXPECT_EQ(hit(), far);
  near->SetSize(Vec3(2));
  EXPECT_EQ(hit(), near);
  near->SetEnabled(false);
  EXPECT_EQ(hit(), far);
  near->SetEnabled(true);
  root->SetActive(false);
  EXPECT_EQ(hit(), far);
  // Moved while inactive; it must be found at the new place once it is active again.
  root->SetPosition({0, 0, 1});
  root->SetActive(true);
  EXPECT_EQ(hit(), near);
  // Both layers are outside the ray's mask of 0, 2 and 9.
  for (int layer : {3, kIgnoreRaycastLayer}) {
    near->Owner().SetLayer(layer);
    EXPECT_EQ(hit(), far);
  }
  near->Owner().SetLayer(kCadModelLayer);
  EXPECT_EQ(hit(), near);
  near->SetIsTrigger(true);
  EXPECT_EQ(hit(), far);
  near->SetIsTrigger(false);
  world.DestroyNow(near);
  EXPECT_EQ(hit(), far);
  // A collider without a valid position must drop out of the results instead of spoiling the
  // query.
  far->Owner().SetPosition(Vec3(NAN));
  EXPECT_EQ(hit(), nullptr);
}

// Against every triangle in turn: with and without trees, after parts and the whole have moved.
TEST_F(PhysicsTest, FindsTheSameAsLookingAtEveryTriangle) {
  SceneObject* root = world.Create("root");
  const std::shared_ptr<Mesh> mesh = BoxMesh(4);
  std::vector<MeshCollider*> parts = Scatter(root, 600, mesh, 1);
  std::mt19937 random(3);
  auto check = [&] {
    int hits = 0;
    for (int i = 0; i < 60; ++i) {
      const Ray ray{root->Position() + RandomVector(random, 15), glm::normalize(RandomVector(random, 1))};
      // Starts at the range of the ray, so triangles farther than 30 never count.
      double nearest = 30;
      Collider* expected = nullptr;
      for (MeshCollider* part : parts) {
        if (!part || !part->IsActiveAndEnabled()) continue;
        const glm::dmat4 toWorld(part->Owner().LocalToWorld());
        for (size_t k = 0; k < mesh->Indices().size(); k += 3) {
          glm::dvec3 c[3];
          for (int n = 0; n < 3; ++n) c[n] = toWorld * glm::dvec4(mesh->Vertices()[mesh->Indices()[k + n]].position, 1);
          // A mirrored transform reverses the winding, so the normal is turned back to point
          // outwards.
          const glm::dvec3 normal = glm::cross(c[1] - c[0], c[2] - c[0]) * (glm::determinant(toWorld) < 0 ? -1. : 1.);
          const double against = glm::dot(glm::dvec3(ray.direction), normal);
          // The ray runs along the face or comes from behind it, and these meshes are hit from the
          // front only.
          if (against >= 0) continue;
          // Distance along the ray to the triangle's plane; against is below 0 here and so never a
          // zero divisor.
          const double distance = glm::dot(c[0] - glm::dvec3(ray.origin), normal) / against;
          const glm::dvec3 point = glm::dvec3(ray.origin) + glm::dvec3(ray.direction) * distance;
          bool inside = distance >= 0 && distance < nearest;
          // The point must be on the inner side of all three edges. The normal without the
          // mirroring is used, as the edges follow the same winding.
          for (int n = 0; n < 3 && inside; ++n)
            inside =
                glm::dot(glm::cross(c[(n + 1) % 3] - c[n], point - c[n]), glm::cross(c[1] - c[0], c[2] - c[0])) >= 0;
          if (!inside) continue;
          nearest = distance;
          expected = part;
        }
      }
      auto hit = Physics::CastRay(ray, 30);
      ASSERT_EQ(hit ? hit->collider.Get() : nullptr, expected);
      if (hit) EXPECT_NEAR(hit->distance, nearest, 1e-3);
      hits += expected != nullptr;
    }
    // Keeps the comparison meaningful: if nearly all rays missed, agreement would prove little.
    EXPECT_GT(hits, 10);
  };
  check();
  std::this_thread::sleep_for(std::chrono::milliseconds(100));  // for the trees, which change nothing but the time
  check();
  // Moves a few parts on their own; the next step moves all of them through the root.
  for (int i = 0; i < 20; ++i) parts[i]->Owner().SetLocalPosition(RandomVector(random, 20));
  check();
  root->SetPose({300, 2, 5}, FromAngles({10, 70, 0}));
  check();
  // Destroys the parts with even numbers. Their places become null, which check() skips, and the
  // odd numbers stay valid for the steps below. The new parts are added behind the first 600.
  for (int i = 0; i < 300; ++i) world.DestroyNow(&std::exchange(parts[i * 2], nullptr)->Owner());
  for (MeshCollider* part : Scatter(root, 150, mesh, 2)) parts.push_back(part);
  check();
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  check();

  // The same comparison once more with the root as carrier: the switch itself must change nothing,
  // and a move of the carrier must take its parts along.
  root->SetIsCarrier(true);
  check();
  root->SetPose({-40, 1, 0}, FromAngles({0, 20, 50}));
  check();
  for (int i = 1; i < 200; i += 2) parts[i]->Owner().SetParent(nullptr);  // they stay behind
  for (int i = 201; i < 240; i += 2) world.DestroyNow(&std::exchange(parts[i], nullptr)->Owner());
  root->SetPose({-38, 1, 3}, FromAngles({0, 90, 0}));
  check();
  root->SetPosition({0, 0, 0});  // a collider changes while the carrier is away, and no ray is cast meanwhile
  // Starts at 241 because the odd parts from 201 to 239 were destroyed above, and the even ones
  // before them.
  for (int i = 241; i < 600; i += 2) parts[i]->SetMesh(mesh);
  root->SetPosition({-38, 1, 3});
  check();
}

TEST_F(PhysicsTest, OverlapsComeInOrderAndMeshesAreHollow) {
  auto* box = Make<BoxCollider>({3, 0, 0});
  auto* mesh = MakeMesh();
  auto* sphere = Make<SphereCollider>({0, 3, 0});
  // The gaps are 1.41 to the box, 0.71 to the mesh and 1.62 to the sphere, all under 1.9. The
  // expected order is that of creation and not of distance, as the mesh would then come first.
  EXPECT_THAT(Physics::OverlapSphere({1.5f, 1.5f, 0}, 1.9f), ElementsAre(box, mesh, sphere));
  // The sphere lies inside the mesh without touching a face, and 0.02 more is enough to touch.
  EXPECT_THAT(Physics::OverlapSphere(Vec3(0), 0.99f), IsEmpty());
  EXPECT_THAT(Physics::OverlapSphere(Vec3(0), 1.01f), ElementsAre(mesh));
  box->Owner().SetLayer(4);
  EXPECT_THAT(Physics::OverlapSphere(Vec3(0), 5, LayerMask::Of(4)), ElementsAre(box));

  const Vec3 half(2, 0.1f, 0.1f);
  // Level, the bar covers heights 1.5 to 1.7 and passes above box and mesh and below the sphere.
  // Turned one way it points at the origin and the mesh; turned the other way its ends reach the
  // box and the sphere.
  EXPECT_THAT(Physics::OverlapBox({1.6f, 1.6f, 0}, half, kNoRotation), IsEmpty());
  EXPECT_THAT(Physics::OverlapBox({1.6f, 1.6f, 0}, half, FromAngles({0, 0, 45})), ElementsAre(mesh));
  EXPECT_THAT(Physics::OverlapBox({1.6f, 1.6f, 0}, half, FromAngles({0, 0, -45})), ElementsAre(box, sphere));
  EXPECT_THAT(Physics::OverlapBox(Vec3(0), Vec3(0.5f), FromAngles({0, 30, 0})), IsEmpty());
}

TEST_F(PhysicsTest, ClosestPointOnEachKind) {
  auto* mesh = MakeMesh();
  mesh->SetMesh(BoxMesh(8));
  mesh->Owner().SetLocalScale({2, 1, 1});
  mesh->Owner().SetAngles({0, 90, 0});  // now long along z
  // Asks once right away and once after a pause, as a search tree may have been built by then; the
  // answers must not differ.
  for (int tries = 0; tries < 2; ++tries) {
    EXPECT_THAT(mesh->ClosestPoint({0, 0, 5}), Near(Vec3(0, 0, 2)));
    EXPECT_THAT(mesh->ClosestPoint({3, 0.3f, -1.2f}), Near(Vec3(1, 0.3f, -1.2f)));
    // A hollow mesh answers with a point on its surface even from within: the top is 0.2 away, the
    // side 0.9. A box, below, gives back a point within it unchanged.
    EXPECT_THAT(mesh->ClosestPoint({0.1f, 0.8f, 0.3f}), Near(Vec3(0.1f, 1, 0.3f)));  // from within
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  auto* box = Make<BoxCollider>({10, 0, 0});
  box->Owner().SetAngles({0, 0, 45});
  EXPECT_THAT(box->ClosestPoint({10, 5, 0}), Near(Vec3(10, std::sqrt(0.5f), 0)));
  EXPECT_THAT(box->ClosestPoint({10.1f, 0, 0}), Near(Vec3(10.1f, 0, 0)));
  auto* capsule = Make<CapsuleCollider>({20, 0, 0});
  EXPECT_THAT(capsule->ClosestPoint({25, 0.3f, 0}), Near(Vec3(20.5f, 0.3f, 0)));
}

TEST_F(PhysicsTest, CollidersComeFromSceneFiles) {
  const TempFolder folder;
  std::filesystem::create_directories(folder / "scenes");
  std::ofstream(folder / "scenes/Room.xml") << R"(<Scene>
    <Object name="Wall" layer="CADModel"><BoxCollider centre="0 0 5" size="2 2 1"/></Object>
    <Object name="Head"><SphereCollider radius="3" trigger="true" triggerLayers="CADModel, UI"/></Object>
    <Object name="Post" position="5 0 5"><CapsuleCollider radius="0.2" height="3"/></Object></Scene>)";
  const std::filesystem::path usual = Assets::Folder();
  Assets::SetFolder(folder);
  Scenes::Load("Room");
  // The frame runs before the usual folder is put back, so whatever loading is left for it still
  // finds the scene.
  world.RunFrame(0.01);
  Assets::SetFolder(usual);
  auto hit = Physics::CastRay({Vec3(0), kForward}, 10);
  // The ray starts inside the Head's sphere, which is a trigger and must not be hit. The wall is 1
  // thick around z = 5, so its front is at 4.5.
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->object->Name(), "Wall");
  EXPECT_EQ(hit->object->Layer(), kCadModelLayer);
  EXPECT_FLOAT_EQ(hit->distance, 4.5f);
  // Height 3 brings the post up to 1.5. With the default height it would end at 1 and the ray at
  // 1.4 would miss.
  EXPECT_TRUE(HitBy({5, 1.4f, 0}, kForward));
  EXPECT_EQ(world.Find<SphereCollider>()->TriggerLayers(), LayerMask::Of(kUiLayer, kCadModelLayer));
}

// Trigger volumes ---------------------------------------------------------------------------------

struct Watcher : Component {
  std::vector<std::string> seen;
  std::function<void(Collider&)> onEnter;
  std::vector<std::string> Take() { return std::exchange(seen, {}); }

 protected:
  void OnTriggerEnter(Collider& other) override {
    // The name is noted before the handler runs, as the handler may destroy the other object.
    seen.push_back("+" + other.Owner().Name());
    if (onEnter) onEnter(other);
  }
  void OnTriggerExit(Collider& other) override { seen.push_back("-" + other.Owner().Name()); }
};

// A trigger sphere of radius 1 at the origin and a solid mesh out of its reach at x = 5. The
// watcher sits on the volume and sees events from the volume's side.
class TriggerTest : public PhysicsTest {
 protected:
  void SetUp() override {
    volume = Make<SphereCollider>();
    volume->SetRadius(1);
    volume->SetIsTrigger(true);
    volume->Owner().SetName("volume");
    watcher = volume->Owner().Add<Watcher>();
    part = MakeMesh({5, 0, 0});
    part->Owner().SetName("part");
  }
  // Gives the events of this one frame, provided the list was emptied before.
  std::vector<std::string> Frame() {
    world.RunFrame(0.01);
    return watcher->Take();
  }
  SphereCollider* volume;
  MeshCollider* part;
  Watcher* watcher;
};

TEST_F(TriggerTest, TellsBothSidesOfEnterAndExit) {
  auto* other = part->Owner().Add<Watcher>();
  other->SetEnabled(false);  // hears it all the same
  EXPECT_THAT(Frame(), IsEmpty());
  // The part's near face is now at x = 0.9, just inside the sphere. Moving it on to 1.8 keeps the
  // overlap and must not report it again.
  part->Owner().SetPosition({1.9f, 0, 0});
  EXPECT_THAT(Frame(), ElementsAre("+part"));
  EXPECT_THAT(other->Take(), ElementsAre("+volume"));
  part->Owner().SetPosition({1.8f, 0, 0});
  EXPECT_THAT(Frame(), IsEmpty());
  // Rays pass through a trigger, and the part begins at x = 0.8, beside this ray.
  EXPECT_EQ(HitBy({0, 0, -5}, kForward), nullptr);
  // Here the volume moves and the part rests; the exit must be noticed all the same.
  volume->Owner().SetPosition({-3, 0, 0});
  EXPECT_THAT(Frame(), ElementsAre("-part"));
  EXPECT_THAT(other->Take(), ElementsAre("-volume"));
}

TEST_F(TriggerTest, AVolumeMayGoByTheBoxesOfParts) {
  // The part's nearest corner is at 0.9 on each axis, 1.56 from the centre and so outside the
  // sphere, yet within the cube around it.
  part->Owner().SetPosition({1.9f, 1.9f, 1.9f});  // the boxes meet at their corners
  EXPECT_THAT(Frame(), IsEmpty());
  volume->SetTestsBoundsOnly(true);
  EXPECT_THAT(Frame(), ElementsAre("+part"));
  part->Owner().SetPosition({2.1f, 1.9f, 1.9f});
  EXPECT_THAT(Frame(), ElementsAre("-part"));
}

TEST_F(TriggerTest, ThousandsOfPartsThatMoveAtOnceAllEnterInTheEnd) {
  constexpr size_t kParts = 5000;
  SceneObject* model = world.Create("model");
  for (size_t i = 0; i < kParts; ++i) Make<BoxCollider>({9, 0, 0}, model);
  volume->SetTestsBoundsOnly(true);
  for (int frame = 0; frame < 20; ++frame) EXPECT_THAT(Frame(), IsEmpty());
  size_t entered = 0;
  for (int frame = 0; frame < 40; ++frame) {
    model->SetPosition({-9, 0.001f * static_cast<float>(frame), 0});  // and it keeps moving
    // Counts events of either kind over all frames. The entries may be spread over several frames,
    // but each part must enter once and none may leave.
    entered += Frame().size();
  }
  EXPECT_EQ(entered, kParts);
}

TEST_F(TriggerTest, PartsAndVolumesComeAndGoWithTheirCarrier) {
  SceneObject* carrier = world.Create("carrier");
  carrier->SetIsCarrier(true);
  part->Owner().SetParent(carrier);
  EXPECT_THAT(Frame(), IsEmpty());
  // Brings the part from x = 5 to 1 without touching the part itself.
  carrier->SetPosition({-4, 0, 0});
  EXPECT_THAT(Frame(), ElementsAre("+part"));
  // Both changes of parent leave the objects where they are in the world, so no event is due. The
  // next move takes the volume away and leaves the part behind.
  part->Owner().SetParent(nullptr);
  volume->Owner().SetParent(carrier);
  EXPECT_THAT(Frame(), IsEmpty());
  carrier->SetPosition({-9, 0, 0});
  EXPECT_THAT(Frame(), ElementsAre("-part"));
}

TEST_F(TriggerTest, SwitchingOnEntersAndSwitchingOffIsSilent) {
  part->Owner().SetPosition({1, 0, 0});
  EXPECT_THAT(Frame(), ElementsAre("+part"));
  for (Component* side : std::initializer_list<Component*>{part, volume}) {
    // No exit is told on switching off, for the part as well as for the volume. Switching on
    // counts as a new entry.
    side->SetEnabled(false);
    EXPECT_THAT(Frame(), IsEmpty());
    side->SetEnabled(true);
    EXPECT_THAT(Frame(), ElementsAre("+part"));
    side->Owner().SetActive(false);
    // Off and on between two frames still gives a second entry, without an exit before it.
    side->Owner().SetActive(true);  // within one frame
    EXPECT_THAT(Frame(), ElementsAre("+part"));
  }
  // Destruction is silent too, in the frame it happens and in the one after.
  world.Destroy(&part->Owner());
  EXPECT_THAT(Frame(), IsEmpty());
  EXPECT_THAT(Frame(), IsEmpty());
}

TEST_F(TriggerTest, OnlyChosenLayersCountAlsoBetweenVolumes) {
  volume->SetTriggerLayers(LayerMask::Of(9));
  // A second trigger, still called "object" as Make names it. It counts for the first volume like
  // any other collider once its layer is chosen.
  auto* second = Make<BoxCollider>({0.5f, 0, 0});
  second->SetIsTrigger(true);
  part->Owner().SetPosition({1, 0, 0});
  EXPECT_THAT(Frame(), IsEmpty());
  second->Owner().SetLayer(9);
  EXPECT_THAT(Frame(), ElementsAre("+object"));
  part->Owner().SetLayer(9);
  EXPECT_THAT(Frame(), ElementsAre("+part"));
  // Leaving the chosen layers ends the overlap with an exit, although nothing has moved.
  part->Owner().SetLayer(8);
  EXPECT_THAT(Frame(), ElementsAre("-part"));
}

TEST_F(TriggerTest, HandlersMayDestroyWhatTheyAreToldOf) {
  auto* second = MakeMesh({0, 1, 0});
  part->Owner().SetPosition({1, 0, 0});
  // The handler destroys both parts while the second is still to be told of, so only the first
  // entry may arrive.
  watcher->onEnter = [&](Collider&) {
    world.DestroyNow(&part->Owner());
    world.DestroyNow(&second->Owner());
  };
  EXPECT_THAT(Frame(), ElementsAre("+part"));
  // This time the volume goes, and its watcher with it, in the middle of its own events.
  watcher->onEnter = [&](Collider&) { world.DestroyNow(&volume->Owner()); };
  MakeMesh({0, 1, 0});
  MakeMesh({0, 1, 0});
  // Run directly and not through Frame(), which would read the destroyed watcher.
  world.RunFrame(0.01);
  EXPECT_FALSE(HitBy({0, 0, -5}, kUp));
}

}  // namespace
