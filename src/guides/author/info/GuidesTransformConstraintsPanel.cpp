/*
 * Wraps the shared constraints controls so that they work on a GuidesObject and save each change
 * in the guide. The overrides pass their base call as a Change to one of the handlers, which end a
 * running manipulation, renew the reference pose, make the change and save it. Buttons then resume
 * the manipulation and sliders do not, while movement locks first pass a check for a ghost.
 * displayedObject_ is kept beside the base's own active object, so both have to be set together.
 */
#include "guides/author/info/GuidesTransformConstraintsPanel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/objects/GhostParent.h"
#include "guides/objects/GuidesObject.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/constraints/IConstrainable.h"
#include "layoutmodel/constraints/TransformConstraints.h"
#include "ui/feedback/AudioFeedbackManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesTransformConstraintsPanel, BASE(TransformConstraintsPanel))

using Base = TransformConstraintsPanel;

namespace {

// A lock or limit is to hold the object where it stands, not where its model was loaded.
void ReferToPresentPose(const ComponentInstance& object) {
  TransformConstraints& constraints = *object.Constraints();
  // Limits that exist keep the rotation they refer to. Say the first limit is set at 40 degrees:
  // 40 becomes the reference. If the object is then turned to 55 and the other limit is set, the
  // reference stays 40, though the position is still renewed.
  const Quat rotation = constraints.HasRotationalLimits() ? constraints.OriginalRotation() : object.Owner().Rotation();
  constraints.SetOriginalPose({object.Owner().Position(), rotation});
}

}  // namespace

void GuidesTransformConstraintsPanel::UpdateActiveConstrainableObject(GuidesObject* object) {
  // Null goes on and clears both the object and the base. Only an object without a component
  // instance is ignored.
  if (object && !object->CompInstance()) return;
  displayedObject_ = object;
  Base::UpdateActiveConstrainableObject(object ? object->CompInstance() : nullptr);
}

void GuidesTransformConstraintsPanel::UpdateActiveConstrainableObject(IConstrainable* constrainable) {
  const auto* instance = dynamic_cast<ComponentInstance*>(constrainable);
  // Passing the object to the other overload keeps displayedObject_ in step with the base. Null or
  // a foreign constrainable ends in the warning and changes nothing.
  if (auto* object = instance ? instance->Owner().Get<GuidesObject>() : nullptr)
    UpdateActiveConstrainableObject(object);
  else
    Log::Warning("In Guides, the active constrainable should be a GuidesObject.");
}

void GuidesTransformConstraintsPanel::SetPanelActiveState(bool active) {
  Owner().SetActive(active);
  // Calls the base directly, as the override above would log a warning if no object were active.
  if (active) Base::UpdateActiveConstrainableObject(activeObject_);
}

void GuidesTransformConstraintsPanel::HandleMovementLock(Axis axis, bool isOn, const Change& change) {
  const auto* part = dynamic_cast<GhostParent*>(displayedObject_.Get());
  // With no displayed object the cast gives null, and the handlers below then do nothing.
  if (!part || !part->HasGhost()) return HandleButtonPress(change);
  if (isOn) AudioFeedbackManager::Instance()->Fail(Camera::Main()->Owner().Position());
  // The toggle goes back to off whichever way it was pressed, and the change is neither made nor
  // saved. The sound is played only for an attempt to lock.
  ControlsOf(axis).lockManipulation->SetOnQuietly(false);
}

void GuidesTransformConstraintsPanel::HandleButtonPress(const Change& change) {
  // Has to be read first, because HandleSliderInput ends the manipulation.
  const bool wasManipulating = GuidesManipulationHandler::IsManipulating();
  HandleSliderInput(change);
  if (wasManipulating && displayedObject_) GuidesManipulationHandler::ManipulateObject(*displayedObject_);
}

void GuidesTransformConstraintsPanel::HandleSliderInput(const Change& change) {
  if (!displayedObject_) return;
  if (GuidesManipulationHandler::IsManipulating()) GuidesManipulationHandler::EndManipulation();
  // The order matters: the manipulation ends before the pose is read, the pose is set before the
  // change, and saving comes last so that it stores both.
  ReferToPresentPose(*displayedObject_->CompInstance());
  change();
  GuidesManager::Instance->DataManager().SaveConstraints(*displayedObject_);
}

// The controls ----------------------------------------------------------------------------------------

void GuidesTransformConstraintsPanel::OnLockManipulationInXToggled(bool isOn) {
  // The explicit Base:: is needed, since a plain call would reach this override again without end.
  // Capturing by reference is fine because the change runs before the handler returns.
  HandleMovementLock(Axis::X, isOn, [&] { Base::OnLockManipulationInXToggled(isOn); });
}

void GuidesTransformConstraintsPanel::OnLockManipulationInYToggled(bool isOn) {
  HandleMovementLock(Axis::Y, isOn, [&] { Base::OnLockManipulationInYToggled(isOn); });
}

void GuidesTransformConstraintsPanel::OnLockManipulationInZToggled(bool isOn) {
  HandleMovementLock(Axis::Z, isOn, [&] { Base::OnLockManipulationInZToggled(isOn); });
}

void GuidesTransformConstraintsPanel::OnLockRotationInXToggled(bool isOn) {
  // Rotation locks skip the ghost check, which concerns movement only.
  HandleButtonPress([&] { Base::OnLockRotationInXToggled(isOn); });
}

void GuidesTransformConstraintsPanel::OnLockRotationInYToggled(bool isOn) {
  HandleButtonPress([&] { Base::OnLockRotationInYToggled(isOn); });
}

void GuidesTransformConstraintsPanel::OnLockRotationInZToggled(bool isOn) {
  HandleButtonPress([&] { Base::OnLockRotationInZToggled(isOn); });
}

void GuidesTransformConstraintsPanel::OnRefreshXLimitsPressed() {
  HandleButtonPress([&] { Base::OnRefreshXLimitsPressed(); });
}

void GuidesTransformConstraintsPanel::OnRefreshYLimitsPressed() {
  HandleButtonPress([&] { Base::OnRefreshYLimitsPressed(); });
}

void GuidesTransformConstraintsPanel::OnRefreshZLimitsPressed() {
  HandleButtonPress([&] { Base::OnRefreshZLimitsPressed(); });
}

void GuidesTransformConstraintsPanel::OnRotationLimitXMinSet(float value) {
  HandleSliderInput([&] { Base::OnRotationLimitXMinSet(value); });
}

void GuidesTransformConstraintsPanel::OnRotationLimitXMaxSet(float value) {
  HandleSliderInput([&] { Base::OnRotationLimitXMaxSet(value); });
}

void GuidesTransformConstraintsPanel::OnRotationLimitYMinSet(float value) {
  HandleSliderInput([&] { Base::OnRotationLimitYMinSet(value); });
}

void GuidesTransformConstraintsPanel::OnRotationLimitYMaxSet(float value) {
  HandleSliderInput([&] { Base::OnRotationLimitYMaxSet(value); });
}

void GuidesTransformConstraintsPanel::OnRotationLimitZMinSet(float value) {
  HandleSliderInput([&] { Base::OnRotationLimitZMinSet(value); });
}

void GuidesTransformConstraintsPanel::OnRotationLimitZMaxSet(float value) {
  HandleSliderInput([&] { Base::OnRotationLimitZMaxSet(value); });
}

}  // namespace brindlow
