/*
 * Finds the CAD node behind a guide object and shows it in the product structure panel: first its
 * assembly's information, then its row, scrolled into view and selected. Without a panel nothing
 * happens; without a node the panel is still opened, but nothing is selected.
 */
#include "guides/objects/ProductStructureHandler.h"

#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "inspection/structure/ProductStructurePanelNode.h"
#include "model/tree/CADAssembly.h"

namespace brindlow::ProductStructureHandler {
namespace {

// The caller's node counts only for an assembly. A group without a core node falls through to that
// last test.
CADNode* NodeBehind(GuidesObject& object, CADNode* nodeOfAssembly) {
  if (object.IsAssemblyNode()) return object.AsAssemblyNode()->CADNode();
  if (object.IsGroup() && object.AsGroup()->CoreNode()) return object.AsGroup()->CoreNode()->CADNode();
  return object.IsAssembly() ? nodeOfAssembly : nullptr;
}

// Once the panel has been laid out, it can scroll to the row.
engine::Routine DelayedEnsureNodeIsVisible(engine::Ref<CADNode> node) {
  // The node and the panel are tested after the wait, since either may have gone by then.
  co_await engine::RealSeconds(0.1);
  if (node && ProductStructurePanel::Instance) ProductStructurePanel::Instance->EnsureNodeIsVisible(*node);
}

}  // namespace

void ShowProductStructurePanel(GuidesObject& object, CADNode* node) {
  ProductStructurePanel* panel = ProductStructurePanel::Instance;
  if (!panel) return;
  node = NodeBehind(object, node);
  if (node) {
    panel->ShowInfoForAssembly(node->Assembly());
    panel->EnsureNodeIsVisible(*node);
  }
  panel->SetPanelIsShowing(true);
  if (!node) return;
  // A node whose panel node is missing or of another type is shown without being selected.
  if (auto* row = dynamic_cast<ProductStructurePanelNode*>(node->PanelNode())) row->OnNodeSelected();
  engine::StartRoutine(DelayedEnsureNodeIsVisible(node));
}

}  // namespace brindlow::ProductStructureHandler
