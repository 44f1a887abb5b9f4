/*
 * Builds a label from a part's name, or from a given one, and shows it only while that part is
 * visible.
 */
#include "guides/objects/labels/NodeLabel.h"

#include "engine/data/Fields.h"
#include "model/builder/AssemblyBuilder.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/SceneObjectExtensions.h"

using namespace engine;

namespace brindlow {

COMPONENT(NodeLabel, BASE(BaseLabel))

void NodeLabel::Initialise(MeshNodeViewModel& parentNode, const std::string& overwriteName) {
  constexpr std::string_view kMeshPrefix = AssemblyBuilder::kMeshPrefix;
  parentMeshNode_ = &parentNode;
  SceneObject& part = parentNode.Owner();
  // The prefix is cut only from the start; a name without it is used whole.
  const std::string ownName = part.Name().substr(part.Name().starts_with(kMeshPrefix) ? kMeshPrefix.size() : 0);
  SetText(overwriteName.empty() ? ownName : overwriteName);
  SetLabelPoints(parentNode.LabelPoint(), part, VantorHelpers::GetCADModelAABB(&part));
}

MeshNodeViewModel* NodeLabel::ParentMeshNode() const {
  return parentMeshNode_;
}

bool NodeLabel::IsObjectShown() const {
  // The part can be hidden by its own flag or by an inactive parent, so both are checked. Before
  // Initialise there is no part, and the label stays off.
  return parentMeshNode_ && !parentMeshNode_->IsHidden() && parentMeshNode_->Owner().IsActiveInHierarchy();
}

}  // namespace brindlow
