#pragma once

#include <vector>

#include "engine/core/Ref.h"

namespace engine {

// The targets that still exist, in the same order.
template <class T>
std::vector<T*> Living(const std::vector<Ref<T>>& references) {
  std::vector<T*> living;
  for (T* target : references)
    if (target) living.push_back(target);
  return living;
}

}  // namespace engine
