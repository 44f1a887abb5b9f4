#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"
#include "shell/PointerInterfaces.h"

namespace engine {
class Material;
}

namespace brindlow {

class ManipulationHandler;
class TransformConstraints;

// One handle of the manipulation box. It lights up under the pointer, and is held from a press of the trigger until
// its release.
class ManipulationHandle : public engine::Component, public ISelectionHandler, public IGazeEnterExitHandler {
  RECORD(ManipulationHandle);

 public:
  enum class HandleType {
    None,
    FreeRotate,
    RotateX,
    RotateY,
    RotateZ,
    Position,
    OrthPositionX,
    OrthPositionY,
    OrthPositionZ,
    Scale,  // begins and ends like the others, but moves nothing
    Sectioning,
  };

  void OnSelect(IGazeRay* ray) override;
  void OnGazeEnter(IGazeRay* ray) override;
  void OnGazeExit(IGazeRay* ray) override;
  std::string GetName() const override;

  void HandleCurrentConstraints(const TransformConstraints* constraints);  // hides it when they forbid its use
  int GetHandleIndex() const { return handleIndex_; }                      // of its section plane
  void SetControlLevel(bool isInControl) { isControlling_ = isInControl; }
  // During a grab all handles are locked, and the grabbed one stays lit.
  void SetInteractionLockedState(bool interactionLocked, bool interactedHandle);

 protected:
  void OnWake() override;
  void OnDisable() override;

 private:
  void HandleSelectionEnded();
  void ShowFocus(bool isFocused);
  ManipulationHandler& Handler() const;

  engine::Ref<engine::SceneObject> handleVisualsTransform_;  // all renderers below it take the materials
  engine::Vec3 inactiveHandlerSize_{1}, activeHandlerSize_{1};
  HandleType handleType_ = HandleType::None;
  int handleIndex_ = 0;
  std::shared_ptr<engine::Material> defaultMaterial_, highlightMaterial_;
  std::string tooltipMessage_;

  bool preventFreePositionGrab_ = false;
  bool isControlling_ = true;
  bool focusedHandle_ = false;
  bool interactedHandle_ = false;
  bool interactionLocked_ = false;
};
ENUM_NAMES(ManipulationHandle::HandleType, None, FreeRotate, RotateX, RotateY, RotateZ, Position, OrthPositionX,
           OrthPositionY, OrthPositionZ, Scale, Sectioning)

}  // namespace brindlow
