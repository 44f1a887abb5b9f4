/*
 * Lends one colour picker to one user after another, each described by a request with its starting
 * colour and callbacks. Opening first ends the previous request, then sets the colour without an
 * event, places the picker beside the row and shows it. Changes go to the current request until
 * closing removes its callbacks.
 */
#include "inspection/structure/ProductStructureColorPicker.h"

#include "engine/data/Fields.h"
#include "engine/ui/ColorPicker.h"
#include "engine/ui/UiImage.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::Color;

COMPONENT(ProductStructureColorPicker, FIELD(colorPicker_).Required(), FIELD(defaultColorIndicator_).Required(),
          METHOD(CloseColorPicker), METHOD(ResetToDefaultColor), METHOD(OnValueChanged))

bool AreSameColour(const Color& a, const Color& b) {
  // The limit applies to the squared distance, so colours are the same when they lie less than
  // 0.00001 apart. A difference of 0.001 in one channel gives 0.000001 and counts as a change.
  const engine::Vec4 difference(a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a);
  return glm::dot(difference, difference) < 1e-10f;
}

void ProductStructureColorPicker::ShowColorPicker(Request request) {
  // The previous user is told before its request is overwritten, so that CurrentColor and
  // ColorChanged still answer for its colour in the callback.
  CloseColorPicker(false);
  request_ = std::move(request);
  SetColorPicker(request_.initial, true);
  defaultColorIndicator_->SetColor(DefaultColor());

  engine::RectTransform& rect = engine::RectOf(Owner());
  // Keeps the picker within its parent's height. With a parent of 1000 and a picker of 400 the
  // reach is 300, so a row at 450 opens it at 300. A picker taller than its parent gets a reach of
  // 0.
  const float reach = std::max((rect.Parent()->Size().y - rect.Size().y) / 2, 0.0f);
  const float height = request_.beside ? Owner().Parent()->ToLocal(request_.beside->Position()).y : 0;
  rect.SetAnchoredPosition({rect.AnchoredPosition().x, std::clamp(height, -reach, reach)});
  // The object is needed only for placing; the pointer is dropped because the row may be gone
  // while the picker is open.
  request_.beside = nullptr;
  Owner().SetActive(true);
}

void ProductStructureColorPicker::CloseColorPicker(bool panelCloseButtonPressed) {
  request_.onValueChanged = nullptr;
  // The callback is taken out before it is called, so a further close from within it finds none
  // and cannot call it twice.
  if (const Closed onClosed = std::exchange(request_.onClosed, nullptr)) onClosed(panelCloseButtonPressed);
  Owner().SetActive(false);
}

void ProductStructureColorPicker::SetColorPicker(Color colour, bool initialColor) {
  if (!initialColor) return colorPicker_->SetColor(colour);
  colorPicker_->SetColorQuietly(colour);
  request_.initial = CurrentColor();  // as the picker holds it, by hue, saturation and value
}

void ProductStructureColorPicker::ResetToDefaultColor() {
  SetColorPicker(DefaultColor(), false);
  if (request_.isForDefaultColour) ApplicationManager::Instance().ClearDefaultHighlightColor(serverDefaultColor_);
}

Color ProductStructureColorPicker::DefaultColor() const {
  return request_.isForDefaultColour ? serverDefaultColor_ : ApplicationManager::Instance().DefaultHighlightColor();
}

Color ProductStructureColorPicker::CurrentColor() const {
  return colorPicker_->Color();
}

bool ProductStructureColorPicker::ColorChanged() const {
  return !AreSameColour(CurrentColor(), request_.initial);
}

void ProductStructureColorPicker::OnValueChanged(Color colour) {
  if (request_.onValueChanged) request_.onValueChanged(colour);
}

}  // namespace brindlow
