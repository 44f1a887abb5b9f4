#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/math/Types.h"

namespace engine {

// Finds and describes what the main camera shows. Searches the whole scene: for scripts and tests, not for every frame.
class View {
 public:
  // The middle of what an object shows: of its rectangle, its meshes, or else its place.
  static Vec3 CentreOf(const SceneObject& object);
  // On its rectangle, from (0, 0) at the lower left to (1, 1).
  static Vec3 PointOn(const SceneObject& rectangle, Vec2 fraction);
  // Where a ray from `from` meets the object, near its middle; the middle itself when no ray does.
  static Vec3 SpotOn(const SceneObject& object, Vec3 from);
  static bool IsVisible(const SceneObject& object);  // active, and neither faded out nor on a disabled canvas
  static bool IsInView(const SceneObject& object);

  // The visible objects that a target names: see docs/driver.md.
  static std::vector<SceneObject*> FindAll(std::string_view target);
  // Of these the nearest one in view, or else the nearest. None when there is none.
  static SceneObject* Find(std::string_view target);
  // The control that the object is, is part of, or holds.
  template <class Control>
  static Control* ControlOf(const SceneObject& object) {
    Control* control = object.GetInParents<Control>();
    return control ? control : object.GetBelow<Control>();
  }

  // A line for each text, with the control it belongs to.
  static std::string Describe();
  static std::string PathOf(const SceneObject& object);
  static std::string Written(Vec3 vector);  // as in scripts
};

}  // namespace engine
