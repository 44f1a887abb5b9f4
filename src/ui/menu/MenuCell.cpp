/*
 * Applies one look, one sound and one haptic pulse to a menu cell, whichever component drives it.
 * The functions hold no state: they work on the objects passed in and look up the managers at each
 * call. Where a manager is absent its feedback is skipped and the cell still works.
 */
#include "ui/menu/MenuCell.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/UiImage.h"
#include "input/gestures/GestureManager.h"
#include "ui/feedback/AudioFeedbackManager.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/tooltips/TooltipManager.h"

using namespace engine;

namespace brindlow::MenuCell {

void SetSize(SceneObject& cell, Vec2 size) {
  RectOf(cell).SetSize(size);
  LayoutElement* element = cell.GetOrAdd<LayoutElement>();
  element->SetMinimum(size);
  element->SetPreferred(size);
}

void SetInteractable(CanvasGroup& group, bool isInteractable) {
  const InteractionMenuManager* menu = InteractionMenuManager::Instance;
  group.SetInteractable(isInteractable);
  // Without a menu manager there is no dimmed value to read, so a disabled cell then keeps full
  // alpha.
  group.SetAlpha(isInteractable || !menu ? 1 : menu->SelectableDisabledAlpha());
}

void SetBackground(UiImage& background, Color colour) {
  colour.a = background.Color().a;
  background.SetColor(colour);
}

void SetIcon(UiImage& icon, std::shared_ptr<Sprite> sprite) {
  // Tested before the move below: a moved-from pointer may be null, which would disable the icon.
  icon.SetEnabled(sprite != nullptr);
  icon.SetSprite(std::move(sprite));
}

void PlayHoverFeedback(const SceneObject& cell, const PointerEvent& event) {
  if (GestureManager* hands = GestureManager::Instance)
    hands->HapticFeedback(GestureManager::HapticEvent::PointerEnter, event);
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->GazeOver(cell.Position());
}

void PlayTap(const SceneObject& cell) {
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->Tap(cell.Position());
}

void HideTooltip() {
  if (TooltipManager* tooltips = TooltipManager::Instance) tooltips->HideTooltip();
}

}  // namespace brindlow::MenuCell
