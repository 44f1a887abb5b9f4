#pragma once

#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

// The floating panel of one open document. Closing destroys it.
class PDFViewerPanelBehaviour : public BasePanelBehaviour {
  RECORD(PDFViewerPanelBehaviour);

 public:
  void ClosePanel() override;

 protected:
  void OnWake() override;
  // Documents stay readable while a layout's tools have taken over the menu.
  void OnInteractionMenuOverrideStateChanged(InteractionMenuOverrideState state) override;
};

}  // namespace brindlow
