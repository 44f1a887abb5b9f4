#pragma once

#include "ui/menu/InteractionMenuRow.h"

namespace brindlow {

// The menu row of the alignment tools. While its quick slot is on, the rows that move or measure are not usable.
class MenuRowLayoutAlignment : public InteractionMenuRow {
  RECORD(MenuRowLayoutAlignment);

 public:
  void RemoveRow(bool destroyRow) override;

  // No caller yet.
  void SetActions();

 protected:
  void OnMenuModeChanged(InteractionMenuMode mode) override;
  void OnMenuOverrideStateChanged(InteractionMenuOverrideState state) override;

 private:
  void LeaveExclusiveMode();  // ends the tool in use, and frees the other rows
};

}  // namespace brindlow
