/*
 * Holds one object as the active model and sets its scale and rotation; before SetActiveModel has
 * named one, the resets do nothing.
 */
#include "viewer/CADViewModel.h"

#include "engine/data/Fields.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

COMPONENT(CADViewModel)

void CADViewModel::SetActiveModel(engine::SceneObject& model, bool useParent) {
  activeModel_ = useParent ? model.Parent() : &model;
  // Read from the object itself, even when its parent is the one to be changed.
  const auto* node = model.Get<MeshNodeViewModel>();
  scale_ = node ? node->Scale() : 1;
}

void CADViewModel::InitialiseTransform() {
  Reset(1);
}

void CADViewModel::ResetTransform() {
  Reset(scale_);
}

void CADViewModel::SetScale(float scale) {
  scale_ = scale;
  if (activeModel_) activeModel_->SetLocalScale(engine::Vec3(scale));
}

void CADViewModel::Reset(float scale) {
  if (!activeModel_) return;
  activeModel_->SetLocalScale(engine::Vec3(scale));
  activeModel_->SetLocalRotation(engine::kNoRotation);
}

}  // namespace brindlow
