#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Animator.h"
#include "engine/render/SkinFile.h"

namespace engine {

// Sets a skin file up when it wakes: an object for each joint, the mesh for the SkinnedMeshRenderer, and a clip for
// each pose for the Animator, which shows pose N while its number `poseNumber` is N.
class SkinnedModel : public Component {
  RECORD(SkinnedModel);

 public:
  static constexpr int kOrder = -10;  // before components that measure the mesh
  using Requires = Companions<SkinnedMeshRenderer, Animator>;

 protected:
  void OnWake() override;

 private:
  std::vector<Ref<SceneObject>> CreateBones() const;
  AnimationClip ClipOf(size_t pose, const std::vector<Ref<SceneObject>>& bones) const;

  std::shared_ptr<SkinFile> file_;
  std::string poseNumber_;
  float fadeSeconds_ = 0.3f;
  bool hasColliders_ = false;  // a box around each bone's part of the mesh, on the owner's layer
};

}  // namespace engine
