/*
 * Measures the section box from its six sides and sends its centre, size and axis directions to
 * the shaders as global values. Enabling sends them once before the clip keyword is switched on,
 * so the first clipped frame has current values. After that they are sent again before each
 * render, until disabling switches the keyword off.
 */
#include "manipulation/sectioning/SectionBoxUpdater.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"

namespace brindlow {

using engine::ShaderGlobals;
using engine::Vec3;
using engine::Vec4;

COMPONENT(SectionBoxUpdater, FIELD(sectioningBoxSides_), FIELD(sectioningBoxSideOrigins_),
          FIELD(sectioningBox_).Required())

void SectionBoxUpdater::OnEnable() {
  UpdateSectioning();
  ShaderGlobals::EnableKeyword("CLIP_BOX");
}

void SectionBoxUpdater::OnDisable() {
  ShaderGlobals::DisableKeyword("CLIP_BOX");
}

void SectionBoxUpdater::UpdateSectioning() {
  static const engine::PropertyId kCentre("_SectionCentre"), kScale("_SectionScale");
  static const engine::PropertyId kDirections[] = {"_SectionDirX", "_SectionDirY", "_SectionDirZ"};
  // Where the pair of sides for x, y and z starts. The lists hold z before y, so y starts at 4 and
  // z at 2; the opposite side follows directly.
  constexpr int kFirstSide[] = {0, 4, 2};
  assert(sectioningBoxSides_.size() == 6 && sectioningBoxSideOrigins_.size() == 6);

  Vec3 centre, size;
  for (int axis = 0; axis < 3; ++axis) {
    const int first = kFirstSide[axis];
    const engine::SceneObject &side = *sectioningBoxSides_[first], &opposite = *sectioningBoxSides_[first + 1];
    centre[axis] = (side.LocalPosition()[axis] + opposite.LocalPosition()[axis]) / 2;
    size[axis] = glm::distance(side.Position(), opposite.Position());
    // Taken from the origins rather than the sides, because two sides that have been pushed
    // together would leave no direction to normalise.
    const Vec3 across = sectioningBoxSideOrigins_[first]->Position() - sectioningBoxSideOrigins_[first + 1]->Position();
    ShaderGlobals::SetVector(kDirections[axis], Vec4(engine::Normalized(across), 0));
  }
  sectioningBox_->SetLocalPosition(centre);
  // The size was measured in world units, so the scale above the cube is divided out: 2 metres
  // under a scale of 4 gives 0.5. Reading x alone relies on a uniform scale.
  sectioningBox_->SetLocalScale(size / Owner().WorldScale().x);
  ShaderGlobals::SetVector(kCentre, Vec4(sectioningBox_->Position(), 0));
  ShaderGlobals::SetVector(kScale, Vec4(size, 0));
}

}  // namespace brindlow
