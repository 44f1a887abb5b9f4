#pragma once

#include <stop_token>
#include <vector>

#include "engine/math/Types.h"
#include "model/builder/NodeBounds.h"
#include "model/file/AssemblyDefinition.h"
#include "model/file/ObjectDetails.h"

namespace brindlow {

// A node object to be made.
struct PlannedNode {
  int parent = -1;  // its number; -1 for the root, which is the first. Parents come before their children.
  const std::string* name = nullptr;
  const InstanceDefinition* instance = nullptr;  // none for the root
  const ModelData* model = nullptr;              // its geometry, or none
  bool hasBounds = true;
  BoundsData bounds;
};

// Where every part of a model goes and how large it is, worked out on a worker: the main thread then only
// makes the scene objects. Points into the definitions.
struct AssemblyPlan {
  // `toWorld` is the container's matrix. Throws when the model can't be placed, and engine::Cancelled.
  AssemblyPlan(const IAssemblyDefinitionInternal& assembly, const IObjectDetailManager& details,
               const engine::Mat4& toWorld, const std::stop_token& cancel);

  struct PlannedMesh {
    int node;
    const ModelObject* object;
  };
  std::vector<PlannedNode> nodes;
  std::vector<PlannedMesh> meshes;  // without those that have no vertices
  int64_t trianglesInstanced = 0;
  float diameter = 0;            // metres
  engine::Vec3 rootPosition{0};  // puts the middle of the model in the container's place
  bool hasPointClouds = false;

 private:
  void PlaceNodes(const IAssemblyDefinitionInternal& assembly, const IObjectDetailManager& details);
  void PlaceModels(const IObjectDetailManager& details);
  void PlaceMeshes();
  void MeasureNodes(const engine::Mat4& toWorld);
  void CentreRoot(const engine::Mat4& toWorld);
};

}  // namespace brindlow
