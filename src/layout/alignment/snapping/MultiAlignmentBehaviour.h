#pragma once

#include <memory>
#include <vector>

#include "layout/alignment/snapping/SnappingGrabBehaviour.h"

namespace brindlow {

class InteractionMenuToggle;

// The line-up: the user picks models one by one, then drags them as one block, which snaps by the faces of its box
// along the world's axes. On release they are spaced evenly between the first and the last, and pushed onto the
// surface that the block rests against.
class MultiAlignmentBehaviour : public SnappingGrabBehaviour {
  RECORD(MultiAlignmentBehaviour);

 public:
  enum class MultiAlignState { Selecting, Aligning, None };  // what the trigger does
  enum class Axis { X, Y, Z, None };

  void EnabledAlignment();
  void DisableAlignment();
  void EnterSelectingState();  // begins a new selection
  void EnterAligningState() { currentMultiAlignState_ = MultiAlignState::Aligning; }
  void LeaveMultiAlignState() { currentMultiAlignState_ = MultiAlignState::None; }

  void OnToggleValueChanged(bool isOn) { isOn ? EnabledAlignment() : DisableAlignment(); }
  void OnSelectingValueChanged(bool isOn) { isOn ? EnterSelectingState() : LeaveMultiAlignState(); }
  void OnAligningValueChanged(bool isOn) { isOn ? EnterAligningState() : LeaveMultiAlignState(); }

  void StartGripping();
  void AlignmentSelection();  // picks or unpicks the model under the pointer
  void ActivateGrab();        // when the pointer is on a picked model

  // Ties go to the earlier axis; None when all are 0.
  static Axis CalculateLargestAxis(float absX, float absY, float absZ);

  // No caller yet.
  MultiAlignState CurrentMultiAlignState() const { return currentMultiAlignState_; }

 protected:
  FaceRays Rays() const override;
  AlignedSides* Sides() override { return &currentAlignedStates_; }
  std::optional<engine::Vec3> TurnAxis() const override;
  void OnFaceLeft(int side) override;
  void OnSetDown(bool) override { SpaceAligningModels(); }

 private:
  std::vector<AlignableObject*> Selection() const;  // those that are still there and shown
  std::vector<AlignableObject*> Row() const;        // of each group only the model that was picked first
  void ClearSelection();
  void ShowStateToggles(bool areShown);
  void SpaceAligningModels();
  void SnapOntoPlane(int side, float coordinate);

  engine::Ref<InteractionMenuToggle> selectingToggle_, aligningToggle_;
  std::shared_ptr<engine::Material> boundingBoxHighlightMaterial_;

  std::vector<engine::Ref<AlignableObject>> currentAligningObjects_;  // in the order of picking
  MultiAlignState currentMultiAlignState_ = MultiAlignState::None;
  AlignedSides previousAlignedStates_{}, currentAlignedStates_{};  // of the block: before this drag, and now
  engine::Vec3 halfSize_{0};                                       // of the block when it was taken
};

}  // namespace brindlow
