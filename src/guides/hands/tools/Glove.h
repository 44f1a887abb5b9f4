#pragma once

#include "guides/hands/tools/Tool.h"

namespace brindlow {

// A gloved hand. It is only worn: no activator asks for it, and no button offers it.
class Glove : public Tool {
  RECORD(Glove);

 protected:
  Handling GetHandling() const override;
  engine::Routine ManageAnimation(ActivatorType type, engine::Pose place) override;
  void StartCasting() override {}
};

}  // namespace brindlow
