#pragma once

#include <memory>

#include "engine/core/Ref.h"
#include "model/outline/ScopedOutline.h"

namespace engine {
class Material;
}

namespace brindlow {

class ComponentInstance;

// Marks a component for as long as it lives: with its bounding box, or with an outline in the material's colour. Of
// several on one component, the last to end removes the mark.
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
