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
class BaseGlobalMaterialsManager : public engine::Component {
  RECORD(BaseGlobalMaterialsManager);

 public:
  static constexpr int kOrder = -400;
  static inline engine::Ref<BaseGlobalMaterialsManager> Instance;  // the one that woke last

  const std::shared_ptr<engine::Material>& GhostCloneMat() const { return ghostCloneMaterialInstance_; }
  const std::shared_ptr<engine::Material>& GhostTrailMat() const { return ghostTrailMat_; }
  const std::shared_ptr<engine::Material>& GhostTrailMat2() const { return ghostTrailMat2_; }

 protected:
  void OnWake() override;

 private:
  std::shared_ptr<engine::Material> ghostCloneMaterial_, ghostTrailMat_, ghostTrailMat2_;
  std::shared_ptr<engine::Material> ghostCloneMaterialInstance_;  // a copy of its own
};

class GlobalMaterialsManager : public BaseGlobalMaterialsManager {
  RECORD(GlobalMaterialsManager);

 public:
  std::shared_ptr<engine::Material> HiddenMat;  // of hidden parts
  engine::AnimationCurve PulseCurve;
};

}  // namespace brindlow
