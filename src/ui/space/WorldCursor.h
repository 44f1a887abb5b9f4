#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class GazeRayHandler;

// The cursor at the end of a pointer ray: one object on panels, one on objects of the scene, one where the ray hits
// nothing.
class WorldCursor : public engine::Component {
  RECORD(WorldCursor);

 public:
  enum class ViewFocus { None, UI, Hologram };

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  void Initialise();
  void ShowOnly(engine::SceneObject* cursor);
  void PointerActiveChanged(bool isActive);

  engine::Ref<engine::SceneObject> hologramCursor_, uiCursor_, viewCursor_;
  engine::Ref<GazeRayHandler> rayHandler_;  // the pointer ray or menu ray, unless it is given
  bool isOfMenuRay_ = false;
  ViewFocus currentFocus_ = ViewFocus::None;
};

}  // namespace brindlow
