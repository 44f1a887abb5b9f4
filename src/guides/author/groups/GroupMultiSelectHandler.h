#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Ref.h"

namespace brindlow {

class AssemblyNodeGroup;
class CADNode;
class GuideAssembly;

// The nodes that an author has picked so far for a group of one assembly. They are highlighted until they are dropped
// or the multi-select ends.
class GroupMultiSelectHandler : public engine::Object {
 public:
  explicit GroupMultiSelectHandler(GuideAssembly& assembly);   // for a new group
  explicit GroupMultiSelectHandler(AssemblyNodeGroup& group);  // for more members; the present ones are picked

  GuideAssembly* Assembly() const { return assembly_; }
  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  const std::vector<engine::Ref<CADNode>>& SelectedNodes() const { return selectedNodes_; }

  // Refuses, with the fail sound, a node of another assembly, the top node, and one that is picked or in a group.
  void AddNode(CADNode& node, bool isCoreNode);
  void RemoveNodeFromGroupCreationPanel(CADNode& node);
  void RemoveNodeFromEditGroupPanel(CADNode& node);
  void RemoveHighlights() const;

 private:
  void Pick(CADNode& node);
  bool Drop(CADNode& node);  // false when it isn't picked

  engine::Ref<GuideAssembly> assembly_;
  std::string name_;
  bool isNewGroup_;
  std::vector<engine::Ref<CADNode>> selectedNodes_;
};

}  // namespace brindlow
