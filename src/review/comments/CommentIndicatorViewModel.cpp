#include "review/comments/CommentIndicatorViewModel.h"

#include "engine/data/Fields.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "model/tree/MeshNodeViewModel.h"
#include "review/comments/CommentsManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentIndicatorViewModel)

void CommentIndicatorViewModel::OnWake() {
  indicator_ = Owner().Child(0);
  Hide();
}

void CommentIndicatorViewModel::Hide() {
  if (indicator_) indicator_->SetActive(false);
}

// It follows the ray itself: a tool may have taken over what happens when the ray enters a part.
void CommentIndicatorViewModel::OnLateUpdate() {
  CommentsManager* manager = CommentsManager::Instance;
  if (!manager) return;
  const GazeRayHandler& ray = *GazeManager::Instance->PointerRay();
  const SceneObject* object = ray.IsOnUI() ? nullptr : ray.FocusedObject();
  manager->ComponentGazeEnter(object ? object->GetInParents<MeshNodeViewModel>() : nullptr);
  if (indicator_->IsActive()) Owner().SetPosition(ray.Position());
}

}  // namespace brindlow
