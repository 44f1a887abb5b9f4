#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace brindlow {

class GazeRayHandler;

// What a pointer ray ends in: one object on panels, one on things, one where it meets nothing.
class WorldCursor : public engine::Component {
  RECORD(WorldCursor);

 public:
  enum class ViewFocus { None, UI, Hologram };
  ViewFocus CurrentFocus() const { return currentFocus_; }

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

// An area on which a ray's trigger works even while gestures are off.
class InactiveGestureUIOverrideBehaviour : public engine::Component,
                                           public engine::IPointerEnterHandler,
                                           public engine::IPointerExitHandler {
  RECORD(InactiveGestureUIOverrideBehaviour);

 public:
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

 protected:
  void OnDisable() override;
};

}  // namespace brindlow
