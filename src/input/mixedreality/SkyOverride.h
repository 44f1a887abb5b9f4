#pragma once

#include <memory>

#include "engine/core/World.h"

namespace engine {
class Material;
}

namespace brindlow {

// Takes the active scene's sky away for as long as it lives. A sky that somebody else sets in that time stays.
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
