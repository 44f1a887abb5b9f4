#pragma once

#include <optional>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "layout/editing/ILayoutTool.h"

namespace brindlow {

// The tool of InteractionMode::ComponentGrouping. The first pick starts a group, or chooses the one that the component
// is in; each further pick adds a component to it or takes one out.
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
