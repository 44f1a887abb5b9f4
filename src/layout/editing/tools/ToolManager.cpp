/*
 * Decides which tool is in the hand, and keeps the tools panel, the line manager, the controller's
 * visuals and the pointer in step with it. OnStart connects these and initialises the tools; after
 * that EquipTool and Unequip make and undo the changes, with equippedTool_ as the state they
 * share. Colour and width also pass through here on their way to the line manager. Opening the
 * overlay menu or losing the presenter role puts the tool away, and closing the menu brings it
 * back.
 */
#include "layout/editing/tools/ToolManager.h"

#include "engine/app/DesktopView.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Renderable.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/SmoothPointerHandler.h"
#include "input/pointer/SmoothPointerManager.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layout/editing/tools/DrawMeshLineManager.h"
#include "layout/editing/tools/ToolSelector.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/Pointer.h"
#include "shell/SessionState.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/controllers/ControllerOverlayViewModel.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/menu/OverlayMenuManager.h"
#include "web/PreferenceManager.h"

namespace brindlow {

using engine::SceneObject;

COMPONENT(ToolManager, FIELD(toolsPanel_).Required(), FIELD(meshLineManager_).Required(), FIELD(tools_),
          FIELD(toolContainer_).Required(), FIELD(sealerGunLineParent_), FIELD(menuToggle_),
          FIELD(colorIndicatorTemplateMat_).Required(), FIELD(colorIndicators_), FIELD(eraserTooltipMessage_),
          METHOD(SetColor), METHOD(EquipToolAtIndex), METHOD(OnToolsToggleValueChanged))

namespace {

constexpr auto kRight = ControllerHandedness::Right;

// Smoothing is off while drawing, because a tip that lags behind the hand cuts corners.
void SetPointerSmoothing(bool isOn) {
  // Switching on brings back the setting held by ApplicationManager, not a fixed strength.
  if (SmoothPointerManager* smoothing = SmoothPointerManager::Instance)
    smoothing->SetPointerSmoothingSetting(isOn ? ApplicationManager::Instance().PointerSmoothingSettingIndex() : 0);
}

}  // namespace

SceneObject* ToolManager::PointerHand() {
  return &GestureManager::Instance->PrimaryControllerGestureHandler()->Owner();
}

SceneObject* ToolManager::ToolAnchorTransform() {
  return KelvaneControllerManager::Instance->RightController()->ControllerToolAnchorTransform();
}

void ToolManager::OnStart() {
  Instance = this;
  meshLineManager_->Initialise(*this);
  LayoutBehaviour::Instance->SetTool(InteractionMode::ToolEquipped, this);
  LayoutState::Instance().InteractionChanged.Add(this, &ToolManager::OnInteractionChanged);
  OverlayMenuManager::Instance->OverlayMenuActiveStateChanged.Add(this, &ToolManager::OnOverlayMenuActiveStateChanged);
  for (LayoutTool* tool : tools_) tool->Initialise();
  // The indicators share one material, so a single change in SetColor recolours them all.
  for (engine::Renderable* part : colorIndicators_) part->SetSharedMaterial(ColorIndicatorMaterial());
  toolSlot_ = Owner().World().Create("ToolSlot", PointerHand());

  // With tools disabled the panel closes and presenter changes aren't followed, though the tools
  // have been initialised and the handlers above stay connected.
  if (!PreferenceManager::Instance().ToolsEnabled()) return toolsPanel_->ClosePanel();
  toolsPanel_->SetAvailableTools(tools_);
  toolsPanel_->UpdateColorDisplay(toolColor_);
  SessionState::Instance().PresenterChanged.Add(this, &ToolManager::PresenterChanged);
  // Applies the present role at once instead of waiting for a change. Whoever isn't a follower
  // counts as the presenter.
  PresenterChanged(!SessionState::Instance().IsFollower());
}

void ToolManager::OnUpdate() {
  // With a drawing tool in the hand the ray is hidden, except over the UI, where the user needs it
  // to aim.
  if (displayPointerWhenOverUI_) Pointer::Ray()->SetPointerVisible(Pointer::Ray()->IsOnUI());
}

void ToolManager::OnDestroy() {
  if (equippedTool_ && KelvaneControllerManager::Instance && GazeManager::Instance) {  // not at program exit
    equippedTool_ = nullptr;
    SetControllerVisualsActiveState(true);
    SetPointerSmoothing(true);
  }
  eraserHint_.End();
  if (toolsPanel_) toolsPanel_->DestroyPanel();
  if (toolSlot_) Owner().World().Destroy(toolSlot_);
}

// Taking and putting away -------------------------------------------------------------------------------

void ToolManager::EquipTool(LayoutTool& tool) {
  // The old tool goes first, so that its visuals, smoothing and colliders are reset before the new
  // one applies its own. Doing it later would undo the new tool's settings.
  Unequip();
  LayoutBehaviour::Instance->ToolMode(true);
  InteractionMenuLayoutManager::Instance->SetGrabModeToggle(false);
  equippedTool_ = &tool;
  tool.SetEquippedState(true);
  toolsPanel_->SetCurrentTool(&tool);
  meshLineManager_->SetActiveState(true);
  meshLineManager_->SetRayOrigin(tool.RayOrigin());

  const bool isEraser = tool.IsEraser();  // the eraser is aimed like the controller's pointer
  SetControllerVisualsActiveState(isEraser);
  SetPointerSmoothing(isEraser);
  displayPointerWhenOverUI_ = !isEraser;
  if (isEraser) {
    // The colliders of the lines go on for the eraser, and off again when Unequip puts it away.
    meshLineManager_->SetLineColliderStates(true);
    eraserHint_.ShowHint(kRight, ControllerTooltipType::Trigger, eraserTooltipMessage_);
  } else {
    // Each tool keeps a width of its own, so the line manager has to be told it whenever the tool
    // changes.
    meshLineManager_->SetWidth(tool.CurrentWidth());
  }
}

void ToolManager::EquipToolAtIndex(int index) {
  EquipTool(*tools_.at(index));
}

void ToolManager::Unequip() {
  // The member is cleared before the calls below, so if one of them leads back here it finds no
  // tool and nothing is undone twice.
  if (LayoutTool* tool = std::exchange(equippedTool_, nullptr)) {
    meshLineManager_->SetActiveState(false);
    tool->SetEquippedState(false);
    SetControllerVisualsActiveState(true);
    SetPointerSmoothing(true);
    if (tool->IsEraser()) meshLineManager_->SetLineColliderStates(false);
    eraserHint_.End();
  }
  // This part runs without a tool as well, so the panel's selection is cleared in either case.
  displayPointerWhenOverUI_ = false;
  if (toolsPanel_) toolsPanel_->SetCurrentTool(nullptr);
}

void ToolManager::ExitToolMode() {
  // Forgets the tool that waits for the overlay menu to close; otherwise closing the menu would
  // put it back in the hand after the mode was left.
  equippedToolBeforeOverlayMenuEnabled_ = nullptr;
  Unequip();
  if (toolsPanel_) toolsPanel_->ResetInterface();
}

// Switching off needs equippedTool_ to be set already, because outside the desktop view the ray
// moves to that tool's origin. Switching on doesn't read it, so Unequip and OnDestroy can clear it
// first.
void ToolManager::SetControllerVisualsActiveState(bool isOn) {
  if (ControllerOverlayViewModel* overlay = ControllerOverlayManager::PointerController()) {
    overlay->SetTouchpadState(isOn);
    overlay->SetGripState(isOn);
  }
  KelvaneControllerManager& controllers = *KelvaneControllerManager::Instance;
  controllers.SetHandState(kRight, isOn ? HandVisualsDisplay::Controller : HandVisualsDisplay::Tool);
  if (ApplicationManager::Instance().ControllerTooltipsEnabled() && ControllerTooltipsManager::Instance)
    ControllerTooltipsManager::Instance->SetControllerTooltipVisibilityOverride(kRight, isOn);
  SmoothPointerHandler& pointer = *controllers.RightController()->SmoothPointerHandler();
  if (isOn || engine::DesktopView::IsInUse())  // the ray must keep ending under the mouse
    pointer.ResetRayOrigin();
  else
    pointer.MoveRayOrigin(equippedTool_->RayOrigin());
  Pointer::Ray()->SetPointerVisible(isOn);
}

// Colour and width --------------------------------------------------------------------------------------

const std::shared_ptr<engine::Material>& ToolManager::ColorIndicatorMaterial() {
  // Made on first use and in the current colour, so it doesn't matter whether OnStart or SetColor
  // asks for it first.
  if (!colorIndicatorMat_) {
    colorIndicatorMat_ = engine::Material::Copy(*colorIndicatorTemplateMat_);
    colorIndicatorMat_->SetName("ColorIndicator-Instance");
    colorIndicatorMat_->SetMainColor(toolColor_);
  }
  return colorIndicatorMat_;
}

void ToolManager::SetColor(engine::Color colour) {
  toolColor_ = colour;
  meshLineManager_->SetColor(colour);
  ColorIndicatorMaterial()->SetMainColor(colour);
  toolsPanel_->UpdateColorDisplay(colour);
  // Comes last, when toolColor_, the line manager and the panel already have the new colour.
  ToolColorChanged(colour);
}

void ToolManager::SetCurrentToolWidth(int presetIndex) {
  // The width is kept by the tool, so with empty hands the choice is dropped.
  if (!equippedTool_) return;
  equippedTool_->SetCurrentWidthIndex(presetIndex);
  meshLineManager_->SetWidth(equippedTool_->CurrentWidth());
  toolsPanel_->SetEnabledWidthToggle(presetIndex);
}

void ToolManager::SetCurrentToolCustomWidth(float metres, LayoutTool::WidthType type) {
  if (!equippedTool_) return;
  equippedTool_->SetWidth(metres, type);
  // Read back from the tool instead of passing the number on, because with Preset the tool ignores
  // it.
  meshLineManager_->SetWidth(equippedTool_->CurrentWidth());
}

// The menus and the session -----------------------------------------------------------------------------

void ToolManager::OnToolsToggleValueChanged(bool isOn) {
  if (!LayoutBehaviour::Instance) return;  // the cell is switched off while the layout closes
  LayoutBehaviour::Instance->ToolMode(isOn);
  // Switching off only ends the tool mode here and leaves the panel alone. A panel that already
  // shows isn't opened again.
  if (!isOn || !toolsPanel_ || toolsPanel_->IsShowing()) return;
  toolsPanel_->SetPanelIsAvailable(true);
  toolsPanel_->ShowPanel();
}

// Switches the menu's cell on when a tool is selected on the panel. The cell switches the other modes' cells off.
// Lines can't be undone, so undo rests meanwhile: it would take back an earlier move.
void ToolManager::OnInteractionChanged(InteractionMode mode) {
  if (mode != InteractionMode::ToolEquipped) return;
  if (menuToggle_ && !menuToggle_->IsOn()) menuToggle_->SetToggleState(true, false);
  UndoManager::Instance().SetState(false, false);
}

// The counterpart of OnInteractionChanged: once the tool is away, undo works again and the menu's
// cell goes off.
void ToolManager::LeaveMode() {
  ExitToolMode();
  UndoManager::Instance().SetState(true, false);
  if (menuToggle_ && menuToggle_->IsOn()) menuToggle_->SetToggleState(false, false);
}

void ToolManager::PresenterChanged(bool isPresenter) {
  if (isPresenter) {
    toolsPanel_->Initialise();
    toolsPanel_->SetPanelIsAvailable(true);
    meshLineManager_->SetColor(toolColor_);
  } else {
    // This also drops a tool that waits for the overlay menu to close, so a follower doesn't get
    // it back.
    ExitToolMode();
    toolsPanel_->ClosePanel();
  }
}

void ToolManager::OnOverlayMenuActiveStateChanged(bool isOpen) {
  if (isOpen) {
    // Stored before Unequip clears the member, and it may be null. ExitToolMode wouldn't do here,
    // because it would forget the stored tool as well.
    equippedToolBeforeOverlayMenuEnabled_ = equippedTool_;
    if (equippedTool_) Unequip();
  } else if (LayoutTool* tool = std::exchange(equippedToolBeforeOverlayMenuEnabled_, nullptr)) {
    EquipTool(*tool);
  }
}

}  // namespace brindlow
