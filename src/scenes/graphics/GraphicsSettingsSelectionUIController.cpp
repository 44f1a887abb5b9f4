/*
 * Keeps an index into a list of texts and redraws the text, the two buttons and one indicator per
 * text whenever it is set. SetUI and SetValue change the display silently, and a button press goes
 * through SetValue and then raises the event.
 */
#include "scenes/graphics/GraphicsSettingsSelectionUIController.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(GraphicsSettingsSelectionUIController, FIELD(leftButton_).Required(), FIELD(rightButton_).Required(),
          FIELD(inactiveButtonStateValue_), FIELD(valueText_).Required(), FIELD(stateIndicatorsContainer_).Required(),
          FIELD(stateIndicator_).Required(), METHOD(OnChangeSelectionButtonPressed))

void GraphicsSettingsSelectionUIController::SetUI(std::vector<std::string> texts) {
  stateValues_ = std::move(texts);
  // Three texts give a maximum of 2. An empty list would give -1, so it is raised to 0 to keep the
  // bounds of std::clamp in order.
  maxSelectionValue_ = std::max(static_cast<int>(stateValues_.size()) - 1, 0);
  // Fits the current index to the new list: 4 becomes 2 when there are three texts.
  SetValue(currentSelectionValue_);
}

void GraphicsSettingsSelectionUIController::SetValue(int value) {
  currentSelectionValue_ = std::clamp(value, 0, maxSelectionValue_);
  UpdateUI();
}

void GraphicsSettingsSelectionUIController::OnChangeSelectionButtonPressed(bool next) {
  SetValue(currentSelectionValue_ + (next ? 1 : -1));
  // Reports the index after clamping, so listeners never receive a step past either end.
  OnValueChanged(currentSelectionValue_);
}

void GraphicsSettingsSelectionUIController::UpdateUI() {
  const auto offer = [&](CanvasGroup& button, bool canStep) {
    button.SetInteractable(canStep);
    button.SetAlpha(canStep ? 1 : inactiveButtonStateValue_);
  };
  offer(*leftButton_, currentSelectionValue_ > 0);
  offer(*rightButton_, currentSelectionValue_ < maxSelectionValue_);
  const auto current = static_cast<size_t>(currentSelectionValue_);
  // With no texts the index is still 0 but has no element, so the old text stays.
  if (!stateValues_.empty()) valueText_->SetText(stateValues_[current]);
  stateIndicators_.Show(*stateIndicator_, *stateIndicatorsContainer_, stateValues_.size(),
                        [&](StateIndicatorGraphicHandler& dot, size_t i) { dot.SetState(i == current); });
}

}  // namespace brindlow
