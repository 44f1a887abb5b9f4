#pragma once

#include "ui/menu/InteractionMenuRow.h"

namespace brindlow {

// The menu row for grouping, copying and resetting a layout's components.
class MenuRowLayoutArrange : public InteractionMenuRow {
  RECORD(MenuRowLayoutArrange);

 protected:
  void OnMenuModeChanged(InteractionMenuMode mode) override;
  void OnMenuOverrideStateChanged(InteractionMenuOverrideState state) override;
  void OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) override;
};

}  // namespace brindlow
