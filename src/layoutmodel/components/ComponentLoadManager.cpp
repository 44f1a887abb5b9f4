/*
 * Walks down a model's nodes to name each view model by its path, and hands the product structure
 * over to be bound to the same nodes.
 */
#include "layoutmodel/components/ComponentLoadManager.h"

#include "model/tree/CADAssembly.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow::ComponentLoadManager {

namespace {

// `name` holds the parent's instance name, and is restored before returning.
void CreateInstanceNamesRecursively(std::string& name, engine::SceneObject& node) {
  // One string serves the whole walk; cutting it back to this length gives each sibling the same
  // prefix.
  const size_t parentLength = name.size();
  (name += node.Name()) += ':';
  // A node without a view model gets no name itself, but still counts in the names of those below
  // it.
  if (auto* viewModel = node.Get<MeshNodeViewModel>()) viewModel->SetInstanceName(name);
  for (engine::SceneObject* child : node.Children()) CreateInstanceNamesRecursively(name, *child);
  name.resize(parentLength);
}

}  // namespace

void CreateInstanceNames(const std::string& rootName, engine::SceneObject& rootChild) {
  std::string name = rootName + ':';
  CreateInstanceNamesRecursively(name, rootChild);
}

engine::Task<> CompleteAssemblyCreation(std::shared_ptr<CADAssembly> assembly, engine::Ref<engine::SceneObject> root,
                                        int instanceId, std::shared_ptr<CADFile> assemblyCAD,
                                        engine::TimeSlice* slice) {
  // The container may be gone by the time this runs, in which case nothing is bound.
  if (root) co_await assembly->AssignNodeComponents(*root, std::move(assemblyCAD), instanceId, slice);
}

}  // namespace brindlow::ComponentLoadManager
