#pragma once

#include "layout/alignment/snapping/SnappingGrabBehaviour.h"

namespace brindlow {

class ModelRulerManager;

// The snapping grab of a single model. Rulers show how far its free faces are from their neighbours.
class AlignmentBehaviour : public SnappingGrabBehaviour {
  RECORD(AlignmentBehaviour);

 public:
  void EnabledAlignment();
  void DisableAlignment();
  void OnToggleValueChanged(bool isOn) { isOn ? EnabledAlignment() : DisableAlignment(); }

  void StartGripping() { ActivateGrab(false); }
  void StartGrabbing() { ActivateGrab(true); }
  void ActivateGrab(bool isTraditionalGrab);  // the grip drags nothing, but keeps the trigger from starting a drag

  // Called before and after the user edits the position of the model that was grabbed last: the buttons are released
  // meanwhile, and the pose is published.
  void BeginEditingDimension();
  void EndEditingDimension();

 protected:
  FaceRays Rays() const override { return currentAligningObject_->GetRays(); }
  AlignedSides* Sides() override;
  std::optional<engine::Vec3> TurnAxis() const override;
  void OnStuckFace(int side, const SnappingHit& hit) override;
  void OnFreeFace(int side, const RayStruct& ray, const std::optional<SnappingHit>& hit) override;
  void OnSetDown(bool hasSnapped) override;

 private:
  void TakeRulers();

  engine::Ref<AlignableObject> currentAligningObject_;
  engine::Ref<ComponentInstance> grabbedInstance_;
  engine::Ref<ModelRulerManager> currentRulerManager_;  // none for a figure
};

}  // namespace brindlow
