#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class RectTransform;
}

namespace brindlow {

// Scrolls a text that is too long for its place, while scrolling is active.
class HorizontalTextScroller : public engine::Component {
  RECORD(HorizontalTextScroller);

 public:
  void SetTextScrollingActive(bool isActive);
  void SetMinSizeToScroll(float size) { minSizeToScroll_ = size; }

 private:
  engine::Routine Scroll();

  float scrollSpeed_ = 1;  // units a second
  float minSizeToScroll_ = 1;
  engine::Ref<engine::RectTransform> textToScrollRect_;
  bool allowZeroSize_ = true;
  bool textScrollingActive_ = false;
  bool currentlyScrolling_ = false;
};

}  // namespace brindlow
