#pragma once

#include <string>

#include "inspection/measuring/MeasurementType.h"
#include "shell/IVisitTool.h"
#include "ui/menu/InteractionMenuRow.h"

namespace brindlow {

// The menu row of the measuring tool.
class MenuRowMeasure : public InteractionMenuRow, public IVisitTool {
  RECORD(MenuRowMeasure);

 public:
  static inline engine::Ref<MenuRowMeasure> Instance;

  void Initialise() override;
  void ResetRow(bool isIgnorable, bool clearQuickSelectable) override;  // doesn't reset vertex snapping
  void EndVisit() override { ResetRow(false, true); }
  void SetMeasureUnitsToggleState(bool isOn);
  void SetVertexSnapToggleState(bool isOn);
  // Puts the row's tools into the menu's group of that key, whose tools exclude each other.
  void EstablishActionGroupLinking(const std::string& key);
  void DisbandActionGroupLinking(const std::string& key);
  // Moves the row back below the one that it followed at first, after a layout has rearranged the menu.
  void RestoreDefaultPosition();

  void OnPointValueChanged(bool isOn) { ChooseKind(MeasurementType::PointToPoint, isOn); }
  void OnOffsetValueChanged(bool isOn) { ChooseKind(MeasurementType::Offset, isOn); }
  void OnFloorValueChanged(bool isOn) { ChooseKind(MeasurementType::Floor, isOn); }
  void OnPositionValueChanged(bool isOn) { ChooseKind(MeasurementType::Position, isOn); }
  void OnDeleteValueChanged(bool isOn);
  void OnDeleteAllPressed();
  void OnVertexSnapValueChanged(bool isOn);
  void OnUnitsValueChanged(bool isOn);

 protected:
  void OnMenuModeChanged(InteractionMenuMode mode) override;
  void OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) override;

 private:
  void ChooseKind(MeasurementType type, bool isOn);
  void JoinGroup(const std::string& key);

  engine::Ref<InteractionMenuToggle> measureVertexSnap_, measureUnitsToggle_;
  InteractionMenuManager::Toggles activeActionToggles_;
  std::string activeActionKey_;
  engine::Ref<engine::SceneObject> rowAbove_;
};

}  // namespace brindlow
