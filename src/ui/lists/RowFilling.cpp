/*
 * Compares a row's name and label texts before and after it is filled, and cancels the click if
 * they differ.
 */
#include "ui/lists/RowFilling.h"

#include "engine/ui/UiInput.h"
#include "engine/ui/UiText.h"

namespace brindlow {

namespace {

std::string TextOf(const engine::SceneObject& row) {
  std::string text = row.Name();
  for (const engine::UiText* label : row.GetAllBelow<engine::UiText>(engine::Reach::InactiveToo))
    text += '\n' + label->Text();
  return text;
}

}  // namespace

RowFilling::RowFilling(engine::SceneObject& row) : row_(row) {
  // Without a press there is no click to cancel, so the texts are not collected.
  if (engine::UiInput::Get().IsPressed(row)) textBefore_ = TextOf(row);
}

RowFilling::~RowFilling() {
  if (textBefore_ && TextOf(row_) != *textBefore_) engine::UiInput::Get().CancelClick(row_);
}

}  // namespace brindlow
