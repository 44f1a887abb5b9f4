#pragma once

#include <string>

#include "ui/widgets/PanelTabs.h"

namespace brindlow {

// The tab of the info panel that holds the verbs.
class MainSideBarPanel : public TabbedPanel {
  RECORD(MainSideBarPanel);

 public:
  std::string PanelName() const override { return "Actions"; }
};

}  // namespace brindlow
