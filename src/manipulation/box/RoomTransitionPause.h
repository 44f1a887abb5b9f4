#pragma once

#include <vector>

#include "engine/core/SceneObject.h"

namespace brindlow {

class QuadTree;

// Takes what is carried out of room transition, so that it is drawn whole however far from the user it gets. A plant
// takes many frames; its cells are switched on again only when all its parts have been reset.
class RoomTransitionPause {
 public:
  void Begin(engine::SceneObject& carried);
  void End() { isCarrying_ = false; }
  void Update();  // each frame

 private:
  void ResetNext();

  std::vector<engine::Ref<engine::SceneObject>> waiting_;  // each with all below it
  std::vector<engine::Ref<QuadTree>> cells_;               // switched off
  bool isCarrying_ = false;
};

}  // namespace brindlow
