/*
 * Lists cameras that are on for the render scene, has the renderer draw their views and pictures,
 * and converts between world points and places in the view. The Take methods return a finished
 * image, while the Capture methods are coroutines that wait over frames for a readback and leave
 * the conversion to a job. Without a renderer at the call they give an empty image.
 */
#include "engine/render/Camera.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/render/CubeMap.h"
#include "engine/render/Readback.h"
#include "engine/render/Renderer.h"
#include "engine/render/RenderScene.h"
#include "engine/render/Texture.h"

namespace engine {

COMPONENT(Camera, FIELD(fieldOfView_), FIELD(isOrthographic_), FIELD(halfHeight_), FIELD(nearDistance_),
          FIELD(farDistance_), FIELD(layerMask_), FIELD(order_), FIELD(background_), FIELD(backgroundColor_),
          FIELD(target_))

namespace {

// Takes at least a frame.
Task<Image> Fetch(std::shared_ptr<Readback> readback) {
  do co_await NextFrame();
  while (!readback->IsReady());
  // The job takes the readback along, which keeps it alive until the copy is done.
  auto copy = [readback = std::move(readback)] { return readback->ToImage(); };
  co_return co_await StartJob(std::move(copy));
}

}  // namespace

void Camera::OnEnable() {
  RenderScene::Get().cameras.push_back(this);
}
void Camera::OnDisable() {
  std::erase(RenderScene::Get().cameras, this);
}

Camera* Camera::Main() {
  Camera* main = nullptr;
  // Cameras with a target are passed over. Among equal orders the one enabled first wins, as the
  // list is in order of enabling.
  for (Camera* camera : RenderScene::Get().cameras)
    if (!camera->target_ && (!main || camera->order_ < main->order_)) main = camera;
  return main;
}

bool Camera::Render() {
  Renderer* renderer = Renderer::Get();
  return renderer && target_ && renderer->Draw(*this);
}

Image Camera::TakePicture(Int2 size) {
  Renderer* renderer = Renderer::Get();
  return renderer ? renderer->Picture(*this, size) : Image();
}

Image Camera::TakePanorama(Int2 size) {
  Renderer* renderer = Renderer::Get();
  if (!renderer || size.x < 1 || size.y < 1) return {};
  CubeMap cube;
  // Turns the view to each side of a cube around the same place, then unrolls the six pictures
  // into one.
  for (int side = 0; side < CubeMap::kSides; ++side)
    cube.sides[side] = renderer->CubeSide(*this, CubeMap::SideSizeFor(size),
                                          {Owner().Position(), Owner().Rotation() * CubeMap::TurnOf(side)});
  return cube.ToEquirectangular(size);
}

Task<Image> Camera::CapturePicture(Int2 size) {
  if (!Renderer::Get() || size.x < 1 || size.y < 1) co_return Image();
  co_return co_await Fetch(Renderer::Get()->RequestPicture(*this, size));
}

Task<Image> Camera::CapturePanorama(Int2 size, Quat heading) {
  if (!Renderer::Get() || size.x < 1 || size.y < 1) co_return Image();
  // Noted before the first wait, since the owner may move between the frames and the sides would
  // no longer meet.
  const Vec3 place = Owner().Position();
  co_await Renderer::Get()->ReserveReadbacks(Int2(CubeMap::SideSizeFor(size)), 1);
  CubeMap cube;
  for (int side = 0; side < CubeMap::kSides; ++side) {
    const Pose pose{place, heading * CubeMap::TurnOf(side)};
    // Each side is fetched before the next is requested, so six sides take at least six frames.
    cube.sides[side] = co_await Fetch(Renderer::Get()->RequestCubeSide(*this, CubeMap::SideSizeFor(size), pose));
  }
  auto convert = [cube = std::move(cube), size] { return cube.ToEquirectangular(size); };
  co_return co_await StartJob(std::move(convert));
}

Vec3 Camera::WorldToView(Vec3 point, float aspect) const {
  // For a unit quaternion the conjugate is the inverse, so this is the point as seen from the
  // owner.
  const Vec3 local = glm::conjugate(Owner().Rotation()) * (point - Owner().Position());
  // Half the height of the view at the point's depth: 60 degrees at 10 metres give about 5.77, and
  // a point that far up lands at y = 1. In perspective x and y mean something just for a positive
  // z; behind the camera they come out mirrored.
  const float half = isOrthographic_ ? halfHeight_ : std::tan(glm::radians(fieldOfView_) / 2) * local.z;
  return {local.x / (half * aspect) * 0.5f + 0.5f, local.y / half * 0.5f + 0.5f, local.z};
}

Ray Camera::ViewToRay(Vec2 place, float aspect) const {
  // From 0..1 to -1..1, with x widened by the aspect: the middle becomes 0, and the right edge at
  // aspect 2 becomes 2.
  const Vec2 at = (place * 2.0f - 1.0f) * Vec2(aspect, 1);
  const Quat rotation = Owner().Rotation();
  // Orthographic rays are parallel and differ in where they start; those in perspective share the
  // camera's position and differ in direction.
  if (isOrthographic_) return {Owner().Position() + rotation * Vec3(at * halfHeight_, 0), rotation * kForward};
  const Vec2 slopes = at * std::tan(glm::radians(fieldOfView_) / 2);
  return {Owner().Position(), glm::normalize(rotation * Vec3(slopes, 1))};
}

}  // namespace engine
