#pragma once

#include <optional>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "layout/editing/ILayoutTool.h"

namespace brindlow {

// The tool of InteractionMode::ComponentGrouping. The first pick starts a group, or selects the group of the picked
// component. Each further pick adds a component to that group or removes it.
class GroupingBehaviour : public engine::Component, public ILayoutTool {
  RECORD(GroupingBehaviour);

 public:
  void EnableGrouping();
  void DisableGrouping();
  void GroupComponent();  // the one under the pointer

  void EnterMode() override { EnableGrouping(); }
  void LeaveMode() override { DisableGrouping(); }

 protected:
  void OnStart() override;

 private:
  void ChangeGroup(const ComponentInstance& component, int previousIndex, int newIndex) const;

  std::optional<int> currentGroupCollectionIndex_;  // none before the first pick
  bool hasEvents_ = false;
};

}  // namespace brindlow
