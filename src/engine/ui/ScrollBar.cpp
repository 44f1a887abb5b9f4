/*
 * Turns the value and the part that is seen into the stretch of track that the handle fills.
 */
#include "engine/ui/ScrollBar.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"

namespace engine {

COMPONENT(ScrollBar, BASE(SlideControl), FIELD(size_))

namespace {
constexpr float kShortestHandle = 64;  // units, so that it can be hit
}

void ScrollBar::SetValueQuietly(float value) {
  value_ = Clamp01(value);
  ShowValue();
}

void ScrollBar::SetSize(float size) {
  size_ = Clamp01(size);
  ShowValue();
}

float ScrollBar::HandlePart() const {
  const RectTransform* track = handle_ ? handle_->Parent() : nullptr;
  const float length = track ? track->Size()[AlongAxis()] : 0;
  // On a track of 320 a size of 0.1 becomes 0.2, and the value 0.5 then fills 0.4 to 0.6. A track
  // no longer than the shortest handle is filled whole.
  return length > kShortestHandle ? std::max(size_, kShortestHandle / length) : 1.0f;
}

void ScrollBar::ShowValue() {
  const float part = HandlePart();
  const float start = value_ * (1 - part);
  Stretch(handle_, start, start + part);
}

}  // namespace engine
