#pragma once

#include <string>

#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"

namespace brindlow {

// The loaded main model.
class IMainModel {
 public:
  static inline engine::Ref<IMainModel> Instance;
  virtual ~IMainModel() = default;
  virtual engine::Guid Id() const = 0;  // empty when none is loaded
  virtual std::string Name() const = 0;
  virtual engine::SceneObject* Root() const = 0;
};

}  // namespace brindlow
