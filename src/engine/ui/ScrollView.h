#pragma once

#include "engine/ui/PointerEvent.h"
#include "engine/ui/RectTransform.h"

namespace engine {

class ScrollBar;

// Moves its content behind a window. The window holds a ClipArea, the content is its first child.
class ScrollView : public Component, public IDragHandler, public IScrollHandler {
  RECORD(ScrollView);

 public:
  using Requires = Companions<RectTransform>;
  Event<Vec2> Changed;  // with Position(), however the content was moved

  RectTransform* Window() const { return window_; }
  RectTransform* Content() const { return content_; }
  void SetParts(RectTransform* window, RectTransform* content);
  ScrollBar* VerticalBar() const { return verticalBar_; }

  // 0..1 on each axis: (0, 1) shows the upper left corner, (0, 0) the lower left one.
  Vec2 Position() const;
  void SetPosition(Vec2 position);
  void SetVerticalPosition(float position) { SetPosition({Position().x, position}); }
  // Scrolls no further than needed.
  void BringIntoView(const RectTransform& child);

  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override;

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class UserInterface;
  Rect ContentRect() const;  // in the window's units
  Vec2 Hidden() const;       // how much longer the content is than the window
  void MoveContent(Vec2 by);
  void ContentMoved();
  void Fit();
  void ScrollVertically(float value);
  void ScrollHorizontally(float value);
  Routine Glide();

  Ref<RectTransform> window_;
  Ref<RectTransform> content_;
  Ref<ScrollBar> horizontalBar_;
  Ref<ScrollBar> verticalBar_;
  bool horizontal_ = false;
  bool vertical_ = true;
  float lineHeight_ = 80;  // units for a line of the wheel

  Vec2 dragFrom_{0};
  Vec2 speed_{0};  // units a second
  RoutineHandle glide_;
  Vec2 shown_{-1};
  bool isUpdating_ = false;
};

}  // namespace engine
