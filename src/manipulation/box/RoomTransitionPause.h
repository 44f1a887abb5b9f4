#pragma once

#include <vector>

#include "engine/core/SceneObject.h"

namespace brindlow {

class QuadTree;
class QuadTreeItem;

// Excludes a carried object from room transition, so that all of it is drawn at any distance from the user. For a large
// model this takes many frames. After the carry its parts find the quadtree cells that they touch now: those of the
// model that they belong to, or their own, which are switched off meanwhile.
class RoomTransitionPause {
 public:
  void Begin(engine::SceneObject& carried);
  void End() { isCarrying_ = false; }
  void Update();  // each frame

 private:
  void ResetNext();

  std::vector<engine::Ref<engine::SceneObject>> waiting_;  // each with all below it
  std::vector<engine::Ref<QuadTreeItem>> parts_;           // carried
  std::vector<engine::Ref<QuadTree>> cells_;               // switched off
  bool isCarrying_ = false;
};

}  // namespace brindlow
