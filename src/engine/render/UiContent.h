#pragma once

#include <algorithm>
#include <tuple>

#include "engine/render/UiDrawList.h"

namespace engine {

struct UiDrawList::Content {
  std::vector<UiVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<UiStyle> styles;
  std::vector<UiCommand> commands;
  // What the renderer has yet to take: everything, or these vertices.
  mutable bool isNew = true;
  mutable uint32_t changedFrom = UINT32_MAX, changedTo = 0;
  Mat4 toWorld{1};
  float bendRadius = 0;
  float opacity = 1;
  int order = 0;
  int layer = 0;
  bool isVisible = true;
  bool isOnTop = false;
  uint32_t slot = 0;   // the renderer's number for it
  uint64_t shown = 0;  // greater for what was brought to the front later

  // Whether it is drawn before the other one. Distances are those from the viewer.
  bool IsBehind(float distance, const Content& other, float otherDistance) const {
    return Rank(distance) < other.Rank(otherDistance);
  }
  // On top with a negative order: over the scene, but behind panels that are nearer.
  std::tuple<bool, int, float, uint64_t> Rank(float distance) const {
    return {isOnTop && order >= 0, isOnTop ? std::max(order, 0) : order, -distance, shown};
  }
};

}  // namespace engine
