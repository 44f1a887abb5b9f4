/*
 * Takes a thumbnail by posing the real scene object, framing it with a camera that sees one layer,
 * and putting everything back. GetThumbnail queues the request; GenerateThumbnailForObject then
 * poses, measures and photographs without suspending. The photographer must have woken first, as
 * OnWake sets up the camera.
 */
#include "model/NodePhotographer.h"

#include "engine/core/Layers.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderable.h"
#include "engine/render/Texture.h"
#include "model/ILayoutModelInstance.h"
#include "model/MeshVisibility.h"

namespace brindlow {

using engine::Bounds;
using engine::SceneObject;
using engine::Vec3;

COMPONENT(NodePhotographer, FIELD(photoCam_).Required(), FIELD(pictureSize_))

namespace {

constexpr int kPhotoLayer = engine::LayerNumber("NodePhoto");

// Prepares an object for its thumbnail, and restores it when destroyed. Both happen within one call, so that it never
// shows.
class ThumbnailPose {
 public:
  ThumbnailPose(SceneObject& object, bool allLayers) : object_(object), rotation_(object.LocalRotation()) {
    // Comes before the boxes are read, as they must fit the unrotated object.
    object.SetRotation(engine::kNoRotation);
    for (auto* renderer : object.GetAllBelow<engine::Renderable>(engine::Reach::InactiveToo)) {
      SceneObject& owner = renderer->Owner();
      const bool isOfModel = owner.Layer() == engine::kCadModelLayer;
      if (!isOfModel && !allLayers) continue;
      if (isOfModel || box_.IsEmpty()) box_.Grow(renderer->WorldBounds());
      before_.push_back({&owner, owner.Layer()});
      if (isOfModel) MeshVisibility::Expose(owner, MeshVisibility::kAllReasons);
    }
    // Layers change only after the loop, which judges owners by their layer: an owner with two
    // renderers would otherwise fail the test at its second, or have the photo layer recorded as
    // its own.
    for (const Before& before : before_) before.object->SetLayer(kPhotoLayer);
  }
  ThumbnailPose(const ThumbnailPose&) = delete;
  ~ThumbnailPose() {
    for (const Before& before : before_) {
      before.object->SetLayer(before.layer);
      MeshVisibility::Expose(*before.object, 0);
    }
    object_.SetLocalRotation(rotation_);
  }

  const Bounds& RendererBox() const { return box_; }

 private:
  struct Before {
    SceneObject* object;
    int layer;
  };
  SceneObject& object_;
  engine::Quat rotation_;
  std::vector<Before> before_;
  Bounds box_;
};

// Empty for an object that is no component of a layout.
Bounds ComponentBox(const SceneObject& object) {
  constexpr float kMillimetre = 0.001f;
  const auto* component = object.Get<ILayoutModelInstance>();
  const Bounds box = component ? component->BoundingBoxMeshBounds() : Bounds();
  if (box.IsEmpty() || glm::length(box.Size()) >= kMillimetre) return box;
  // A diagonal below 0.001 is blown up a thousandfold about the centre: size (0.0003, 0, 0.0004)
  // becomes (0.3, 0, 0.4).
  return Bounds::Around(box.Centre(), box.Size() / kMillimetre);
}

}  // namespace

void NodePhotographer::OnWake() {
  Instance = this;
  photoCam_->SetEnabled(false);
  photoCam_->SetLayerMask(engine::LayerMask::Of(kPhotoLayer));
}

engine::Task<std::shared_ptr<engine::Texture>> NodePhotographer::GetThumbnail(engine::Ref<SceneObject> object,
                                                                              bool guidesGroup) {
  // Held until the picture is done; with the wait for the next frame this spaces the requests. The
  // object may vanish during either wait, so it is tested only afterwards.
  const auto turn = co_await turns_.Take();
  co_await engine::NextFrame();
  co_return object ? GenerateThumbnailForObject(*object, guidesGroup) : nullptr;
}

std::shared_ptr<engine::Texture> NodePhotographer::GenerateThumbnailForObject(SceneObject& object, bool guidesGroup) {
  const ThumbnailPose pose(object, guidesGroup);
  Bounds box = guidesGroup ? Bounds() : ComponentBox(object);
  if (box.IsEmpty()) box = pose.RendererBox();
  if (box.IsEmpty() || box.Size() == Vec3(0)) return nullptr;
  Frame(box);
  engine::Image picture = photoCam_->TakePicture(engine::Int2(pictureSize_));
  if (picture.IsEmpty()) return nullptr;
  return std::make_shared<engine::Texture>(object.Name(), std::move(picture),
                                           engine::TextureOptions{.wrap = engine::TextureWrap::Clamp});
}

void NodePhotographer::Frame(const Bounds& box) {
  const float radius = glm::length(box.Extents());
  // The offset is √3 steps long, about 1.21 times the distance at which the sphere around the box
  // just fits the view. With radius 1 and a field of 60 degrees, step is 1.4 and distance 2.42,
  // where 2 would do.
  const float step = radius * 0.7f / std::sin(glm::radians(photoCam_->FieldOfView() / 2));
  const Vec3 offset(step, step, -step);
  photoCam_->Owner().SetPosition(box.Centre() + offset);
  photoCam_->Owner().LookAt(box.Centre());
  const float distance = glm::length(offset);
  // The lower bound keeps the near distance above zero, at half the radius or more.
  photoCam_->SetDistances(std::max(distance - radius, radius) / 2, (distance + radius) * 2);
}

}  // namespace brindlow
