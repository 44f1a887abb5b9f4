/*
 * Registers the loaded assemblies by instance id and tells listeners about each change. Lookups go
 * by id, by being the only one, or from a scene object up through its parents to the placed
 * instance it belongs to. Adding and removing change the map first and raise the event afterwards,
 * so listeners see the new state.
 */
#include "model/tree/AssemblyDictionary.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "model/ILayoutModelInstance.h"

namespace brindlow {

using engine::Log;
using engine::Reach;

COMPONENT(AssemblyDictionary)

void AssemblyDictionary::OnWake() {
  // A second dictionary doesn't replace the one that is there.
  if (!Instance) Instance = this;
}

std::vector<std::shared_ptr<CADAssembly>> AssemblyDictionary::Assemblies() const {
  // A copy in ascending order of id that shares ownership, so a caller can remove assemblies while
  // going through it.
  std::vector<std::shared_ptr<CADAssembly>> assemblies;
  for (const auto& [id, assembly] : loadedAssemblies_) assemblies.push_back(assembly);
  return assemblies;
}

void AssemblyDictionary::AddAssembly(std::shared_ptr<CADAssembly> assembly) {
  // An id that is taken keeps its first assembly, and Added isn't raised.
  if (!loadedAssemblies_.emplace(assembly->InstanceId(), assembly).second) {
    Log::Error("Assembly {} has already been added to the AssemblyDictionary.", assembly->TopNode()->CADName());
    return;
  }
  Added(*assembly);
}

void AssemblyDictionary::RemoveAssembly(const CADAssembly& assembly) {
  if (loadedAssemblies_.contains(assembly.InstanceId()))
    RemoveAssembly(assembly.InstanceId());
  else
    Log::Error("Assembly {} isn't present in the dictionary.", assembly.TopNode()->CADName());
}

void AssemblyDictionary::RemoveAssembly(int instanceId) {
  const auto found = loadedAssemblies_.find(instanceId);
  if (found == loadedAssemblies_.end()) return;
  // Held beyond the erase, so the assembly still exists for the listeners and for AssemblyDeleted.
  const std::shared_ptr<CADAssembly> assembly = found->second;
  loadedAssemblies_.erase(found);
  Removed(*assembly);
  assembly->AssemblyDeleted();
}

void AssemblyDictionary::Clear() {
  while (!loadedAssemblies_.empty()) RemoveAssembly(loadedAssemblies_.begin()->first);
  // Raised after a Removed for each assembly, and also when there was none.
  Cleared();
}

CADAssembly* AssemblyDictionary::GetAssembly() const {
  // Of several none can be preferred, so the answer is null then as well.
  if (loadedAssemblies_.size() == 1) return loadedAssemblies_.begin()->second.get();
  Log::Warning("No assembly found in dictionary! Returning null ...");
  return nullptr;
}

CADAssembly* AssemblyDictionary::GetAssembly(int instanceId) const {
  const auto found = loadedAssemblies_.find(instanceId);
  if (found != loadedAssemblies_.end()) return found->second.get();
  Log::Warning("No assembly found in dictionary! Returning null ...");
  return nullptr;
}

CADAssembly* AssemblyDictionary::GetAssembly(const engine::SceneObject& transform) const {
  const ILayoutModelInstance* placed = nullptr;  // scenery around it counts before a component
  for (const engine::SceneObject* object = &transform; object; object = object->Parent()) {
    const auto* instance = object->Get<ILayoutModelInstance>();
    // The nearest instance counts until a scenery is met, and the nearest scenery is final: for
    // component 5 in scenery 3 in scenery 1 the result is 3.
    if (instance && (!placed || (instance->IsScenery() && !placed->IsScenery()))) placed = instance;
  }
  CADAssembly* assembly = nullptr;
  if (!placed) {
    // Only an object outside all placed instances falls back to the single assembly; one in an
    // instance whose id isn't registered gets null.
    assembly = GetAssembly();
  } else if (const auto found = loadedAssemblies_.find(placed->InstanceId()); found != loadedAssemblies_.end()) {
    assembly = found->second.get();
  }
  if (!assembly) Log::Warning("No assembly found for {}!", transform.Name());
  return assembly;
}

CADNode* AssemblyDictionary::GetNode(const engine::SceneObject& transform) const {
  if (const CADAssembly* assembly = GetAssembly(transform)) return assembly->GetNode(&transform);
  Log::Warning("No assembly exists for transform {}!", transform.Name());
  return nullptr;
}

}  // namespace brindlow
