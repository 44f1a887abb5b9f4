#include "engine/ui/ScrollBar.h"

#include "engine/data/Fields.h"

namespace engine {

COMPONENT(ScrollBar, BASE(Selectable), FIELD(handle_), FIELD(direction_), FIELD(value_), FIELD(size_), FIELD(Changed),
          METHOD(SetValue))

namespace {
constexpr float kShortestHandle = 64;  // units, so that it can be hit
}

void ScrollBar::SetValue(float value) {
  const float before = value_;
  SetValueQuietly(value);
  if (value_ != before) Changed(value_);
}

void ScrollBar::SetValueQuietly(float value) {
  value_ = glm::clamp(value, 0.0f, 1.0f);
  ShowValue();
}

void ScrollBar::SetSize(float size) {
  size_ = glm::clamp(size, 0.0f, 1.0f);
  ShowValue();
}

void ScrollBar::SetHandle(RectTransform* handle, SlideDirection direction) {
  handle_ = handle;
  direction_ = direction;
  ShowValue();
}

float ScrollBar::HandlePart() const {
  const RectTransform* track = handle_ ? handle_->Parent() : nullptr;
  const float length = track ? track->Size()[AlongAxis()] : 0;
  return length > kShortestHandle ? std::max(size_, kShortestHandle / length) : 1.0f;
}

void ScrollBar::ShowValue() {
  if (!handle_) return;
  const float part = HandlePart();
  const float start = (IsBackwards() ? 1 - value_ : value_) * (1 - part);
  Vec2 min = handle_->AnchorMin(), max = handle_->AnchorMax();
  min[AlongAxis()] = start;
  max[AlongAxis()] = start + part;
  handle_->SetAnchors(min, max);
}

void ScrollBar::OnEnable() {
  Selectable::OnEnable();
  ShowValue();
}

void ScrollBar::OnPointerDown(const PointerEvent& event) {
  Selectable::OnPointerDown(event);
  if (!handle_ || !IsInteractable() || !event.canvas) return;
  const Vec2 point = event.PointIn(handle_->Owner());
  grip_ = handle_->LocalRect().Contains(point) ? (point - handle_->LocalRect().Centre())[AlongAxis()] : 0;
  OnDrag(event);
}

void ScrollBar::OnDrag(const PointerEvent& event) {
  const RectTransform* track = handle_ ? handle_->Parent() : nullptr;
  if (!track || !IsInteractable() || !event.canvas) return;
  const Rect room = track->LocalRect();
  const float length = room.Size()[AlongAxis()];
  const float part = HandlePart();
  if (length <= 0 || part >= 1) return;
  const float centre = (event.PointIn(track->Owner())[AlongAxis()] - grip_ - room.min[AlongAxis()]) / length;
  const float value = glm::clamp((centre - part * 0.5f) / (1 - part), 0.0f, 1.0f);
  SetValue(IsBackwards() ? 1 - value : value);
}

}  // namespace engine
