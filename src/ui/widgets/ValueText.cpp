/*
 * Writes a slider's value through the authored format into the text on the same object, on each
 * change of the slider.
 */
#include "ui/widgets/ValueText.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiText.h"
#include "ui/widgets/ValueFormat.h"

namespace brindlow {

COMPONENT(ValueText, FIELD(slider_).Required(), FIELD(format_), METHOD(Show))

void ValueText::OnWake() {
  slider_->Changed.Add(this, &ValueText::Show);
}

// Fills the text at once, without waiting for the slider to move.
void ValueText::OnEnable() {
  Show(slider_->Value());
}

void ValueText::Show(float value) {
  if (auto* text = Owner().Get<engine::UiText>()) text->SetText(FormatValue(format_, value));
}

}  // namespace brindlow
