/*
 * Finds the dialog that Enter or Escape should answer, and the button each key stands for. Dialogs
 * join a list when enabled and leave it when disabled, so its order is that of opening. ButtonFor
 * alone decides what a key means: whether a dialog is answerable, whether it is a question and
 * what Press does all follow from it.
 */
#include "engine/ui/DialogKeys.h"

#include <ranges>

#include "engine/data/Fields.h"
#include "engine/render/IsPointInView.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiInput.h"

namespace engine {
namespace {

// Raw pointers, valid because OnDisable takes each one out again.
std::vector<DialogKeys*> openDialogs;

}  // namespace

COMPONENT(DialogKeys, FIELD(buttons_).Required(), FIELD(escapeButtons_))

void DialogKeys::OnEnable() {
  openDialogs.push_back(this);
  // Must be reset before IsQuestion: while it is set, ButtonFor finds nothing for Enter, and a
  // reopened dialog would not count as a question.
  hasEndedTyping_ = false;
  const SceneObject* selected = UiInput::Get().Selected();
  if (!selected || selected->IsSelfOrBelow(&Owner()) || !IsQuestion()) return;
  if (auto* field = selected->Get<InputField>()) {
    field->Leaving();
    field->EndEdit();
    hasEndedTyping_ = true;
  }
}

void DialogKeys::OnDisable() {
  std::erase(openDialogs, this);
}

DialogKeys* DialogKeys::Topmost() {
  for (DialogKeys* dialog : std::views::reverse(openDialogs))
    if (dialog->IsInView() && dialog->IsAnswerable()) return dialog;
  return nullptr;
}

bool DialogKeys::IsAnswerable() const {
  return ButtonFor(engine::Key::Enter) || ButtonFor(engine::Key::Escape);
}

// A message or progress can wait until the typing has ended.
bool DialogKeys::IsQuestion() const {
  const Button *enter = ButtonFor(engine::Key::Enter), *escape = ButtonFor(engine::Key::Escape);
  // An accented "Close" that answers both keys makes a message, not a question.
  return enter && escape && enter != escape;
}

// A user who has turned away from the dialog wants the keys for walking.
bool DialogKeys::IsInView() const {
  return !Camera::Main() || IsPointInView(Owner().Position());
}

// Buttons that can't be used are left out first. For Escape the order of the names decides, not
// that of the buttons: "Cancel" wins over "Close" even if it comes later in the dialog.
Button* DialogKeys::ButtonFor(engine::Key key) const {
  std::vector<Button*> buttons = buttons_ ? buttons_->GetAllBelow<Button>() : std::vector<Button*>();
  std::erase_if(buttons, [](const Button* button) { return !button->IsInteractable(); });
  if (key == engine::Key::Enter && !hasEndedTyping_)
    for (Button* button : buttons)
      if (button->Look() == ControlLook::Accent) return button;
  if (key == engine::Key::Escape)
    for (const std::string& name : escapeButtons_)
      for (Button* button : buttons)
        if (button->Owner().Name() == name) return button;
  return nullptr;
}

void DialogKeys::Press(engine::Key key) {
  if (Button* button = ButtonFor(key)) button->OnPointerClick({});
}

}  // namespace engine
