/*
 * Writes the chosen unit to the shared ProductionLayoutConfiguration and passes it on to the
 * layout menu's toggle. The two toggles are set from that shared value whenever the panel is
 * enabled.
 */
#include "layout/editing/panels/LayoutSettingsViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layoutmodel/ProductionLayoutConfiguration.h"

namespace brindlow {

using Units = ProductionLayoutConfiguration::UnitType;

COMPONENT(LayoutSettingsViewModel, FIELD(inchesToggle_).Required(), FIELD(millimeterToggle_).Required(), METHOD(Inches),
          METHOD(Millimeters), METHOD(Close))

namespace {

void Choose(Units units) {
  ProductionLayoutConfiguration::DimensionUnits = units;
  // The unit is stored even when there is no menu to update.
  if (InteractionMenuLayoutManager* menu = InteractionMenuLayoutManager::Instance)
    menu->SetMeasureUnitsToggle(units == Units::Inches);
}

}  // namespace

void LayoutSettingsViewModel::OnEnable() {
  // Set quietly, so opening the panel displays the unit without choosing it again.
  const bool isInches = ProductionLayoutConfiguration::DimensionUnits == Units::Inches;
  (isInches ? inchesToggle_ : millimeterToggle_)->SetOnQuietly(true);
  (isInches ? millimeterToggle_ : inchesToggle_)->SetOnQuietly(false);
}

void LayoutSettingsViewModel::Inches(bool isOn) {
  // Switching units may report one toggle off and the other on; only the latter writes the unit.
  if (isOn) Choose(Units::Inches);
}

void LayoutSettingsViewModel::Millimeters(bool isOn) {
  if (isOn) Choose(Units::Millimeters);
}

void LayoutSettingsViewModel::Close() {
  Owner().SetActive(false);
}

}  // namespace brindlow
