#pragma once

#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/data/Record.h"

namespace brindlow {

class AssemblyNodeGroup;
class CADNode;
class GroupMultiSelectHandler;
class GroupsPanel;
class GuideAssembly;

// Begins and ends the picking of nodes in the model, and makes group members of what was picked.
class NodeGroupManager : public engine::Component {
  RECORD(NodeGroupManager);

 public:
  using Handler = std::shared_ptr<GroupMultiSelectHandler>;
  static inline engine::Ref<NodeGroupManager> Instance;

  static bool NodeAlreadyInGroup(const CADNode& node);
  // By another group than `except`. White space doesn't count, since a guide is read without it.
  static bool IsNameTaken(const GuideAssembly& assembly, const std::string& name,
                          const AssemblyNodeGroup* except = nullptr);

  brindlow::GroupsPanel* GroupsPanel() const { return groupsPanel_; }
  void RenameGroup(AssemblyNodeGroup& group, const std::string& newName);

  void BeginMultiSelect(GuideAssembly& assembly, CADNode& node);
  void BeginMultiSelect(AssemblyNodeGroup& activeGroup);
  void EndMultiSelect();
  const Handler& ActiveMultiSelectHandler() const { return activeHandler_; }

  // These three work in slices. The first two give none when the assembly or group is deleted meanwhile.
  engine::Task<AssemblyNodeGroup*> CreateGroupFromMultiSelection(Handler handler);
  engine::Task<AssemblyNodeGroup*> AddNodesToExistingGroupFromMultiSelection(Handler handler);
  engine::Routine RemoveAllMembers(engine::Ref<AssemblyNodeGroup> group);  // which dissolves it

  // No caller yet.
  void ShowGroupsPanel(GuideAssembly& assembly);
  void HideGroupsPanel();

 protected:
  void OnWake() override;

 private:
  void SetActiveHandler(Handler handler);
  engine::Task<AssemblyNodeGroup*> AddPickedNodes(Handler handler);

  engine::Ref<brindlow::GroupsPanel> groupsPanel_;
  Handler activeHandler_;
};

}  // namespace brindlow
