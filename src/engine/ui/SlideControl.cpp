/*
 * Turns a ray's place on the track into a fraction, and fractions into anchors. A press notes the
 * grip and then runs OnDrag, which hands SetFraction the way travelled; the derived class makes a
 * value of it and shows it through Stretch.
 */
#include "engine/ui/SlideControl.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"

namespace engine {

FIELDS(SlideControl, BASE(Selectable), FIELD(handle_), FIELD(direction_), FIELD(value_), FIELD(Changed),
       METHOD(SetValue))

void SlideControl::SetValue(float value) {
  const float before = value_;
  SetValueQuietly(value);
  // Compared after limiting: a slider at its maximum of 1 that is set to 5 stays at 1 and raises
  // nothing.
  if (value_ != before) Changed(value_);
}

void SlideControl::Stretch(RectTransform* part, float from, float to) const {
  if (!part) return;
  Vec2 min = part->AnchorMin(), max = part->AnchorMax();
  // Backwards, 0 to 0.3 becomes 0.7 to 1; the ends swap so that min stays below max.
  min[AlongAxis()] = IsBackwards() ? 1 - to : from;
  max[AlongAxis()] = IsBackwards() ? 1 - from : to;
  part->SetAnchors(min, max);
}

void SlideControl::OnEnable() {
  Selectable::OnEnable();
  ShowValue();
}

void SlideControl::OnPointerDown(const PointerEvent& event) {
  Selectable::OnPointerDown(event);
  if (!handle_ || !IsInteractable() || !event.canvas) return;
  // A handle that is gripped off its centre doesn't jump. A press beside the handle moves it to the ray.
  const Vec2 point = event.PointIn(handle_->Owner());
  grip_ = handle_->LocalRect().Contains(point) ? (point - handle_->LocalRect().Centre())[AlongAxis()] : 0;
  OnDrag(event);
}

void SlideControl::OnDrag(const PointerEvent& event) {
  const RectTransform* track = handle_ ? handle_->Parent() : nullptr;
  if (!track || !IsInteractable() || !event.canvas) return;
  const Rect room = track->LocalRect();
  const float length = room.Size()[AlongAxis()];
  const float part = HandlePart();
  if (length <= 0 || part >= 1) return;
  const float centre = (event.PointIn(track->Owner())[AlongAxis()] - grip_ - room.min[AlongAxis()]) / length;
  // The centre travels only from half a handle to 1 minus half a handle: with a part of 0.2, a
  // centre at 0.3 gives (0.3 - 0.1) / 0.8 = 0.25.
  const float fraction = Clamp01((centre - part * 0.5f) / (1 - part));
  SetFraction(IsBackwards() ? 1 - fraction : fraction);
}

}  // namespace engine
