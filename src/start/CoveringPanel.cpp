/*
 * Hides the covered objects through the alpha and pointer setting of their canvas groups, and
 * closes the keyboard if it is typing into a field at or below one of them.
 */
#include "start/CoveringPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "shell/ApplicationManager.h"
#include "ui/keyboard/KeyboardViewModel.h"

namespace brindlow {

COMPONENT(CoveringPanel, FIELD(covered_).Required())

void CoveringPanel::OnEnable() {
  Show(false);
  KeyboardViewModel* keyboard = ApplicationManager::Instance().KeyboardVM();
  // Stays null when no keyboard is showing, and then the loop closes nothing.
  const engine::InputField* field = keyboard && keyboard->IsShowing() ? keyboard->InputField() : nullptr;
  for (const engine::Ref<engine::SceneObject>& object : covered_)
    if (object && field && field->Owner().IsSelfOrBelow(object)) return keyboard->Close();
}

void CoveringPanel::Show(bool isShown) {
  for (const engine::Ref<engine::SceneObject>& object : covered_) {
    if (!object) continue;
    // An object without a group gets one. Showing sets the alpha to 1, whatever it was before it
    // was hidden.
    auto* group = object->GetOrAdd<engine::CanvasGroup>();
    group->SetAlpha(isShown ? 1 : 0);
    group->SetTakesPointer(isShown);
  }
}

}  // namespace brindlow
