#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Keeps the open dialogs below it one above the other, so that none covers another. The first that can be answered
// stays in the middle.
class DialogStack : public engine::Component {
  RECORD(DialogStack);

 protected:
  void OnLateUpdate() override;

 private:
  struct Span {  // heights in this object's frame
    float bottom, top;
  };
  Span SpanOf(engine::SceneObject& dialog) const;
  void MoveTo(engine::SceneObject& dialog, float middle) const;
  void TakeNew();
  void KeepApart(size_t index) const;

  std::vector<engine::Ref<engine::SceneObject>> open_;  // in the order in which they opened, progress last
};

}  // namespace brindlow
