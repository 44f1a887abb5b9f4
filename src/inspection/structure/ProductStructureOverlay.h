#pragma once

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/data/Record.h"
#include "inspection/structure/ProductStructurePanelNode.h"
#include "model/tree/CADAssembly.h"
#include "ui/lists/RowWindow.h"

namespace engine {
class InputField;
}

namespace brindlow {

class ProductStructurePanel;

// The panel's page with the tree of one model, or the nodes of it that a search has found.
class ProductStructureOverlay : public engine::Component {
  RECORD(ProductStructureOverlay);

 public:
  enum class DisplayMode { Structure, SearchResults };

  void Initialise(ProductStructurePanel& panel);
  ProductStructurePanel& Panel() const { return *panel_; }
  CADAssembly* CurrentAssembly() const { return currentAssembly_.get(); }
  void ShowInfoForAssembly(CADAssembly& assembly);  // with its top node expanded, unless it is shown already
  void ClearPanel();
  void Refresh();  // the rows in view

  DisplayMode CurrentDisplayMode() const { return currentDisplayMode_; }
  const std::vector<CADNode*>& ListedNodes() const { return listed_; }  // from top to bottom, in view or not
  bool IsExpanded(const CADNode& node) const { return expandedNodes_.contains(&node); }
  static bool CanExpand(const CADNode& node);
  void ExpandNode(CADNode& node);  // branches below it keep their expanded state
  void CollapseNode(CADNode& node);
  void EnsureNodeIsVisible(CADNode& node);  // expands the tree down to it, and scrolls it to the top
  CADNode* SelectedNode() const { return selectedNode_; }
  void SelectNode(CADNode& node);  // or deselects it, if it is selected

  void Search(const std::string& text);  // by a part of the name, ignoring case; a large model takes a few frames
  void ClearSearch();
  void SetSearchButtonStates(const std::string& text);

 protected:
  void OnEnable() override;
  void OnDestroy() override { search_.Stop(); }

 private:
  void ListTree();
  void ShowList(DisplayMode mode);
  engine::Routine SearchNodes(std::string text);

  std::shared_ptr<engine::Template> rowTemplate_;
  engine::Ref<engine::ScrollView> mainScrollRect_;
  engine::Ref<engine::SceneObject> backToModelListingButton_, clearSearchButton_, nothingFound_;
  engine::Ref<engine::InputField> searchInputField_;

  engine::Ref<ProductStructurePanel> panel_;
  std::shared_ptr<CADAssembly> currentAssembly_;  // keeps the nodes below alive
  std::vector<CADNode*> listed_;
  std::unordered_set<const CADNode*> expandedNodes_;
  CADNode* selectedNode_ = nullptr;
  DisplayMode currentDisplayMode_ = DisplayMode::Structure;
  RowWindow<ProductStructurePanelNode> rows_;
  engine::RoutineHandle search_;
};

}  // namespace brindlow
