/*
 * Draws one element's icon by copying the element's look and tooltip into its own images, and
 * places it on the panel. Initialise has to come before RefreshGraphics, which uses the linked
 * element unchecked. The icon also refers to its edge arrow, if it has one: enabling or disabling
 * the icon makes the arrow evaluate its state again, and Destroy removes both objects.
 */
#include "scenes/minimap/MinimapElementIndicator.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/UiImage.h"
#include "scenes/minimap/MinimapElement.h"
#include "scenes/minimap/MinimapOutOfFrameIndicator.h"
#include "ui/tooltips/HoverTooltips.h"

using namespace engine;

namespace brindlow {

COMPONENT(MinimapElementIndicator, FIELD(iconImage_).Required(), FIELD(outlineImage_).Required(),
          FIELD(secondaryColorImage_).Required(), FIELD(tooltip_).Required(), METHOD(OnIconPressed))

void MinimapElementIndicator::Initialise(MinimapElement& element) {
  linkedElement_ = &element;
  RefreshGraphics();
}

void MinimapElementIndicator::RefreshGraphics() {
  const MinimapIconLook& look = linkedElement_->Graphic();
  Owner().SetLocalScale(Vec3(look.ScaleFactor));
  iconImage_->SetSprite(look.Icon);
  iconImage_->SetColor(look.Color);
  outlineImage_->Owner().SetActive(look.UseOutline);
  outlineImage_->SetSprite(look.Icon);
  outlineImage_->SetColor(look.OutlineColor);
  const Vec4 secondary(look.SecondaryColor.r, look.SecondaryColor.g, look.SecondaryColor.b, look.SecondaryColor.a);
  // The squared length covers all four channels, so only a colour within about 0.00001 of all zero
  // hides the image. Opaque black gives 1 and stays shown.
  secondaryColorImage_->Owner().SetActive(glm::dot(secondary, secondary) >= 1e-10f);
  secondaryColorImage_->SetColor(look.SecondaryColor);
  tooltip_->SetName(linkedElement_->TooltipName());
  tooltip_->SetDescription(linkedElement_->TooltipDescription());
  // The flag is the opposite of the element's own: it is set for icons that don't turn with their
  // object.
  tooltip_->SetTooltipMatchesZRotation(!linkedElement_->MatchRotation());
}

// Every move makes the panel draw again, so icons that haven't moved are left alone.
void MinimapElementIndicator::Place(Vec2 fromCentre, float degrees) {
  const Vec3 position(fromCentre, 0);
  const Quat rotation = AngleAxis(degrees, kForward);
  if (position != Owner().LocalPosition() || rotation != Owner().LocalRotation())
    Owner().SetLocalPose(position, rotation);
}

void MinimapElementIndicator::Destroy() {
  // The arrow goes first, as the reference to it is a member of the object destroyed next.
  if (outOfFrameIndicator_) Owner().World().Destroy(&outOfFrameIndicator_->Owner());
  Owner().World().Destroy(&Owner());
}

void MinimapElementIndicator::OnIconPressed() {
  // A press on an icon without an element does nothing.
  if (linkedElement_) linkedElement_->OnIndicatorSelected();
}

void MinimapElementIndicator::SetOutOfFrameIndicator(MinimapOutOfFrameIndicator* arrow) {
  outOfFrameIndicator_ = arrow;
}

Color MinimapElementIndicator::Color() const {
  return iconImage_->Color();
}

Color MinimapElementIndicator::SecondaryColor() const {
  return secondaryColorImage_->Color();
}

void MinimapElementIndicator::EvaluateArrow() {
  if (outOfFrameIndicator_) outOfFrameIndicator_->EvaluateActiveState();
}

}  // namespace brindlow
