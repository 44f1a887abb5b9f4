/*
 * Reduces pointer, selection and enable events to one state and shows it by fading colours. The
 * handlers update a bit mask or a flag and call RefreshState, which asks State() for the result
 * and passes it to DoStateTransition if it differs from shown_ or the refresh is instant. Colours
 * come from the theme through the look, or from colors_ once the look is Custom.
 */
#include "engine/ui/Selectable.h"

#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UserInterface.h"

namespace engine {

FIELDS(ColorBlock, FIELD(normal), FIELD(highlighted), FIELD(pressed), FIELD(selected), FIELD(disabled),
       FIELD(fadeSeconds))
COMPONENT(Selectable, FIELD(targetGraphic_), FIELD(labels_), FIELD(look_), FIELD(colors_), FIELD(interactable_),
          FIELD(takesSelection_), METHOD(SetInteractable), METHOD(Select))

namespace {
constexpr float kDisabledLabel = 0.55f;
// Ray 2 gives 4. Events without a ray share bit 63, so ray numbers have to stay below that.
uint64_t BitOf(const PointerEvent& event) {
  return 1ull << (event.ray == PointerEvent::kNoRay ? 63 : event.ray);
}
}  // namespace

const Color& ColorBlock::For(SelectionState state) const {
  static const Color white;
  switch (state) {
    case SelectionState::Normal:
      return normal;
    case SelectionState::Highlighted:
      return highlighted;
    case SelectionState::Pressed:
      return pressed;
    case SelectionState::Selected:
      return selected;
    case SelectionState::Disabled:
      return disabled;
  }
  return white;
}

bool Selectable::IsInteractable() const {
  return interactable_ && CanvasGroup::AllowsInteraction(Owner());
}

void Selectable::SetInteractable(bool interactable) {
  if (interactable == interactable_) return;
  interactable_ = interactable;
  // interactable_ is already false here, so a refresh set off by the deselection finds Disabled
  // and doesn't pass through Normal.
  if (UserInterface* ui = UserInterface::Existing(); ui && !interactable && ui->Input().Selected() == &Owner())
    ui->Input().Select(nullptr);
  RefreshState();
}

void Selectable::SetLook(ControlLook look) {
  look_ = look;
  // Instant, because the state may well be the same, and RefreshState would then return before the
  // new colours are shown.
  RefreshState(true);
}

ColorBlock Selectable::Colors() const {
  if (look_ == ControlLook::Custom) return colors_;
  const Theme& theme = Theme::Get();
  const LookTones& tones = theme.Look(look_);
  return {theme.Color(tones.normal),   theme.Color(tones.highlighted), theme.Color(tones.pressed),
          theme.Color(tones.selected), theme.Color(tones.disabled),    theme.fadeSeconds};
}

void Selectable::SetColors(const ColorBlock& colors) {
  colors_ = colors;
  // Has to come before the refresh, or Colors() could still answer with the theme's.
  look_ = ControlLook::Custom;
  RefreshState(true);
}

SelectionState Selectable::State() const {
  // The first match wins: a selected control that is pressed goes to Highlighted on release and to
  // Selected when the ray leaves.
  if (!IsInteractable()) return SelectionState::Disabled;
  if (presses_) return SelectionState::Pressed;
  if (pointers_) return SelectionState::Highlighted;
  return isSelected_ ? SelectionState::Selected : SelectionState::Normal;
}

void Selectable::RefreshState(bool instant) {
  // shown_ stays as it was; OnEnable catches up with an instant refresh.
  if (!HasWoken() || !IsActiveAndEnabled()) return;
  const SelectionState state = State();
  if (state == shown_ && !instant) return;
  shown_ = state;
  DoStateTransition(state, instant);
}

void Selectable::DoStateTransition(SelectionState state, bool instant) {
  const ColorBlock colors = Colors();
  const float seconds = instant ? 0 : colors.fadeSeconds;
  const auto& tones = Theme::Get().Look(look_);
  // A fade leaves the label's tone alone, unless the look has one for disabled labels: then it is
  // set at each transition, so that the usual tone also comes back.
  Tone labelTone = instant ? tones.label : Tone::None;
  if (tones.disabledLabel != Tone::None)
    labelTone = state == SelectionState::Disabled ? tones.disabledLabel : tones.label;
  for (const Ref<UiGraphic>& label : labels_) {
    if (!label) continue;
    if (labelTone != Tone::None) label->SetTone(labelTone);
    label->CrossFadeAlpha(state == SelectionState::Disabled ? kDisabledLabel : 1, seconds);
  }
  if (!targetGraphic_) targetGraphic_ = Owner().Get<UiGraphic>();
  if (targetGraphic_) targetGraphic_->CrossFadeColor(colors.For(state), seconds);
}

void Selectable::Select() {
  UiInput::Get().Select(&Owner());
}

void Selectable::OnPointerEnter(const PointerEvent& event) {
  pointers_ |= BitOf(event);
  RefreshState();
}

void Selectable::OnPointerExit(const PointerEvent& event) {
  // With rays 0 and 1 inside, the mask is 3; when ray 0 leaves it is 2, and the highlight stays.
  pointers_ = event.ray == PointerEvent::kNoRay ? 0 : pointers_ & ~BitOf(event);
  RefreshState();
}

void Selectable::OnPointerDown(const PointerEvent& event) {
  if (!IsInteractable()) return;
  if (takesSelection_) Select();
  presses_ |= BitOf(event);
  RefreshState();
}

void Selectable::OnPointerUp(const PointerEvent& event) {
  presses_ = event.ray == PointerEvent::kNoRay ? 0 : presses_ & ~BitOf(event);
  RefreshState();
}

void Selectable::OnSelect() {
  isSelected_ = true;
  RefreshState();
}

void Selectable::OnDeselect() {
  isSelected_ = false;
  RefreshState();
}

void Selectable::OnEnable() {
  RefreshState(true);
}

void Selectable::OnDisable() {
  // Otherwise a press held while the control is switched off could still show as Pressed at the
  // next OnEnable.
  pointers_ = presses_ = 0;
  isSelected_ = false;
  if (UserInterface* ui = UserInterface::Existing(); ui && ui->Input().Selected() == &Owner())
    ui->Input().Select(nullptr);
}

}  // namespace engine
