#pragma once

#include "shell/IVisitTool.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

// The floating panel of one open document. Closing destroys it.
class PDFViewerPanelBehaviour : public BasePanelBehaviour, public IVisitTool {
  RECORD(PDFViewerPanelBehaviour);

 public:
  void ClosePanel() override;
  void EndVisit() override { ClosePanel(); }  // it would stand before the start screen

 protected:
  void OnWake() override;
  // Documents stay readable while a layout's tools have taken over the menu.
  void OnInteractionMenuOverrideStateChanged(InteractionMenuOverrideState state) override;
};

}  // namespace brindlow
