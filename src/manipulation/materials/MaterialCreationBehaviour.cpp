/*
 * Turns the editor's controls into material values and back. Edited reads the controls anew for
 * each preview and each save, so there is no second copy that could fall out of step. Saving hands
 * the values to the library page, whose outcome chooses the message, and the message blocks the
 * editor until a timer lifts it.
 */
#include "manipulation/materials/MaterialCreationBehaviour.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "manipulation/materials/CustomMaterialsBehaviour.h"

namespace brindlow {

COMPONENT(MaterialCreationBehaviour, FIELD(customMaterialsBehaviour_).Required(), FIELD(colorPicker_).Required(),
          FIELD(alphaSlider_).Required(), FIELD(metallicSlider_).Required(), FIELD(smoothnessSlider_).Required(),
          FIELD(materialName_).Required(), FIELD(exampleMaterialRenderer_).Required(), FIELD(saveButton_).Required(),
          FIELD(blockingPanel_).Required(), FIELD(mainUICanvasGroup_).Required(),
          FIELD(blockingPanelMessageText_).Required(), FIELD(savedMessageDisplayTime_), METHOD(ShowPreview),
          METHOD(SaveMaterial))

namespace {

constexpr float kSliderRange = 255;

}  // namespace

void MaterialCreationBehaviour::OnEnable() {
  // Starts unblocked, whatever state the editor was left in.
  SetBlockingUIState(false);
  ShowPreview();
}

MaterialValues MaterialCreationBehaviour::Edited() const {
  engine::Color colour = colorPicker_->Color();
  // Alpha comes from its own slider and replaces the picker's. A slider at 51 gives 51 / 255 =
  // 0.2, and EditCustomMaterial turns 0.2 back into 51.
  colour.a = alphaSlider_->Value() / kSliderRange;
  return {CustomMaterialLibrary::CleanName(materialName_->Text()), colour, metallicSlider_->Value() / kSliderRange,
          smoothnessSlider_->Value() / kSliderRange};
}

void MaterialCreationBehaviour::ShowPreview() {
  const MaterialValues edited = Edited();
  exampleMaterialRenderer_->SetMaterial(edited.Make());
  // A name made of blanks alone is cleaned to an empty one, so it hides the button as well.
  saveButton_->SetActive(!edited.name.empty());
}

void MaterialCreationBehaviour::EditCustomMaterial(const MaterialValues& customMaterial) {
  colorPicker_->SetColor(customMaterial.colour);
  alphaSlider_->SetValue(customMaterial.colour.a * kSliderRange);
  metallicSlider_->SetValue(customMaterial.metallic * kSliderRange);
  smoothnessSlider_->SetValue(customMaterial.smoothness * kSliderRange);
  materialName_->SetText(customMaterial.name);
}

void MaterialCreationBehaviour::SaveMaterial() {
  const MaterialValues edited = Edited();
  if (edited.name.empty()) return;
  engine::Log::Warning("Saving Custom Material");
  using enum CustomMaterialsBehaviour::Outcome;
  const auto outcome = customMaterialsBehaviour_->AddCustomMaterial(edited);
  const char* message = outcome == Added         ? "New Custom Material Saved"
                        : outcome == Overwritten ? "Custom Material Overwritten"
                                                 : "Custom Material Could Not Be Saved";
  ShowSavedMessage(fmt::format("{}\n<b>{}</b>", message, edited.name));
}

void MaterialCreationBehaviour::ShowSavedMessage(const std::string& message) {
  SetBlockingUIState(true);
  blockingPanelMessageText_->SetText(message);
  // The timer of an earlier message would otherwise end this one too soon: with 1.25 seconds, a
  // message shown 1 second after another would vanish after 0.25 seconds.
  hideMessage_.Stop();
  hideMessage_ = CallAfter(savedMessageDisplayTime_, [this] { SetBlockingUIState(false); });
}

void MaterialCreationBehaviour::SetBlockingUIState(bool blocking) {
  blockingPanel_->SetActive(blocking);
  mainUICanvasGroup_->SetInteractable(!blocking);
  mainUICanvasGroup_->SetAlpha(blocking ? 0.5f : 1);
}

}  // namespace brindlow
