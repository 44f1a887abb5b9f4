/*
 * Records a model's objects as a tree of nodes with their local pose and scale, and later puts
 * moved objects back below their recorded parents. Nodes are built from the top down, since a
 * child's path extends its parent's: "0:" gives "0:Frame:". A node owns its child nodes but just
 * refers to its scene object, which may be gone when a reset comes.
 */
#include "model/tree/MeshTree.h"

#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

using engine::SceneObject;

MeshTree::MeshTree(MeshTree* parent, SceneObject& mesh)
    : parent_(parent),
      mesh_(&mesh),
      nodeVM_(mesh.Get<MeshNodeViewModel>()),
      instanceName_(parent ? parent->instanceName_ + mesh.Name() + ":" : BASE_ROOT_MESH_NAME),
      pose_{mesh.LocalPosition(), mesh.LocalRotation()},
      scale_(mesh.LocalScale()) {
  if (nodeVM_) nodeVM_->SetInstanceName(instanceName_);
}

MeshTree* MeshTree::AddChild(SceneObject& mesh) {
  return children_.emplace_back(std::make_unique<MeshTree>(this, mesh)).get();
}

MeshTree* MeshTree::GetChild(const SceneObject* object) const {
  for (const auto& child : children_)
    if (child->mesh_.Get() == object) return child.get();
  return nullptr;
}

void MeshTree::Reset(bool recursively) {
  // The root has no recorded parent and stays where it is. Below it, the parent is set first,
  // because pose and scale are relative to it.
  if (mesh_ && parent_ && parent_->mesh_) {
    mesh_->SetParent(parent_->mesh_, engine::KeepPose::Local);
    mesh_->SetLocalPose(pose_.position, pose_.rotation);
    mesh_->SetLocalScale(scale_);
  }
  if (recursively) ResetAll();
}

void MeshTree::ResetAll() {
  for (const auto& child : children_) child->Reset(true);
}

void MeshTree::ResetChildTransforms() {
  for (const auto& child : children_) child->Reset(false);
}

void MeshTree::NormaliseRotations() {
  for (const auto& child : children_)
    if (child->mesh_ && child->nodeVM_) child->mesh_->SetAngles(child->nodeVM_->ViewRotation());
}

}  // namespace brindlow
