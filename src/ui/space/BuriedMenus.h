#pragma once

#include <array>
#include <functional>
#include <vector>

#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"

namespace engine {
class Canvas;
}

namespace brindlow {

// Menus that are brought nearer to the eyes together, as soon as something stands before one of them.
class BuriedMenus {
 public:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;

  // Those that must not be covered, and those that are moved. Puts back what no longer belongs to them.
  void Choose(Objects watched, Objects moved);
  // Each frame, for menus that stand in the room, and for those that a hand carries about.
  void KeepBefore(engine::Vec3 eyes, engine::LayerMask obstacles);
  void FollowBefore(engine::Vec3 eyes, engine::LayerMask obstacles);
  void PutBack();

  engine::Vec3 WherePut(engine::Vec3 point) const;    // a point of theirs, before they were brought nearer
  void WhilePut(const std::function<void()>& place);  // runs it while they stand where they were put

 private:
  struct Brought {
    engine::Ref<engine::SceneObject> object;
    const engine::SceneObject* parent;
    engine::Vec3 position, scale;  // within its parent: before
    engine::Vec3 nearPosition, nearScale;
  };
  // How near things are brought: 1 is where they were put.
  struct Nearness {
    float part = 1;
    engine::Vec3 eyes{0};
  };
  using Surface = std::array<engine::Vec3, 4>;  // corners

  bool IsDue() const;
  std::vector<Surface> Surfaces() const;  // samples of what can be pointed at, where they were put
  bool IsFree(const std::vector<Surface>& surfaces, const Nearness& nearness, engine::Vec3 eyes) const;
  Nearness FindRoom(const std::vector<Surface>& surfaces, engine::Vec3 eyes) const;
  bool WasPutElsewhere() const;
  void Bring(const Nearness& nearness);
  void Return();
  void SetLifted(bool isLifted);

  Objects watched_, moved_;
  engine::LayerMask obstacles_;
  Nearness nearness_;
  std::vector<Brought> brought_;
  std::vector<engine::Ref<engine::Canvas>> lifted_;
  double checkTime_ = 0;
};

}  // namespace brindlow
