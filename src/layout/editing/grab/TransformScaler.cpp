/*
 * Scales one object by how far the hands move apart. Grip events set two flags; OnUpdate reads
 * them, calls ScaleModel while both are down and ends the gesture when one is released. Each step
 * starts from the scale and distance stored at the gesture's start, so factors don't pile up from
 * frame to frame.
 */
#include "layout/editing/grab/TransformScaler.h"

#include "engine/data/Fields.h"
#include "input/gestures/GestureManager.h"
#include "input/hints/ControllerTooltipMessage.h"

namespace brindlow {

COMPONENT(TransformScaler, FIELD(transformScaleTooltipMessage_))

namespace {

constexpr float kLeastDistance = 0.001f;  // avoids a scale of 0 and a division by 0

float DistanceOfHands() {
  const GestureManager& gestures = *GestureManager::Instance;
  return std::max(glm::distance(gestures.PrimaryControllerGestureHandler()->Owner().Position(),
                                gestures.SecondaryControllerGestureHandler()->Owner().Position()),
                  kLeastDistance);
}

}  // namespace

void TransformScaler::OnStart() {
  const GestureManager& gestures = *GestureManager::Instance;
  gestures.PrimaryControllerGestureHandler()->GripStateChanged.Add(this,
                                                                   [this](bool isDown) { pointerGripDown_ = isDown; });
  gestures.SecondaryControllerGestureHandler()->GripStateChanged.Add(this,
                                                                     [this](bool isDown) { menuGripDown_ = isDown; });
}

void TransformScaler::SetScalingModeOn(ScalingMode mode, engine::SceneObject* transformToScale,
                                       std::function<void()> onScaleEnd) {
  if (mode == ScalingMode::Off) return SetScalingModeOff();
  // The same object keeps its running gesture, so a change from Locked to ScaleX midway brings Y
  // and Z back to initialScale.
  if (std::exchange(transformToScale_, transformToScale) != transformToScale) gesture_.reset();
  mode_ = mode;
  onScaleEnd_ = std::move(onScaleEnd);
  for (const ControllerHandedness hand : {ControllerHandedness::Left, ControllerHandedness::Right})
    hints_.ShowHint(hand, ControllerTooltipType::Grip, transformScaleTooltipMessage_);
}

void TransformScaler::SetScalingModeOff() {
  hints_.End();
  mode_ = ScalingMode::Off;
  gesture_.reset();
  onScaleEnd_ = nullptr;
}

void TransformScaler::OnUpdate() {
  if (!ScalingModeOn() || !transformToScale_) return;
  if (pointerGripDown_ && menuGripDown_) return ScaleModel();
  // Emptying gesture_ makes the callback run once per gesture, not in each frame without grips.
  if (!std::exchange(gesture_, std::nullopt)) return;
  // Calls a copy, because SetScalingModeOff clears onScaleEnd_ and would destroy the function
  // while it runs.
  if (const std::function<void()> onScaleEnd = onScaleEnd_) onScaleEnd();  // which may switch scaling off
}

void TransformScaler::ScaleModel() {
  if (!gesture_) gesture_ = {transformToScale_->LocalScale(), DistanceOfHands()};
  // A distance of 0.4 at the start and 0.6 now gives 1.5; in ScaleY, index 1, a scale of (2, 2, 2)
  // becomes (2, 3, 2).
  const float ratio = DistanceOfHands() / gesture_->initialDistance;
  engine::Vec3 scale = gesture_->initialScale;
  if (mode_ == ScalingMode::Locked)
    scale *= ratio;
  else
    scale[static_cast<int>(mode_) - static_cast<int>(ScalingMode::ScaleX)] *= ratio;
  transformToScale_->SetLocalScale(scale);
}

}  // namespace brindlow
