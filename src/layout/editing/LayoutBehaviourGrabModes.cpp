// How components are grabbed: by laser or within reach, with one hand or two. The grabbing itself is the tool of
// InteractionMode::ComponentGrab.
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/pointer/SmoothPointerHandler.h"
#include "layout/editing/grab/GrabBehaviour.h"
#include "layout/editing/grab/GrabManager.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/menu/MenuRowLayoutManipulate.h"
#include "ui/controllers/ControllerCanvasManager.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/menu/QuickSelectableHandler.h"

namespace brindlow {

namespace {

// Turns the user's choice of laser or reach, and of one hand or two, into a grab mode, then brings
// the icons, the toggles and the hands into line with it. The choice of source passes through
// ChangeGrabSelectionMode, which also starts the grab tool. The choice of hands passes through
// GrabTwoHandedSelectionMode, which leaves the tool as it is. The toggles hold the state:
// IsTwoHanded reads one back, so they must be up to date before a mode is derived from them.
KelvaneControllerHandler& LeftHand() {
  return *KelvaneControllerManager::Instance->LeftController();
}

// Without a GrabManager the list is empty, so the loops over the hands do nothing.
std::vector<GrabBehaviour*> Hands() {
  return GrabManager::Instance ? GrabManager::Instance->GrabBehaviours() : std::vector<GrabBehaviour*>();
}

void SetOnQuietly(engine::Toggle* toggle, bool isOn) {
  if (toggle) toggle->SetOnQuietly(isOn);
}

}  // namespace

// Any source other than ProximitySourced counts as laser. ProximitySourced with two hands gives
// ProximityDouble; LaserSourced with one gives LaserSingle.
GrabMode LayoutBehaviour::GetGrabMode(FocusSource grabType, bool twoHanded) {
  if (grabType == FocusSource::ProximitySourced)
    return twoHanded ? GrabMode::ProximityDouble : GrabMode::ProximitySingle;
  return twoHanded ? GrabMode::LaserDouble : GrabMode::LaserSingle;
}

const std::shared_ptr<engine::Sprite>& LayoutBehaviour::GetSpriteForGrabMode(GrabMode mode) const {
  switch (mode) {
    case GrabMode::LaserDouble:
      return laserDoubleSprite_;
    case GrabMode::ProximitySingle:
      return proximitySingleSprite_;
    case GrabMode::ProximityDouble:
      return proximityDoubleSprite_;
    // Covers LaserSingle, and gives any other value an icon too.
    default:
      return laserSingleSprite_;
  }
}

InteractionMenuToggle* LayoutBehaviour::GrabModeToggle() const {
  return MenuRowLayoutManipulate::Instance ? MenuRowLayoutManipulate::Instance->GrabModeToggle() : nullptr;
}

// A missing toggle counts as one-handed.
bool LayoutBehaviour::IsTwoHanded() const {
  return grabModeTwoHandedToggle_ && grabModeTwoHandedToggle_->IsOn();
}

void LayoutBehaviour::SetGrabMode(GrabMode mode) {
  // Stored before the menu is looked up, so the mode is remembered even when there is no toggle to
  // show it on.
  ApplicationManager::Instance().SetPreviousGrabMode(mode);
  InteractionMenuToggle* toggle = GrabModeToggle();
  if (!toggle) return;
  toggle->SetIconSprite(GetSpriteForGrabMode(mode));
  // The toggle came from this Instance, so it exists here. The quick action gets the new icon if
  // it currently stands for the grab toggle.
  if (const MenuRowLayoutManipulate& row = *MenuRowLayoutManipulate::Instance; row.QuickAction() == toggle)
    row.LinkedQuickSelectable()->SetSprite(GetSpriteForGrabMode(mode));
}

// Shows a remembered mode without starting the grab tool. LaserDouble, for example, sets the laser
// and two-handed toggles, clears the proximity one and gives the hands the laser source.
void LayoutBehaviour::InitialisePreviousGrabMode(GrabMode mode) {
  const bool isLaser = mode == GrabMode::LaserSingle || mode == GrabMode::LaserDouble;
  SetOnQuietly(grabModeLaserManipulationToggle_, isLaser);
  SetOnQuietly(grabModeProximityManipulationToggle_, !isLaser);
  SetOnQuietly(grabModeTwoHandedToggle_, mode == GrabMode::LaserDouble || mode == GrabMode::ProximityDouble);
  SetGrabMode(mode);
  SetFocusSource(isLaser ? FocusSource::LaserSourced : FocusSource::ProximitySourced);
}

void LayoutBehaviour::SetFocusSource(FocusSource source) {
  for (GrabBehaviour* hand : Hands()) hand->ChangeFocusSource(source);
  // The image belongs to the two-handed choice, so it shows the double variant of the source even
  // while one hand is in use.
  if (twoHandedGrabToggleImage_) twoHandedGrabToggleImage_->SetSprite(GetSpriteForGrabMode(GetGrabMode(source, true)));
}

void LayoutBehaviour::MultiSelectMode(bool isOn) {
  for (GrabBehaviour* hand : Hands()) hand->SetMultiSelect(isOn);
}

void LayoutBehaviour::GrabGhostSnapToggleValueChanged(bool shouldSnap) {
  for (GrabBehaviour* hand : Hands()) hand->IsGrabSnapToggleOn = shouldSnap;
}

void LayoutBehaviour::GrabModeEnabled(bool isOn) {
  SetInteractionMode(InteractionMode::ComponentGrab, isOn);
  if (IsTwoHanded()) DisplayTwoHandedGrabMode(isOn);
  if (ControllerCanvasManager* canvases = ControllerCanvasManager::Instance) {
    // Leaving hides the buttons in either case, but entering shows them for two hands alone.
    // Entering with one hand leaves them as they were.
    if (!isOn || IsTwoHanded()) canvases->SetSummonMenuButtonsVisibility(isOn);
    canvases->PositionControllerCanvas();
  }
  OnGrabTogglePressed(isOn);
}

void LayoutBehaviour::ChangeGrabSelectionMode(FocusSource source) {
  SetGrabMode(GetGrabMode(source, IsTwoHanded()));
  SetOnQuietly(grabModeLaserManipulationToggle_, source != FocusSource::ProximitySourced);
  SetOnQuietly(grabModeProximityManipulationToggle_, source == FocusSource::ProximitySourced);
  SetFocusSource(source);
  // With the toggle already on, or no menu at all, the mode is entered directly.
  if (InteractionMenuToggle* toggle = GrabModeToggle(); toggle && !toggle->IsOn())
    toggle->SetToggleState(true, false);  // which switches the other tools' toggles off
  else
    GrabModeEnabled(true);
}

void LayoutBehaviour::GrabPointerSelectionMode(bool isOn, bool sendAction) {
  // Being switched off changes no mode, because the option chosen instead sets the new source.
  if (isOn) ChangeGrabSelectionMode(FocusSource::LaserSourced);
  if (sendAction) OnGrabModeLaserManipulationTogglePressed(isOn);
}

void LayoutBehaviour::GrabProximitySelectionMode(bool isOn, bool sendAction) {
  if (isOn) ChangeGrabSelectionMode(FocusSource::ProximitySourced);
  if (sendAction) OnGrabModeProximityManipulationTogglePressed(isOn);
}

void LayoutBehaviour::GrabTwoHandedSelectionMode(bool isOn) {
  SetOnQuietly(grabModeTwoHandedToggle_, isOn);
  // Ends what the left hand is holding before the call below disables its grabbing.
  if (!isOn && GrabManager::Instance) GrabManager::Instance->TerminateGrabForHand(ControllerHandedness::Left, false);
  // Outside grab mode the left hand stays off; GrabModeEnabled turns it on when the mode is
  // entered.
  DisplayTwoHandedGrabMode(isOn && IsInComponentGrabMode());
  const bool isProximity = grabModeProximityManipulationToggle_ && grabModeProximityManipulationToggle_->IsOn();
  const FocusSource source = isProximity ? FocusSource::ProximitySourced : FocusSource::LaserSourced;
  SetGrabMode(GetGrabMode(source, isOn));
  SetFocusSource(source);
  OnGrabModeTwoHandedTogglePressed(isOn);
}

void LayoutBehaviour::DisplayTwoHandedGrabMode(bool isOn) {
  if (isOn) LeftHand().SmoothPointerHandler()->SetPointerActive(true);  // stays on: it also operates the menu
  if (auto* left = dynamic_cast<GrabBehaviour*>(LeftHand().GrabBehaviour())) {
    left->SetActiveState(isOn);
    isOn ? left->EnabledGrab(false) : left->DisableGrab();
  }
  // Old hints end in both cases, so repeated calls with isOn don't pile them up.
  leftHandGrab_.End();
  if (!isOn) return;
  leftHandGrab_.ShowHint(ControllerHandedness::Left, ControllerTooltipType::Trigger, grabModeTriggerTooltipMessage_);
  leftHandGrab_.ShowHint(ControllerHandedness::Left, ControllerTooltipType::Grip, grabModeGripTooltipMessage_);
}

}  // namespace brindlow
