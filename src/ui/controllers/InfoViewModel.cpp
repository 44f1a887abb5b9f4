/*
 * Slides a message label in and out by moving the height of its pivot. ShowInfo and Hide only set
 * the state, and OnUpdate does the sliding and moves on by at most one state a frame.
 */
#include "ui/controllers/InfoViewModel.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/UiText.h"

using namespace engine;

namespace brindlow {

COMPONENT(InfoViewModel, FIELD(infoText_).Required(), FIELD(showTime_), METHOD(ShowInfo), METHOD(Hide))

namespace {
// The way between the two pivots is 1.3 heights, so opening takes about 0.33 s and closing 0.65 s.
constexpr float kClosedPivot = -0.3f;
constexpr float kOpenPivot = 1;
constexpr float kOpeningSpeed = 4;  // heights a second
constexpr float kClosingSpeed = 2;
}  // namespace

void InfoViewModel::OnWake() {
  Instance = this;
  RectOf(Owner()).SetPivot({0.5f, kClosedPivot});
}

void InfoViewModel::ShowInfo(const std::string& message) {
  infoText_->SetText(message);
  hideTime_ = Clock::Now() + showTime_;
  // A label already showing just gets the new text and more time; one that is closing turns round
  // from where it is.
  if (state_ != State::Showing) state_ = State::Opening;
}

void InfoViewModel::Hide() {
  if (state_ != State::Closed) state_ = State::Closing;
}

void InfoViewModel::OnUpdate() {
  if (state_ == State::Opening && SlideTo(kOpenPivot, kOpeningSpeed)) {
    state_ = State::Showing;
    // Counted anew, so that the time spent sliding in is not taken from showTime_.
    hideTime_ = Clock::Now() + showTime_;
  } else if (state_ == State::Showing && Clock::Now() > hideTime_) {
    state_ = State::Closing;
  } else if (state_ == State::Closing && SlideTo(kClosedPivot, kClosingSpeed)) {
    state_ = State::Closed;
  }
}

// Returns whether it has arrived.
bool InfoViewModel::SlideTo(float pivot, float speed) {
  RectTransform& rect = RectOf(Owner());
  rect.SetPivot({0.5f, MoveTowards(rect.Pivot().y, pivot, speed * Clock::Step())});
  // The exact comparison relies on MoveTowards ending on the target itself.
  return rect.Pivot().y == pivot;
}

}  // namespace brindlow
