#pragma once

#include <string_view>

#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "guides/model/IStepMonitor.h"

namespace brindlow {

class TetherLineBehaviour;

// A step's marker of where to look: a sphere on a line from the step panel. An author makes it and drags it into place.
class TetherSphere : public engine::Component, public IStepMonitor {
  RECORD(TetherSphere);

 public:
  static constexpr std::string_view TETHER_TAG = "Tether";
  static inline engine::Ref<TetherSphere> Instance;

  engine::SceneObject* TetherPoint() const { return tetherPoint_; }  // the fixed end of the line
  bool IsHolding() const { return isHolding_; }

  void LoadAStep(engine::Guid stepId) override;
  void UnloadAStep(engine::Guid stepId) override;
  void SaveStepTetherPosition();  // in Author mode only

  void SetTetherSphereActiveState(bool isActive);  // switching it off forgets its place until a step is loaded
  void SetSuspended(bool isSuspended);             // hides it for a while, and keeps its place
  void GenerateTether();                           // a metre ahead of the user
  void ResetTether();                              // removes it from the step

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisable() override { ReleaseTether(); }

 private:
  void ShowSphere();
  void GestureManagerTriggerUpdate(bool triggerIsDown) { pointerTriggerHeld_ = triggerIsDown; }
  void GrabTether();
  void MoveGrabbedTether();
  void ReleaseTether();

  engine::Ref<TetherLineBehaviour> tetherLine_;
  engine::Ref<engine::SceneObject> tetherSphere_, tetherPoint_;
  int speedOfTetherMovement_ = 60;  // frames for a metre, with the thumbstick pushed fully

  bool hasBeenPositioned_ = false;
  bool isSuspended_ = false;
  bool pointerTriggerHeld_ = false;
  bool isHolding_ = false;
  float tetherDistance_ = 0;  // from the ray's origin, while it is held
};

}  // namespace brindlow
