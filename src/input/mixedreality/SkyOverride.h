#pragma once

#include <memory>

#include "engine/core/World.h"

namespace engine {
class Material;
}

namespace brindlow {

// Removes or replaces the active scene's sky while it exists. A sky that others set in that time is kept.
class SkyOverride {
 public:
  SkyOverride();
  ~SkyOverride();
  SkyOverride(const SkyOverride&) = delete;
  SkyOverride& operator=(const SkyOverride&) = delete;

  void Show(std::shared_ptr<engine::Material> sky);

 private:
  engine::Ref<engine::Scene> scene_;
  std::shared_ptr<engine::Material> original_, shown_;
};

}  // namespace brindlow
