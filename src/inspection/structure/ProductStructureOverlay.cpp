/*
 * Shows the nodes of one assembly as rows, either as a tree that opens and closes or as a flat
 * list of search results. Both modes fill the same list of nodes, from which the rows are drawn by
 * index, so each change of the list must be followed by a new row count, which ShowList sets.
 * Expansion and selection are kept apart from that list and survive a search. Searching runs as a
 * routine in small time slices and replaces the list only when it has finished.
 */
#include "inspection/structure/ProductStructureOverlay.h"

#include "engine/data/Fields.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "shell/ExperienceState.h"
#include "shell/StringExtensions.h"
#include "web/PreferenceManager.h"

namespace brindlow {

COMPONENT(ProductStructureOverlay, FIELD(rowTemplate_).Required(), FIELD(mainScrollRect_).Required(),
          FIELD(backToModelListingButton_).Required(), FIELD(clearSearchButton_).Required(),
          FIELD(nothingFound_).Required(), FIELD(searchInputField_).Required(), METHOD(Search), METHOD(ClearSearch),
          METHOD(SetSearchButtonStates))

namespace {

constexpr float kRowHeight = 76;
constexpr double kSearchSliceMilliseconds = 2;

// A running guide shows meshes whatever the user's preference says.
bool ShowsMeshes() {
  return ExperienceState::Instance().IsGuideRunning() || PreferenceManager::Instance().ShowDetailedProductStructure();
}

bool IsLeaf(const CADNode* node) {
  return node->Type() == CADNode::NodeType::Leaf;
}

}  // namespace

void ProductStructureOverlay::Initialise(ProductStructurePanel& panel) {
  panel_ = &panel;
  rows_.Initialise(this, *mainScrollRect_, rowTemplate_, kRowHeight,
                   [this](ProductStructurePanelNode& row, size_t index) { row.Show(*this, *listed_[index], index); });
}

void ProductStructureOverlay::OnEnable() {
  if (!panel_) return;
  const ExperienceState& state = ExperienceState::Instance();
  backToModelListingButton_->SetActive(state.IsLayoutOpen() && !state.IsGuideRunning());
  engine::Layout::RebuildNow(panel_->Owner());  // the number of rows follows from the list's height
  Refresh();
}

void ProductStructureOverlay::ShowInfoForAssembly(CADAssembly& assembly) {
  // Opening the same assembly again keeps its expanded nodes, its selection and any search.
  if (CurrentAssembly() == &assembly) return;
  ClearPanel();
  currentAssembly_ = assembly.shared_from_this();
  ExpandNode(*assembly.TopNode());
}

void ProductStructureOverlay::ClearPanel() {
  search_.Stop();
  searchInputField_->SetText({});
  listed_.clear();
  expandedNodes_.clear();
  selectedNode_ = nullptr;
  ShowList(DisplayMode::Structure);
  // The assembly is released last, because the list, the expanded nodes and the selection refer to
  // nodes that it may be the last to keep alive.
  currentAssembly_ = nullptr;
}

void ProductStructureOverlay::ShowList(DisplayMode mode) {
  currentDisplayMode_ = mode;
  nothingFound_->SetActive(mode == DisplayMode::SearchResults && listed_.empty());
  Refresh();
}

void ProductStructureOverlay::Refresh() {
  rows_.SetCount(listed_.size());
}

// The tree ----------------------------------------------------------------------------------------

void ProductStructureOverlay::ListTree() {
  listed_.clear();
  // A stack gives the order of the rows. For a top node with children A and B, B is pushed before
  // A, so A is taken first and its whole open subtree is listed before B.
  std::vector<CADNode*> pending;
  if (currentAssembly_) pending.push_back(currentAssembly_->TopNode());
  while (!pending.empty()) {
    CADNode* node = listed_.emplace_back(pending.back());
    pending.pop_back();
    if (IsExpanded(*node)) pending.insert(pending.end(), node->Children().rbegin(), node->Children().rend());
  }
  ShowList(DisplayMode::Structure);
}

bool ProductStructureOverlay::CanExpand(const CADNode& node) {
  // While meshes are hidden, a single leaf among the children is enough to keep a node closed,
  // even if it has other children too.
  return !node.Children().empty() && (ShowsMeshes() || std::ranges::none_of(node.Children(), IsLeaf));
}

void ProductStructureOverlay::ExpandNode(CADNode& node) {
  expandedNodes_.insert(&node);
  if (currentDisplayMode_ == DisplayMode::Structure) ListTree();
}

void ProductStructureOverlay::CollapseNode(CADNode& node) {
  expandedNodes_.erase(&node);
  // A selected node below this one loses its row, so its selection ends with it.
  if (selectedNode_ && node.IsAncestorOf(*selectedNode_)) selectedNode_ = nullptr;
  if (currentDisplayMode_ == DisplayMode::Structure) ListTree();
}

void ProductStructureOverlay::EnsureNodeIsVisible(CADNode& node) {
  if (&node.Assembly() != CurrentAssembly()) return;
  // The ancestors are opened during a search as well, so that the node has its row once the tree
  // returns. Scrolling happens only while the tree is shown.
  for (const CADNode* ancestor : node.Ancestors()) expandedNodes_.insert(ancestor);
  if (currentDisplayMode_ != DisplayMode::Structure) return;
  ListTree();
  rows_.ScrollTo(static_cast<size_t>(std::ranges::find(listed_, &node) - listed_.begin()));
}

void ProductStructureOverlay::SelectNode(CADNode& node) {
  // Selecting the selected node again clears the selection, and then no event is raised.
  selectedNode_ = selectedNode_ == &node ? nullptr : &node;
  rows_.Refresh();
  if (selectedNode_) ProductStructurePanel::NodeSelected(node);
}

// Searching ---------------------------------------------------------------------------------------

void ProductStructureOverlay::Search(const std::string& text) {
  if (text.empty()) return ClearSearch();
  // An unfinished search is stopped first, so that its late results cannot replace those of the
  // new text.
  search_.Stop();
  search_ = engine::StartRoutine(SearchNodes(StringExtensions::ToLowerCase(text)));
}

engine::Routine ProductStructureOverlay::SearchNodes(std::string text) {
  // Read once, so that a preference changed during the search cannot give a mixed result.
  const bool showsMeshes = ShowsMeshes();
  std::vector<CADNode*> found;
  engine::TimeSlice slice(kSearchSliceMilliseconds);
  // The assembly and its node count are checked again on each pass, because the routine may have
  // been suspended in between.
  for (size_t i = 0; currentAssembly_ && i < currentAssembly_->Nodes().size(); ++i) {
    CADNode* node = currentAssembly_->Nodes()[i];
    if (!showsMeshes && IsLeaf(node)) continue;
    if (StringExtensions::ToLowerCase(node->DisplayName()).find(text) != std::string::npos) found.push_back(node);
    co_await slice;
  }
  const bool isSame = currentDisplayMode_ == DisplayMode::SearchResults && found == listed_;
  if (isSame) co_return;  // the user only left the input field
  // The matches were gathered apart from the shown list, so the rows stayed valid during the
  // search.
  listed_ = std::move(found);
  panel_->CloseColourPicker();
  ShowList(DisplayMode::SearchResults);
  rows_.ScrollTo(0);
}

void ProductStructureOverlay::ClearSearch() {
  searchInputField_->SetText({});
  search_.Stop();
  // The tree is already shown, so its scroll position and an open colour picker are left alone.
  if (currentDisplayMode_ == DisplayMode::Structure) return;
  panel_->CloseColourPicker();
  ListTree();
  // A node selected among the results may lie under closed ancestors, so it is opened up and
  // scrolled to; without a selection the tree starts at the top.
  if (selectedNode_)
    EnsureNodeIsVisible(*selectedNode_);
  else
    rows_.ScrollTo(0);
}

void ProductStructureOverlay::SetSearchButtonStates(const std::string& text) {
  clearSearchButton_->SetActive(!text.empty());
}

}  // namespace brindlow
