/*
 * Dresses and tints an avatar's body, and late in each frame fits it to the tracked head. The
 * order there matters: the neck turns first, which moves the eyes, and only then is the whole body
 * shifted to bring the eyes to the head.
 */
#include "collaboration/sessions/avatars/AvatarNeckTracking.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"

namespace brindlow {

COMPONENT(AvatarNeckTracking, FIELD(neckBone_).Required(), FIELD(eyeBone_).Required(), FIELD(xOffset_), FIELD(yOffset_),
          FIELD(zOffset_), FIELD(torso_).Required(), FIELD(viveModel_), FIELD(oculusModel_), FIELD(hololensModel_),
          FIELD(indexModel_), FIELD(glassesModel_))

engine::SceneObject* AvatarNeckTracking::HeadsetOf(DevicePlatform device) const {
  switch (device) {
    case DevicePlatform::Vive:
      return viveModel_;
    case DevicePlatform::Index:
      return indexModel_;
    case DevicePlatform::Oculus:
    case DevicePlatform::WindowsMR:
    case DevicePlatform::HTCFocus3:
      return oculusModel_;
    case DevicePlatform::HoloLens:
    case DevicePlatform::HoloLens2:
      return hololensModel_;
    default:
      return nullptr;
  }
}

// Only switches models on. A device without a headset model, or a model that isn't set, shows
// nothing.
void AvatarNeckTracking::ShowEyewear(AvatarEyewear eyewear, DevicePlatform device) {
  if (eyewear == AvatarEyewear::Glasses && glassesModel_) glassesModel_->SetActive(true);
  if (engine::SceneObject* headset = HeadsetOf(device); headset && eyewear == AvatarEyewear::HMD)
    headset->SetActive(true);
}

std::shared_ptr<engine::Material> AvatarNeckTracking::Tint(engine::Color colour) {
  const std::shared_ptr<engine::Material> material = torso_->PrivateMaterial();
  material->SetMainColor(colour);
  return material;
}

void AvatarNeckTracking::OnLateUpdate() {
  if (!avatarParent_) return;
  neckBone_->SetRotation(avatarParent_->Rotation());
  // The rotation set above starts afresh from the head each frame, so the offset doesn't add up.
  if (const engine::Vec3 offset(xOffset_, yOffset_, zOffset_); offset != engine::Vec3(0))
    neckBone_->SetLocalAngles(neckBone_->LocalAngles() + offset);
  Owner().SetPosition(Owner().Position() + avatarParent_->Position() - eyeBone_->Position());

  constexpr float kWithinHead = 0.3f;  // metres between the eyes
  const engine::Camera* camera = engine::Camera::Main();
  // Measured from the tracked head, which hiding the neck doesn't move, so the head can come back.
  // Without a main camera it is shown.
  neckBone_->SetActive(!camera ||
                       glm::distance(camera->Owner().Position(), avatarParent_->Position()) > kWithinHead);
}

}  // namespace brindlow
