/*
 * Shows this object's text in the tooltip of the ray that points at it, and remembers that handler
 * so that hiding needs no ray.
 */
#include "ui/tooltips/TextTipBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/GazeRayTooltipHandler.h"

namespace brindlow {

COMPONENT(TextTipBehaviour)

namespace {
constexpr auto kClose = GazeRayTooltipHandler::GazeRayTooltipType::Close;
}

void TextTipBehaviour::ShowTip(const IGazeRay* ray) {
  // Another ray may lead to another handler. Hiding first keeps the old tip from being left behind
  // when shownIn_ is overwritten.
  HideTip();
  const auto* text = Owner().Get<engine::UiText>();
  if (!text || !ray || !GazeManager::Instance) return;
  shownIn_ = GazeManager::Instance->GetCorrectGazeRayTooltipHandler(ray);
  if (shownIn_) shownIn_->ShowTooltip(kClose, text->Text(), true);
}

void TextTipBehaviour::HideTip() {
  // Cleared as it is read, so an exit followed by a disable hides only once.
  if (GazeRayTooltipHandler* tooltips = std::exchange(shownIn_, nullptr)) tooltips->HideTooltip(kClose);
}

void TextTipBehaviour::OnPointerEnter(const engine::PointerEvent& event) {
  if (GazeManager::Instance) ShowTip(GazeManager::Instance->GetGazeRayForPointerEventData(event));
}

}  // namespace brindlow
