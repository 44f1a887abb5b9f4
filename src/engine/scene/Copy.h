#pragma once

#include <functional>

#include "engine/core/SceneObject.h"

namespace engine {

// Copies an object with all below it: transforms, flags, components and what their field tables list.
// References within the copied tree point into the copy, others stay; so do bindings made in scene
// files. The copy takes the source's own active flag, and wakes inside the call if that lets it.
// `prepare` sees it before.
SceneObject* Copy(SceneObject& source, SceneObject* parent = nullptr,
                  const std::function<void(SceneObject&)>& prepare = {});

}  // namespace engine
