/*
 * Copies the section box, plane and sphere out of the shader globals and tests places against that
 * copy. Current takes the values at one moment, and Removes works on them alone. It knows nothing
 * of materials, so Concerns has to be asked separately whether an object takes part in the cut.
 */
#include "engine/render/SectionCut.h"

#include <algorithm>

#include "engine/core/SceneObject.h"
#include "engine/render/Renderable.h"

namespace engine {

SectionCut SectionCut::Current() {
  static const PropertyId kCentre("_SectionCentre"), kScale("_SectionScale"), kPoint("_SectionPoint");
  static const PropertyId kPlane("_SectionPlane"), kRadius("_Radius");
  static const PropertyId kDirections[] = {"_SectionDirX", "_SectionDirY", "_SectionDirZ"};
  static const PropertyId kBoxOn("CLIP_BOX"), kPlaneOn("CLIP_PLANE"), kSphereOn("CLIP_SPHERE");
  SectionCut cut;
  cut.centre = ShaderGlobals::GetVector(kCentre);
  for (int i = 0; i < 3; ++i) cut.directions[i] = ShaderGlobals::GetVector(kDirections[i]);
  cut.size = ShaderGlobals::GetVector(kScale);
  cut.point = ShaderGlobals::GetVector(kPoint);
  cut.normal = ShaderGlobals::GetVector(kPlane);
  cut.radius = ShaderGlobals::GetFloat(kRadius);
  cut.hasBox = ShaderGlobals::IsKeywordEnabled(kBoxOn);
  cut.hasPlane = ShaderGlobals::IsKeywordEnabled(kPlaneOn);
  cut.hasSphere = ShaderGlobals::IsKeywordEnabled(kSphereOn);
  return cut;
}

bool SectionCut::Removes(Vec3 place) const {
  // size is the full extent, so half of it counts on each side of the centre: with 4 and a
  // direction of length 1, a place 2.5 along it is removed and one at 2 stays. Being cut by one
  // shape is enough.
  for (int i = 0; hasBox && i < 3; ++i)
    if (std::abs(glm::dot(place - centre, directions[i])) > size[i] / 2) return true;
  if (hasPlane && glm::dot(place - point, normal) > 0) return true;
  return hasSphere && glm::distance(place, point) > radius;
}

bool SectionCut::Concerns(const SceneObject& object) {
  static const PropertyId kPerformSectioning("_PerformSectioning");
  const auto* renderer = object.Get<Renderable>();
  // One material above 0.5 is enough; empty material slots are passed over, and an object without
  // a Renderable gives false.
  return renderer && std::ranges::any_of(renderer->SharedMaterials(), [](const std::shared_ptr<Material>& material) {
           return material && material->GetFloat(kPerformSectioning) > 0.5f;
         });
}

}  // namespace engine
