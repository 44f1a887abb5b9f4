#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "model/tree/CADAssembly.h"

namespace brindlow {

// The product structures of all models in the scene by instance id: 0 for the main model, and those that
// a layout placed.
class AssemblyDictionary : public engine::Component {
  RECORD(AssemblyDictionary);
  static inline engine::Ref<AssemblyDictionary> Instance;

  // Static, because their listeners outlive the scene that holds the dictionary.
  static inline engine::Event<CADAssembly&> Added, Removed;
  static inline engine::Event<> Cleared;
  static inline engine::Event<engine::SceneObject*> NodeShown;  // all of a sub-assembly's children are visible again

  std::vector<std::shared_ptr<CADAssembly>> Assemblies() const;
  void AddAssembly(std::shared_ptr<CADAssembly> assembly);
  void RemoveAssembly(const CADAssembly& assembly);
  void RemoveAssembly(int instanceId);
  void Clear();

  // None, and a line in the log, when there is no such one.
  CADAssembly* GetAssembly() const;  // the only one there is
  CADAssembly* GetAssembly(int instanceId) const;
  CADAssembly* GetAssembly(const engine::SceneObject& transform) const;  // the one it belongs to
  CADNode* GetNode(const engine::SceneObject& transform) const;

 protected:
  void OnWake() override;

 private:
  std::map<int, std::shared_ptr<CADAssembly>> loadedAssemblies_;
};

}  // namespace brindlow
