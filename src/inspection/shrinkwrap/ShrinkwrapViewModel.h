#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "inspection/shrinkwrap/ShrinkwrapDefinition.h"

namespace brindlow {

// Hides and shows the inner parts of the loaded model.
class ShrinkwrapViewModel : public engine::Component {
  RECORD(ShrinkwrapViewModel);

  void ShowShrinkwrapView(std::shared_ptr<ShrinkwrapDefinition> definition);  // hides them
  void ToggleShrinkwrapVisibility();                                          // nothing without a definition

 private:
  std::shared_ptr<ShrinkwrapDefinition> shrinkwrapDef_;
};

}  // namespace brindlow
