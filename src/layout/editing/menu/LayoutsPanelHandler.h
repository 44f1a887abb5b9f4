#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Shows the interaction menu when a layout panel opens while the menu is hidden.
class LayoutsPanelHandler : public engine::Component {
  RECORD(LayoutsPanelHandler);

 public:
  void OnLayoutsMessagingPanelShow();
};

}  // namespace brindlow
