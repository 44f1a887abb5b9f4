#pragma once

#include "ui/menu/HoverMenuRowBehaviour.h"

namespace brindlow {

// For a row that takes the menu over while the exclusive toggle in its quick slot is on. Its cells are usable only
// then. Template: ExclusiveMenuRow.
class ExclusiveMenuRowBehaviour : public HoverMenuRowBehaviour {
  RECORD(ExclusiveMenuRowBehaviour);

 public:
  void OnExclusiveRowToggleValueChanged(bool isOn);

 protected:
  void Unfold() override;

 private:
  bool exclusiveToggleIsOn_ = false;
};

}  // namespace brindlow
