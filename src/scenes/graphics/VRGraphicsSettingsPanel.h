#pragma once

#include "scenes/graphics/GraphicsSettingsPanel.h"

namespace brindlow {

// The graphics panel of the headset build, with an interface definition of its own.
class VRGraphicsSettingsPanel : public GraphicsSettingsPanel {
  RECORD(VRGraphicsSettingsPanel);

 protected:
  void CreateUI() override;

 private:
  GraphicsSettingsInterface androidSettingsInterface_;
};

}  // namespace brindlow
