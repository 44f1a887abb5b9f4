#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "model/tree/MeshTree.h"
#include "shell/IMainModel.h"

namespace brindlow {

class CADFile;

// The loaded main model, the instance paths of its parts, and exploding it level by level: the children of the active
// parent are the parts that are exploded now. Main thread.
class AssemblyManager final : public engine::Object, public IMainModel {
 public:
  using Components = std::vector<engine::Ref<MeshNodeViewModel>>;
  using Objects = std::vector<engine::SceneObject*>;

  static AssemblyManager& Instance();

  // Takes over the model in the container, which was just built. In slices, see CADAssembly.
  engine::Task<> ManageAssembly(engine::Ref<engine::SceneObject> container, std::shared_ptr<CADFile> file,
                                engine::TimeSlice* slice);
  void Clear();                     // also removes it from the scene
  engine::Event<> AssemblyChanged;  // another model, or none

  const std::shared_ptr<CADFile>& CadFile() const { return cadFile_; }
  engine::Guid Id() const override;
  std::string Name() const override;  // of the active parent, else of the root
  engine::SceneObject* Root() const override { return meshTree_ ? meshTree_->Mesh() : nullptr; }
  MeshNodeViewModel* RootNode() const { return meshTree_ ? meshTree_->NodeVM() : nullptr; }
  engine::Vec3 RootBounds() const;  // its size
  float Scale() const { return container_ ? container_->LocalScale().x : 1; }
  engine::Quat AxisRotation() const;

  // Exploding: on the way up, moved parts return to their places --------------------------------------
  engine::SceneObject* ActiveParent() const { return activeParent_ ? activeParent_->Mesh() : nullptr; }
  void Top();  // the whole model as it was
  void Up();
  int ChildCount(const engine::SceneObject* child) const;

  // Parts -----------------------------------------------------------------------------------------
  engine::SceneObject* GetChild(const std::string& name) const;     // directly below the root
  engine::SceneObject* GetInstance(const std::string& name) const;  // the nearest to the root, by object name
  // Each before those below it, without the root. Of parts with the same path the first one counts.
  std::vector<MeshTree*> ListInstances() const;
  Components ListComponents() const;  // the root's first

  // No caller yet.
  bool CanMoveUp() const { return activeParent_ != nullptr; }
  bool CanExplode() const { return !activeParent_ || activeParent_->HasChildren(); }
  bool CanExplodeChild(const engine::SceneObject* child) const;
  void ExplodeChild(const engine::SceneObject* child);
  void SetActiveItem(const engine::SceneObject* child);
  engine::SceneObject* GetActiveParent();  // with its children back in place
  Objects GetChildren() const;             // the root alone when nothing is exploded
  // ListInstances and ListComponents by instance path.
  std::map<std::string, MeshTree*> GetAllInstances() const;
  std::map<std::string, engine::Ref<MeshNodeViewModel>> GetAllComponents() const;  // the root's is "0:"

 private:
  AssemblyManager() = default;
  // None when it is not the active parent or one of its children.
  MeshTree* FindActive(const engine::SceneObject* child) const;

  std::shared_ptr<CADFile> cadFile_;
  engine::Ref<engine::SceneObject> container_;
  std::unique_ptr<MeshTree> meshTree_;
  MeshTree* activeParent_ = nullptr;  // within the tree; none: not exploded
};

}  // namespace brindlow
