#pragma once

#include "guides/ui/GuidesBasePanelVR.h"

namespace brindlow {

// The base of the panels that pop up during a guide. <GuidePanel> is their frame.
class GuidesBasePanel : public GuidesBasePanelVR {
  RECORD(GuidesBasePanel);

 public:
  virtual void Initialise();                            // makes it closable and hides it
  void ClosePanel() override;                           // hides it and makes it unavailable
  void SetPanelIsAvailable(bool isAvailable) override;  // hides it, but never shows it
};

}  // namespace brindlow
