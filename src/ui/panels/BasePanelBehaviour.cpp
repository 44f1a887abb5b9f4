/*
 * Keeps whether a panel is shown, available, blocked or locked, and tells PanelsManager about
 * changes to the first three. Showing, minimising, closing and blocking all go through
 * SetPanelIsShowing, which switches the object and then has the manager summon the panel and
 * refresh its interface. InitialisePanel finds the parts, registers the panel and listens to the
 * menu; DestroyPanel takes the registrations back. Manager and menu may both be absent.
 */
#include "ui/panels/BasePanelBehaviour.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Sprite.h"
#include "ui/panels/PanelInterfaceListRow.h"
#include "ui/panels/PanelsManager.h"
#include "ui/panels/PanelTitleBar.h"
#include "ui/space/CameraFacingBillboard.h"

using namespace engine;

namespace brindlow {

COMPONENT(BasePanelBehaviour, FIELD(panelTitleBar_), FIELD(displayName_), FIELD(displayIcon_),
          FIELD(cameraFacingBillboard_), FIELD(closeButtonActive_), METHOD(ClosePanel), METHOD(MinimisePanel),
          METHOD(ShowPanel), METHOD(SetPanelIsShowing), METHOD(SetPanelIsAvailable), METHOD(DestroyPanel))
COMPONENT(SelfControllingPanelBehaviour, BASE(BasePanelBehaviour))
COMPONENT(KeyboardPanelBehaviour, BASE(BasePanelBehaviour))
COMPONENT(WindowCaptureListPanel, BASE(BasePanelBehaviour))

void BasePanelBehaviour::InitialisePanel() {
  if (hasPanelInitialised_) return;
  // Set before the work below, so that a call which comes back here during it returns at once.
  hasPanelInitialised_ = true;
  fullPanelRectTransform_ = Owner().Get<RectTransform>();
  if (!fullPanelRectTransform_) Log::Error("For Panel Behaviour {}, no rect transform was found", Owner().Name());
  layoutElement_ = Owner().GetOrAdd<LayoutElement>();
  // Inactive children are searched too, so a title bar that is switched off is still found.
  if (!panelTitleBar_) panelTitleBar_ = Owner().GetBelow<brindlow::PanelTitleBar>(Reach::InactiveToo);
  if (!cameraFacingBillboard_) cameraFacingBillboard_ = Owner().Get<brindlow::CameraFacingBillboard>();

  if (PanelsManager* panels = PanelsManager::Instance) panels->LinkPanel(this);
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance) {
    // Applied by hand once, so that a panel initialised while a tool already holds the menu is
    // blocked without waiting for the next change.
    OnInteractionMenuOverrideStateChanged(menu->MenuOverrideState());
    menu->MenuOverrideStateChanged.Add(this, &BasePanelBehaviour::OnInteractionMenuOverrideStateChanged);
  }
  if (panelTitleBar_) panelTitleBar_->LinkPanelBehaviour(this);
}

float BasePanelBehaviour::Width() const {
  // A rectangle 1000 units wide at a local scale of 0.001 gives 1. The scales of parents are not
  // counted.
  return fullPanelRectTransform_->Size().x * Owner().LocalScale().x;
}

void BasePanelBehaviour::SetPanelIsShowing(bool isShowing) {
  // Raised only around SetActive, so a panel that wakes inside that call can tell it is being
  // shown and doesn't hide itself again. When hiding, it stays false.
  isBeingShown_ = isShowing;
  Owner().SetActive(isShowing);
  isBeingShown_ = false;
  isShowing_ = isShowing;
  PanelsManager* panels = PanelsManager::Instance;
  if (!panels) return;
  panels->SummonPanel(this);
  panels->UpdateInterface();
}

void BasePanelBehaviour::ShowPanel() {
  SetPanelIsShowing(true);
}
void BasePanelBehaviour::MinimisePanel() {
  SetPanelIsShowing(false);
}
void BasePanelBehaviour::ClosePanel() {
  SetPanelIsShowing(false);
  SetPanelIsAvailable(false);
}

void BasePanelBehaviour::SetPanelIsAvailable(bool isAvailable) {
  isAvailable_ = isAvailable;
  if (!isAvailable) SetPanelIsShowing(false);
  if (PanelsManager* panels = PanelsManager::Instance) panels->UpdateInterface();
}

void BasePanelBehaviour::SetPanelTemporaryBlockStatus(bool isBlocked) {
  isTempBlocked_ = isBlocked;
  if (isBlocked) SetPanelIsShowing(false);
  if (PanelsManager* panels = PanelsManager::Instance) panels->UpdateInterface();
}

void BasePanelBehaviour::SetIsLocked(bool isLocked) {
  isLocked_ = isLocked;
  // The billboard would go on turning the panel, so it runs only while the panel is unlocked.
  if (cameraFacingBillboard_) cameraFacingBillboard_->SetEnabled(!isLocked);
}

void BasePanelBehaviour::OnInteractionMenuOverrideStateChanged(InteractionMenuOverrideState state) {
  // A state without a text changes nothing. Otherwise None lifts the block and the other states
  // set it; a panel whose block is lifted stays hidden until it is shown.
  if (!EnumText(state).empty()) SetPanelTemporaryBlockStatus(state != InteractionMenuOverrideState::None);
}

void BasePanelBehaviour::DestroyPanel() {
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance)
    menu->MenuOverrideStateChanged.Remove(this, &BasePanelBehaviour::OnInteractionMenuOverrideStateChanged);
  if (PanelsManager* panels = PanelsManager::Instance) panels->UnlinkPanel(this);
  Owner().World().Destroy(&Owner());
}

void BasePanelBehaviour::OnDestroy() {
  // A panel that is destroyed by other code is unregistered this way too. After a direct
  // DestroyPanel the same steps can run twice, so they have to bear repeating.
  DestroyPanel();
}

void SelfControllingPanelBehaviour::OnWake() {
  // Asked before InitialisePanel, which changes the first answer. A panel that others initialised
  // earlier, or that wakes because it is shown, keeps its state.
  const bool isNew = !HasPanelInitialised() && !IsBeingShown();
  InitialisePanel();
  if (isNew) SetPanelIsShowing(false);
}

void KeyboardPanelBehaviour::OnWake() {
  InitialisePanel();
}

void KeyboardPanelBehaviour::InitialisePanel() {
  // The base has this check as well, but it would not stop the lines around the base call: a
  // second call would hide a keyboard that is in use.
  if (HasPanelInitialised()) return;
  Instance = this;
  BasePanelBehaviour::InitialisePanel();
  if (!IsBeingShown()) SetPanelIsShowing(false);
}

void WindowCaptureListPanel::OnStart() {
  Owner().World().Destroy(&Owner());
}

}  // namespace brindlow
