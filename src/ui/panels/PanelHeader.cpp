/*
 * Keeps a grab zone fitted to the header's own rectangle, at the start and after each resize.
 */
#include "ui/panels/PanelHeader.h"

#include "engine/data/Fields.h"
#include "engine/ui/RectTransform.h"

using namespace engine;

namespace brindlow {

COMPONENT(PanelHeader, FIELD(panelRoot_).Required(), FIELD(resizeable_), FIELD(bboxOffsetY_), FIELD(extraButtonSpace_),
          FIELD(colliderXOvverride_))

void PanelHeader::OnStart() {
  RectOf(Owner()).Resized.Add(this, &PanelHeader::FitGrabZone);
  FitGrabZone();
}

void PanelHeader::FitGrabZone() {
  // Without this flag Fit is never called, so the header gets no collider from here.
  if (resizeable_)
    interactionZone_.Fit(Owner(), RectOf(Owner()).Size(), static_cast<float>(extraButtonSpace_),
                         {colliderXOvverride_, bboxOffsetY_});
}

}  // namespace brindlow
