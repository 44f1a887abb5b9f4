/*
 * Shows one of an arrow's forms, chosen by the blend state that the guide data holds for it.
 */
#include "guides/objects/ArrowShape.h"

#include "engine/data/Fields.h"
#include "guides/model/GuideDataManager.h"

namespace brindlow {

COMPONENT(ArrowShape, BASE(GuideShape), FIELD(forms_))

void ArrowShape::InitialiseFromData(const std::string& name, int shapeInstanceIndex) {
  GuideShape::InitialiseFromData(name, shapeInstanceIndex);
  SetArrowCurvature(DataManager().GetShapeBlendState(*this));
}

void ArrowShape::SetArrowCurvature(int blendState) {
  DataManager().SetShapeBlendState(*this, blendState);
  // With three forms, 0 to 2 are accepted, while 3 or -1 leaves the shown form and
  // currentCurvature_ as they were.
  if (blendState < 0 || blendState >= std::ssize(forms_)) return;
  currentCurvature_ = static_cast<ArrowCurvature>(blendState);
  for (int i = 0; i < std::ssize(forms_); ++i) forms_[i]->SetActive(i == blendState);
}

}  // namespace brindlow
