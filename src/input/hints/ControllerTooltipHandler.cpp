/*
 * Decides when the tooltips of one controller are seen. Initialise links them to points of the
 * rig, hides them and registers with ControllerTooltipsManager. From then on two flags work
 * together: tooltipsActive_ follows the trigger in front of the user's eyes, and controllerActive_
 * follows CorrectControllerTooltipState. SetTooltipsContainerActiveState switches the container
 * and tells the listeners of TooltipsContainerActiveStateChanged.
 */
#include "input/hints/ControllerTooltipHandler.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "input/controllers/ControllerTransformRig.h"
#include "input/hints/ControllerTooltip.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::SceneObject;

COMPONENT(ControllerTooltipHandler, FIELD(tooltipsContainer_).Required(), FIELD(controllerHandedness_).Required(),
          FIELD(tooltipTrigger_), FIELD(tooltipGrip_), FIELD(tooltipDirectionalInput_), FIELD(tooltipMenuButton_),
          FIELD(tooltipAdditionalButton_))

namespace {
constexpr std::string_view kCentreOfVision = "CenterOfVision";  // tag of the trigger in front of the user's eyes

bool IsWanted() {
  return ApplicationManager::Instance().ControllerTooltipsEnabled();
}
}  // namespace

bool ControllerTooltipHandler::TooltipContainerActive() const {
  return tooltipsContainer_->IsActive();
}

void ControllerTooltipHandler::Initialise(ControllerTransformRig* rig) {
  // A second call changes nothing, even with another rig.
  if (std::exchange(hasInitialised_, true)) return;
  controllerTransformRig_ = rig;
  for (ControllerTooltip* tooltip : {Trigger(), Grip(), DirectionalInput(), MenuButton(), AdditionalButton()}) {
    // A tooltip may be absent; it is skipped here, and LinkControllerTooltips logs a warning for
    // it.
    if (!tooltip) continue;
    allTooltips_.emplace_back(tooltip);
    tooltip->Initialise();
  }
  // Linking comes before registering: it marks tooltips without a button as not valid, so a
  // default message from the manager can't show them.
  LinkControllerTooltips();
  SetTooltipsContainerActiveState(false);
  SetTooltipsActiveState(false);
  // Registering follows the hiding, because the manager may switch single tooltips on, which
  // SetTooltipsActiveState(false) would undo.
  if (ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance)
    hints->SetControllerTooltipHandler(this, controllerHandedness_);
  // The user may have looked at the controller before this was called.
  if (tooltipsActive_ && controllerActive_) SetTooltipsContainerActiveState(true);
}

void ControllerTooltipHandler::LinkControllerTooltips() {
  const ControllerTransformRig& rig = *controllerTransformRig_;
  AttemptTooltipOriginLink(Trigger(), rig.TriggerPosition(), true);
  AttemptTooltipOriginLink(Grip(), rig.GripPosition(), true);
  AttemptTooltipOriginLink(DirectionalInput(), rig.DirectionalInputPosition(), true);
  AttemptTooltipOriginLink(MenuButton(), rig.MenuButtonPosition(), true);
  AttemptTooltipOriginLink(AdditionalButton(), rig.AdditionalButtonPosition(), true);
}

void ControllerTooltipHandler::AttemptTooltipOriginLink(ControllerTooltip* tooltip, SceneObject* target,
                                                        bool disableIfLinkFails) {
  if (!tooltip)
    return engine::Log::Warning(
        "Missing dragged reference to tooltip component, can't attempt link to controller element");
  tooltip->SetOriginTarget(target);
  tooltip->SetLineActive(target != nullptr);
  // For a rig without a grip point and with disableIfLinkFails true, the grip tooltip loses its
  // line, is marked as not valid and is hidden. A later SetTooltipActive(true) then has no effect.
  if (target || !disableIfLinkFails) return;
  tooltip->SetValidTooltip(false);
  tooltip->SetTooltipActive(false);
}

void ControllerTooltipHandler::SetNavigationHint(ControllerTooltip* hint) {
  // Needs the rig, so Initialise must have run. With false, a hint without a target still shows
  // its text, only without the line.
  AttemptTooltipOriginLink(hint, controllerTransformRig_->DirectionalInputPosition(), false);
  // Follows the link, since matching also lays out the line and needs the new target for its end.
  if (hint && DirectionalInput()) hint->MatchControllerTooltipTransform(*DirectionalInput());
}

void ControllerTooltipHandler::SetTooltipsContainerActiveState(bool isActive) {
  tooltipsContainer_->SetActive(isActive);
  // Sent even when the state hasn't changed, so listeners must bear repeats.
  TooltipsContainerActiveStateChanged(isActive);
}

void ControllerTooltipHandler::SetTooltipsActiveState(bool isActive) {
  for (const engine::Ref<ControllerTooltip>& tooltip : allTooltips_)
    if (tooltip) tooltip->SetTooltipActive(isActive);
}

void ControllerTooltipHandler::CorrectControllerTooltipState(bool controllerActive) {
  if (!controllerActive) {
    SetTooltipsContainerActiveState(false);
  } else if (IsWanted() && tooltipsActive_) {
    SetTooltipsContainerActiveState(true);
  } else {
    // The container isn't switched in this branch. With the setting off, listeners hear false, on
    // which the manager shows its hint container.
    if (!IsWanted()) TooltipsContainerActiveStateChanged(false);
    for (const engine::Ref<ControllerTooltip>& tooltip : allTooltips_)
      if (tooltip) tooltip->EnsureNodeDisabled();
  }
  // Kept for SetLookedAt. If the user looks while the controller is hidden, only tooltipsActive_
  // becomes true; the next call here with true then shows the container, provided the setting is
  // on.
  controllerActive_ = controllerActive;
}

// A hidden controller gets no trigger exit when the user looks away. Shown again in view, it gets a new enter.
void ControllerTooltipHandler::OnDisable() {
  tooltipsActive_ = false;
  if (hasInitialised_ && tooltipsContainer_) SetTooltipsContainerActiveState(false);
}

void ControllerTooltipHandler::OnTriggerEnter(engine::Collider& other) {
  SetLookedAt(other, true);
}
void ControllerTooltipHandler::OnTriggerExit(engine::Collider& other) {
  SetLookedAt(other, false);
}

void ControllerTooltipHandler::SetLookedAt(const engine::Collider& by, bool isLookedAt) {
  // Other colliders cross this trigger too; only the tagged one tells where the user looks.
  if (by.Owner().Tag() != kCentreOfVision || !IsWanted()) return;
  if (controllerActive_) SetTooltipsContainerActiveState(isLookedAt);
  tooltipsActive_ = isLookedAt;
}

}  // namespace brindlow
