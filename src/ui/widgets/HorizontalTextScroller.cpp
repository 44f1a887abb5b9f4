/*
 * Slides a text leftwards, again and again, for as long as scrolling is switched on.
 * SetTextScrollingActive sets the flag that the routine reads each frame, and currentlyScrolling_
 * keeps a second routine from moving the same text. Switching off lets the running routine end
 * when it next resumes, which puts the text back.
 */
#include "ui/widgets/HorizontalTextScroller.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/ui/RectTransform.h"

using namespace engine;

namespace brindlow {

COMPONENT(HorizontalTextScroller, FIELD(scrollSpeed_), FIELD(minSizeToScroll_), FIELD(textToScrollRect_).Required(),
          FIELD(allowZeroSize_), METHOD(SetTextScrollingActive))

void HorizontalTextScroller::SetTextScrollingActive(bool isActive) {
  if (minSizeToScroll_ == 0 && !allowZeroSize_) minSizeToScroll_ = RectOf(Owner()).Size().x;
  textScrollingActive_ = isActive;
  if (isActive) StartRoutine(Scroll());
}

Routine HorizontalTextScroller::Scroll() {
  if (currentlyScrolling_ || textToScrollRect_->Size().x < minSizeToScroll_) co_return;
  currentlyScrolling_ = true;
  const Vec2 start = textToScrollRect_->AnchoredPosition();
  // Puts the text back when the routine ends or is stopped, so that it can be started again.
  struct Running {
    HorizontalTextScroller& self;
    Vec2 start;
    ~Running() {
      self.currentlyScrolling_ = false;
      if (self.textToScrollRect_) self.textToScrollRect_->SetAnchoredPosition(start);
    }
  } const running{*this, start};
  double pauseEnd = Clock::Now() + 1;
  while (textScrollingActive_) {
    if (Clock::Now() >= pauseEnd) {
      const Vec2 moved = textToScrollRect_->AnchoredPosition() - Vec2(scrollSpeed_ * Clock::Step(), 0);
      // Starting at 0 with a width of 200, the text jumps back once its position falls below -205,
      // then rests a second.
      const bool isGone = moved.x + textToScrollRect_->Size().x < start.x - 5;
      textToScrollRect_->SetAnchoredPosition(isGone ? start : moved);
      if (isGone) pauseEnd = Clock::Now() + 1;
    }
    co_await NextFrame();
  }
}

}  // namespace brindlow
