/*
 * Finds a node of a loaded scenery or component by its recorded path and makes it a part with its
 * own ComponentInstance. Both split-off functions look up the model by instance id, try the path
 * as a mesh name first and as a place in the hierarchy second, and then share SplitOff. Scenery
 * parts are also entered here in the component registry and the undo manager. EntryOf and
 * StoredPose serve the way back, from a part to its stored entry and from that entry to a pose.
 */
#include "layout/editing/SceneryParts.h"

#include "engine/core/Log.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/Hierarchy.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/package/PoseText.h"
#include "layoutmodel/undo/UndoManager.h"

namespace brindlow::SceneryParts {

using engine::Log;

namespace {

// A scenery's paths begin "STATION|NAME_FixedOrigin|NAME". NAME need not be its present name: models are renamed on
// the platform.
engine::SceneObject* FindInScenery(const LayoutModelInstance& scenery, std::string_view path) {
  constexpr std::string_view kOrigin = "_FixedOrigin|";
  // For "S1|Cell_FixedOrigin|Cell|Arm", start is 3 and end is 7, so name is "Cell" and rest is
  // "Cell|Arm", and the search below the owner is for "Arm". If the path has no separator, npos +
  // 1 wraps to 0 and the search starts at the beginning.
  const size_t start = path.find(Hierarchy::kPathSeparator) + 1, end = path.find(kOrigin, start);
  if (end == path.npos) return nullptr;
  const std::string_view name = path.substr(start, end - start), rest = path.substr(end + kOrigin.size());
  if (rest == name) return &scenery.Owner();
  // The index is in range, since rest starts with name but doesn't equal it and so is longer. The
  // separator test keeps "Cell2|Arm" from matching "Cell".
  if (!rest.starts_with(name) || rest[name.size()] != Hierarchy::kPathSeparator) return nullptr;
  return Hierarchy::Find(scenery.Owner(), rest.substr(name.size() + 1));
}

engine::SceneObject* FindNode(const SceneryAssembly& scenery, const std::string& path) {
  engine::SceneObject* node = scenery.GetMeshByName(std::string_view(path));
  return node ? node : FindInScenery(scenery, path);
}

engine::SceneObject* FindInComponent(const ComponentInstance& component, std::string_view path) {
  // The trailing separator stops a component from matching a sibling whose name merely begins with
  // its own. The component's own path gives null too.
  const std::string own = component.FullPath() + Hierarchy::kPathSeparator;
  return path.starts_with(own) ? Hierarchy::Find(component.Owner(), path.substr(own.size())) : nullptr;
}

ComponentInstance* SplitOff(const LayoutModelInstance& model, engine::SceneObject* node, const char* kind, int partId,
                            const std::string& path) {
  if (!node) {
    Log::Warning("Failed to find mesh ({}) in {} {}", path, kind, model.Owner().Name());
    return nullptr;
  }
  ComponentInstance* part = ComponentInstance::EnsureComponentInstance(*node, model.Owner());
  part->SetReferences(partId, {}, nullptr);
  return part;
}

}  // namespace

ComponentInstance* SplitOffScenery(int sceneryInstance, int componentInstance, const std::string& meshName) {
  Log::Info("LayoutBehaviour.SceneryComponentAdd({}, {}, {})", sceneryInstance, componentInstance, meshName);
  const SceneryAssembly* scenery = BaseComponentManager::Instance->GetSceneryForInstance(sceneryInstance);
  if (!scenery) {
    Log::Warning("Failed to find scenery ({}:{})", sceneryInstance, meshName);
    return nullptr;
  }
  ComponentInstance* part = SplitOff(*scenery, FindNode(*scenery, meshName), "scenery", componentInstance, meshName);
  if (!part || part->Scenery() != scenery) return nullptr;  // the path may lead to an object outside the model
  // Comes after the check above, so that an object of another model is never entered for this
  // scenery.
  BaseComponentManager::Instance->AddDisassembledScenery(sceneryInstance, *part);
  UndoManager::Instance().SetTransform(meshName, &part->Owner());
  if (part->DetailOf) UndoManager::Instance().SetTransform(componentInstance, &part->Owner());  // its earlier id
  return part;
}

ComponentInstance* SplitOffComponent(int rootInstance, int componentInstance, const std::string& meshName) {
  Log::Info("LayoutBehaviour.SubComponentAdd({}, {}, {})", rootInstance, componentInstance, meshName);
  const ComponentInstance* root = FindComponent(rootInstance);
  if (!root) {
    Log::Warning("Failed to find component ({}:{})", rootInstance, meshName);
    return nullptr;
  }
  engine::SceneObject* node = root->GetMeshByName(std::string_view(meshName));
  if (!node) node = FindInComponent(*root, meshName);
  return SplitOff(*root, node, "component", componentInstance, meshName);
}

ComponentInstance* FindNode(int sceneryInstance, const std::string& path) {
  const SceneryAssembly* scenery = BaseComponentManager::Instance->GetSceneryForInstance(sceneryInstance);
  engine::SceneObject* node = scenery ? FindNode(*scenery, path) : nullptr;
  // Unlike SplitOff, this sets no references, and a missing scenery or node gives null without a
  // warning.
  return node ? ComponentInstance::EnsureComponentInstance(*node, scenery->Owner()) : nullptr;
}

const DisassembledSceneryStruct* EntryOf(const ComponentInstance& part,
                                         const std::vector<DisassembledSceneryStruct>& stored) {
  // An entry without an id is matched by resolving its path, the others by id; the first match
  // wins. The part must belong to a scenery if an entry lacks an id. The result points into
  // `stored`.
  const auto found = std::ranges::find_if(stored, [&](const DisassembledSceneryStruct& entry) {
    if (entry.InstanceID == LayoutModelInstance::kNoId) return FindNode(*part.Scenery(), entry.Name) == &part.Owner();
    return entry.InstanceID == part.InstanceId();
  });
  return found == stored.end() ? nullptr : &*found;
}

engine::Pose StoredPose(const ComponentInstance& part, const DisassembledSceneryStruct& entry) {
  const SceneryAssembly& scenery = *part.Scenery();
  const float unitScale = scenery.CadFile->UnitScale;
  // A part that was directly below the scenery's owner keeps its stored position. For deeper ones
  // it is scaled: 250 with a UnitScale of 0.001 becomes 0.25. The negated test also catches NaN,
  // so an unusable scale leaves the position as it is.
  const bool isInMetres = part.OriginalParentTransform == &scenery.Owner() || !(unitScale > 0);
  return {PoseText::ToPosition(entry.Position) * (isInMetres ? 1 : unitScale), PoseText::ToRotation(entry.Orientation)};
}

}  // namespace brindlow::SceneryParts
