#include "ui/menu/OverlayMenuManager.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "input/gestures/GestureManager.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

COMPONENT(OverlayMenuManager, METHOD(Show), METHOD(Hide))
COMPONENT(OverlayMenuReactBehaviour, FIELD(reaction_))

void OverlayMenuManager::OnWake() {
  Initialise();
}

void OverlayMenuManager::Initialise() {
  if (hasInitialised_) return;
  hasInitialised_ = true;
  Instance = this;
  if (GestureManager* gestures = GestureManager::Instance) gestures->LinkOverlayMenuManager(this);
  if (ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance) hints->LinkOverlayMenuManager(this);
  Hide();
}

void OverlayMenuManager::Show() {
  menuActive_ = true;
  SceneObjectExtensions::EnsureActive(&Owner());
  OverlayMenuActiveStateChanged(true);
}

void OverlayMenuManager::Hide() {
  menuActive_ = false;
  SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
  OverlayMenuActiveStateChanged(false);
}

void OverlayMenuReactBehaviour::OnWake() {
  if (OverlayMenuManager* menu = OverlayMenuManager::Instance)
    menu->OverlayMenuActiveStateChanged.Add(this, &OverlayMenuReactBehaviour::MenuChanged);
}

void OverlayMenuReactBehaviour::MenuChanged(bool isOpen) {
  Owner().SetActive(isOpen == (reaction_ == OverlayMenuReactType::MatchActiveState));
}

}  // namespace brindlow
