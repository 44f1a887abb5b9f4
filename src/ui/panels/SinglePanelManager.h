#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/ISinglePanelManager.h"

namespace brindlow {

// Shows one of its panels at a time, and the one before when that is hidden.
class SinglePanelManager : public engine::Component, public ISinglePanelManager {
  RECORD(SinglePanelManager);

 public:
  void AddPanel(engine::SceneObject* panel) override;
  void ShowPanel(engine::SceneObject* panel) override;
  void HidePanel(engine::SceneObject* panel) override;
  void RemovePanel(engine::SceneObject* panel) override;

  // No caller yet.
  bool HasPanel(const engine::SceneObject* panel) const { return panel && panel->IsSelfOrBelow(&Owner()); }

 private:
  engine::Ref<engine::SceneObject> currentPanel_, previousPanel_;
};

}  // namespace brindlow
