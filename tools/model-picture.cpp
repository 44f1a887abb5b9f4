// Takes the picture of a model file that listings show beside its name, or one all round from a place within it.
#include "engine/core/World.h"
#include "engine/data/File.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "ModelLoading.h"

namespace {

using namespace engine;
using namespace brindlow;

constexpr Int2 kSize{320, 320};
constexpr Int2 kPanoramaSize{3072, 1536};
constexpr float kFieldOfView = 24;

class ModelPicture {
 public:
  explicit ModelPicture(const std::string& modelFile) {
    SceneObject* container = world_.Create("Model");
    LoadModel(modelFile, *container);
    // Cancels the first child's own offset: with the child at (2, 0, 1) the container goes to (-2,
    // 0, -1), which brings the child to the origin. It must happen before the bounds are gathered,
    // since those are in world space.
    container->SetPosition(-container->Child(0)->LocalPosition());  // as the file places it
    for (const auto* renderer : container->GetAllBelow<MeshRenderer>()) bounds_.Grow(renderer->WorldBounds());
    SceneObject* sun = world_.Create("Sun");
    sun->SetAngles({50, -10, 0});
    sun->Add<Light>();
  }

  // The place is in world space, measured from the origin that the constructor moved the first
  // child to.
  Image TakePanorama(Vec3 place) {
    auto* camera = world_.Create("Camera")->Add<Camera>();
    camera->Owner().SetPosition(place);
    return camera->TakePanorama(kPanoramaSize);
  }

  Image Take() {
    const Vec3 middle = bounds_.Centre();
    // Looks from above and from the negative x and z sides, so three faces of the box show.
    const Vec3 toCamera = glm::normalize(Vec3(-0.75f, 0.55f, -1));
    auto* camera = world_.Create("Camera")->Add<Camera>();
    camera->SetFieldOfView(kFieldOfView);
    camera->SetBackground(CameraBackground::Color);
    camera->SetBackgroundColor({0.86f, 0.88f, 0.9f, 1});
    const float distance = DistanceToSeeAll(toCamera);
    // The near and far limits grow with the model: at a distance of 10 they are 0.5 and 50. Fixed
    // limits would cut off very small or very large models.
    camera->SetDistances(distance * 0.05f, distance * 5);
    camera->Owner().SetPosition(middle + toCamera * distance);
    camera->Owner().LookAt(middle);
    // Points scale with the distance as well, so a cloud looks about equally dense whatever the
    // model's size.
    ModelMaterials::Current().PointCloudMaterial->SetFloat("_Size", distance * 0.0025f);
    return camera->TakePicture(kSize);
  }

 private:
  // From the middle, with a little room around the corners of the model's box.
  float DistanceToSeeAll(Vec3 toCamera) const {
    // With toCamera these make the camera's axes. The cross product would vanish if the camera
    // looked straight down, so toCamera must not be parallel to kUp.
    const Vec3 right = glm::normalize(glm::cross(kUp, toCamera));
    const Vec3 up = glm::cross(toCamera, right);
    // How far the view widens for each unit of depth, about 0.196 here; the factor 0.92 keeps the
    // margin. One slope serves both directions because the picture is square.
    const float slope = std::tan(glm::radians(kFieldOfView / 2)) * 0.92f;
    float distance = 0;
    for (int corner = 0; corner < 8; ++corner) {
      // The three bits of the number choose the signs: corner 5 is binary 101 and gives x = 1, y =
      // -1, z = 1.
      const Vec3 sides(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
      const Vec3 place = bounds_.Extents() * sides;
      const float aside = std::max(std::abs(glm::dot(place, right)), std::abs(glm::dot(place, up)));
      // A corner that is nearer to the camera or further aside pushes the camera back, and the
      // largest demand wins. One that lies 1 towards the camera and 1 aside needs 1 + 1 / 0.196,
      // about 6.1.
      distance = std::max(distance, glm::dot(place, toCamera) + aside / slope);
    }
    return distance;
  }

  World world_;
  Bounds bounds_;
};

void Save(const Image& picture, const std::string& file) {
  // The ending decides the format, in lower case; names without .jpg are written as PNG.
  const std::vector<uint8_t> bytes = file.ends_with(".jpg") ? picture.EncodeJpeg(85) : picture.EncodePng();
  if (bytes.empty()) throw std::runtime_error(file + " can't be encoded");
  WriteFile(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

void Run(const std::string& modelFile, const std::string& pictureFile, const std::optional<Vec3>& place) {
  std::string fault;
  auto context = GraphicsContext::CreateOffscreen(fault);
  const auto renderer = context ? Renderer::Create(std::move(context), fault) : nullptr;
  if (!renderer) throw std::runtime_error(fault);
  // Made after the renderer and therefore destroyed before it.
  ModelPicture model(modelFile);
  Save(place ? model.TakePanorama(*place) : model.Take(), pictureFile);
}

}  // namespace

int main(int count, char** arguments) {
  // Two arguments take the small picture, five a panorama; the program's name counts as one more.
  if (count != 3 && count != 6) {
    fmt::print(stderr,
               "usage: model-picture MODEL.bin PICTURE.png\n"
               "       model-picture MODEL.bin PANORAMA.jpg X Y Z\n");
    return 1;
  }
  try {
    std::optional<Vec3> place;
    // stof throws when the text doesn't begin with a number, so this stands inside the try.
    if (count == 6) place = Vec3(std::stof(arguments[3]), std::stof(arguments[4]), std::stof(arguments[5]));
    Run(arguments[1], arguments[2], place);
    return 0;
  } catch (const std::exception& failure) {
    fmt::print(stderr, "{}: {}\n", arguments[1], failure.what());
    return 1;
  }
}
