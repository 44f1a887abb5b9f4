/*
 * Draws one row of the tree or of the search results, and passes its clicks on to the overlay, the
 * panel or the HideShowManager. A row can be given one node after another: Show pairs it with the
 * node and then draws everything from the node's and the overlay's present state. Between two
 * calls of Show the paired node's event keeps the outline controls up to date. The handlers act on
 * the paired node and do nothing without one.
 */
#include "inspection/structure/ProductStructurePanelNode.h"

#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "inspection/hiding/HideShowManager.h"
#include "inspection/structure/OutlineToggle.h"
#include "inspection/structure/ProductStructureOverlay.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/widgets/HorizontalTextScroller.h"
#include "ui/widgets/ToggleVisuals.h"
#include "web/records/CADFile.h"

namespace brindlow {

COMPONENT(ProductStructurePanelNode, FIELD(nodeNameText_).Required(), FIELD(textScroller_).Required(),
          FIELD(remainingSpace_).Required(), FIELD(backgroundImage_).Required(), FIELD(defaultColor_),
          FIELD(alternateColor_), FIELD(selectedColor_), FIELD(layoutGroup_).Required(),
          FIELD(expandCollapseCanvasGroup_).Required(), FIELD(hideShowCanvasGroup_).Required(),
          FIELD(outlineCanvasGroup_).Required(), FIELD(expandCollapseImage_).Required(), FIELD(collapsedImage_),
          FIELD(expandedImage_), FIELD(hideShowToggle_).Required(), FIELD(outlineToggle_).Required(),
          FIELD(editColorButton_).Required(), METHOD(OnNodeSelected), METHOD(ToggleExpandedState),
          METHOD(OnHideToggled), METHOD(OnOutlineToggled), METHOD(OnEditColorButtonPressed),
          METHOD(OnMetaDataButtonPressed))

namespace {

// Indent for each level, and the limit that leaves room for the name in deep trees.
constexpr float kIndent = 20, kDeepestIndent = 250;
constexpr float kDimmedAlpha = 0.4f;

bool IsPart(const CADNode& node) {
  return node.Type() == CADNode::NodeType::Part;
}

void SetUsable(engine::CanvasGroup& group, bool isUsable) {
  group.SetInteractable(isUsable);
  group.SetTakesPointer(isUsable);
}

}  // namespace

float ProductStructurePanelNode::IndentOf(const CADNode& node) {
  const auto depth = static_cast<float>(node.Ancestors().size());
  // A node with three ancestors gets 60 as a part and 70 otherwise, because nodes that are not
  // parts stand half a step further in. With 13 ancestors a part would get 260 and is held at 250.
  return std::min(depth * kIndent + (IsPart(node) ? 0 : kIndent / 2), kDeepestIndent);
}

void ProductStructurePanelNode::Show(ProductStructureOverlay& overlay, CADNode& node, size_t listIndex) {
  overlay_ = &overlay;
  // Comes before the drawing, since ShowExpandControl and UpdateHighlightState read pairedNode_.
  Pair(node);
  const bool isInTree = overlay.CurrentDisplayMode() == ProductStructureOverlay::DisplayMode::Structure;
  nodeNameText_->SetText(node.DisplayName());
  // Search results are listed flat, without their ancestors above them, so an indent would tell
  // nothing.
  layoutGroup_->SetPadding({.left = isInTree ? IndentOf(node) : 0});
  // Striped by the place in the whole list and not by the row in view, so a node keeps its stripe
  // while scrolling: index 4 has the default colour, index 5 the alternate one. Selection
  // overrides both.
  const engine::Color& stripe = listIndex % 2 ? alternateColor_ : defaultColor_;
  backgroundImage_->SetColor(overlay.SelectedNode() == &node ? selectedColor_ : stripe);
  ShowExpandControl(isInTree);
  hideShowToggle_->Owner().SetActive(IsPart(node));
  SetToggleVisuals(static_cast<int>(node.VisibilityState()));
  UpdateHighlightState();
  ShowHostState(overlay.Panel().HostState());
}

void ProductStructurePanelNode::Pair(CADNode& node) {
  // Done even if the node is unchanged, because another row may have put itself into the node's
  // link in the meantime.
  node.SetNavigatorPanelNode(this);
  if (pairedNode_ == &node) return;
  if (pairedNode_) {
    // Without this the former node would go on redrawing the outline controls of a row that now
    // shows another one.
    pairedNode_->OnOutlineStateChanged.RemoveAll(this);
    // The link is cleared only if it still leads here. If another row has already taken over the
    // former node, its link must stay.
    if (pairedNode_->PanelNode() == this) pairedNode_->SetNavigatorPanelNode(nullptr);
  }
  pairedNode_ = &node;
  node.OnOutlineStateChanged.Add(this, &ProductStructurePanelNode::UpdateHighlightState);
  Owner().SetName(node.CADName());
  // Stops a scroll that a pointer started for the previous name.
  textScroller_->SetTextScrollingActive(false);
}

void ProductStructurePanelNode::ShowExpandControl(bool isInTree) {
  // Only the tree can be expanded; among search results the control is off even for a node with
  // branches.
  const bool isShown = isInTree && ProductStructureOverlay::CanExpand(*pairedNode_);
  expandCollapseCanvasGroup_->Owner().Get<ButtonBehaviour>()->SetInteractable(isShown);  // else it is invisible
  expandCollapseCanvasGroup_->SetTakesPointer(isShown);
  expandCollapseImage_->SetSprite(overlay_->IsExpanded(*pairedNode_) ? expandedImage_ : collapsedImage_);
}

// Users who are not host still see whether a node is hidden or outlined, but cannot change it.
void ProductStructurePanelNode::ShowHostState(bool isHost) {
  hideShowCanvasGroup_->SetAlpha(isHost ? 1 : kDimmedAlpha);
  SetUsable(*hideShowCanvasGroup_, isHost);
  SetUsable(*outlineCanvasGroup_, isHost);
}

void ProductStructurePanelNode::SetToggleVisuals(int state) {
  hideShowToggle_->SetToggleVisuals(state);
}

void ProductStructurePanelNode::UpdateHighlightState() {
  // While a guide runs neither outline control is offered. Otherwise parts have the toggle, and
  // any highlighted node has the colour button.
  const bool isOffered = !ExperienceState::Instance().IsGuideRunning(), isOn = pairedNode_->IsHighlighted();
  outlineToggle_->Owner().SetActive(isOffered && IsPart(*pairedNode_));
  outlineToggle_->Show(isOn, pairedNode_->GetOutlineEffectColor(isOn));
  editColorButton_->SetActive(isOffered && isOn);
}

// The controls ------------------------------------------------------------------------------------

void ProductStructurePanelNode::OnNodeSelected() {
  if (pairedNode_) overlay_->SelectNode(*pairedNode_);
}

void ProductStructurePanelNode::ToggleExpandedState() {
  if (!pairedNode_) return;
  if (overlay_->IsExpanded(*pairedNode_))
    overlay_->CollapseNode(*pairedNode_);
  else
    overlay_->ExpandNode(*pairedNode_);
}

void ProductStructurePanelNode::OnHideToggled(bool) {
  // The toggle's value is ignored and the node's state decides: a visible part is hidden, and one
  // in any other state is shown. A node without a scene object is left alone.
  HideShowManager* manager = HideShowManager::Instance;
  engine::SceneObject* part = pairedNode_ ? pairedNode_->Transform() : nullptr;
  if (!manager || !part) return;
  if (pairedNode_->VisibilityState() == CADNode::VisStates::Visible)
    manager->Hide(*part, true);
  else
    manager->Show(*part, true);
  // Read back from the node after the manager has acted, so the toggle shows the actual result and
  // not the expected one.
  SetToggleVisuals(static_cast<int>(pairedNode_->VisibilityState()));
}

void ProductStructurePanelNode::OnOutlineToggled(bool isOn) {
  if (pairedNode_) ProductStructurePanel::SetOutlined(*pairedNode_, isOn);
}

void ProductStructurePanelNode::OnEditColorButtonPressed() {
  // The edit need not switch the outline on, since the button appears only on a node that is
  // highlighted.
  if (pairedNode_)
    overlay_->Panel().EditOutlineColour({.nodes = {pairedNode_}, .initial = pairedNode_->GetOutlineEffectColor(true)},
                                        Owner());
}

void ProductStructurePanelNode::OnMetaDataButtonPressed() {
  // The data is looked up by the file's id and the node's CADName, not by the display name in the
  // row. A model without a file record has nothing to look up, so the press does nothing.
  if (pairedNode_ && pairedNode_->Assembly().CADFile())
    ApplicationManager::Instance().ShowMetaData(pairedNode_->Assembly().CADFile()->Id, pairedNode_->CADName());
}

void ProductStructurePanelNode::OnPointerEnter(const engine::PointerEvent&) {
  // Measured on each entry, because the space left for the name depends on the indent, which
  // changes with the node and the display mode.
  textScroller_->SetMinSizeToScroll(remainingSpace_->Size().x);
  textScroller_->SetTextScrollingActive(true);
}

void ProductStructurePanelNode::OnPointerExit(const engine::PointerEvent&) {
  textScroller_->SetTextScrollingActive(false);
}

}  // namespace brindlow
