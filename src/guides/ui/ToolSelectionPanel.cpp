/*
 * Fades a small panel in and out and holds it beside the left hand while it is active.
 * SetToolSelectionPanelActiveState is the way in for both the caller and the held grip, and it
 * stops a running fade before starting its own, so that two fades never set the alpha against each
 * other.
 */
#include "guides/ui/ToolSelectionPanel.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/Canvas.h"
#include "guides/hands/TooltipHandler.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(ToolSelectionPanel, FIELD(toolSelectionPanel_).Required(), FIELD(canvasGroup_).Required(),
          FIELD(fadeInCurve_), FIELD(fadeOutCurve_), METHOD(SetToolSelectionPanelActiveState))

namespace {

constexpr float kHoldTime = 1, kFadeTime = 0.5f / 1.5f;  // seconds
constexpr float kBesideHand = 0.025f;                    // metres

GestureHandler& LeftHand() {
  return *GestureManager::Instance->SecondaryControllerGestureHandler();
}

}  // namespace

void ToolSelectionPanel::SetToolSelectionPanelActiveState(bool active) {
  // The exchange returns the old value, so the handlers are added on the first call only; adding
  // them again would start several timers for one press.
  if (!std::exchange(listensToGrip_, true)) {
    LeftHand().GripPressed.Add(this, &ToolSelectionPanel::OnGripPressed);
    LeftHand().GripReleased.Add(this, &ToolSelectionPanel::OnGripReleased);
  }
  if (!active) TooltipHandler::HideTooltip();
  fade_.Stop();
  fade_ = StartRoutine(Fade(active));
}

void ToolSelectionPanel::OnGripPressed() {
  gripHeld_ = true;
  // Judged when the second is over: a grip that is no longer held then opens nothing.
  CallAfter(kHoldTime, [this] {
    if (gripHeld_ && LeftHand().GripHeld()) SetToolSelectionPanelActiveState(true);
  });
}

void ToolSelectionPanel::OnLateUpdate() {
  if (!toolSelectionPanel_->IsActive()) return;
  const SceneObject& hand = LeftHand().Owner();
  toolSelectionPanel_->SetPose(hand.Position() + hand.Right() * kBesideHand,
                               hand.Rotation() * FromAngles({45, -45, 0}));
}

Routine ToolSelectionPanel::Fade(bool isOpening) {
  if (isOpening) toolSelectionPanel_->SetActive(true);
  for (float elapsed = 0; elapsed < kFadeTime; co_await NextFrame()) {
    elapsed += Clock::Step();
    // The last step may overshoot, hence the clamp: with frames of 0.1 s, elapsed ends at 0.4, and
    // 0.4 / 0.333 = 1.2 becomes 1.
    canvasGroup_->SetAlpha((isOpening ? fadeInCurve_ : fadeOutCurve_).At(Clamp01(elapsed / kFadeTime)));
  }
  // Ends at exactly 1 or 0, whatever value the curve ends on.
  canvasGroup_->SetAlpha(isOpening ? 1 : 0);
  if (isOpening) co_return;
  TooltipHandler::HideTooltip();
  toolSelectionPanel_->SetActive(false);
}

}  // namespace brindlow
