/*
 * Puts the control on the same object into a chosen state at start, by calling the handlers that
 * input would call, with a made-up ray for the pointer states; without a control nothing happens.
 */
#include "engine/ui/HeldState.h"

#include "engine/data/Fields.h"
#include "engine/ui/Dropdown.h"

namespace engine {

COMPONENT(HeldState, FIELD(state_).Required())

void HeldState::OnStart() {
  auto* control = Owner().Get<Selectable>();
  if (!control) return;
  constexpr PointerEvent kRay{.ray = 62};  // none that a device uses
  switch (state_) {
    case SelectionState::Normal:
      return;
    case SelectionState::Highlighted:
      return control->OnPointerEnter(kRay);
    case SelectionState::Pressed:
      return control->OnPointerDown(kRay);
    case SelectionState::Selected:
      if (auto* dropdown = Owner().Get<Dropdown>()) return dropdown->Open();
      return control->Select();
    case SelectionState::Disabled:
      return control->SetInteractable(false);
  }
}

}  // namespace engine
