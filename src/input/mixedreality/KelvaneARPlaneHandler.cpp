#include "input/mixedreality/KelvaneARPlaneHandler.h"

#include "engine/data/Fields.h"
#include "engine/devices/DetectedPlane.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/Renderable.h"

namespace brindlow {

using engine::Reach;

COMPONENT(KelvaneARPlaneHandler, FIELD(arPlane_), FIELD(arPlaneBorder_).Required())

void KelvaneARPlaneHandler::OnWake() {
  if (!arPlane_) return SetPlaneVisibility(false);
  arPlane_->BoundaryChanged.Add(this, &KelvaneARPlaneHandler::OnBoundaryChanged);
  OnBoundaryChanged();
}

// The z scale stays 1: the border is flat anyway, and rays could not hit a collider without depth.
void KelvaneARPlaneHandler::OnBoundaryChanged() {
  arPlaneBorder_->SetLocalScale({arPlane_->Plane().size, 1});
}

void KelvaneARPlaneHandler::SetPlaneVisibility(bool isVisible) {
  for (auto* renderer : Owner().GetAllBelow<engine::Renderable>(Reach::InactiveToo)) renderer->SetEnabled(isVisible);
  for (auto* collider : Owner().GetAllBelow<engine::MeshCollider>(Reach::InactiveToo)) collider->SetEnabled(isVisible);
}

}  // namespace brindlow
