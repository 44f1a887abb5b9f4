#pragma once

#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

// The floating panel of the document selector: hidden until it is chosen from the list of panels, and travelling with
// the menu.
class PDFSelectorBehaviour : public BasePanelBehaviour {
  RECORD(PDFSelectorBehaviour);

 protected:
  void OnStart() override;
};

}  // namespace brindlow
