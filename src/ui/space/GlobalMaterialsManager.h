#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/math/AnimationCurve.h"

namespace engine {
class Material;
}  // namespace engine

namespace brindlow {

// The materials of ghosts, shared by several tools.
class GlobalMaterialsManager : public engine::Component {
  RECORD(GlobalMaterialsManager);

 public:
  static constexpr int kOrder = -400;
  static inline engine::Ref<GlobalMaterialsManager> Instance;  // the one that woke last

  std::shared_ptr<engine::Material> HiddenMat;  // of hidden parts
  engine::AnimationCurve PulseCurve;

  const std::shared_ptr<engine::Material>& GhostCloneMat() const { return ghostCloneMaterialInstance_; }
  const std::shared_ptr<engine::Material>& GhostTrailMat() const { return ghostTrailMat_; }
  const std::shared_ptr<engine::Material>& GhostTrailMat2() const { return ghostTrailMat2_; }

 protected:
  void OnWake() override;

 private:
  std::shared_ptr<engine::Material> ghostCloneMaterial_, ghostTrailMat_, ghostTrailMat2_;
  std::shared_ptr<engine::Material> ghostCloneMaterialInstance_;  // a copy of its own
};

using BaseGlobalMaterialsManager = GlobalMaterialsManager;

}  // namespace brindlow
