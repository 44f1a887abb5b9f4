/*
 * Picks which parts of a small avatar are shown from the user's data, then poses it late in each
 * frame from the object three levels above its own. That object's pitch is split between neck and
 * body.
 */
#include "collaboration/sessions/avatars/AvatarDisplayViewModel.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"
#include "protocol/AvatarData.h"
#include "web/records/PlatformRecords.h"

namespace brindlow {

COMPONENT(AvatarDisplayViewModel, FIELD(neckJoint_).Required(), FIELD(pivotPoint_).Required(),
          FIELD(headHair_).Required(), FIELD(headNoHair_).Required(), FIELD(torso_).Required(),
          FIELD(capNoHair_).Required(), FIELD(capHair_).Required(), FIELD(glasses_).Required(),
          FIELD(headset_).Required())

void AvatarDisplayViewModel::ConfigureAvatar(const AvatarData& data) {
  // The body value is a set of bit flags, so head and torso can be present independently.
  const auto has = [&](AvatarBody part) { return (static_cast<int>(data.body) & static_cast<int>(part)) != 0; };
  // A cap with hair goes on the head with hair, a plain cap on the one without.
  const bool hasHair = data.headwear == AvatarHeadwear::Hair || data.headwear == AvatarHeadwear::CapWithHair;
  headHair_->SetActive(has(AvatarBody::Head) && hasHair);
  headNoHair_->SetActive(has(AvatarBody::Head) && !hasHair);
  capHair_->SetActive(data.headwear == AvatarHeadwear::CapWithHair);
  capNoHair_->SetActive(data.headwear == AvatarHeadwear::Cap);
  headset_->SetActive(data.eyewear == AvatarEyewear::HMD);
  glasses_->SetActive(data.eyewear == AvatarEyewear::Glasses);
  torso_->SetActive(has(AvatarBody::Torso));
  if (auto* renderer = torso_->GetBelow<engine::Renderable>(engine::Reach::InactiveToo))
    renderer->PrivateMaterial()->SetMainColor(data.colour);
}

void AvatarDisplayViewModel::OnLateUpdate() {
  constexpr float kNeckLimit = 55;  // degrees
  engine::SceneObject& avatarRoot = *Owner().Parent()->Parent();
  const engine::SceneObject& root = *avatarRoot.Parent();
  const engine::Vec3 angles = root.Angles();
  const float pitch = engine::AngleFromTo(0, angles.x);
  // A pitch of 70 gives the neck 55 and leaves 15 for the body; at 40 the body stays upright.
  const float neckPitch = std::clamp(pitch, -kNeckLimit, kNeckLimit);
  avatarRoot.SetAngles({pitch - neckPitch, angles.y, 0});
  neckJoint_->SetLocalAngles({neckPitch, 0, angles.z});
  // Comes after both rotations, because they move the pivot that is brought back to the root's
  // position here.
  avatarRoot.SetPosition(avatarRoot.Position() + root.Position() - pivotPoint_->Position());
}

}  // namespace brindlow
