#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Types.h"

namespace brindlow {

// Keeps menus out of a model for as long as rays pass its parts. Whoever stands within its box is not concerned.
class ModelBackstop {
 public:
  ModelBackstop(const engine::SceneObject& model, const engine::Bounds& localBounds);
  ~ModelBackstop();
  ModelBackstop(const ModelBackstop&) = delete;
  ModelBackstop& operator=(const ModelBackstop&) = delete;

  // How far along the line, from 0 to 1, the first of them begins; 1 when there is none.
  static float FirstBetween(engine::Vec3 from, engine::Vec3 to);

 private:
  engine::Ref<const engine::SceneObject> model_;
  engine::Bounds localBounds_;
};

}  // namespace brindlow
