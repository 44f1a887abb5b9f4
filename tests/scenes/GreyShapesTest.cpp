/*
 * Measures whether the shape of plain grey parts can be read from light alone, in two
 * surroundings. A separate camera takes small square pictures, and the brightness of the middle
 * pixel stands for the spot it was aimed at. The tests compare such readings between neighbouring
 * faces, between a pocket and its surrounding face, and against the background. Open has to run
 * first, because it loads the model and creates the camera that the measurements use.
 */
#include "../support/WholeProgramTest.h"
#include "engine/core/Layers.h"
#include "engine/core/World.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"

using namespace engine;

namespace {

// Measures the light on the grey sample in pictures of the whole program.
class GreyShapesTest : public WholeProgramTest {
 protected:
  // Odd, so that there is a true middle pixel: index 100 has 100 pixels on either side.
  static constexpr int kSide = 201;

  void Open() {
    program.OpenModel("Grey shapes");
    program.Play("press trigger left\nstand at 0 0 3.5\nwait 0.5");
    camera_ = World::Get().Create("Meter")->Add<Camera>();
    camera_->SetEnabled(false);
    // Other layers are left out, so no wall or menu can cover the spot that is measured.
    camera_->SetLayerMask(LayerMask::Of(LayerNumber("CADModel")).bits);
  }
  static MeshRenderer& Part(const std::string& name) {
    return *World::Get().FindObject(name)->GetBelow<MeshRenderer>();
  }
  // 0 to 255.
  int Brightness(Vec3 place, Vec3 eye) {
    camera_->Owner().SetPosition(eye);
    camera_->Owner().LookAt(place);
    const Color32 pixel = camera_->TakePicture(Int2(kSide)).At(kSide / 2, kSide / 2);
    return (pixel.r + pixel.g + pixel.b) / 3;
  }
  // Of the three faces that are seen from each of the cube's eight corners.
  int LeastDifferenceOfFaces(const std::string& cube) {
    const Vec3 centre = Part(cube).WorldBounds().Centre();
    int least = 255;
    for (int corner = 0; corner < 8; ++corner) {
      // The three bits of the corner number choose the signs: corner 5 is binary 101 and gives (1,
      // -1, 1).
      const Vec3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
      int faces[3];
      for (int axis = 0; axis < 3; ++axis) {
        Vec3 offset = side * 0.1f;  // beside the post
        // Doubling one axis moves the aim towards that axis's face: for corner 7 and axis 0 the
        // spot is the centre plus (0.2, 0.1, 0.1).
        offset[axis] *= 2;
        faces[axis] = Brightness(centre + offset, centre + side * 0.9f);
      }
      // Compares the pairs 0-1, 1-2 and 2-0. The minimum runs over all corners, so a single pair
      // of faces that look alike is enough to fail a test.
      for (int axis = 0; axis < 3; ++axis) least = std::min(least, std::abs(faces[axis] - faces[(axis + 1) % 3]));
    }
    return least;
  }

 private:
  Camera* camera_ = nullptr;
};

TEST_F(GreyShapesTest, FormReadsInTheGridRoom) {
  Open();
  EXPECT_GE(LeastDifferenceOfFaces("Outdoor cube"), 20);
  EXPECT_GE(LeastDifferenceOfFaces("Indoor cube"), 20);

  // On the block's shaded side, a pocket's bottom and the face around it point the same way.
  const Vec3 block = Part("Engine block").Owner().Position();
  const Vec3 pocket = block + Vec3(0, 0.5f, 0.25f), face = block + Vec3(0.24f, 0.5f, 0.4f);
  // Two viewpoints 0.064 apart stand for a pair of eyes. The pocket must be darker for both, and
  // the check after the loop allows them to differ by at most 3, as shading that differs between
  // the eyes would disturb the depth impression.
  for (const float eye : {-0.032f, 0.032f}) {
    const Vec3 from = block + Vec3(eye, 0.5f, 2);
    EXPECT_LE(Brightness(pocket, from), Brightness(face, from) - 10);
  }
  EXPECT_NEAR(Brightness(pocket, block + Vec3(-0.032f, 0.5f, 2)), Brightness(pocket, block + Vec3(0.032f, 0.5f, 2)), 3);

  MeshRenderer& cube = Part("Outdoor cube");
  cube.SetSharedMaterial(Material::Opaque({1, 1, 1}));
  EXPECT_GE(LeastDifferenceOfFaces("Outdoor cube"), 20) << "white";
  // The second reading looks slightly upwards and away from the cube, so it takes the background
  // just above the horizon.
  const Vec3 centre = cube.WorldBounds().Centre(), eye = centre + Vec3(0, 0, -1.5f);
  EXPECT_GE(Brightness(centre, eye) - Brightness(eye + Vec3(-1, 0.05f, -1), eye), 20) << "white against the horizon";
}

TEST_F(GreyShapesTest, FormReadsInAWorldScene) {
  Open();
  program.Play(
      "press menu left\nclick \"Exhibition courtyard\"\nwait for \"North arcade\" 30\nclick \"Bar/Close\"\nwait 2");
  EXPECT_GE(LeastDifferenceOfFaces("Outdoor cube"), 20);
  EXPECT_GE(LeastDifferenceOfFaces("Indoor cube"), 20);
}

}  // namespace
