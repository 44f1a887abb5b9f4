/*
 * Sets up a document's panel as it wakes, beside the menu, and destroys it on closing.
 */
#include "media/documents/PDFViewerPanelBehaviour.h"

#include "engine/data/Fields.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

COMPONENT(PDFViewerPanelBehaviour, BASE(BasePanelBehaviour))

void PDFViewerPanelBehaviour::OnWake() {
  closeButtonActive_ = true;
  InitialisePanel();
  OpenBesideMenu(*this);
}

void PDFViewerPanelBehaviour::ClosePanel() {
  // The base's closing comes first, because DestroyPanel ends the panel that it works on.
  BasePanelBehaviour::ClosePanel();
  DestroyPanel();
}

void PDFViewerPanelBehaviour::OnInteractionMenuOverrideStateChanged(InteractionMenuOverrideState state) {
  if (state != InteractionMenuOverrideState::ComponentAnimationSetup) SetPanelTemporaryBlockStatus(false);
}

}  // namespace brindlow
