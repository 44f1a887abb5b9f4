/*
 * Turns pointer enter and exit events into tooltip requests. Two of the components use the shared
 * TooltipManager, one passing itself and the other passing strings. The third looks up the handler
 * that belongs to the event's ray and shows its text there. A missing manager or handler means
 * that no tooltip appears.
 */
#include "ui/tooltips/HoverTooltips.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiText.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/GazeRayTooltipHandler.h"
#include "ui/feedback/AudioFeedbackManager.h"
#include "ui/tooltips/TooltipManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(UITooltipBehaviour, FIELD(tooltipName_), FIELD(tooltipDescription_), FIELD(thisRect_), FIELD(fontSize_),
          FIELD(onHoverFeedback_), FIELD(tooltipMatchesZRotation_))
COMPONENT(TextHoverTooltip, FIELD(textToHover_).Required(), FIELD(tooltipOther_), FIELD(useLinkedTextAsTitle_))
COMPONENT(TooltipBehaviour, FIELD(isFollowingUser_), FIELD(tipText_))

RectTransform* UITooltipBehaviour::Rect() const {
  // An assigned rectangle takes precedence over the one on this object.
  return thisRect_ ? thisRect_.Get() : Owner().Get<RectTransform>();
}

void UITooltipBehaviour::OnPointerEnter(const PointerEvent& event) {
  // The flag covers both the haptic pulse and the sound; the tooltip is requested either way.
  if (onHoverFeedback_) {
    if (GestureManager* hands = GestureManager::Instance)
      hands->HapticFeedback(GestureManager::HapticEvent::PointerEnter, event);
    if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->GazeOver(Owner().Position());
  }
  // Passing the element itself lets OnDisable recognise its own tooltip later.
  if (TooltipManager* tooltips = TooltipManager::Instance) tooltips->ShowTooltip(this, fontSize_);
}

void UITooltipBehaviour::OnPointerExit(const PointerEvent&) {
  if (TooltipManager* tooltips = TooltipManager::Instance) tooltips->HideTooltip();
}

void UITooltipBehaviour::OnDisable() {
  TooltipManager* tooltips = TooltipManager::Instance;
  // An object disabled under the ray may get no exit event. The comparison keeps it from closing a
  // tooltip that now belongs to another element.
  if (tooltips && tooltips->CurrentTooltipBehaviour() == this) tooltips->HideTooltip();
}

void TextHoverTooltip::OnPointerEnter(const PointerEvent&) {
  TooltipManager* tooltips = TooltipManager::Instance;
  if (!tooltips) return;
  // Read at each hover, so the tooltip has the text as it is now.
  const std::string& linked = textToHover_->Text();
  // The two strings swap places with the flag. If the linked text is "Pump" and the other is
  // "Idle", the title is "Pump" when it is set and "Idle" when it is not.
  tooltips->ShowTooltip(useLinkedTextAsTitle_ ? linked : tooltipOther_, useLinkedTextAsTitle_ ? tooltipOther_ : linked,
                        Owner().Get<RectTransform>());
}

void TextHoverTooltip::OnPointerExit(const PointerEvent&) {
  if (TooltipManager* tooltips = TooltipManager::Instance) tooltips->HideTooltip();
}

void TooltipBehaviour::OnWake() {
  selectable_ = Owner().Get<Selectable>();
}

namespace {

// Null when there is no gaze manager, so callers must test the result.
GazeRayTooltipHandler* TooltipsOf(const PointerEvent& event) {
  const GazeManager* rays = GazeManager::Instance;
  return rays ? rays->GetCorrectGazeRayTooltipHandler(rays->GetGazeRayForPointerEventData(event)) : nullptr;
}

}  // namespace

void TooltipBehaviour::OnPointerEnter(const PointerEvent& event) {
  // A selectable is optional. Without one the tip shows on every enter; with one it shows only
  // while that is interactable.
  if (selectable_ && !selectable_->InteractableItself()) return;
  if (GazeRayTooltipHandler* tooltips = TooltipsOf(event))
    tooltips->ShowTooltip(GazeRayTooltipHandler::GazeRayTooltipType::Close, tipText_, isFollowingUser_);
}

void TooltipBehaviour::OnPointerExit(const PointerEvent& event) {
  // Interactability is not tested here, so a tip shown before the control was turned off still
  // goes away.
  if (GazeRayTooltipHandler* tooltips = TooltipsOf(event))
    tooltips->HideTooltip(GazeRayTooltipHandler::GazeRayTooltipType::Close);
}

}  // namespace brindlow
