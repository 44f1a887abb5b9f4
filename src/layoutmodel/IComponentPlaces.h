#pragma once

#include "engine/core/Ref.h"
#include "engine/math/Types.h"

namespace brindlow {

class ComponentInstance;

// Knows the places of components that are shown elsewhere for a while, such as animated ones.
class IComponentPlaces {
 public:
  static inline engine::Ref<IComponentPlaces> Instance;
  virtual ~IComponentPlaces() = default;

  virtual engine::Pose PlaceOf(const ComponentInstance& component) const = 0;  // in the layout
};

}  // namespace brindlow
