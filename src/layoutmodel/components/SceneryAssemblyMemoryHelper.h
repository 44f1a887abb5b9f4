#pragma once

#include <utility>

#include "layoutmodel/components/SceneryAssembly.h"

namespace brindlow {

// On a split-off part from its first grab on: the scenery it came from, also while a hand holds it elsewhere.
class SceneryAssemblyMemoryHelper : public engine::Component {
 public:
  void Initialise(SceneryAssembly* assemblyRoot) {  // only the first call counts
    if (!std::exchange(hasInitialised_, true)) originalSceneryAssemblyRoot_ = assemblyRoot;
  }

  // No caller yet.
  SceneryAssembly* OriginalSceneryAssemblyRoot() const { return originalSceneryAssemblyRoot_; }

 private:
  engine::Ref<SceneryAssembly> originalSceneryAssemblyRoot_;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
