#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Layers.h"
#include "engine/data/Record.h"
#include "engine/render/Image.h"

namespace engine {

class Texture;

enum class CameraBackground : uint8_t {
  Sky,
  Color,    // a transparent colour lets the real surroundings show in a headset
  Nothing,  // draws over what earlier cameras drew
};
ENUM_NAMES(CameraBackground, Sky, Color, Nothing)

// Looks along its owner's forward direction. Those that are on are drawn each frame in ascending
// order: into their target, or else into the window or headset.
class Camera : public Component {
  RECORD(Camera);
  // The camera that draws to the window or headset and is on; with the lowest order if there are several.
  static Camera* Main();

  float FieldOfView() const { return fieldOfView_; }  // vertical, degrees; a headset has its own
  void SetFieldOfView(float degrees) { fieldOfView_ = degrees; }
  bool IsOrthographic() const { return isOrthographic_; }
  void SetOrthographic(bool on) { isOrthographic_ = on; }
  float HalfHeight() const { return halfHeight_; }  // of an orthographic view, metres
  void SetHalfHeight(float metres) { halfHeight_ = metres; }
  float NearDistance() const { return nearDistance_; }
  float FarDistance() const { return farDistance_; }
  void SetDistances(float nearest, float farthest) { nearDistance_ = nearest, farDistance_ = farthest; }

  uint32_t LayerMask() const { return layerMask_; }  // a bit for each layer that is seen
  void SetLayerMask(uint32_t mask) { layerMask_ = mask; }
  int Order() const { return order_; }
  void SetOrder(int order) { order_ = order; }
  CameraBackground Background() const { return background_; }
  void SetBackground(CameraBackground background) { background_ = background; }
  const Color& BackgroundColor() const { return backgroundColor_; }
  void SetBackgroundColor(const Color& color) { backgroundColor_ = color; }

  // A texture made with Texture::Target, or none.
  const std::shared_ptr<Texture>& Target() const { return target_; }
  void SetTarget(std::shared_ptr<Texture> target) { target_ = std::move(target); }

  // Draws into the target now, also while switched off. False without a target or renderer.
  bool Render();
  // Takes a picture of this size now, whatever the target. Empty without a renderer.
  Image TakePicture(Int2 size);
  // All round from the camera's place, `size.x` twice `size.y`; its middle is the camera's forward direction.
  Image TakePanorama(Int2 size);
  // The two above stall the frame. These, for routines, do not, and give opaque pictures. A panorama's six sides are
  // drawn in separate frames, from where the camera is at the call; `heading` is the direction of its middle.
  Task<Image> CapturePicture(Int2 size);
  Task<Image> CapturePanorama(Int2 size, Quat heading);

  // Between the world and places in the picture, both 0..1 from the bottom left; z is the distance in
  // front of the camera. `aspect` is width by height.
  Vec3 WorldToView(Vec3 point, float aspect) const;
  Ray ViewToRay(Vec2 place, float aspect) const;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  float fieldOfView_ = 60;
  float halfHeight_ = 5;
  float nearDistance_ = 0.05f;
  float farDistance_ = 2000;
  uint32_t layerMask_ = ~(1u << kHiddenLayer);
  int order_ = 0;
  bool isOrthographic_ = false;
  CameraBackground background_ = CameraBackground::Sky;
  Color backgroundColor_{0.2f, 0.22f, 0.25f, 1};
  std::shared_ptr<Texture> target_;
};

}  // namespace engine
