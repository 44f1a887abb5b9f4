#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class DetectedPlane;
}

namespace brindlow {

// Shows one detected plane of the real room, with a border of the plane's size.
class KelvaneARPlaneHandler : public engine::Component {
  RECORD(KelvaneARPlaneHandler);

 public:
  void SetPlaneVisibility(bool isVisible);  // of all renderers and mesh colliders below

 protected:
  void OnWake() override;

 private:
  void OnBoundaryChanged();

  engine::Ref<engine::DetectedPlane> arPlane_;
  engine::Ref<engine::SceneObject> arPlaneBorder_;  // one metre square, in the xy plane
};

}  // namespace brindlow
