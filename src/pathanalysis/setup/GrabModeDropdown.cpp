/*
 * Keeps a list of grab modes and its main button in step with the layout's toggles. Handlers for
 * the layout's events settle on a mode, and ChangeGrabSelectionMode then sets the list's own
 * toggles quietly and switches the layout's, turning grabbing off for the box and the box off for
 * grabbing. Since switching a layout toggle may lead back into a handler, mode_ is set before the
 * switching and the main button after it. While the box is chosen, the layout's toggles still hold
 * the last choice of laser, proximity and two hands.
 */
#include "pathanalysis/setup/GrabModeDropdown.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "layout/editing/LayoutBehaviour.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "web/PreferenceManager.h"

namespace brindlow {

COMPONENT(GrabModeDropdown, FIELD(manipulationButton_).Required(), FIELD(laserToggle_).Required(),
          FIELD(proximityToggle_).Required(), FIELD(twoHandedToggle_).Required(), FIELD(boxToggle_).Required(),
          FIELD(manipulationButtonImage_).Required(), FIELD(twoHandedImage_).Required(),
          FIELD(manipulationButtonText_).Required(), FIELD(manipulationBoxSprite_).Required(),
          METHOD(OnManipulationButtonPressed), METHOD(LaserGrabSelectionMode), METHOD(ProximityGrabSelectionMode),
          METHOD(TwoHandedGrabSelectionMode), METHOD(ManipulationBoxSelectionMode))

namespace {

void Switch(InteractionMenuToggle* toggle, bool isOn) {
  if (toggle) toggle->SetToggleState(isOn, false);
}

void Switch(engine::Toggle* toggle, bool isOn) {
  if (toggle) toggle->SetOn(isOn);
}

bool IsOn(const engine::Toggle* toggle) {
  return toggle && toggle->IsOn();
}

}  // namespace

void GrabModeDropdown::Initialise() {
  // A second call does nothing, so no handler is added twice.
  if (layout_) return;
  layout_ = LayoutBehaviour::Instance;
  layout_->OnGrabTogglePressed.Add(this, &GrabModeDropdown::OnGrabToggled);
  layout_->OnGrabModeLaserManipulationTogglePressed.Add(this, &GrabModeDropdown::LaserGrabSelectionMode);
  layout_->OnGrabModeProximityManipulationTogglePressed.Add(this, &GrabModeDropdown::ProximityGrabSelectionMode);
  layout_->OnGrabModeTwoHandedTogglePressed.Add(this, &GrabModeDropdown::TwoHandedGrabSelectionMode);
  layout_->OnManipulationBoxTogglePressed.Add(this, &GrabModeDropdown::ManipulationBoxSelectionMode);
  SetupManipulationToggleDropdown();
  InitialisePreviousGrabMode(ApplicationManager::Instance().PreviousGrabMode());
}

// The background of the list adapts to the toggles that are shown.
void GrabModeDropdown::SetupManipulationToggleDropdown() {
  boxToggle_->Owner().SetActive(PreferenceManager::Instance().ShowManipulationBox());
}

void GrabModeDropdown::InitialisePreviousGrabMode(GrabMode grabMode) {
  // Sets the list's own toggles and leaves the layout's as they are. For LaserDouble, laser and
  // two-handed are on; a mode other than the two proximity ones counts as laser.
  const bool isProximity = grabMode == GrabMode::ProximitySingle || grabMode == GrabMode::ProximityDouble;
  mode_ = isProximity ? Mode::ProximityGrab : Mode::LaserGrab;
  laserToggle_->SetOnQuietly(!isProximity);
  proximityToggle_->SetOnQuietly(isProximity);
  twoHandedToggle_->SetOnQuietly(grabMode == GrabMode::LaserDouble || grabMode == GrabMode::ProximityDouble);
  ShowGrabIcons(isProximity);
}

void GrabModeDropdown::ChangeGrabSelectionMode(Mode mode, bool manipulationButtonOn) {
  // OnGrabToggled reads this. If the box were still the mode when the grab toggle goes on, it
  // would begin another change.
  mode_ = mode;
  const auto show = [=](engine::Toggle& toggle, Mode its) {
    toggle.SetOnQuietly(mode == its);
    // The chosen toggle can't be pressed off while the main button is on. With the button off, it
    // is enabled, so that it can bring its mode back.
    toggle.SetInteractable(mode != its || !manipulationButtonOn);
  };
  show(*laserToggle_, Mode::LaserGrab);
  show(*proximityToggle_, Mode::ProximityGrab);
  show(*boxToggle_, Mode::ManipulationBox);
  if (mode == Mode::ManipulationBox)
    ChooseBox(manipulationButtonOn);
  else
    ChooseGrab(mode == Mode::ProximityGrab, manipulationButtonOn);
  // Last, because switching the layout's grab toggle off for the box may reach OnGrabToggled,
  // which turns this button off.
  manipulationButton_->SetOnQuietly(manipulationButtonOn);
}

void GrabModeDropdown::ChooseBox(bool isOn) {
  Switch(layout_->GrabModeToggle(), false);
  Switch(layout_->ManipulationBoxModeToggle(), isOn);
  // The layout's two-handed toggle is not touched, so ChooseGrab can restore this one from it.
  twoHandedToggle_->SetOnQuietly(false);
  manipulationButtonImage_->SetSprite(manipulationBoxSprite_);
  manipulationButtonText_->SetText("Box");
}

void GrabModeDropdown::ChooseGrab(bool isProximity, bool isOn) {
  // With two-handed on, choosing the box and then laser shows two-handed on again. This precedes
  // ShowGrabIcons, which reads the toggle.
  if (IsOn(layout_->GrabModeTwoHandedToggle())) twoHandedToggle_->SetOnQuietly(true);
  Switch(layout_->ManipulationBoxModeToggle(), false);
  engine::Toggle* laser = layout_->GrabModeLaserManipulationToggle();
  engine::Toggle* proximity = layout_->GrabModeProximityManipulationToggle();
  Switch(isProximity ? laser : proximity, false);
  Switch(isProximity ? proximity : laser, true);
  Switch(layout_->GrabModeToggle(), isOn);
  ShowGrabIcons(isProximity);
  manipulationButtonText_->SetText("Grab");
}

void GrabModeDropdown::ShowGrabIcons(bool isProximity) {
  using Source = LayoutBehaviour::FocusSource;
  const auto icon = [&](bool twoHanded) {
    return layout_->GetSpriteForGrabMode(
        LayoutBehaviour::GetGrabMode(isProximity ? Source::ProximitySourced : Source::LaserSourced, twoHanded));
  };
  // This image gets the two-handed icon whatever is chosen, while the main button shows the
  // current choice. With proximity and one hand, the two are asked for different modes.
  twoHandedImage_->SetSprite(icon(true));
  manipulationButtonImage_->SetSprite(icon(twoHandedToggle_->IsOn()));
}

GrabModeDropdown::Mode GrabModeDropdown::LayoutGrabMode() const {
  // ChooseBox leaves the laser and proximity toggles alone, so they tell which grab to return to
  // from the box. A missing laser toggle counts as off, which gives proximity.
  return IsOn(layout_->GrabModeLaserManipulationToggle()) ? Mode::LaserGrab : Mode::ProximityGrab;
}

void GrabModeDropdown::LaserGrabSelectionMode(bool isOn) {
  // Off is ignored: the mode changes through the toggle that goes on, and ChooseGrab switches the
  // other one off.
  if (isOn) ChangeGrabSelectionMode(Mode::LaserGrab, true);
}

void GrabModeDropdown::ProximityGrabSelectionMode(bool isOn) {
  if (isOn) ChangeGrabSelectionMode(Mode::ProximityGrab, true);
}

void GrabModeDropdown::TwoHandedGrabSelectionMode(bool isOn) {
  // The layout's toggle goes first, because ChooseGrab may turn the list's own on from it.
  Switch(layout_->GrabModeTwoHandedToggle(), isOn);
  twoHandedToggle_->SetOnQuietly(isOn);
  ShowGrabIcons(LayoutGrabMode() == Mode::ProximityGrab);
  // Pressing two-handed, on or off, also turns grabbing on. From the box, that takes a full change
  // of mode.
  if (boxToggle_->IsOn())
    ChangeGrabSelectionMode(LayoutGrabMode(), true);
  else
    Switch(layout_->GrabModeToggle(), true);
}

void GrabModeDropdown::ManipulationBoxSelectionMode(bool isOn) {
  manipulationButton_->SetOnQuietly(isOn);
  if (isOn) return ChangeGrabSelectionMode(Mode::ManipulationBox, true);
  // mode_ stays ManipulationBox, so the next time grabbing is turned on, OnGrabToggled makes the
  // full change back to the layout's grab mode.
  boxToggle_->SetOnQuietly(false);
  boxToggle_->SetInteractable(true);
}

void GrabModeDropdown::OnGrabToggled(bool isOn) {
  manipulationButton_->SetOnQuietly(isOn);
  if (!isOn) return;
  if (mode_ == Mode::ManipulationBox) return ChangeGrabSelectionMode(LayoutGrabMode(), true);
  (mode_ == Mode::ProximityGrab ? proximityToggle_ : laserToggle_)->SetOnQuietly(true);
}

}  // namespace brindlow
