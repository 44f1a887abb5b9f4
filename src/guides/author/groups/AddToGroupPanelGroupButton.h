#pragma once

#include "engine/core/Ref.h"
#include "guides/author/groups/GroupsPanelGroupButton.h"

namespace engine {
class Toggle;
}

namespace brindlow {

class AssemblyNodeGroup;

// A group that the displayed node can be added to. At most one of a list is chosen.
class AddToGroupPanelGroupButton : public GroupsPanelGroupButton {
  RECORD(AddToGroupPanelGroupButton);

 public:
  void Initialise(AssemblyNodeGroup& group) override;
  void OnToggled(bool isOn);

 private:
  engine::Ref<engine::Toggle> toggle_;
};

}  // namespace brindlow
