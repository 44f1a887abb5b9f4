#pragma once

#include <utility>

#include "layoutmodel/components/SceneryAssembly.h"

namespace brindlow {

// Remembers the scenery that a split-off part came from, also while a hand holds it elsewhere.
// In no scene yet.
class SceneryAssemblyMemoryHelper : public engine::Component {
 public:
  void Initialise(SceneryAssembly* assemblyRoot) {  // only the first call counts
    if (!std::exchange(hasInitialised_, true)) originalSceneryAssemblyRoot_ = assemblyRoot;
  }
  SceneryAssembly* OriginalSceneryAssemblyRoot() const { return originalSceneryAssemblyRoot_; }

 private:
  engine::Ref<SceneryAssembly> originalSceneryAssemblyRoot_;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
