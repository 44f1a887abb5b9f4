/*
 * Declares one row of a product structure list as a scene component. Show hands the row its
 * overlay, a node and a place in the list, and the handlers for clicks and pointer moves then
 * concern whichever node the row is paired with at that moment. Because a row changes nodes,
 * anything that has to be remembered about a node itself must be kept outside the row.
 */
#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"
#include "model/tree/CADNode.h"

namespace engine {
class CanvasGroup;
class LayoutGroup;
class RectTransform;
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class HorizontalTextScroller;
class OutlineToggle;
class ProductStructureOverlay;
class ThreeStateToggleHandler;

// A row of the tree or of the search results. It shows one node after another as the list scrolls.
class ProductStructurePanelNode : public engine::Component,
                                  public IProductStructureRow,
                                  public engine::IPointerEnterHandler,
                                  public engine::IPointerExitHandler {
  RECORD(ProductStructurePanelNode);

 public:
  // Static and given only the node, so an indent can be worked out without a row that shows that
  // node.
  static float IndentOf(const CADNode& node);

  void Show(ProductStructureOverlay& overlay, CADNode& node, size_t listIndex);
  // Takes an int because a branch can also be partly hidden, which a bool could not express.
  void SetToggleVisuals(int state) override;

  void OnNodeSelected();
  void ToggleExpandedState();
  void OnHideToggled(bool);  // a partly hidden branch is shown whole
  void OnOutlineToggled(bool isOn);
  void OnEditColorButtonPressed();
  void OnMetaDataButtonPressed();
  void OnPointerEnter(const engine::PointerEvent&) override;
  void OnPointerExit(const engine::PointerEvent&) override;

  // No caller yet.
  CADNode* PairedNode() const { return pairedNode_; }

 private:
  void Pair(CADNode& node);
  void ShowExpandControl(bool isInTree);
  void ShowHostState(bool isHost);
  void UpdateHighlightState();

  engine::Ref<engine::UiText> nodeNameText_;
  engine::Ref<HorizontalTextScroller> textScroller_;
  engine::Ref<engine::RectTransform> remainingSpace_;
  engine::Ref<engine::UiImage> backgroundImage_;
  engine::Color defaultColor_, alternateColor_, selectedColor_;
  engine::Ref<engine::LayoutGroup> layoutGroup_;
  engine::Ref<engine::CanvasGroup> expandCollapseCanvasGroup_, hideShowCanvasGroup_, outlineCanvasGroup_;
  engine::Ref<engine::UiImage> expandCollapseImage_;
  std::shared_ptr<engine::Sprite> collapsedImage_, expandedImage_;
  engine::Ref<ThreeStateToggleHandler> hideShowToggle_;
  engine::Ref<OutlineToggle> outlineToggle_;
  engine::Ref<engine::SceneObject> editColorButton_;

  engine::Ref<ProductStructureOverlay> overlay_;
  // Empty in a new row, so PairedNode returns null until a node has been paired.
  engine::Ref<CADNode> pairedNode_;
};

}  // namespace brindlow
