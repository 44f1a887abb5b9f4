/*
 * Passes requests for a tooltip on to the close or the far one, chosen by type. At the start it
 * gives both the same ray, which they later use for their place and direction; after that it keeps
 * no state of its own about what is shown.
 */
#include "input/pointer/GazeRayTooltipHandler.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/GazeRayTooltip.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(GazeRayTooltipHandler, FIELD(closeTooltip_).Required(), FIELD(farTooltip_).Required())

void GazeRayTooltipHandler::OnStart() {
  const GazeManager* rays = GazeManager::Instance;
  if (!rays) return;
  // The application manager names one handler as the pointer's; a handler that isn't that one gets
  // the menu ray.
  const bool isPointer = ApplicationManager::Instance().PointerTooltip().Get() == this;
  GazeRayHandler* ray = isPointer ? rays->PointerRay() : rays->MenuRay();
  closeTooltip_->SetGazeRayHandler(ray);
  farTooltip_->SetGazeRayHandler(ray);
}

// A value outside the enum is logged under the name of the calling operation and gives null, on
// which the callers do nothing.
GazeRayTooltip* GazeRayTooltipHandler::Find(GazeRayTooltipType type, const char* operation) const {
  switch (type) {
    case GazeRayTooltipType::Close:
      return closeTooltip_;
    case GazeRayTooltipType::Far:
      return farTooltip_;
  }
  engine::Log::Error("Unhandled GazeRayTooltipType in GazeRayTooltipHandler.{}: {}", operation, static_cast<int>(type));
  return nullptr;
}

void GazeRayTooltipHandler::ShowTooltip(GazeRayTooltipType type, const std::string& tip, bool isFollowingUser) {
  if (GazeRayTooltip* tooltip = Find(type, "ShowTooltip")) tooltip->ShowTooltip(tip, isFollowingUser);
}

// A mesh directly below a part shows that part's name.
void GazeRayTooltipHandler::ShowTooltipForMNVM(GazeRayTooltipType type, const MeshNodeViewModel& part,
                                               bool isFollowingUser) {
  const engine::SceneObject* above = part.IsRendererLeafNode() ? part.Owner().Parent() : nullptr;
  // The parent's name counts only if the parent is a part itself: a leaf "Mesh_0" below the part
  // "Valve" shows "Valve", but below a plain group it shows "Mesh_0".
  const bool isNamedByParent = above && above->Get<MeshNodeViewModel>();
  ShowTooltip(type, (isNamedByParent ? *above : part.Owner()).Name(), isFollowingUser);
}

void GazeRayTooltipHandler::HideTooltip(GazeRayTooltipType type) {
  if (GazeRayTooltip* tooltip = Find(type, "HideTooltip")) tooltip->HideTooltip();
}

}  // namespace brindlow
