/*
 * Builds navigation meshes from simple shapes and checks at which heights a person could stand
 * over given spots. Add collects shapes in sources, Build turns all of them into a mesh within
 * volume, and FloorsAt looks straight down through that mesh. Sources pile up over a test, so a
 * second Build sees the earlier shapes too.
 */
#include <gmock/gmock.h>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/math/Math.h"
#include "engine/navigation/BuildNavMesh.h"
#include "engine/render/MeshShapes.h"

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;

namespace {

class NavMeshTest : public testing::Test {
 protected:
  // The shape is scaled first, then turned by angles in degrees, then moved.
  void Add(MeshData shape, Vec3 position, Vec3 angles = Vec3(0), Vec3 scale = Vec3(1)) {
    const Mat4 toWorld =
        glm::translate(Mat4(1), position) * glm::mat4_cast(FromAngles(angles)) * glm::scale(Mat4(1), scale);
    AppendNavMeshSources(sources, Mesh("Shape", std::move(shape)), toWorld);
  }
  void Build(std::stop_token cancel = {}) {
    mesh = BuildNavMesh(sources, volume,
                        {.agentRadius = 0.15f, .agentSlope = 5, .agentClimb = 0, .minRegionArea = 0.7f}, cancel);
  }

  // The heights of the upward-facing triangles over a spot, lowest first.
  std::vector<float> FloorsAt(float x, float z) const {
    std::vector<float> heights;
    const Vec3 spot(x + 0.0013f, 0, z + 0.0029f);  // off the edges
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
      const Vec3 a = mesh.vertices[mesh.indices[i]], b = mesh.vertices[mesh.indices[i + 1]],
                 c = mesh.vertices[mesh.indices[i + 2]];
      // The y of each cross product depends on x and z alone, so the spot's height of 0 doesn't
      // matter. All three are positive only if the spot lies inside a triangle that faces up; they
      // then serve as weights for the corners' heights. Weights of 1, 1 and 2 with heights 0, 0
      // and 1 give 0.5.
      const Vec3 weights(glm::cross(c - b, spot - b).y, glm::cross(a - c, spot - c).y, glm::cross(b - a, spot - a).y);
      if (weights.x > 0 && weights.y > 0 && weights.z > 0)
        heights.push_back(glm::dot(weights, Vec3(a.y, b.y, c.y)) / (weights.x + weights.y + weights.z));
    }
    std::sort(heights.begin(), heights.end());
    return heights;
  }
  // Accepts 0.003 to 0.027 above the surface, never the surface itself.
  static auto JustAbove(float height) { return FloatNear(height + 0.015f, 0.012f); }

  std::vector<NavMeshSource> sources;
  Bounds volume{{-50, 0, -50}, {50, 20, 50}};
  NavMeshTriangulation mesh;
};

TEST_F(NavMeshTest, FindsWhereAPersonCanStand) {
  // Boxes are placed by their centre: the gallery's top is at 2.95 + 0.05 = 3 and the table's at
  // 0.8. The stool's top, less 0.15 on each side, leaves 0.5 by 0.5 = 0.25, below the least region
  // of 0.7.
  Add(shapes::Floor({30, 20}, 40), {0, 0, 0});             // several chunks and tiles
  Add(shapes::Box({0.2f, 3, 4}), {-10, 1.5f, 0});          // a wall
  Add(shapes::Box({4, 0.1f, 4}), {-4, 2.95f, 0});          // a gallery
  Add(shapes::Box({2, 0.1f, 2}), {1, 0.75f, 0});           // a large table
  Add(shapes::Box({0.8f, 0.1f, 0.8f}), {1, 0.45f, 5});     // a stool
  Add(shapes::Box({0.1f, 0.004f, 20}), {7, 0.002f, 0});    // a painted line
  Add(shapes::Floor({3, 3}), {20, 1, 0}, {0, 0, 4});       // a gentle ramp
  Add(shapes::Floor({3, 3}), {25, 1, 0}, {0, 0, 10});      // a steep one
  Add(shapes::Floor({3, 3}), {30, 1, 0}, {}, {-1, 1, 1});  // a mirrored part
  Add(shapes::Floor({3, 3}), {35, 1, 0}, {180, 0, 0});     // a ceiling
  Build();

  // This row crosses the painted line at x = 7, whose 4 mm must not split the floor although the
  // climb is 0.
  for (float x = -14.5f; x < 14.6f; x += 0.05f) ASSERT_THAT(FloorsAt(x, -7), ElementsAre(JustAbove(0))) << x;
  // The wall's side is at -9.9, so this spot is 0.1 from it and the next one 0.4; the radius is
  // 0.15.
  EXPECT_THAT(FloorsAt(-9.8f, 0), IsEmpty()) << "closer to the wall than the radius";
  EXPECT_THAT(FloorsAt(-9.5f, 0), ElementsAre(JustAbove(0)));
  EXPECT_THAT(FloorsAt(-4, 0), ElementsAre(JustAbove(0), JustAbove(3)));
  EXPECT_THAT(FloorsAt(1, 0), ElementsAre(JustAbove(0.8f))) << "on the table, and not under it";
  EXPECT_THAT(FloorsAt(1, 5), IsEmpty());
  EXPECT_THAT(FloorsAt(20, 0), ElementsAre(FloatNear(1.02f, 0.02f)));
  EXPECT_THAT(FloorsAt(25, 0), IsEmpty());
  EXPECT_THAT(FloorsAt(30, 0), ElementsAre(JustAbove(1)));
  EXPECT_THAT(FloorsAt(35, 0), IsEmpty());
}

TEST_F(NavMeshTest, StaysWithinTheVolume) {
  // Lies a millimetre below the volume and must still count. The second floor is above the
  // volume's top of 20.
  Add(shapes::Floor({2000, 2000}), {0, -0.001f, 0});
  Add(shapes::Floor({4, 4}), {0, 30, 0});
  volume = {{-4, 0, -4}, {4, 20, 4}};
  Build();
  EXPECT_THAT(FloorsAt(0, 0), ElementsAre(JustAbove(0)));
  EXPECT_THAT(FloorsAt(3.5f, -3.5f), ElementsAre(JustAbove(0)));
  EXPECT_THAT(FloorsAt(4.2f, 0), IsEmpty());
}

TEST_F(NavMeshTest, CopesWithAnUnboundedVolumeAndDamagedPoses) {
  // The result must come in spite of a volume two billion units wide, a box far off and one whose
  // position is not a number.
  volume = {Vec3(-1e9f), Vec3(1e9f)};
  Add(shapes::Floor({40, 40}), {0, 0, 0});
  Add(shapes::Box(), {3000, 0, 3000});
  Add(shapes::Box(), {std::nanf(""), 0, 0});
  Build();
  EXPECT_THAT(FloorsAt(0, 0), ElementsAre(JustAbove(0)));
}

TEST_F(NavMeshTest, IsEmptyWithoutAFloorOrWhenCancelled) {
  Build();
  EXPECT_THAT(mesh.indices, IsEmpty());
  // Only a cap within 5 degrees of the top is flat enough, far too small to be a region.
  Add(shapes::Sphere(), {0, 1, 0});
  Build();
  EXPECT_THAT(mesh.indices, IsEmpty());
  Add(shapes::Floor({10, 10}), {0, 0, 0});
  std::stop_source cancel;
  cancel.request_stop();
  Build(cancel.get_token());
  EXPECT_THAT(mesh.indices, IsEmpty());
}

}  // namespace
