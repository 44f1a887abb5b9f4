#include "media/documents/PDFViewerPanelBehaviour.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(PDFViewerPanelBehaviour, BASE(BasePanelBehaviour))

void PDFViewerPanelBehaviour::OnWake() {
  closeButtonActive_ = true;
  InitialisePanel();
}

void PDFViewerPanelBehaviour::ClosePanel() {
  BasePanelBehaviour::ClosePanel();
  DestroyPanel();
}

void PDFViewerPanelBehaviour::OnInteractionMenuOverrideStateChanged(InteractionMenuOverrideState state) {
  if (state != InteractionMenuOverrideState::ComponentAnimationSetup) SetPanelTemporaryBlockStatus(false);
}

}  // namespace brindlow
