/*
 * Edits a waypoint through a copy, so that the original changes only when Apply is pressed.
 * EditWaypoint makes the copy and a preview marker for it. The input handlers change the copy and
 * call UpdateVisuals, which refreshes the fields and the preview. Picking a place is a mode in
 * which the preview follows the pointer until the trigger is released. edited_ and copy_ are set
 * and cleared together, and EndEdit closes whatever edit is open.
 */
#include "scenes/waypoints/WaypointEditPanel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "input/gestures/GestureManager.h"
#include "input/player/VQPlayerManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "scenes/waypoints/WaypointIndicator.h"
#include "scenes/waypoints/WaypointIndicatorLabel.h"
#include "scenes/waypoints/WaypointsManager.h"
#include "scenes/waypoints/WaypointsPanel.h"
#include "ui/widgets/InputFieldEditGroup.h"
#include "ui/widgets/ValueFormat.h"

using namespace engine;

namespace brindlow {

COMPONENT(WaypointEditPanel, FIELD(previewTemplate_).Required(), FIELD(nameInput_).Required(),
          FIELD(descriptionInput_).Required(), FIELD(xInput_).Required(), FIELD(yInput_).Required(),
          FIELD(zInput_).Required(), FIELD(rotationText_).Required(), FIELD(typeText_).Required(),
          FIELD(rotationSlider_).Required(), FIELD(pickPositionIndicator_).Required(), FIELD(typeIcon_).Required(),
          FIELD(viewpointIcon_), FIELD(standingPointIcon_), METHOD(OnNameEdited), METHOD(OnDescriptionEdited),
          METHOD(OnCoordinateEdited), METHOD(OnRotationSliderValueChanged), METHOD(OnCycleTypeButtonPressed),
          METHOD(OnSetToCurrentPositionButtonPressed), METHOD(OnSetAsViewPositionButtonPressed),
          METHOD(OnSetAsFeetPositionButtonPressed), METHOD(OnPickPositionButtonPressed), METHOD(OnApplyButtonPressed),
          METHOD(OnDiscardButtonPressed), METHOD(OnTeleportButtonPressed), METHOD(OnDeleteWaypointButtonPressed))

namespace {

constexpr std::string_view kCoordinateFormat = "{0:F3}";

std::optional<float> CoordinateIn(const InputFieldEditGroup& input) {
  const std::optional<double> number = ParseUserNumber(input.Text());
  // Written as a negated comparison so that NaN is refused as well, since it compares false with
  // everything. A number such as 1e39 fits a double but not a float, and is refused before the
  // cast.
  if (!number || !(std::abs(*number) <= std::numeric_limits<float>::max())) return std::nullopt;
  return static_cast<float>(*number);
}

const GazeRayHandler& PointerRay() {
  return *GazeManager::Instance->PointerRay();
}

}  // namespace

void WaypointEditPanel::LinkWaypointsPanel(WaypointsPanel* panel) {
  waypointsPanel_ = panel;
}

void WaypointEditPanel::SetActiveState(bool isActive) {
  // Runs when showing as well as hiding, so EditWaypoint has to come after this call, or its edit
  // would be ended at once.
  EndEdit();
  Owner().SetActive(isActive);
}

void WaypointEditPanel::EditWaypoint(std::shared_ptr<Waypoint> waypoint) {
  // Must come while edited_ still names the earlier waypoint, or that one's marker would stay in
  // its edited state.
  EndEdit();
  edited_ = std::move(waypoint);
  // The copy constructor leaves the links out, so the original's marker has to be found through
  // edited_.
  copy_ = std::make_shared<Waypoint>(*edited_);
  nameInput_->SetText(copy_->Name);
  descriptionInput_->SetText(copy_->Description);

  // Under the markers' parent, since its position is local as theirs are.
  if (!preview_)
    preview_ = previewTemplate_->Make(&WaypointsManager::Instance->WaypointsParent())->Get<WaypointIndicator>();
  // The preview is made once and reused: EndEdit only disables it, and the next edit hands it a
  // new copy.
  preview_->SetWaypointDefinition(copy_);
  if (WaypointIndicator* marker = edited_->LinkedIndicator) {
    marker->SetBeingEditedState(true);
    marker->Label()->SetLinkedEditLabel(preview_->Label());
  }
  UpdateVisuals(true);
}

bool WaypointEditPanel::HasChanges() const {
  const auto stored = [](const Waypoint& waypoint) {
    // Only the stored fields count, and the position is compared as text. With no edit open there
    // are no changes.
    return std::tie(waypoint.Name, waypoint.Description, waypoint.Type, waypoint.Position, waypoint.ViewRotation);
  };
  return edited_ && stored(*copy_) != stored(*edited_);
}

void WaypointEditPanel::EndEdit() {
  if (!edited_) return;
  // First, because it refreshes the display from copy_, which is cleared at the end.
  StopPointing();
  if (preview_) preview_->Disable();
  if (WaypointIndicator* marker = edited_->LinkedIndicator) {
    marker->SetBeingEditedState(false);
    marker->Label()->SetLinkedEditLabel(nullptr);
  }
  // Last, since the marker is reached through edited_. Being null afterwards is what makes a
  // second EndEdit do nothing.
  edited_ = copy_ = nullptr;
}

// The display -----------------------------------------------------------------------------------------

void WaypointEditPanel::UpdateVisuals(bool updatePosition) {
  ShowType();
  xInput_->SetText(FormatValue(kCoordinateFormat, copy_->WaypointPosition.x));
  yInput_->SetText(FormatValue(kCoordinateFormat, copy_->WaypointPosition.y));
  zInput_->SetText(FormatValue(kCoordinateFormat, copy_->WaypointPosition.z));
  rotationText_->SetText(PlainNumber(copy_->ViewRotation, 2) + "°");
  // Set quietly, so that a refresh does not come back as a rotation edit.
  rotationSlider_->SetValueQuietly(copy_->ViewRotation);
  // Handlers pass false while the user is pointing, so that an edit of the name does not pull the
  // preview from the pointer back to the copy's position.
  if (preview_) preview_->UpdateVisuals(updatePosition);
}

void WaypointEditPanel::ShowType() {
  // The two known types return from inside the switch, so the lines after it are for Undefined
  // alone or a value outside the enum. Copying a waypoint already turns Undefined into
  // FeetPosition.
  switch (copy_->Type) {
    case WaypointType::ViewPosition:
      typeText_->SetText("View Position");
      return typeIcon_->SetSprite(viewpointIcon_);
    case WaypointType::FeetPosition:
      typeText_->SetText("Feet Position");
      return typeIcon_->SetSprite(standingPointIcon_);
    case WaypointType::Undefined:
      break;
  }
  Log::Error("Unhandled Waypoint Type");
  typeText_->SetText("Undefined Type");
  typeIcon_->SetSprite(nullptr);
}

// Changing the copy -----------------------------------------------------------------------------------

void WaypointEditPanel::OnNameEdited(const std::string& text) {
  copy_->Name = text;
  UpdateVisuals(!IsPointing());
}

void WaypointEditPanel::OnDescriptionEdited(const std::string& text) {
  copy_->Description = text;
  UpdateVisuals(!IsPointing());
}

void WaypointEditPanel::OnCoordinateEdited() {
  const std::optional<float> x = CoordinateIn(*xInput_), y = CoordinateIn(*yInput_), z = CoordinateIn(*zInput_);
  // All three must be numbers. With "1", "abc" and "2" the position stays as it was, and the
  // refresh below puts its values back into the fields.
  if (x && y && z) copy_->SetPosition({*x, *y, *z});
  UpdateVisuals(!IsPointing());
}

void WaypointEditPanel::OnRotationSliderValueChanged(float degrees) {
  if (!copy_) return;  // the edit was ended in mid-drag
  copy_->ViewRotation = degrees;
  UpdateVisuals(!IsPointing());
}

void WaypointEditPanel::OnCycleTypeButtonPressed() {
  copy_->Type = copy_->Type == WaypointType::FeetPosition ? WaypointType::ViewPosition : WaypointType::FeetPosition;
  UpdateVisuals(!IsPointing());
}

void WaypointEditPanel::OnSetToCurrentPositionButtonPressed() {
  MoveToUser(copy_->Type);
}

void WaypointEditPanel::OnSetAsViewPositionButtonPressed() {
  Log::Warning("OnSetAsViewPositionButtonPressed");
  MoveToUser(WaypointType::ViewPosition);
}

void WaypointEditPanel::OnSetAsFeetPositionButtonPressed() {
  Log::Warning("OnSetAsFeetPositionButtonPressed");
  MoveToUser(WaypointType::FeetPosition);
}

void WaypointEditPanel::MoveToUser(WaypointType type) {
  // Pointing ends first, or the next update would move the preview to the pointer and a trigger
  // release would overwrite the position set here.
  StopPointing();
  copy_->Type = type;
  // Asked for by type, since a view position is where the head arrives and a feet position where
  // the feet do.
  copy_->SetPosition(WaypointsManager::Instance->UserPosition(type));
  copy_->ViewRotation = VQPlayerManager::Instance->GetYRotation();
  UpdateVisuals(true);
}

// Picking a place -------------------------------------------------------------------------------------

void WaypointEditPanel::OnPickPositionButtonPressed() {
  if (IsPointing())
    StopPointing();
  else
    StartPointing();
}

void WaypointEditPanel::StartPointing() {
  GestureHandler& hand = *GestureManager::Instance->PrimaryControllerGestureHandler();
  pointing_.TakeOver(hand, &GestureHandler::TriggerPressed);  // or the layout's tool would act on the same click
  hand.TriggerReleased.Add(this, &WaypointEditPanel::OnTriggerReleased);
  pickPositionIndicator_->SetActive(true);
}

void WaypointEditPanel::StopPointing() {
  // Also protects the refresh below: OnDisable can come after EndEdit, when copy_ is already null.
  if (!IsPointing()) return;
  pointing_.End();
  // The gesture manager may already be gone when the panel is disabled, and then there is no
  // handler to remove.
  if (const GestureManager* gestures = GestureManager::Instance)
    gestures->PrimaryControllerGestureHandler()->TriggerReleased.RemoveAll(this);
  pickPositionIndicator_->SetActive(false);
  // Puts the preview at the copy's position: the new place after a trigger release, the old one if
  // picking was broken off.
  UpdateVisuals(true);
}

void WaypointEditPanel::OnUpdate() {
  // Over the UI the preview stays at its last place instead of jumping onto the panel.
  if (IsPointing() && preview_ && !PointerRay().IsOnUI()) preview_->Owner().SetPosition(PointerRay().Position());
}

void WaypointEditPanel::OnTriggerReleased() {
  // A release over the UI places nothing and pointing goes on, so a click on this panel is not
  // taken for a place in the model.
  if (!preview_ || PointerRay().IsOnUI()) return;
  // The preview is moved in world space, but a waypoint stores the position local to their common
  // parent. It must be read before StopPointing, which would move the preview back to the copy's
  // old position.
  copy_->SetPosition(preview_->Owner().LocalPosition());
  StopPointing();
}

void WaypointEditPanel::OnDisable() {
  StopPointing();
}

// Leaving ---------------------------------------------------------------------------------------------

void WaypointEditPanel::OnApplyButtonPressed() {
  // The texts come from the inputs themselves, so they count even if no edit event has reported
  // them yet. The fields are set one by one because assigning the whole copy would also replace
  // the original's links to its marker and row.
  edited_->Name = nameInput_->Text();
  edited_->Description = descriptionInput_->Text();
  edited_->Type = copy_->Type;
  edited_->SetPosition(copy_->WaypointPosition);
  edited_->ViewRotation = copy_->ViewRotation;
  // Sent once every field is written, and before leaving, as edited_ is null after the edit has
  // ended.
  WaypointsManager::Instance->NotifyWaypointEdit(*edited_);
  waypointsPanel_->ExitWaypointEdit();
}

void WaypointEditPanel::OnDiscardButtonPressed() {
  // There is nothing to undo, since the handlers have changed only the copy.
  waypointsPanel_->ExitWaypointEdit();
}

void WaypointEditPanel::OnTeleportButtonPressed() {
  // Goes to the copy, so a new place can be tried before it is applied.
  WaypointsManager::Instance->TeleportToWaypoint(*copy_);
}

void WaypointEditPanel::OnDeleteWaypointButtonPressed() {
  Log::Warning("OnDeleteWaypointButtonPressed");
  waypointsPanel_->DeleteWaypoint(edited_);
}

}  // namespace brindlow
