/*
 * Lets labels find a part by its instance path without knowing who holds the model.
 */
#pragma once

#include <string>

namespace brindlow {

class MeshNodeViewModel;

class IMeshNodeLookup {
 public:
  virtual ~IMeshNodeLookup() = default;
  virtual MeshNodeViewModel* TryGetMeshNodeForInstance(const std::string& instancePath) const = 0;  // or none
};

}  // namespace brindlow
