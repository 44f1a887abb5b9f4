// Controls that tint several graphics at once.
#pragma once

#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"

namespace brindlow {

// In no scene yet.
class MultiTargetButton : public engine::Button {
  RECORD(MultiTargetButton);

 protected:
  void DoStateTransition(engine::SelectionState state, bool instant) override;

 private:
  std::vector<engine::Ref<engine::UiGraphic>> extraGraphics_;
};

// In no scene yet.
class MultiTargetToggle : public engine::Toggle {
  RECORD(MultiTargetToggle);

 protected:
  void DoStateTransition(engine::SelectionState state, bool instant) override;

 private:
  std::vector<engine::Ref<engine::UiGraphic>> extraGraphics_;
};

}  // namespace brindlow
