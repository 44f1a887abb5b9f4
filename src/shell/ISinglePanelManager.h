#pragma once

#include "engine/core/SceneObject.h"

namespace brindlow {

// Shows one experience panel at a time and remembers the one before.
class ISinglePanelManager {
 public:
  virtual ~ISinglePanelManager() = default;
  virtual void AddPanel(engine::SceneObject* panel) = 0;
  virtual void ShowPanel(engine::SceneObject* panel) = 0;
  virtual void HidePanel(engine::SceneObject* panel) = 0;
  virtual void RemovePanel(engine::SceneObject* panel) = 0;
};

}  // namespace brindlow
