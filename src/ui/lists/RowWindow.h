#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/ui/ScrollView.h"
#include "ui/lists/RowFilling.h"

namespace brindlow {

// A scrolling list of any length with rows of one height. Only the rows in the scroll view's window exist; they are
// filled anew as it scrolls. Row is the component on the template's top object, and the view is a WindowedList.
template <class Row>
class RowWindow {
 public:
  using Fill = std::function<void(Row&, size_t index)>;

  // `owner` holds this window.
  void Initialise(engine::Object* owner, engine::ScrollView& view, std::shared_ptr<engine::Template> rowTemplate,
                  float rowHeight, Fill fill) {
    view_ = &view;
    rowTemplate_ = std::move(rowTemplate);
    rowHeight_ = rowHeight;
    fill_ = std::move(fill);
    view.Changed.Add(owner, [this](engine::Vec2) { Update(false); });
  }

  // Fills the rows in view again, and keeps the scroll position as far as the list reaches.
  void SetCount(size_t count) {
    count_ = count;
    const float offset = Offset();
    view_->Content()->SetSizeAlong(engine::Axis::Vertical, static_cast<float>(count) * rowHeight_);
    SetOffset(offset);
  }
  void Refresh() { Update(true); }
  void ScrollTo(size_t index) { SetOffset(static_cast<float>(index) * rowHeight_); }  // it becomes the top row

 private:
  static constexpr size_t kNone = SIZE_MAX;
  struct Slot {
    engine::Ref<Row> row;
    size_t index = kNone;
  };

  float Offset() const { return std::max(view_->Content()->AnchoredPosition().y, 0.0f); }
  float WindowHeight() const { return std::max(view_->Window()->Size().y, 0.0f); }

  void SetOffset(float offset) {
    const float hidden = std::max(static_cast<float>(count_) * rowHeight_ - WindowHeight(), 0.0f);
    view_->Content()->SetAnchoredPosition({0, std::min(offset, hidden)});
    Update(true);
  }

  // An entry keeps its row for as long as it is in view.
  void Update(bool refillsAll) {
    const size_t slotCount = static_cast<size_t>(WindowHeight() / rowHeight_) + 2;
    if (slots_.size() < slotCount) slots_.resize(slotCount);
    const auto first = static_cast<size_t>(Offset() / rowHeight_);
    for (size_t index = first; index < first + slots_.size(); ++index) {
      Slot& slot = slots_[index % slots_.size()];
      const bool isNew = std::exchange(slot.index, index < count_ ? index : kNone) != index;
      if (index < count_ && (isNew || refillsAll)) Show(slot);
      if (slot.row) slot.row->Owner().SetActive(index < count_);
    }
  }

  void Show(Slot& slot) {
    if (!slot.row) slot.row = rowTemplate_->Make(&view_->Content()->Owner())->template Get<Row>();
    engine::RectOf(slot.row->Owner())
        .SetInset(engine::Edge::Top, static_cast<float>(slot.index) * rowHeight_, rowHeight_);
    const RowFilling filling(slot.row->Owner());
    fill_(*slot.row, slot.index);
  }

  engine::Ref<engine::ScrollView> view_;
  std::shared_ptr<engine::Template> rowTemplate_;
  float rowHeight_ = 1;
  Fill fill_;
  size_t count_ = 0;
  std::vector<Slot> slots_;
};

}  // namespace brindlow
