#pragma once

#include <vector>

#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Canvas;
}

namespace brindlow {

// Menus open at arm's length, which may be inside a machine or behind a wall. They are then brought nearer to the eyes,
// in front of whatever is there, and made smaller by as much: they look the same, and rays end on them. Without room
// for that they are drawn over the scene.
class BuriedCanvasHandler : public engine::Component {
  RECORD(BuriedCanvasHandler);

 protected:
  void OnLateUpdate() override;
  void OnDisable() override { PutBack(); }

 private:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;
  struct Brought {
    engine::Ref<engine::SceneObject> object;
    engine::Vec3 position, scale;  // within its parent: before
    engine::Vec3 nearPosition, nearScale;
  };
  // How near things are brought: 1 is where they were put.
  struct Nearness {
    float part = 1;
    engine::Vec3 eyes{0};
  };
  using Surface = std::array<engine::Vec3, 4>;  // corners

  std::vector<Surface> Surfaces() const;  // samples of what can be pointed at, where they were put
  bool IsFree(const std::vector<Surface>& surfaces, const Nearness& nearness, engine::Vec3 eyes) const;
  Nearness FindRoom(const std::vector<Surface>& surfaces, engine::Vec3 eyes) const;
  bool WasPutElsewhere() const;
  bool IsCarried() const;  // by a hand, which decides where it is
  void Bring(const Nearness& nearness);
  void Lift();
  void PutBack();

  Objects watched_;
  Objects moved_;  // brought nearer together; the watched ones if there are none
  engine::LayerMask obstacleLayers_;

  Nearness nearness_;
  std::vector<Brought> brought_;
  std::vector<engine::Ref<engine::Canvas>> lifted_;
  double checkTime_ = 0;
};

}  // namespace brindlow
