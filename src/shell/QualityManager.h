#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class Material;
}

namespace brindlow {

// The materials, shadows and resolution of one rendering quality.
struct QualityLevel {
  RECORD(QualityLevel);
  std::string Name;
  std::shared_ptr<engine::Material> opaque, transparent, points;
  bool castShadows = true;
  bool receiveShadows = true;
  float renderScale = 1;
};

// The quality in use; level 0 is the highest.
class QualityManager : public engine::Component {
  RECORD(QualityManager);

 public:
  static inline engine::Ref<QualityManager> Instance;
  int Level() const { return level_; }
  void SetQuality(int level);  // throws std::out_of_range, and keeps the level, for one that isn't there
  const QualityLevel& Current() const { return levels_.at(static_cast<size_t>(level_)); }

  // No caller yet.
  const std::shared_ptr<engine::Material>& HighQualityTransparentMaterial() const { return levels_.at(0).transparent; }

 protected:
  void OnWake() override { Instance = this; }

 private:
  std::vector<QualityLevel> levels_;
  int level_ = 0;
};

}  // namespace brindlow
