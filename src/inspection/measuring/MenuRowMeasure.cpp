/*
 * Passes the toggles of the measuring row on to the measuring tool and keeps the row's place and
 * group in the menu. Initialise has to run first, because it notes the row above and joins the
 * row's own toggle group. Another row can later draw the action toggles into its group and release
 * them again, and activeActionKey_ holds the group that they are in at the moment. Calls for the
 * tool are dropped while there is no tool.
 */
#include "inspection/measuring/MenuRowMeasure.h"

#include "engine/data/Fields.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "ui/menu/InteractionMenuToggle.h"

namespace brindlow {

COMPONENT(MenuRowMeasure, BASE(InteractionMenuRow), FIELD(measureVertexSnap_).Required(),
          FIELD(measureUnitsToggle_).Required(), FIELD(activeActionToggles_), METHOD(OnPointValueChanged),
          METHOD(OnOffsetValueChanged), METHOD(OnFloorValueChanged), METHOD(OnPositionValueChanged),
          METHOD(OnDeleteValueChanged), METHOD(OnDeleteAllPressed), METHOD(OnVertexSnapValueChanged),
          METHOD(OnUnitsValueChanged))

namespace {
constexpr const char* kOwnGroup = "MeasureTools";  // its toggle group, unless it shares another row's
}

void MenuRowMeasure::Initialise() {
  if (HasInitialised()) return;
  InteractionMenuRow::Initialise();
  if (!Instance) Instance = this;
  // The neighbour is noted now, before a layout can rearrange the menu. The first row has none,
  // and RestoreDefaultPosition then puts it at the top.
  if (const int place = Owner().SiblingIndex(); place > 0) rowAbove_ = Owner().Parent()->Child(place - 1);
  measureUnitsToggle_->SetCanIgnoreResetRequests(true);
  JoinGroup(kOwnGroup);
}

void MenuRowMeasure::ResetRow(bool isIgnorable, bool clearQuickSelectable) {
  // The state has to be read before the base class resets the row, and is put back afterwards.
  const bool wasSnapping = measureVertexSnap_->IsOn();
  InteractionMenuRow::ResetRow(isIgnorable, clearQuickSelectable);
  SetVertexSnapToggleState(wasSnapping);
}

void MenuRowMeasure::SetMeasureUnitsToggleState(bool isOn) {
  measureUnitsToggle_->SetToggleState(isOn, false);
}

void MenuRowMeasure::SetVertexSnapToggleState(bool isOn) {
  measureVertexSnap_->SetToggleState(isOn, false);
}

void MenuRowMeasure::EstablishActionGroupLinking(const std::string& key) {
  JoinGroup(key);
}

void MenuRowMeasure::DisbandActionGroupLinking(const std::string& key) {
  // A request for a group that the row has already left changes nothing.
  if (key == activeActionKey_) JoinGroup(kOwnGroup);
}

void MenuRowMeasure::JoinGroup(const std::string& key) {
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  // The toggles leave their old group before the key is overwritten, since afterwards nothing here
  // would know that group. The check covers a group that doesn't exist.
  if (menu.HasInteractionToggleGroup(activeActionKey_))
    menu.RemoveFromInteractionToggleGroup(activeActionKey_, activeActionToggles_);
  activeActionKey_ = key;
  menu.AddToInteractionToggleGroup(key, activeActionToggles_);
}

void MenuRowMeasure::RestoreDefaultPosition() {
  const int above = rowAbove_ ? rowAbove_->SiblingIndex() : -1;
  // If this row is at 1 and the other at 4, taking this one out moves the other to 3, so 4 is the
  // place below it. If this row is at 6 and the other at 2, the place is 3.
  const bool comesFromAbove = Owner().SiblingIndex() < above;  // that row then moves up by one
  InteractionMenuManager::Instance->SetMenuRowRelativeToTop(this, comesFromAbove ? above : above + 1);
}

void MenuRowMeasure::OnMenuModeChanged(InteractionMenuMode mode) {
  using enum InteractionMenuMode;
  ShowOnlyIn(mode, {SingleUserVisualisation, SingleUserLayouts, MultiUserHost, MultiUserHostLayouts, MultiUserClient});
  InteractionMenuRow::OnMenuModeChanged(mode);
}

void MenuRowMeasure::OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) {
  using enum brindlow::ExclusiveMenuRowType;
  // The row can't be used while exploding or aligning is on, and is released when that row goes
  // off.
  if (type == Explode || type == Alignment) SetRowInteractableState(!isOn);
}

void MenuRowMeasure::ChooseKind(MeasurementType type, bool isOn) {
  if (MeasurementBehaviour::Instance) MeasurementBehaviour::Instance->ChangeMeasurementType(type, isOn);
}

void MenuRowMeasure::OnDeleteValueChanged(bool isOn) {
  if (MeasurementBehaviour::Instance) MeasurementBehaviour::Instance->MeasureDelete(isOn);
}

void MenuRowMeasure::OnDeleteAllPressed() {
  if (MeasurementBehaviour::Instance) MeasurementBehaviour::Instance->MeasureDeleteAll();
}

void MenuRowMeasure::OnVertexSnapValueChanged(bool isOn) {
  if (MeasurementBehaviour::Instance) MeasurementBehaviour::Instance->VertexSnap(isOn);
}

void MenuRowMeasure::OnUnitsValueChanged(bool isOn) {
  MeasurementBehaviour::MeasureUnits(isOn);
}

}  // namespace brindlow
