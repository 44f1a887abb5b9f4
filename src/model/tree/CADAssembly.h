#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Routine.h"
#include "model/file/AssemblyDefinition.h"
#include "model/tree/CADNode.h"

namespace brindlow {

class CADFile;

// The product structure of a loaded model, bound to its scene objects. Large ones are built and bound in
// slices: the caller's `slice` tells how much of the frame is used up.
class CADAssembly : public engine::Object, public std::enable_shared_from_this<CADAssembly> {
 public:
  using Components = std::vector<engine::Ref<MeshNodeViewModel>>;

  static engine::Task<std::shared_ptr<CADAssembly>> Create(std::shared_ptr<IAssemblyDefinition> definition,
                                                           engine::TimeSlice* slice);

  // Binds the nodes to the model's mesh nodes, of which the top one comes first, and registers the tree.
  // The main model has the instance id 0, one placed by a layout its own.
  engine::Task<> AssignNodeComponents(Components components, std::shared_ptr<brindlow::CADFile> cadFile, int instanceId,
                                      engine::TimeSlice* slice);
  // The same for the mesh nodes at and below a layout component's root.
  engine::Task<> AssignNodeComponents(const engine::SceneObject& root, std::shared_ptr<brindlow::CADFile> cadFile,
                                      int instanceId, engine::TimeSlice* slice);

  CADNode* TopNode() const { return allNodes_.front(); }
  engine::SceneObject* TopNodeObject() const { return TopNode()->Transform(); }
  const std::vector<CADNode*>& Nodes() const { return allNodes_; }  // each before those below it
  const std::shared_ptr<brindlow::CADFile>& CADFile() const { return cadFile_; }
  void SetCADFile(std::shared_ptr<brindlow::CADFile> file) { cadFile_ = std::move(file); }
  std::shared_ptr<engine::Texture> Thumbnail() const;  // the listing's picture of the model
  int InstanceId() const { return instanceId_; }
  bool HasInitialised() const { return hasInitialised_; }  // bound and registered
  // The guide's component for this model; none unless a guide uses it.
  engine::Component* GuideAssembly() const { return guideAssembly_; }
  void SetGuideAssembly(engine::Ref<engine::Component> assembly) { guideAssembly_ = assembly; }

  // None when there is no such node, or no such neighbour.
  CADNode* GetNode(std::string_view nodeRef) const;  // "0,2,0"
  CADNode* GetNode(const engine::SceneObject* transform) const;
  engine::SceneObject* GetNodeTransform(std::string_view nodeRef) const;
  engine::SceneObject* GetParentTransform(const engine::SceneObject* transform) const;
  engine::SceneObject* GetNextSiblingTransform(const engine::SceneObject* transform) const;

  void AssemblyDeleted();

  static std::string GetStringFromNodeRef(const std::vector<int>& nodeRef);
  static std::vector<int> GetNodeRefFromString(std::string_view text);  // throws when a part is no whole number

  // No caller yet.
  engine::SceneObject* GetPreviousSiblingTransform(const engine::SceneObject* transform) const;
  engine::SceneObject* GetChildTransform(const engine::SceneObject* transform) const;

 private:
  explicit CADAssembly(std::shared_ptr<IAssemblyDefinition> definition) : definition_(std::move(definition)) {}
  CADNode* AddNode(const std::string& name, CADNode* parent, CADNode::NodeType type);
  engine::Task<> AddParts(engine::TimeSlice* slice);
  void MatchChildren(MeshNodeViewModel& component);
  void Bind(CADNode& node, MeshNodeViewModel& component);
  engine::Task<> AddLeaves(engine::TimeSlice* slice);
  void PruneNodes();

  std::shared_ptr<IAssemblyDefinition> definition_;
  std::vector<std::unique_ptr<CADNode>> owned_;
  std::vector<CADNode*> allNodes_;
  std::unordered_map<uint64_t, CADNode*> nodesFromTransforms_;  // by the scene object's key
  std::shared_ptr<brindlow::CADFile> cadFile_;
  engine::Ref<engine::Component> guideAssembly_;
  int instanceId_ = 0;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
