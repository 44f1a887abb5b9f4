#pragma once

#include <vector>

#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/space/BuriedMenus.h"

namespace brindlow {

// Menus and panels open at arm's length, which may be inside a machine or behind a wall. They are then brought nearer
// to the eyes, in front of whatever is there, and made smaller by as much: they look the same, and rays end on them.
// Without room for that they are drawn over the scene.
class BuriedCanvasHandler : public engine::Component {
  RECORD(BuriedCanvasHandler);

 public:
  // Whoever moves panels does it in here: `place` runs while all below the same handler as `sibling` stand where they
  // were put.
  static void PlacePanel(const engine::SceneObject& sibling, const std::function<void()>& place);

 protected:
  void OnLateUpdate() override;
  void OnDisable() override { PutBack(); }

 private:
  void FindPanelsWithinReach(const engine::SceneObject& eyes);
  void Divide();
  void PutBack();

  BuriedMenus::Objects watched_;
  engine::Ref<engine::SceneObject> panels_;  // those within reach are watched and moved too
  BuriedMenus::Objects moved_;               // brought nearer together; the watched ones if there are none
  engine::LayerMask obstacleLayers_;

  BuriedMenus::Objects panelsWithinReach_;
  BuriedMenus standing_, carried_;  // in the room; on a hand
};

}  // namespace brindlow
