#pragma once

#include "engine/ui/Selectable.h"

namespace engine {

// Holds the control on its object in one state, for the gallery and for pictures.
class HeldState : public Component {
  RECORD(HeldState);

 protected:
  void OnStart() override;

 private:
  SelectionState state_ = SelectionState::Normal;
};

}  // namespace engine
