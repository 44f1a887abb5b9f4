/*
 * Moves the content's local position within the window. Dragging, gliding, the wheel, the bars and
 * SetPosition all end in MoveContent, which limits the step to the content's edges. ContentMoved
 * then brings the bars up to date and raises Changed if the position is a new one. A resized
 * window or content takes the same path through Fit, with a step of zero.
 */
#include "engine/ui/ScrollView.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollBar.h"

namespace engine {

COMPONENT(ScrollView, FIELD(window_), FIELD(content_), FIELD(horizontalBar_), FIELD(verticalBar_), FIELD(horizontal_),
          FIELD(vertical_), FIELD(lineHeight_), FIELD(Changed), METHOD(SetVerticalPosition))

namespace {
constexpr float kSlowDown = 4;       // a second: the speed falls to 2 % in one
constexpr float kSlowestGlide = 20;  // units a second
}  // namespace

void ScrollView::SetParts(RectTransform* window, RectTransform* content) {
  // Removed first, so that setting the same parts again, as OnWake does, leaves one handler on
  // each.
  for (RectTransform* rect : {window_.Get(), content_.Get()})
    if (rect) rect->Resized.RemoveAll(this);
  window_ = window;
  content_ = content;
  for (RectTransform* rect : {window, content})
    if (rect) rect->Resized.Add(this, &ScrollView::Fit);
  Fit();
}

void ScrollView::OnWake() {
  SetParts(window_, content_);
  if (horizontalBar_) horizontalBar_->Changed.Add(this, &ScrollView::ScrollHorizontally);
  if (verticalBar_) verticalBar_->Changed.Add(this, &ScrollView::ScrollVertically);
}

void ScrollView::OnEnable() {
  Fit();
}

void ScrollView::OnDisable() {
  // Also ends the loop of a glide, should it still run.
  speed_ = Vec2(0);
}

Rect ScrollView::ContentRect() const {
  // Counts only the content's offset, so it holds for a direct child of the window that is neither
  // turned nor scaled.
  return content_->LocalRect().Moved(Vec2(content_->Owner().LocalPosition()));
}

Vec2 ScrollView::Hidden() const {
  return window_ && content_ ? glm::max(ContentRect().Size() - window_->Size(), Vec2(0)) : Vec2(0);
}

Vec2 ScrollView::Position() const {
  const Vec2 hidden = Hidden();
  if (!window_ || !content_) return {0, 1};
  const Vec2 before = window_->LocalRect().min - ContentRect().min;
  // With a window 100 high and content 300 high, 200 are hidden; when all of them lie below the
  // window, y is 1. An axis with nothing hidden reports left or top.
  return {hidden.x > 0 ? glm::clamp(before.x / hidden.x, 0.0f, 1.0f) : 0.0f,
          hidden.y > 0 ? glm::clamp(before.y / hidden.y, 0.0f, 1.0f) : 1.0f};
}

void ScrollView::SetPosition(Vec2 position) {
  if (!window_ || !content_) return;
  const Vec2 before = window_->LocalRect().min - ContentRect().min;
  // The content should reach position * Hidden() beyond the window's lower left. From 200 to a
  // position of 0.5 with 200 hidden, it moves up by 100.
  MoveContent(before - glm::clamp(position, Vec2(0), Vec2(1)) * Hidden());
}

// Moves it no further than its edges.
void ScrollView::MoveContent(Vec2 by) {
  if (!window_ || !content_) return;
  const Rect window = window_->LocalRect(), content = ContentRect();
  const Vec2 hidden = Hidden();
  Vec2 allowed{0};
  // Content that fits is put at the left and top even where scrolling is off. Longer content stays
  // put on an axis that doesn't scroll. A step of zero is clamped as well, which pulls back
  // content that has left its edges.
  if (horizontal_ || hidden.x == 0)
    allowed.x = hidden.x > 0 ? glm::clamp(by.x, window.max.x - content.max.x, window.min.x - content.min.x)
                             : window.min.x - content.min.x;
  if (vertical_ || hidden.y == 0)
    allowed.y = hidden.y > 0 ? glm::clamp(by.y, window.max.y - content.max.y, window.min.y - content.min.y)
                             : window.max.y - content.max.y;
  // Even without a move the sizes may have changed, and with them the bars.
  if (allowed == Vec2(0)) return ContentMoved();
  content_->Owner().SetLocalPosition(content_->Owner().LocalPosition() + Vec3(allowed, 0));  // calls ContentMoved
}

void ScrollView::Fit() {
  MoveContent(Vec2(0));
}

void ScrollView::ContentMoved() {
  if (isUpdating_ || !window_ || !content_) return;
  // Setting a bar can call back into ScrollHorizontally or ScrollVertically, which would move the
  // content again from a half-updated state.
  isUpdating_ = true;
  const Vec2 position = Position();
  const Vec2 size = window_->Size() / glm::max(ContentRect().Size(), Vec2(1));
  auto show = [](ScrollBar* bar, float value, float part) {
    if (!bar) return;
    bar->Owner().SetActive(part < 0.9999f);
    bar->SetSize(part);
    bar->SetValue(value);
  };
  show(horizontalBar_, position.x, size.x);
  show(verticalBar_, position.y, size.y);
  isUpdating_ = false;
  if (position == shown_) return;
  // Stored before the event, so that a handler that scrolls sees the current state. The initial -1
  // lies outside 0..1, so the first position is always reported.
  shown_ = position;
  Changed(position);
}

void ScrollView::ScrollVertically(float value) {
  if (!isUpdating_) SetPosition({Position().x, value});
}
void ScrollView::ScrollHorizontally(float value) {
  if (!isUpdating_) SetPosition({value, Position().y});
}

void ScrollView::BringIntoView(const RectTransform& child) {
  if (!window_ || !content_) return;
  // Corners read before pending layout is done would be those of the old places.
  Layout::Finish();
  const std::array<Vec3, 4> corners = child.WorldCorners();
  const Vec2 low(window_->Owner().ToLocal(corners[0])), high(window_->Owner().ToLocal(corners[2]));
  const Rect window = window_->LocalRect();
  Vec2 by{0};
  for (int axis = 0; axis < 2; ++axis) {
    if (low[axis] < window.min[axis]) by[axis] = window.min[axis] - low[axis];
    // Checked last, so for a child larger than the window the top and right win: with a window
    // 0..100 and a child -50..120 the step is first 50, then -20.
    if (high[axis] + by[axis] > window.max[axis]) by[axis] = window.max[axis] - high[axis];
  }
  if (by != Vec2(0)) MoveContent(by);
}

// Dragging and the wheel --------------------------------------------------------------------------

void ScrollView::OnBeginDrag(const PointerEvent& event) {
  glide_.Stop();
  speed_ = Vec2(0);
  // Measured in the window, as the content moves along with the drag.
  if (window_) dragFrom_ = event.PointIn(window_->Owner());
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (!window_ || !event.canvas) return;
  const Vec2 at = event.PointIn(window_->Owner());
  const Vec2 by = at - dragFrom_;
  dragFrom_ = at;
  MoveContent(by);
  // Blends in 40 % of the newest speed to even out jerky frames: 10 units in 0.01 s raise it from
  // 0 to 400. A step of zero would divide by zero.
  if (Clock::RealStep() > 0) speed_ = glm::mix(speed_, by / Clock::RealStep(), 0.4f);
}

void ScrollView::OnEndDrag(const PointerEvent&) {
  if (glm::length(speed_) > kSlowestGlide && IsActiveAndEnabled()) glide_ = StartRoutine(Glide());
}

Routine ScrollView::Glide() {
  while (glm::length(speed_) > kSlowestGlide) {
    co_await NextFrame();
    const float step = Clock::RealStep();
    MoveContent(speed_ * step);
    // The exponential makes the slowing independent of the frame rate. A speed of 1000 falls below
    // the slowest glide after about a second.
    speed_ *= std::exp(-kSlowDown * step);
  }
}

void ScrollView::OnScroll(const PointerEvent& event) {
  glide_.Stop();
  // Scrolling up moves the content down: one line at a height of 80 is a step of -80.
  MoveContent(-event.scroll * lineHeight_);
}

}  // namespace engine
