#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/Canvas.h"

namespace brindlow {

// Something in a menu row that is no cell, such as a slider: it is dimmed and switched off with the row.
// In no scene yet.
class InteractionMenuRowElement : public engine::Component {
  RECORD(InteractionMenuRowElement);

 public:
  using Requires = engine::Companions<engine::CanvasGroup>;

  virtual void Initialise() {}  // whenever a row lists it
  virtual void SetInteractable(bool isInteractable);
};

}  // namespace brindlow
