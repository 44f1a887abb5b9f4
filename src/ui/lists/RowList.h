#pragma once

#include <cstddef>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/scene/Template.h"
#include "ui/lists/RowFilling.h"

namespace brindlow {

// The rows of a list, made from a template as they are needed and used again when the list is filled anew. Row is
// the component on the template's top object. For thousands of entries, show a page or a window of them.
//
//   rows_.Show(*rowTemplate_, *content_, files.size(), [&](FileRow& row, size_t i) { row.SetFile(files[i]); });
template <class Row>
class RowList {
 public:
  // Fills `count` rows below the parent, each before it is switched on, and switches the spare ones off.
  template <class Fill>
  void Show(engine::Template& rowTemplate, engine::SceneObject& parent, size_t count, const Fill& fill) {
    std::erase_if(rows_, [](const engine::Ref<Row>& row) { return !row; });
    while (rows_.size() < count) {
      rows_.emplace_back(rowTemplate.Make(&parent)->template Get<Row>());
      assert(rows_.back() && "the row template lacks the row's component");
    }
    shown_ = count;
    for (size_t i = 0; i < rows_.size(); ++i) {
      if (i < count) {
        const RowFilling filling(rows_[i]->Owner());
        fill(*rows_[i], i);
      }
      rows_[i]->Owner().SetActive(i < count);
    }
  }
  void Hide() {
    shown_ = 0;
    for (Row* row : rows_)
      if (row) row->Owner().SetActive(false);
  }

  // Those that are shown.
  size_t size() const { return shown_; }
  Row* operator[](size_t index) const { return rows_[index]; }
  auto begin() const { return rows_.begin(); }
  auto end() const { return rows_.begin() + static_cast<ptrdiff_t>(shown_); }

 private:
  std::vector<engine::Ref<Row>> rows_;
  size_t shown_ = 0;
};

}  // namespace brindlow
