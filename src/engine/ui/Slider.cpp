#include "engine/ui/Slider.h"

#include "engine/data/Fields.h"

namespace engine {

COMPONENT(Slider, BASE(Selectable), FIELD(handle_), FIELD(filled_), FIELD(direction_), FIELD(minimum_), FIELD(maximum_),
          FIELD(wholeNumbers_), FIELD(value_), FIELD(Changed), METHOD(SetValue))

float Slider::Allowed(float value) const {
  value = std::max(std::min(value, maximum_), minimum_);
  return wholeNumbers_ ? std::nearbyint(value) : value;
}

void Slider::SetValue(float value) {
  const float before = value_;
  SetValueQuietly(value);
  if (value_ != before) Changed(value_);
}

void Slider::SetValueQuietly(float value) {
  if (std::isnan(value)) return;
  value_ = Allowed(value);
  ShowValue();
}

void Slider::SetLimits(float minimum, float maximum) {
  minimum_ = minimum;
  maximum_ = maximum;
  SetValueQuietly(value_);
}

void Slider::SetWholeNumbers(bool whole) {
  wholeNumbers_ = whole;
  SetValueQuietly(value_);
}

float Slider::Fraction() const {
  return maximum_ > minimum_ ? glm::clamp((value_ - minimum_) / (maximum_ - minimum_), 0.0f, 1.0f) : 0.0f;
}

void Slider::SetParts(RectTransform* handle, RectTransform* filled, SlideDirection direction) {
  handle_ = handle;
  filled_ = filled;
  direction_ = direction;
  ShowValue();
}

void Slider::ShowValue() {
  const int axis = direction_ < SlideDirection::BottomToTop ? 0 : 1;
  const bool backwards = direction_ == SlideDirection::RightToLeft || direction_ == SlideDirection::TopToBottom;
  const float at = backwards ? 1 - Fraction() : Fraction();
  if (handle_) {
    Vec2 min = handle_->AnchorMin(), max = handle_->AnchorMax();
    min[axis] = max[axis] = at;
    handle_->SetAnchors(min, max);
  }
  if (filled_) {
    Vec2 min = filled_->AnchorMin(), max = filled_->AnchorMax();
    min[axis] = backwards ? at : 0;
    max[axis] = backwards ? 1 : at;
    filled_->SetAnchors(min, max);
  }
}

void Slider::OnEnable() {
  Selectable::OnEnable();
  ShowValue();
}

void Slider::OnPointerDown(const PointerEvent& event) {
  Selectable::OnPointerDown(event);
  if (!handle_ || !IsInteractable() || !event.canvas) return;
  // Gripped off its centre the handle doesn't jump; beside it, it comes to the ray.
  const Vec2 point = event.PointIn(handle_->Owner());
  const int axis = direction_ < SlideDirection::BottomToTop ? 0 : 1;
  grip_ = handle_->LocalRect().Contains(point) ? (point - handle_->LocalRect().Centre())[axis] : 0;
  OnDrag(event);
}

void Slider::OnDrag(const PointerEvent& event) {
  const RectTransform* track = handle_ ? handle_->Parent() : nullptr;
  if (!track || !IsInteractable() || !event.canvas) return;
  const int axis = direction_ < SlideDirection::BottomToTop ? 0 : 1;
  const Rect room = track->LocalRect();
  if (room.Size()[axis] <= 0) return;
  float part = (event.PointIn(track->Owner())[axis] - grip_ - room.min[axis]) / room.Size()[axis];
  if (direction_ == SlideDirection::RightToLeft || direction_ == SlideDirection::TopToBottom) part = 1 - part;
  SetFraction(glm::clamp(part, 0.0f, 1.0f));
}

}  // namespace engine
