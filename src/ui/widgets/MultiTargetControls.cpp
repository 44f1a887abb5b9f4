/*
 * Gives a control's target graphic and its extra graphics the colour of the control's state. Both
 * controls override DoStateTransition and pass their own list to Tint, which does the whole
 * transition, as the base class's version isn't called.
 */
#include "ui/widgets/MultiTargetControls.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(MultiTargetButton, BASE(Button), FIELD(extraGraphics_))
COMPONENT(MultiTargetToggle, BASE(Toggle), FIELD(extraGraphics_))

namespace {

void Tint(const Selectable& control, std::span<const Ref<UiGraphic>> extraGraphics, SelectionState state,
          bool instant) {
  const ColorBlock colors = control.Colors();
  const float seconds = instant ? 0 : colors.fadeSeconds;
  if (control.TargetGraphic()) control.TargetGraphic()->CrossFadeColor(colors.For(state), seconds);
  // Empty entries are skipped, so the list may have gaps.
  for (UiGraphic* graphic : extraGraphics)
    if (graphic) graphic->CrossFadeColor(colors.For(state), seconds);
}

}  // namespace

void MultiTargetButton::DoStateTransition(SelectionState state, bool instant) {
  Tint(*this, extraGraphics_, state, instant);
}

void MultiTargetToggle::DoStateTransition(SelectionState state, bool instant) {
  Tint(*this, extraGraphics_, state, instant);
}

}  // namespace brindlow
