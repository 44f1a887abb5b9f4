/*
 * Reads the Worker figure with ReadGlb and checks the result in two ways. The first test proves
 * that faces, normals, bounds and a pose come out in the engine's axes. The second changes a few
 * bytes of the same file and expects DataError for each change. Both read the figure from
 * SOURCE_FOLDER.
 */
#include "engine/render/SkinFile.h"

#include <gmock/gmock.h>

#include "engine/data/Bytes.h"
#include "engine/data/DataError.h"
#include "engine/data/File.h"

using namespace engine;

namespace {

std::string Figure() {
  return ReadFile(SOURCE_FOLDER "/assets/figures/Worker.glb");
}

}  // namespace

TEST(SkinFileTest, FacesAndJointsArriveInTheEnginesAxes) {
  const SkinFileData data = ReadGlb(AsBytes(Figure()));
  // Summed over the whole mesh, so a few normals that lean away from their face don't fail the
  // test, while a reversed winding turns the sum negative.
  float agreement = 0;
  for (size_t i = 0; i < data.mesh.indices.size(); i += 3) {
    const auto corner = [&](size_t k) { return data.mesh.vertices[data.mesh.indices[i + k]]; };
    const Vec3 front = glm::cross(corner(1).position - corner(0).position, corner(2).position - corner(0).position);
    agreement += glm::dot(front, UnpackDirection(corner(0).normal));
  }
  EXPECT_GT(agreement, 0);

  // The toes point along -z, and so do the thighs of a sitting person.
  EXPECT_GT(-data.mesh.bounds.min.z, data.mesh.bounds.max.z);
  const auto thigh = std::ranges::find(data.joints, "Left thigh", &SkinFileData::Joint::name) - data.joints.begin();
  ASSERT_EQ(data.poses.at(2).name, "Sitting");
  // Down, turned by the thigh's rotation, has to land almost exactly on -z.
  EXPECT_LT((data.poses[2].joints.at(thigh).rotation * -kUp).z, -0.99f);
}

TEST(SkinFileTest, DamagedFilesAreRefused) {
  // Each replacement is as long as what it replaces, so the lengths and offsets stored in the file
  // still hold. That is why "byteOffset":999, drops its spaces: both forms have 17 characters.
  const std::pair<std::string, std::string> changes[] = {{"glTF", "gltf"},
                                                         {"JOINTS_0", "JOINTS_9"},
                                                         {"\"skin\": 0", "\"skin\": 7"},
                                                         {"\"MAT4\", \"count\": 16", "\"MAT4\", \"count\": 15"},
                                                         {"\"byteOffset\": 0, ", "\"byteOffset\":999,"}};
  for (const auto& [from, to] : changes) {
    std::string file = Figure();
    file.replace(file.find(from), from.size(), to);
    EXPECT_THROW(ReadGlb(AsBytes(file)), DataError) << to;
  }
}
