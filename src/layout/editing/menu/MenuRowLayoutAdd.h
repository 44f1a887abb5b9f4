#pragma once

#include "ui/menu/InteractionMenuRow.h"

namespace brindlow {

// A menu row that shows a browser of components in place of cells, until another row unfolds.
// In no scene yet.
class MenuRowLayoutAdd : public InteractionMenuRow {
  RECORD(MenuRowLayoutAdd);

 public:
  static inline engine::Ref<MenuRowLayoutAdd> Instance;

  void Initialise() override;
  void RemoveRow(bool destroyRow) override;  // always destroys it, with its panel
  void HideMenuRow(bool animate) override;
  void HideDisplayedPanel() override;

  void OnAddComponentToggleValueChanged(bool isOn) { SetAddComponentPanelActiveState(isOn); }
  void SetAddComponentPanelActiveState(bool isActive);
  void SetAddPanelAsSibling();

 protected:
  void OnMenuModeChanged(InteractionMenuMode mode) override;
  void OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) override;
  void OnMenuOverrideStateChanged(InteractionMenuOverrideState state) override;

 private:
  engine::Ref<engine::SceneObject> panelContainer_, selectModelPanelTransform_;
};

}  // namespace brindlow
