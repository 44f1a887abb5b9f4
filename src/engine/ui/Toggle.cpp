/*
 * Keeps an on/off state, fades a mark to match it, and lets a group hold its active toggles to one
 * that is on. Clicks, SetOn and SetOnQuietly all end in Set. A toggle stands in its group's list
 * only while it is enabled, so a disabled one is neither counted nor switched off by the others.
 */
#include "engine/ui/Toggle.h"

#include "engine/data/Fields.h"

namespace engine {

COMPONENT(Toggle, BASE(Selectable), FIELD(mark_), FIELD(group_), FIELD(isOn_), FIELD(Changed), METHOD(SetOn))
COMPONENT(ToggleGroup, FIELD(allowsAllOff_), METHOD(SetAllowsAllOff))

void Toggle::SetOn(bool on) {
  Set(on, true);
}
void Toggle::SetOnQuietly(bool on) {
  Set(on, false);
}

void Toggle::Set(bool on, bool raises) {
  if (on == isOn_) return;
  ToggleGroup* group = IsActiveAndEnabled() ? group_.Get() : nullptr;
  if (!on && group && !group->AllowsAllOff() && group->ActiveToggles().size() == 1) return;  // one has to stay on
  // Stored before the others are turned off: the group then counts two that are on, so the old one
  // isn't kept on as the last.
  isOn_ = on;
  ShowMark(false);
  if (on && group) group->TurnOthersOff(*this, raises);
  // Handlers of the others may have switched this one back meanwhile; the old value is not
  // reported then.
  if (raises && isOn_ == on) Changed(on);
}

void Toggle::SetGroup(ToggleGroup* group) {
  if (group == group_) return;
  if (group_) std::erase(group_->toggles_, this);
  group_ = group;
  // Until it is enabled only the reference is kept; OnEnable joins the list.
  if (!group || !HasWoken() || !IsActiveAndEnabled()) return;
  group->toggles_.push_back(this);
  if (isOn_) group->TurnOthersOff(*this, true);
}

void Toggle::ShowMark(bool instant) {
  if (mark_) mark_->CrossFadeAlpha(isOn_ ? 1.0f : 0.0f, instant ? 0 : Theme::Get().fadeSeconds);
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (IsActiveAndEnabled() && IsInteractable()) SetOn(!isOn_);
}

void Toggle::OnEnable() {
  Selectable::OnEnable();
  ShowMark(true);
  if (!group_) return;
  group_->toggles_.push_back(this);
  if (isOn_) group_->TurnOthersOff(*this, true);
}

void Toggle::OnDisable() {
  Selectable::OnDisable();
  if (group_) std::erase(group_->toggles_, this);
}

std::vector<Toggle*> ToggleGroup::ActiveToggles() const {
  std::vector<Toggle*> active;
  for (const Ref<Toggle>& toggle : toggles_)
    if (toggle && toggle->IsOn()) active.push_back(toggle);
  return active;
}

void ToggleGroup::TurnOthersOff(const Toggle& on, bool raises) {
  for (Toggle* toggle : ActiveToggles())
    if (toggle != &on) toggle->Set(false, raises);
}

}  // namespace engine
