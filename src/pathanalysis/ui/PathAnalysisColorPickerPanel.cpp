/*
 * Lends one colour picker to one row at a time. While the user drags, each change goes to the row
 * as a preview; confirming hands it the final colour, and cancelling sends back the one it started
 * with.
 */
#include "pathanalysis/ui/PathAnalysisColorPickerPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/ColorPicker.h"
#include "pathanalysis/ui/PathAnalysisDetailsRow.h"
#include "shell/ColorExtensions.h"

namespace brindlow {

COMPONENT(PathAnalysisColorPickerPanel, FIELD(colorPicker_).Required(), METHOD(OnConfirmColorPickerButtonPressed),
          METHOD(OnCancelColorPickerButtonPressed))

void PathAnalysisColorPickerPanel::ShowPanel(const engine::Color& startingColor, PathAnalysisDetailsRow* row) {
  // Must run before the fields change: it gives a row still being edited its old colour and drops
  // the earlier handler, so changes are not delivered twice.
  OnCancelColorPickerButtonPressed();
  currentDetailsRow_ = row;
  startingColor_ = startingColor;
  Owner().SetActive(true);
  colorPicker_->SetColorQuietly(startingColor);
  colorPicker_->Changed.Add(this, [this](engine::Color colour) {
    if (currentDetailsRow_) currentDetailsRow_->UpdatePathDisplayColor(colour);
  });
}

void PathAnalysisColorPickerPanel::OnConfirmColorPickerButtonPressed() {
  // The preview uses the picker's alpha, but the stored colour is made opaque.
  if (currentDetailsRow_) currentDetailsRow_->StoreColor(ColorExtensions::ModifyAlpha(colorPicker_->Color(), 1));
  Close();
}

void PathAnalysisColorPickerPanel::OnCancelColorPickerButtonPressed() {
  if (currentDetailsRow_) currentDetailsRow_->UpdatePathDisplayColor(startingColor_);
  Close();
}

void PathAnalysisColorPickerPanel::Close() {
  colorPicker_->Changed.RemoveAll(this);
  currentDetailsRow_ = nullptr;
  Owner().SetActive(false);
}

}  // namespace brindlow
