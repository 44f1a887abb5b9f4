#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Calls up the menu when one of the layout's panels opens while it is hidden.
class LayoutsPanelHandler : public engine::Component {
  RECORD(LayoutsPanelHandler);

 public:
  void OnLayoutsMessagingPanelShow();
};

}  // namespace brindlow
