#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Places its object slightly in front of the parent, on the viewer's side, and turns it to the viewer. It keeps closer
// to the parent while the pointer ray is on a panel.
class LookAtCamera : public engine::Component {
  RECORD(LookAtCamera);

 public:
  float OffsetDistance() const;

 protected:
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  float offsetDistance_ = 0.2f;  // metres; 0 leaves the position alone
  bool flipChildren_ = false;    // the forward axis points away from the viewer, as texts need it
  engine::Ref<engine::SceneObject> parent_;
  engine::Ref<engine::SceneObject> camera_;
};

using BaseLookAtCamera = LookAtCamera;

}  // namespace brindlow
