/*
 * Sets up one library annotation, from a record or as a new one, and then loads and stores its
 * pose, visibility, label and animation step by step. Both ways of setting up run Initialise
 * first, because the record calls and the pose need the object type and active transform that it
 * sets. Label text and animation type are kept in the guide's data, while flags here remember
 * whether the label is shown and the shape is held.
 */
#include "guides/objects/GuideShape.h"

#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/render/Animator.h"
#include "guides/model/GuideDataManager.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/LabelManager.h"
#include "guides/objects/ShapesManager.h"
#include "guides/objects/SymbolShape.h"
#include "layoutmodel/components/ComponentInstance.h"

namespace brindlow {

using engine::Vec3;

FIELDS(GuideShape, BASE(GuidesObject), FIELD(shapeType_), FIELD(animator_))
COMPONENT(SymbolShape, BASE(GuideShape))

void GuideShape::InitialiseFromData(const std::string& name, int shapeInstanceIndex) {
  Initialise(name);
  DataManager().PairWithData(*this, 0, shapeInstanceIndex);
  if (CanBeAnimated()) currentAnimation_ = DataManager().GetShapeAnimationType(*this);
  StartMonitoringSteps();
  // Stays hidden until LoadAStep applies the state that is stored for a step.
  SetActiveState(false);
}

void GuideShape::InitialiseAsNew(const std::string& name, const Shape& shape) {
  Initialise(name);
  DataManager().CreateNewShapeData(*this, shape);
  PlaceInFrontOfUser(1, 0.1f);
  StartMonitoringSteps();
  SetActiveState(true);
}

void GuideShape::Initialise(const std::string& name) {
  InitialiseAs(GuideObjectType::Shape, *Owner().FindChild("ActiveTransform"));
  name_ = name;
  Owner().SetName(name);
  activeTransform_->SetName(name);  // the pointer's tooltip shows it
  if (const Shape* entry = ShapesManager::Instance->FindShape(name)) thumbnail_ = entry->Sprite;
  const engine::Bounds bounds = Bounds();
  compInstance_ = ComponentInstance::EnsureComponentInstance(*activeTransform_, Owner());
  // FollowMode builds the backstop from this instance's box, so the instance has to exist before
  // the first step loads.
  compInstance_->SetBoundingBox(bounds);
  GuideObjectEvents::OnShapeGrabStateChanged.Add(this, &GuideShape::GrabStateChanged);
}

// Steps -----------------------------------------------------------------------------------------------

void GuideShape::SetActiveState(bool active) {
  isCurrentlyActive_ = active;
  activeTransform_->SetActive(active);
  SetLabelActiveState(active && HasLabel(), {});
}

void GuideShape::LoadAStep(engine::Guid stepId) {
  LoadPose(stepId);
  LoadScale(stepId);
  SetActiveState(DataManager().GetActiveState(*this, stepId));
  FollowMode();
  RestartAnimation();
}

void GuideShape::UnloadAStep(engine::Guid stepId) {
  SaveData(stepId);
  SetLabelActiveState(false, {});
}

// A trainee's ray goes on to what it surrounds or points at. Panels still come before it.
void GuideShape::FollowMode() {
  // The mode is read on each step load, so a change of mode reaches the rays when the next step
  // loads. Inactive colliders are included, since the shape may be hidden on this step.
  const bool isMet = IsAuthorMode();
  for (auto* collider : activeTransform_->GetAllBelow<engine::Collider>(engine::Reach::InactiveToo))
    collider->SetEnabled(isMet);
  backstop_.reset();
  if (!isMet)
    backstop_.emplace(*activeTransform_, engine::Bounds::Around(compInstance_->BoxCentre(), compInstance_->Bounds()));
}

// Its label -------------------------------------------------------------------------------------------

void GuideShape::OnEnable() {
  // OnDisable leaves isCurrentlyActive_ as it was, so the label comes back when the object is
  // enabled again.
  if (isCurrentlyActive_ && HasLabel()) SetLabelActiveState(true, {});
}

void GuideShape::OnDisable() {
  SetLabelActiveState(false, {});
}

bool GuideShape::HasLabel() {
  return DataManager().ShapeHasLabel(*this);
}

std::string GuideShape::Label() {
  return DataManager().GetShapeLabel(*this);
}

void GuideShape::SetLabelText(const std::string& text) {
  DataManager().SetShapeLabel(*this, text);
}

void GuideShape::SetLabelActiveState(bool active, const std::string& text) {
  if (active && !text.empty()) SetLabelText(text);
  // The flag is updated even without a label manager. With one, only the first of several hides
  // asks for the label's removal, as when UnloadAStep is followed by OnDisable.
  const bool wasShown = std::exchange(isLabelShown_, active);
  if (!LabelManager::Instance) return;
  if (active)
    LabelManager::Instance->AddShapeLabel(this);
  else if (wasShown)
    LabelManager::Instance->DestroyShapeLabel(this);
}

// Its animation ---------------------------------------------------------------------------------------

void GuideShape::SetAnimation(ShapeAnimationType animation) {
  if (!CanBeAnimated()) return;
  currentAnimation_ = animation;
  DataManager().SetShapeAnimationType(*this, animation);
  RestartAnimation();
}

void GuideShape::RestartAnimation() {
  if (!CanBeAnimated() || !animator_) return;
  // An animation may have been stopped halfway, so its object goes back to the neutral pose before
  // the next run. The stored pose is on the active transform and isn't touched.
  animator_->Owner().SetLocalPose(Vec3(0), engine::kNoRotation);
  animator_->Owner().SetLocalScale(Vec3(1));
  // A held shape keeps still; its release comes back here and starts the animation again.
  const bool runs = currentAnimation_ != ShapeAnimationType::None && !isGrabbed_;
  animator_->SetEnabled(runs);
  // The trigger's name is built from the enumerator's text, so renaming an enumerator means
  // renaming the animator's trigger too.
  if (runs) animator_->SetTrigger(fmt::format("Start{}", engine::EnumText(currentAnimation_)));
}

void GuideShape::GrabStateChanged(bool isGrabbed, GuideShape* shape) {
  // Events for other shapes are ignored. A release without a shape counts for one that is held:
  // with isGrabbed_ true, (false, null) passes and (true, null) doesn't.
  if (shape != this && (shape || isGrabbed || !isGrabbed_)) return;
  isGrabbed_ = isGrabbed;
  if (!isGrabbed)
    RestartAnimation();
  else if (CanBeAnimated() && animator_)
    animator_->SetEnabled(false);
}

}  // namespace brindlow
