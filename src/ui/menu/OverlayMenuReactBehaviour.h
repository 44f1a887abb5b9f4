#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

enum class OverlayMenuReactType { MatchActiveState, InvertActiveState };
ENUM_NAMES(OverlayMenuReactType, MatchActiveState, InvertActiveState)

// Shows or hides its object with the overlay menu.
class OverlayMenuReactBehaviour : public engine::Component {
  RECORD(OverlayMenuReactBehaviour);

 protected:
  void OnWake() override;

 private:
  void MenuChanged(bool isOpen);
  OverlayMenuReactType reaction_ = OverlayMenuReactType::InvertActiveState;
};

}  // namespace brindlow
