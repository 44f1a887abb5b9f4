/*
 * Turns a skin file into a living object when it wakes: a tree of bone objects, the mesh with its
 * skin, and one animation clip for each pose. The joint's index ties these together, as bones,
 * rest poses and posed joints are all read by it. The bones must exist before the clips, whose
 * tracks point at them.
 */
#include "engine/render/SkinnedModel.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/physics/BoxCollider.h"

namespace engine {

COMPONENT(SkinnedModel, FIELD(file_).Required(), FIELD(poseNumber_), FIELD(fadeSeconds_), FIELD(hasColliders_))

void SkinnedModel::OnWake() {
  auto* renderer = Owner().Get<SkinnedMeshRenderer>();
  if (!file_ || renderer->Mesh()) return;  // the copy of a woken one has its bones already
  const std::vector<Ref<SceneObject>> bones = CreateBones();
  renderer->SetMesh(file_->mesh, file_->skin);
  renderer->SetBones(bones);
  std::vector<AnimationClip> clips;
  for (size_t pose = 0; pose < file_->poses.size(); ++pose) clips.push_back(ClipOf(pose, bones));
  Owner().Get<Animator>()->SetClips(std::move(clips));
}

std::vector<Ref<SceneObject>> SkinnedModel::CreateBones() const {
  std::vector<Ref<SceneObject>> bones;
  for (const SkinFileData::Joint& joint : file_->joints) {
    // The number of bones made so far is also the index of the current joint.
    const Bounds& bounds = file_->jointBounds[bones.size()];
    // A parent has to come before its children in the file, because its object is looked up among
    // those already made. A negative parent means the owner.
    SceneObject* bone = Owner().World().Create(joint.name, joint.parent < 0 ? &Owner() : bones[joint.parent].Get());
    bone->SetLocalPose(joint.rest.position, joint.rest.rotation);
    bone->SetLayer(Owner().Layer());
    if (hasColliders_ && !bounds.IsEmpty()) {
      auto* box = bone->Add<BoxCollider>();
      box->SetCentre(bounds.Centre());
      box->SetSize(bounds.Size());
    }
    bones.emplace_back(bone);
  }
  return bones;
}

AnimationClip SkinnedModel::ClipOf(size_t pose, const std::vector<Ref<SceneObject>>& bones) const {
  // With a poseNumber_ of "stance", the third pose is shown when "stance=2".
  AnimationClip clip{.when = fmt::format("{}={}", poseNumber_, pose), .seconds = 0, .fadeSeconds = fadeSeconds_};
  for (size_t i = 0; i < bones.size(); ++i) {
    // Adds a track that keeps one value throughout, and none where the pose hardly differs from
    // rest. Adding the axis relies on X, Y and Z following each other in AnimatedValue.
    const auto hold = [&](AnimatedValue first, int axis, float value) {
      if (std::abs(value) < 1e-4f) return;
      clip.tracks.push_back({.part = bones[i],
                             .value = static_cast<AnimatedValue>(static_cast<int>(first) + axis),
                             .curve = AnimationCurve::Line(0, value, 1, value)});
    };
    const Pose &rest = file_->joints[i].rest, &posed = file_->poses[pose].joints[i];
    // The turn that leads from rest to the pose, seen from the resting bone: rest * turn = posed.
    const Vec3 angles = ToAngles(glm::inverse(rest.rotation) * posed.rotation);
    for (int axis = 0; axis < 3; ++axis) {
      hold(AnimatedValue::PositionX, axis, posed.position[axis] - rest.position[axis]);
      hold(AnimatedValue::AngleX, axis, AngleFromTo(0, angles[axis]));
    }
  }
  return clip;
}

}  // namespace engine
