#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Tells the shaders where the six sides of the section box are. The box cuts while this component's object is active,
// and follows whatever moves it by the end of the frame.
class SectionBoxUpdater : public engine::Component {
  RECORD(SectionBoxUpdater);

 public:
  void UpdateSectioning();

 protected:
  void OnEnable() override;
  void OnBeforeRender() override { UpdateSectioning(); }
  void OnDisable() override;

 private:
  // Both in the order -x, +x, -z, +z, -y, +y. The origins stay on the faces of the manipulation box.
  std::vector<engine::Ref<engine::SceneObject>> sectioningBoxSides_, sectioningBoxSideOrigins_;
  engine::Ref<engine::SceneObject> sectioningBox_;  // a cube of size 1 beside the sides
};

}  // namespace brindlow
