#include "review/comments/CommentIndicatorViewModel.h"

#include "engine/data/Fields.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"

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

void CommentIndicatorViewModel::OnLateUpdate() {
  if (indicator_->IsActive()) Owner().SetPosition(GazeManager::Instance->PointerRay()->Position());
}

}  // namespace brindlow
