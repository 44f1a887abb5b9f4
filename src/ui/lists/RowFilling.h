#pragma once

#include <optional>
#include <string>

#include "engine/core/SceneObject.h"

namespace brindlow {

// Exists while a row that is used again is filled. If the row reads differently afterwards, it shows another entry, and
// a press that began on the one before becomes no click: it would open or delete what the user has never pressed.
class RowFilling {
 public:
  explicit RowFilling(engine::SceneObject& row);
  RowFilling(const RowFilling&) = delete;
  ~RowFilling();

 private:
  engine::SceneObject& row_;
  std::optional<std::string> textBefore_;  // none while nothing on the row is pressed
};

}  // namespace brindlow
