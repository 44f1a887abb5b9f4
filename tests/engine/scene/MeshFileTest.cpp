/*
 * Loads meshes by name, from OBJ files and as a built-in shape, and checks the conversion to the
 * engine's axes. Names that can't be loaded must report a fault and still give a mesh, marked as
 * damaged.
 */
#include "engine/render/Mesh.h"
#include "Parts.h"

namespace engine {

using MeshFileTest = parts::AssetTest;

TEST_F(MeshFileTest, ScenesNameShapesAndFiles) {
  Write("meshes/Arrow.obj", R"(
v 0 0 0
v 1 0 0
v 1 1 0
v 0 1 -2
vn 0 0 1
g Shaft
f 1//1 2//1 3//1 4//1
g Tip
f -3 -2 -1
)");
  const auto mesh = Assets::Get<Mesh>("meshes/Arrow.obj");
  ASSERT_FALSE(mesh->IsDamaged());
  ASSERT_EQ(mesh->Parts().size(), 2u);
  // The face with four corners is cut into two triangles, hence six indices.
  EXPECT_EQ(mesh->Parts()[0].indexCount, 6u);
  // z changes its sign on reading: the corner at -2 ends up at 2.
  EXPECT_EQ(mesh->LocalBounds().max, Vec3(1, 1, 2));
  const auto corner = [&](int i) { return mesh->Vertices()[mesh->Indices()[i]].position; };
  const Vec3 front = glm::cross(corner(1) - corner(0), corner(2) - corner(0));
  // The first three corners lie at z 0, so negating z alone would leave this product at +1. The
  // order of the corners has to be reversed as well.
  EXPECT_LT(front.z, 0) << "it faces the viewer, as in the file";
  EXPECT_LT(UnpackDirection(mesh->Vertices()[0].normal).z, -0.99f);
  EXPECT_EQ(Assets::Fault(typeid(Mesh), "meshes/Arrow.obj"), "");
  EXPECT_EQ(Assets::Fault(typeid(Mesh), "Cone"), "");

  // The face asks for corners 2 and 3, but the file has one.
  Write("meshes/Short.obj", "v 0 0 0\nf 1 2 3\n");
  Write("meshes/Empty.obj", "");
  for (const char* name : {"meshes/Short.obj", "meshes/Empty.obj", "meshes/None.obj", "Kone"}) {
    EXPECT_NE(Assets::Fault(typeid(Mesh), name), "") << name;
    EXPECT_TRUE(Assets::Get<Mesh>(name)->IsDamaged()) << name;
  }
}

}  // namespace engine
