#pragma once

#include "engine/math/Types.h"

namespace engine {

class SceneObject;

// What the section box, plane and sphere remove from all that is drawn with a material whose _PerformSectioning is 1:
// the values of ShaderGlobals, for drawing and for rays alike.
struct SectionCut {
  Vec3 centre{0};  // of the box
  Vec3 directions[3] = {};
  Vec3 size{0};
  Vec3 point{0};  // on the plane, and the sphere's middle
  Vec3 normal{0};
  float radius = 0;
  bool hasBox = false, hasPlane = false, hasSphere = false;

  static SectionCut Current();
  bool IsOn() const { return hasBox || hasPlane || hasSphere; }
  bool Removes(Vec3 place) const;                   // as IsCutAway of the shaders
  static bool Concerns(const SceneObject& object);  // whether what it draws can be cut
};

}  // namespace engine
