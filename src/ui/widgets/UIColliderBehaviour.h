#pragma once

#include "engine/data/Record.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/RectTransform.h"

namespace brindlow {

// Keeps a box collider as large as its rectangle, so that physics queries find a part of the interface.
// In no scene yet.
class UIColliderBehaviour : public engine::Component {
  RECORD(UIColliderBehaviour);

 public:
  using Requires = engine::Companions<engine::RectTransform, engine::BoxCollider>;

  void ReSize();  // a rectangle without an area changes nothing
  void SetCollidable(bool isCollidable);

 protected:
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override { SetCollidable(false); }

 private:
  bool monitorForSizeChangesOnUpdate_ = false;
};

}  // namespace brindlow
