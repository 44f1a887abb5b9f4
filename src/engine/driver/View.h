#pragma once

#include <string>
#include <string_view>

#include "engine/core/SceneObject.h"
#include "engine/math/Types.h"

namespace engine {

// What the main camera shows, as a person would tell it. Looks through the whole scene: for scripts
// and tests, not for every frame.
class View {
 public:
  // The middle of what an object shows: of its rectangle, its meshes, or else its place.
  static Vec3 CentreOf(const SceneObject& object);
  static bool IsInView(const SceneObject& object);

  // By name, end of path or shown text: the nearest one in view, or else any that is active. None when there is none.
  static SceneObject* Find(std::string_view target);

  // A line for each text, with the control it belongs to.
  static std::string Describe();
  static std::string PathOf(const SceneObject& object);
};

}  // namespace engine
