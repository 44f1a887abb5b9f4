#pragma once

#include <memory>

#include "engine/core/Ref.h"
#include "model/outline/ScopedOutline.h"

namespace engine {
class Material;
}

namespace brindlow {

class ComponentInstance;

// Highlights a component during this object's lifetime, with its bounding box or with an outline in the material's
// colour. If there are several for one component, the last one removes the highlight.
class GrabHighlight {
 public:
  enum class Style { Box, Outline };

  GrabHighlight(ComponentInstance& component, const std::shared_ptr<engine::Material>& material, Style style);
  GrabHighlight(const GrabHighlight&) = delete;
  GrabHighlight& operator=(const GrabHighlight&) = delete;
  ~GrabHighlight();

  ComponentInstance* Target() const { return component_; }

 private:
  engine::Ref<ComponentInstance> component_;
  Style style_;
  ScopedOutline outline_;
};

}  // namespace brindlow
