#pragma once

#include "ui/tooltips/BaseTooltipManager.h"

namespace brindlow {

// The one tooltip of the interaction menu and of flat panels.
class TooltipManager : public BaseTooltipManager {
  RECORD(TooltipManager);

 public:
  static inline engine::Ref<TooltipManager> Instance;
  void Initialise() override;
};

}  // namespace brindlow
