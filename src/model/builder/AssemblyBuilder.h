#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <stop_token>
#include <vector>

#include "engine/core/Layers.h"
#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"
#include "model/builder/AssemblyPlan.h"
#include "model/builder/ModelBuilder.h"
#include "model/builder/NodeBounds.h"

namespace brindlow {

// How the parts of models are made.
struct MeshObjectSettings {
  int layer = engine::kCadModelLayer;
  std::shared_ptr<engine::Material> pointCloudMaterial;
  std::function<void(bool)> pointCloudListener;  // told whether point clouds are there; may be empty
  bool castShadows = true;
  bool receiveShadows = true;
};

struct BuildAssemblyResult {
  engine::Ref<engine::SceneObject> root;
  std::vector<NodeBounds> nodeBounds;  // of the parts, parents before their children
  int64_t trianglesInstanced = 0;
  float unitScale = 0;      // metres in a file unit
  float modelDiameter = 0;  // metres
};

// Makes the scene objects of a model below a container: an object for each placed part and, below it, one for each of
// its meshes, "MESH_" and the mesh's name. BuildAssemblyAsync makes them hidden, RenderAssemblyAsync shows them. Unless
// that has finished, the destructor removes them.
class AssemblyBuilder {
 public:
  using Progress = MainThreadTaskProcessor::Progress;
  static constexpr const char* kMeshPrefix = "MESH_";

  AssemblyBuilder(engine::Ref<engine::SceneObject> container, MeshObjectSettings settings)
      : container_(container), settings_(std::move(settings)) {}
  ~AssemblyBuilder();
  AssemblyBuilder(const AssemblyBuilder&) = delete;

  // Both throw the failure, or engine::Cancelled. This object must outlive the task.
  engine::Task<BuildAssemblyResult> BuildAssemblyAsync(std::shared_ptr<IObjectDetailManager> details,
                                                       std::shared_ptr<IAssemblyDefinitionInternal> assembly,
                                                       std::shared_ptr<const BuildModelResult> modelObjects,
                                                       std::stop_token cancel, Progress progress);
  engine::Task<> RenderAssemblyAsync(std::stop_token cancel, Progress progress);

 private:
  void CreateNode(const AssemblyPlan& plan, size_t number);
  void CreateMeshObject(const AssemblyPlan::PlannedMesh& planned, const BuildModelResult& modelObjects,
                        bool isDoubleSided);

  engine::Ref<engine::SceneObject> container_;
  MeshObjectSettings settings_;
  engine::Ref<engine::SceneObject> root_;
  std::vector<engine::SceneObject*> nodes_, meshObjects_;  // valid while root_ exists
  bool isShown_ = false;
};

}  // namespace brindlow
