#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class GestureHandler;

// Attaches objects of a scene to the controllers: until the scene is unloaded, or for good with
// `keepObjectsOnSceneChange`.
// In no scene yet.
class UpdateControllers : public engine::Component {
  RECORD(UpdateControllers);

 public:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;
  const Objects& PointerOverlays() const { return addToPointerController_; }
  const Objects& MenuOverlays() const { return addToMenuController_; }

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  void Attach(const Objects& objects, const GestureHandler* controller);

  bool keepObjectsOnSceneChange_ = false;
  Objects addToMenuController_;
  Objects addToPointerController_;
  Objects addToPointerControllerLaser_;
};

}  // namespace brindlow
