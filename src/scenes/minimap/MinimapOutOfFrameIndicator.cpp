/*
 * Keeps one edge arrow in step with one icon of the map. SetTargetElementIndicator ties the two
 * together and has to come first, since until then UpdatePosition does nothing. After that
 * UpdatePosition decides on each call whether the arrow shows, and only a shown arrow is moved and
 * turned.
 */
#include "scenes/minimap/MinimapOutOfFrameIndicator.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/UiImage.h"
#include "scenes/minimap/MinimapElement.h"
#include "scenes/minimap/MinimapElementIndicator.h"
#include "ui/UIHelpers.h"

using namespace engine;

namespace brindlow {

COMPONENT(MinimapOutOfFrameIndicator, FIELD(image_).Required(), FIELD(mapEdgePadding_), FIELD(elementAlpha_))

void MinimapOutOfFrameIndicator::SetTargetElementIndicator(MinimapElementIndicator& target, RectTransform& mapRect) {
  target_ = &target;
  mapRect_ = &mapRect;
  // The link back lets the panel find this arrow through the icon, so that it doesn't make a
  // second one.
  target.SetOutOfFrameIndicator(this);
  const bool usesSecondary = target.LinkedElement()->Graphic().UseSecondaryForOutOfFrameIndicator;
  SetColor(UIHelpers::GetColorWithAlpha(usesSecondary ? target.SecondaryColor() : target.Color(), elementAlpha_));
}

void MinimapOutOfFrameIndicator::SetColor(Color color) {
  image_->SetColor(color);
}

void MinimapOutOfFrameIndicator::EvaluateActiveState() {
  const MinimapElement* element = target_ ? target_->LinkedElement() : nullptr;
  Owner().SetActive(element && element->TrackOutOfFrame() && !target_->IsInFrame() &&
                    target_->Owner().IsActiveInHierarchy());
}

void MinimapOutOfFrameIndicator::UpdatePosition() {
  if (!target_) return;
  EvaluateActiveState();
  if (!Owner().IsActive()) return;
  // With an area of 400 by 400 and a padding of 10, reach is 190 each way. An icon at (300, 50) is
  // clamped to (190, 50), which leaves side (1, 0), and atan2(-1, 0) turns the arrow by -90
  // degrees.
  const Vec2 reach = mapRect_->Size() / 2.0f - mapEdgePadding_;
  const Vec2 target(target_->Owner().LocalPosition());
  const Vec2 place = glm::clamp(target, -reach, reach);
  const Vec2 side = glm::sign(target - place);  // one of eight directions
  const float degrees = side == Vec2(0) ? 0 : glm::degrees(std::atan2(-side.x, side.y));
  Owner().SetLocalPose(Vec3(place, 0), AngleAxis(degrees, kForward));
}

}  // namespace brindlow
