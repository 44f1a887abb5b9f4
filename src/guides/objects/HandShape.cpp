/*
 * Loading reads the hand type from the record and passes it through SetHandShape, which keeps the
 * field, the record and the animator in step and fires a trigger such as StartOpenHand.
 */
#include "guides/objects/HandShape.h"

#include "engine/data/Fields.h"
#include "engine/render/Animator.h"
#include "guides/model/GuideDataManager.h"

namespace brindlow {

COMPONENT(HandShape, BASE(GuideShape))

void HandShape::InitialiseFromData(const std::string& name, int shapeInstanceIndex) {
  GuideShape::InitialiseFromData(name, shapeInstanceIndex);
  SetHandShape(DataManager().GetShapeHandType(*this));
}

void HandShape::SetHandShape(brindlow::HandType type) {
  handType_ = type;
  DataManager().SetShapeHandType(*this, type);
  if (animator_) animator_->SetTrigger(fmt::format("Start{}", engine::EnumText(type)));
}

}  // namespace brindlow
