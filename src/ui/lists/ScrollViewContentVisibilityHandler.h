// Long lists: only the rows near the visible part are active.
#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/Rect.h"

namespace engine {
class RectTransform;
class ScrollBar;
}  // namespace engine

namespace brindlow {

// On a row, whose content it shows and hides.
class ScrollViewElementActiveStateHandler : public engine::Component {
  RECORD(ScrollViewElementActiveStateHandler);

 public:
  engine::RectTransform* VisibilityElementRectTransform() const { return activeStateVisibilityElementRectTransform_; }
  virtual void SetActiveState(bool isVisible);

 private:
  engine::Ref<engine::SceneObject> activeStateVisibilityElement_;
  engine::Ref<engine::RectTransform> activeStateVisibilityElementRectTransform_;
};

class ScrollViewContentVisibilityHandler : public engine::Component {
  RECORD(ScrollViewContentVisibilityHandler);

 public:
  using Rows = std::vector<engine::Ref<ScrollViewElementActiveStateHandler>>;

  void SetViewContent(Rows content);  // looked at in the next frame, once it is laid out
  void UpdateView(bool forceUpdate);  // else only after scrolling
  static bool Intersect(const engine::Rect& box0, const engine::Rect& box1);  // in height

  // No caller yet.
  void SetViewArea(engine::RectTransform* viewArea, engine::ScrollBar* viewVerticalScrollbar);

 protected:
  void OnLateUpdate() override;

 private:
  engine::Ref<engine::RectTransform> viewArea_;
  engine::Ref<engine::ScrollBar> viewVerticalScrollbar_;
  Rows scrollViewContent_;
  float lastCheckValue_ = 0;
  bool recalculateNextFrame_ = false;
  bool recalculateRequired_ = false;
};

// The same by the rows' order, for rows of one height.
// In no scene yet.
class ScrollViewBehaviour : public engine::Component {
  RECORD(ScrollViewBehaviour);

 public:
  void UpdateScrollValues(bool isFrozen, int itemsOnList);
  void UpdateScrollRect(float value);  // of the scroll bar

  // No caller yet.
  void SetContentContainer(engine::SceneObject* container) { contentContainer_ = container; }

 private:
  engine::Routine FreezeLayout();

  engine::Ref<engine::SceneObject> contentContainer_;
  int minimumItemsInView_ = 20;
  engine::Ref<engine::Component> layoutGroup_, contentSizeFitter_;
  engine::Ref<engine::ScrollBar> currentScrollbar_;
  int itemCount_ = 0;
  int lastPos_ = -1;
  bool delay_ = false;
};

}  // namespace brindlow
