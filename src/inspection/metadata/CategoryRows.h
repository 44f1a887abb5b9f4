#pragma once

#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/scene/Template.h"

namespace brindlow {

// Rows of two kinds in one column: each category, followed by its fields. The rows are reused when the column is filled
// again.
template <class CategoryRow, class FieldRow>
class CategoryRows {
 public:
  CategoryRow& AddCategory(engine::Template& row, engine::SceneObject& parent) {
    fieldsInCategory_ = 0;
    return categories_.Next(row, parent);
  }
  FieldRow& AddField(engine::Template& row, engine::SceneObject& parent) {
    FieldRow& field = fields_.Next(row, parent);
    field.SetRowColourState(fieldsInCategory_++ % 2 == 0);
    return field;
  }
  void Clear() {
    categories_.Clear();
    fields_.Clear();
  }

 private:
  template <class Row>
  struct Pool {
    Row& Next(engine::Template& row, engine::SceneObject& parent) {
      if (used == rows.size()) rows.emplace_back(row.Make(&parent)->template Get<Row>());
      Row& next = *rows[used++];
      next.Owner().SetAsLastSibling();
      next.Owner().SetActive(true);
      return next;
    }
    void Clear() {
      while (used > 0) rows[--used]->Owner().SetActive(false);
    }

    std::vector<engine::Ref<Row>> rows;
    size_t used = 0;
  };

  Pool<CategoryRow> categories_;
  Pool<FieldRow> fields_;
  size_t fieldsInCategory_ = 0;
};

}  // namespace brindlow
