/*
 * Switches list rows on and off as a scroll bar moves, in two separate ways. One goes by geometry:
 * in late update, when the bar's value has changed or new rows were given, it tests the rows'
 * positions against the view area. The other goes by row order: it lets the layout run for 0.2
 * seconds, freezes it, and then keeps a band of rows around the scrolled place active.
 */
#include "ui/lists/ScrollViewContentVisibilityHandler.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollBar.h"

using namespace engine;

namespace brindlow {

COMPONENT(ScrollViewElementActiveStateHandler, FIELD(activeStateVisibilityElement_),
          FIELD(activeStateVisibilityElementRectTransform_))
COMPONENT(ScrollViewContentVisibilityHandler, FIELD(viewArea_), FIELD(viewVerticalScrollbar_))
COMPONENT(ScrollViewBehaviour, FIELD(contentContainer_), FIELD(minimumItemsInView_), FIELD(layoutGroup_),
          FIELD(contentSizeFitter_), FIELD(currentScrollbar_), METHOD(UpdateScrollRect))

void ScrollViewElementActiveStateHandler::SetActiveState(bool isVisible) {
  if (activeStateVisibilityElement_) activeStateVisibilityElement_->SetActive(isVisible);
}

void ScrollViewContentVisibilityHandler::SetViewArea(RectTransform* viewArea, ScrollBar* viewVerticalScrollbar) {
  viewArea_ = viewArea;
  viewVerticalScrollbar_ = viewVerticalScrollbar;
}

void ScrollViewContentVisibilityHandler::SetViewContent(Rows content) {
  scrollViewContent_ = std::move(content);
  recalculateNextFrame_ = true;
}

void ScrollViewContentVisibilityHandler::OnLateUpdate() {
  UpdateView(recalculateRequired_);
  // Raised after UpdateView, so new rows are measured one late update later. The request stays up
  // until UpdateView gets past its early returns.
  if (std::exchange(recalculateNextFrame_, false)) recalculateRequired_ = true;
}

void ScrollViewContentVisibilityHandler::UpdateView(bool forceUpdate) {
  if (!viewArea_ || !viewVerticalScrollbar_) return;
  const float value = viewVerticalScrollbar_->Value();
  if (value == lastCheckValue_ && !forceUpdate) return;
  const Rect area = viewArea_->LocalRect();
  const Mat4 toArea = viewArea_->Owner().WorldToLocal();
  for (ScrollViewElementActiveStateHandler* row : scrollViewContent_) {
    if (!row) continue;
    const float y = Vec3(toArea * Vec4(row->Owner().Position(), 1)).y;
    const float height = row->VisibilityElementRectTransform() ? row->VisibilityElementRectTransform()->Size().y : 0;
    // The margin above is half the area's height: for an area from 0 to 400 and a row 50 high, y
    // from -50 to 600 counts as visible.
    row->SetActiveState(!(y > area.min.y + 1.5f * area.Height() || y + height < area.min.y));
  }
  lastCheckValue_ = value;
  recalculateRequired_ = false;
}

bool ScrollViewContentVisibilityHandler::Intersect(const Rect& box0, const Rect& box1) {
  // Touching edges count: 0 to 10 and 10 to 20 intersect.
  return !(box0.min.y > box1.max.y || box0.max.y < box1.min.y);
}

void ScrollViewBehaviour::UpdateScrollValues(bool isFrozen, int itemsOnList) {
  if (!isFrozen) {
    itemCount_ = itemsOnList;
    layoutGroup_ = contentContainer_->Get<LayoutGroup>();
    contentSizeFitter_ = contentContainer_->Get<ContentFitter>();
    // Set before the bar goes back to 1, so that an UpdateScrollRect call during the layout time
    // returns at once.
    delay_ = true;
    if (currentScrollbar_) currentScrollbar_->SetValue(1);
    if (Owner().IsActiveInHierarchy()) StartRoutine(FreezeLayout());
  }
  if (layoutGroup_) layoutGroup_->SetEnabled(!isFrozen);
  if (contentSizeFitter_) contentSizeFitter_->SetEnabled(!isFrozen);
}

Routine ScrollViewBehaviour::FreezeLayout() {
  co_await Seconds(0.2);
  UpdateScrollValues(true, itemCount_);
  delay_ = false;
}

void ScrollViewBehaviour::UpdateScrollRect(float value) {
  if (delay_) return;
  // The value 1 is the start of the list. With 100 items and 20 in view, 0.75 gives place 25 and
  // rows 15 to 35; 0 gives 100, lowered to 90, so rows 80 to 99 stay on.
  int place = RoundToInt((1 - value) * static_cast<float>(itemCount_));
  if (place == lastPos_) return;
  const int half = minimumItemsInView_ / 2;
  place = std::min(place, itemCount_ - half);
  const std::vector<SceneObject*> rows(contentContainer_->Children().begin(), contentContainer_->Children().end());
  for (int i = 0; i < static_cast<int>(rows.size()); ++i) rows[i]->SetActive(i >= place - half && i <= place + half);
  lastPos_ = place;
}

}  // namespace brindlow
