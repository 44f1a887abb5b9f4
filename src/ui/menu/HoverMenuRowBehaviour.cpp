/*
 * Folds and unfolds the linked row by the set of rays on it: the first to enter unfolds it, the
 * last to leave folds it. Rays are recorded while the row is muted too, so IsHovered stays right.
 */
#include "ui/menu/HoverMenuRowBehaviour.h"

#include "engine/data/Fields.h"
#include "ui/menu/InteractionMenuRow.h"

using engine::PointerEvent;

namespace brindlow {

COMPONENT(HoverMenuRowBehaviour)

void HoverMenuRowBehaviour::LinkMenuRow(InteractionMenuRow* row) {
  linkedMenuRow_ = row;
}

InteractionMenuRow* HoverMenuRowBehaviour::LinkedMenuRow() const {
  return linkedMenuRow_;
}

void HoverMenuRowBehaviour::SetAlwaysOnState(bool isAlwaysOn) {
  isAlwaysOn_ = isAlwaysOn;
  // A hovered row is left as it is. Once it is no longer always on, the exit of the last ray folds
  // it.
  if (IsHovered() || !linkedMenuRow_) return;
  if (isAlwaysOn)
    linkedMenuRow_->ShowMenuRow();
  else
    linkedMenuRow_->HideMenuRow(false);
}

void HoverMenuRowBehaviour::OnPointerEnter(const PointerEvent& event) {
  const bool isFirst = rays_.empty();
  rays_.insert(event.ray);
  if (isFirst && !IsMuted() && linkedMenuRow_) Unfold();
}

void HoverMenuRowBehaviour::Unfold() {
  linkedMenuRow_->ShowMenuRow();
}

void HoverMenuRowBehaviour::OnPointerExit(const PointerEvent& event) {
  rays_.erase(event.ray);
  // An exit that names no ray ends the hover for all of them.
  if (event.ray == PointerEvent::kNoRay) rays_.clear();
  if (!IsHovered() && !IsMuted() && linkedMenuRow_) linkedMenuRow_->HideMenuRow(true);
}

// A row that is deactivated gets no pointer exit.
void HoverMenuRowBehaviour::OnDisable() {
  rays_.clear();
  if (!isAlwaysOn_ && linkedMenuRow_) linkedMenuRow_->HideMenuRow(false);
}

}  // namespace brindlow
