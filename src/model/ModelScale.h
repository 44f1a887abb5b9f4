#pragma once

#include "engine/core/SceneObject.h"

namespace brindlow::TransformExtensions {

// Metres in a unit of the model that the object is a part of; millimetres when it belongs to none.
float GetModelScale(const engine::SceneObject* modelChild);

}  // namespace brindlow::TransformExtensions
