#pragma once

#include <memory>
#include <vector>

#include "engine/core/Event.h"
#include "layout/editing/ILayoutTool.h"
#include "layout/editing/tools/LayoutTool.h"
#include "layoutmodel/LayoutState.h"
#include "ui/ToolScope.h"

namespace engine {
class Material;
class Renderable;
}  // namespace engine

namespace brindlow {

class DrawMeshLineManager;
class InteractionMenuToggle;
class ToolSelector;

// Puts one drawing tool at a time into the right hand, and keeps the drawing colour. In a session only the presenter
// has tools.
class ToolManager : public engine::Component, public ILayoutTool {
  RECORD(ToolManager);

 public:
  static inline engine::Ref<ToolManager> Instance;

  engine::Event<engine::Color> ToolColorChanged;

  LayoutTool* EquippedTool() const { return equippedTool_; }
  void EquipTool(LayoutTool& tool);
  void EquipToolAtIndex(int index);
  void Unequip();  // the interaction mode stays
  void ExitToolMode();
  void LeaveMode() override;
  void OnToolsToggleValueChanged(bool isOn);  // for the menu's cell: enters the mode and shows the panel

  engine::Color ToolColor() const { return toolColor_; }
  void SetColor(engine::Color colour);
  const std::shared_ptr<engine::Material>& ColorIndicatorMaterial();  // always of the drawing colour

  // Nothing happens without a tool in the hand.
  void SetCurrentToolWidth(int presetIndex);
  void SetCurrentToolCustomWidth(float metres, LayoutTool::WidthType type);

  engine::SceneObject* SealerGunLineParent() const { return sealerGunLineParent_; }
  engine::SceneObject* ToolSlot() const { return toolSlot_; }
  engine::SceneObject* ToolContainer() const { return toolContainer_; }
  static engine::SceneObject* PointerHand();
  static engine::SceneObject* ToolAnchorTransform();

  // No caller yet.
  ToolSelector* ToolsPanel() const { return toolsPanel_; }

 protected:
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void SetControllerVisualsActiveState(bool isOn);
  void PresenterChanged(bool isPresenter);
  void OnOverlayMenuActiveStateChanged(bool isOpen);
  void OnInteractionChanged(InteractionMode mode);

  engine::Ref<ToolSelector> toolsPanel_;
  engine::Ref<DrawMeshLineManager> meshLineManager_;
  std::vector<engine::Ref<LayoutTool>> tools_;
  engine::Ref<engine::SceneObject> toolContainer_, sealerGunLineParent_;
  engine::Ref<InteractionMenuToggle> menuToggle_;
  std::shared_ptr<engine::Material> colorIndicatorTemplateMat_;
  std::vector<engine::Ref<engine::Renderable>> colorIndicators_;  // the parts of the tools that show the colour
  std::shared_ptr<ControllerTooltipMessage> eraserTooltipMessage_;

  engine::Ref<LayoutTool> equippedTool_, equippedToolBeforeOverlayMenuEnabled_;
  engine::Ref<engine::SceneObject> toolSlot_;
  engine::Color toolColor_{1, 0, 1, 1};
  std::shared_ptr<engine::Material> colorIndicatorMat_;
  ToolScope eraserHint_;
  bool displayPointerWhenOverUI_ = false;
};

}  // namespace brindlow
