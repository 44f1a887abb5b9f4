/*
 * Opens and closes the overlay menu, places it at the user's head and switches between its
 * ordinary content and the graphics settings. Initialise hooks up the menu button, teleports and
 * the player manager, prepares the pages and ends closed. From then on Show and Hide keep
 * menuActive_, the object's active state and the OverlayMenuActiveStateChanged event in step. The
 * graphics panel has its own flag, which decides whether a press of the menu button may close the
 * menu at once.
 */
#include "ui/menu/OverlayMenuManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/player/PlayerManager.h"
#include "shell/ApplicationManager.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/menu/IOverlayPage.h"

using namespace engine;

namespace brindlow {

COMPONENT(OverlayMenuManager, FIELD(toggleOverlayMenuTooltipMessage_), FIELD(overlayContent_), FIELD(graphicsSettings_),
          FIELD(graphicsButton_), FIELD(pageOrder_), METHOD(Show), METHOD(Hide), METHOD(OnCloseMenuButtonPressed),
          METHOD(OnGraphicsSettingsButtonPressed))

void OverlayMenuManager::Initialise() {
  // Both OnWake and outside callers may come here; a second pass would add each listener again.
  if (std::exchange(hasInitialised_, true)) return;
  Instance = this;
  if (GestureManager* gestures = GestureManager::Instance) {
    gestures->LinkOverlayMenuManager(this);
    gestures->SecondaryControllerGestureHandler()->MenuPressed.Add(this,
                                                                   &OverlayMenuManager::OnOverlayMenuButtonPressed);
  }
  if (NavigationBehaviour* navigation = NavigationBehaviour::Instance)
    navigation->OnTeleportPerformed.Add(this, &OverlayMenuManager::FollowUser);
  ApplicationManager::Instance().OnPlayerManagerReady.Add(this, &OverlayMenuManager::OnPlayerManagerReadyStatusChanged);
  // A player manager that is already there may have been announced before the listener was added,
  // so it is passed on directly.
  if (PlayerManager::Instance) OnPlayerManagerReadyStatusChanged(PlayerManager::Instance);
  InitialisePages();
  if (ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance) hints->LinkOverlayMenuManager(this);
  // Comes last because Hide calls CloseUI on the graphics page, which has been initialised by now,
  // and tells listeners that the menu is closed.
  Hide();
}

void OverlayMenuManager::InitialisePages() {
  for (IOverlayPage* page : Owner().GetAllBelow<IOverlayPage>(Reach::InactiveToo)) page->Initialise();
  for (const SceneObject* pages : {overlayContent_.Get(), graphicsSettings_.Get()}) {
    if (!pages) continue;
    // Raises root canvases to at least pageOrder_ and leaves higher ones alone: with a page order
    // of 10, a canvas at 3 moves to 10 and one at 12 stays.
    for (Canvas* canvas : pages->GetAllBelow<Canvas>(Reach::InactiveToo))
      if (canvas->IsRoot()) canvas->SetOrder(std::max(canvas->Order(), pageOrder_));
  }
  IOverlayPage* graphics = GraphicsPage();
  if (graphics) graphics->OnClosed.Set(this, [this] { OnGraphicsSettingsClosed(); });
  if (graphicsButton_) graphicsButton_->SetActive(graphics != nullptr);
}

IOverlayPage* OverlayMenuManager::GraphicsPage() const {
  // Inactive objects are searched too, since the graphics settings are switched off whenever the
  // other content is shown.
  return graphicsSettings_ ? graphicsSettings_->GetBelow<IOverlayPage>(Reach::InactiveToo) : nullptr;
}

void OverlayMenuManager::Show() {
  menuActive_ = true;
  // Placed before it is activated, so that it does not appear at its old position first.
  UpdateMenuPosition();
  SceneObjectExtensions::EnsureActive(&Owner());
  OverlayMenuActiveStateChanged(true);
  for (IOverlayPage* page : Owner().GetAllBelow<IOverlayPage>(Reach::InactiveToo)) page->OnOverlayMenuShown();
}

void OverlayMenuManager::Hide() {
  menuActive_ = false;
  SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
  if (IOverlayPage* graphics = GraphicsPage()) graphics->CloseUI();
  // Needed even though the page's OnClosed leads here as well: there may be no graphics page.
  // Running it twice is harmless, as it only sets fixed states.
  OnGraphicsSettingsClosed();
  OverlayMenuActiveStateChanged(false);
}

void OverlayMenuManager::UpdateMenuPosition() {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  Owner().SetPosition(camera->Owner().Position());
  // Takes over only the heading, so the menu stays upright when the head is tilted: angles of (20,
  // 90, 5) become (0, 90, 0).
  Owner().SetAngles({0, camera->Owner().Angles().y, 0});
}

void OverlayMenuManager::FollowUser() {
  if (menuActive_) UpdateMenuPosition();
}

void OverlayMenuManager::OnOverlayMenuButtonPressed() {
  if (!playerManager_) return;
  if (!menuActive_) return Show();
  IOverlayPage* graphics = GraphicsPage();
  // The panel flag is set only once a graphics page has been found, so a menu without one closes
  // here and never asks for pending changes.
  if (!graphicsSettingsPanelActive_ || !graphics->PendingChanges()) return Hide();
  // The answer may come later, so the callback holds a reference that it tests before hiding the
  // menu.
  graphics->RequirePendingChangesAction([menu = Ref<OverlayMenuManager>(this)] {
    if (menu) menu->Hide();
  });
}

void OverlayMenuManager::ShowGraphicsSettingsPanel() {
  // The interface is cast across to Component to reach the page's object; a missing page gives
  // null and leaves the content as it is.
  auto* page = dynamic_cast<Component*>(GraphicsPage());
  if (!page || std::exchange(graphicsSettingsPanelActive_, true)) return;
  page->Owner().SetActive(true);
  graphicsSettings_->SetActive(true);
  if (overlayContent_) overlayContent_->SetActive(false);
}

void OverlayMenuManager::OnGraphicsSettingsClosed() {
  graphicsSettingsPanelActive_ = false;
  if (graphicsSettings_) graphicsSettings_->SetActive(false);
  if (overlayContent_) overlayContent_->SetActive(true);
}

void OverlayMenuManager::OnPlayerManagerReadyStatusChanged(PlayerManager* player) {
  playerManager_ = player;
  ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance;
  // Without a manager for hints or a message of its own, the controller keeps the hint it has.
  if (!hints || !toggleOverlayMenuTooltipMessage_) return;
  if (player)
    hints->SetControllerTooltipMessage(ControllerHandedness::Left, ControllerTooltipType::MenuButton,
                                       toggleOverlayMenuTooltipMessage_, false);
  else
    hints->RestoreDefaultControllerTooltipMessage(ControllerHandedness::Left, ControllerTooltipType::MenuButton);
}

}  // namespace brindlow
