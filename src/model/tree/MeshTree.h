#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"

namespace brindlow {

class MeshNodeViewModel;

// A part of the main model as it was right after the load: its name, parent and place.
class MeshTree {
 public:
  static constexpr const char* BASE_ROOT_MESH_NAME = "0:";

  // Names the part's component. The children are added one by one.
  MeshTree(MeshTree* parent, engine::SceneObject& mesh);
  MeshTree* AddChild(engine::SceneObject& mesh);

  engine::SceneObject* Mesh() const { return mesh_; }
  MeshNodeViewModel* NodeVM() const { return nodeVM_; }  // none for bare meshes
  MeshTree* Parent() const { return parent_; }
  const std::string& InstanceName() const { return instanceName_; }  // the instance path, "0:Frame:Bolt:"
  const std::vector<std::unique_ptr<MeshTree>>& Children() const { return children_; }
  bool HasChildren() const { return !children_.empty(); }
  int ChildCount() const { return static_cast<int>(children_.size()); }
  MeshTree* GetChild(const engine::SceneObject* object) const;

  // Back below its parent, at its place.
  void Reset(bool recursively);
  void ResetAll();              // everything below
  void ResetChildTransforms();  // only the children

  // No caller yet.
  void NormaliseRotations();  // turns each child as its component says

 private:
  MeshTree* parent_;
  engine::Ref<engine::SceneObject> mesh_;
  engine::Ref<MeshNodeViewModel> nodeVM_;
  std::string instanceName_;
  std::vector<std::unique_ptr<MeshTree>> children_;
  engine::Pose pose_;
  engine::Vec3 scale_;
};

}  // namespace brindlow
