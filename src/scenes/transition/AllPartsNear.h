#pragma once

#include <vector>

#include "engine/core/Ref.h"

namespace brindlow {

class QuadTreeBoxContainer;

// Draws all parts as if the user stood beside them, while it lives: for a picture that is taken within one call.
class AllPartsNear {
 public:
  AllPartsNear();
  AllPartsNear(const AllPartsNear&) = delete;
  ~AllPartsNear();

 private:
  std::vector<engine::Ref<QuadTreeBoxContainer>> boxes_;  // that stood in for parts
};

}  // namespace brindlow
