/*
 * Provides what all kinds of guide objects build on: the active transform, bounds, poses per step,
 * changes across several steps, deletion and casts to the kinds. InitialiseAs has to run first,
 * since poses, placing and outlines work on the transform that it sets. Poses aren't kept here;
 * each load or save goes to the guide's data with a step id. Registration with the step tracker
 * and the record are guarded by flags, so that repeated calls do nothing.
 */
#include "guides/objects/GuidesObject.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AnimatedModel.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/GuidesComponent.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/GuideShape.h"
#include "guides/objects/GuidesMediaItem.h"
#include "guides/objects/PointCloudObject.h"
#include "guides/objects/ToolActivator.h"
#include "inspection/hiding/HideShowManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

using engine::Guid;
using engine::SceneObject;

FIELDS(GuidesObject)

namespace {

// Shows again what the user has hidden of an object with the product structure's eye.
void EndLookInside(SceneObject& object) {
  // Goes down only as far as the first part with an assembly node on each branch and hands that
  // part to the manager, without walking on below it.
  auto* part = object.Get<MeshNodeViewModel>();
  if (part && part->AssemblyNode()) return HideShowManager::Instance->Show(object, true);
  for (SceneObject* child : object.Children()) EndLookInside(*child);
}

}  // namespace

GuideDataManager& GuidesObject::DataManager() {
  return GuidesManager::Instance->DataManager();
}

bool GuidesObject::IsAuthorMode() {
  return GuidesManager::Instance->IsAuthorMode();
}

Guid GuidesObject::CurrentStep() {
  return StepTracker::Instance->CurrentStep();
}

void GuidesObject::InitialiseAs(GuideObjectType type, SceneObject& activeTransform) {
  objectType_ = type;
  SetActiveTransform(&activeTransform);
  // Taken before any step pose is loaded, as the orientation that RestoreOrientation returns to.
  originalRotation_ = activeTransform.Rotation();
}

void GuidesObject::OnDestroy() {
  // Needed for an object that is destroyed without Delete. After Delete the flag is already false
  // and this does nothing.
  StopMonitoringSteps();
  if (outline_) ActiveOutlineEffects::Remove(this, false);
}

void GuidesObject::SetName(const std::string& name) {
  DataManager().SetName(*this, name);
  name_ = name;
}

// What is drawn ---------------------------------------------------------------------------------------

OutlineExt* GuidesObject::Outline() {
  // The outline is made at the first request and kept. Other kinds get null, as does an object
  // without an active transform, so callers have to check.
  const bool hasOutline = IsComponent() || IsShape() || IsToolActivator() || IsAnimatedModel();
  if (!outline_ && hasOutline && activeTransform_) outline_ = OutlineExt::AddSwitchedOff(*activeTransform_);
  return outline_;
}

engine::Bounds GuidesObject::Bounds() const {
  // Ghost parents are measured from their active transform, which need not be the owner. The other
  // kinds are measured from the owner down.
  if (IsGhostParent()) return TransformExtensions::RendererBounds(activeTransform_);
  engine::Bounds bounds;
  for (const auto* renderer : Owner().GetAllBelow<engine::MeshRenderer>()) bounds.Grow(renderer->WorldBounds());
  // Without any renderer the result is a box of size zero at the origin, so callers can use its
  // centre and size without a test.
  return bounds.IsEmpty() ? engine::Bounds{engine::Vec3(0), engine::Vec3(0)} : bounds;
}

void GuidesObject::GetMaxTreeLevel(const SceneObject& top) {
  const auto nodes = Owner().GetAllBelow<MeshNodeViewModel>(engine::Reach::InactiveToo);
  meshNodes_.assign(nodes.begin(), nodes.end());
  // Starts at 0, which is also the result for a model without mesh nodes. Levels 1, 3 and 2 give
  // 3.
  maxTreeLevel_ = 0;
  for (MeshNodeViewModel* node : nodes) maxTreeLevel_ = std::max(maxTreeLevel_, node->GetLevel(top));
}

float GuidesObject::ViewingDistance(const engine::Bounds& bounds) {
  // Grows with the box's diagonal so that large models start further away. A size of (1, 2, 2) has
  // a diagonal of 3 and gives 3 / 1.5 + 0.5 = 2.5; an empty box gives 0.5.
  return (bounds.IsEmpty() ? 0 : glm::length(bounds.Size())) / 1.5f + 0.5f;
}

void GuidesObject::PlaceInFrontOfUser(float distance, float belowEyes) {
  const SceneObject& head = engine::Camera::Main()->Owner();
  // Follows the head's own axes, so a user who looks down gets the object lower. Only the position
  // is set; the rotation stays as it is.
  activeTransform_->SetPosition(head.Position() + distance * head.Forward() - belowEyes * head.Up());
}

// Steps -----------------------------------------------------------------------------------------------

void GuidesObject::StartMonitoringSteps() {
  // The flag changes together with the call, so an object registers just once however often it is
  // asked to.
  if (!std::exchange(isMonitoringSteps_, true)) StepTracker::Instance->StartMonitoring(this);
}

void GuidesObject::StopMonitoringSteps() {
  // The tracker may already be gone when objects are destroyed, hence the test. The flag is
  // cleared even then.
  if (std::exchange(isMonitoringSteps_, false) && StepTracker::Instance) StepTracker::Instance->StopMonitoring(this);
}

void GuidesObject::LoadPose(Guid stepId) {
  activeTransform_->SetPosition(DataManager().GetPosition(*this, stepId));
  activeTransform_->SetAngles(DataManager().GetRotation(*this, stepId));
}

void GuidesObject::LoadScale(Guid stepId) {
  const engine::Vec3 scale = DataManager().GetScale(*this, stepId);
  // A stored scale of zero counts as none and becomes 1, since the object would otherwise shrink
  // to nothing. A stored (2, 2, 2) is used as it is.
  activeTransform_->SetLocalScale(engine::AreEqual(scale, engine::Vec3(0)) ? engine::Vec3(1) : scale);
}

void GuidesObject::SavePose(Guid stepId) {
  // Outside author mode nothing is written, so what a trainee moves doesn't change the guide. The
  // scale isn't passed on here.
  if (IsAuthorMode())
    DataManager().SaveGuideObjectDataOnStep(*this, stepId, activeTransform_->Position(), activeTransform_->Angles());
}

// Authoring -------------------------------------------------------------------------------------------

void GuidesObject::SetVisibilityStateOnStep(bool isVisible, Guid stepId) {
  DataManager().SetVisibilityStateOnStep(*this, isVisible, stepId);
  // For another step the record is all that changes. The object in the scene follows only when the
  // step is the one being shown.
  if (stepId != CurrentStep()) return;
  // What the user has hidden comes back first, so that the new state applies to the object as a
  // whole.
  if (HideShowManager::Instance && HideShowManager::Instance->CanShow()) EndLookInside(*activeTransform_);
  SetActiveState(isVisible);
}

void GuidesObject::CopyCurrentPositionToGivenStep(Guid stepId, bool includeVisibility) {
  DataManager().CopyCurrentPositionToGivenStep(*this, stepId, includeVisibility);
}

void GuidesObject::CopyToPreviousSteps() {
  // The visibility goes along with the position, so an object that is shown now will be shown on
  // those steps too.
  for (const Guid step : StepTracker::Instance->PreviousSteps()) CopyCurrentPositionToGivenStep(step, true);
}

void GuidesObject::CopyToFutureSteps() {
  for (const Guid step : StepTracker::Instance->FutureSteps()) CopyCurrentPositionToGivenStep(step, true);
}

void GuidesObject::HideInPreviousSteps() {
  for (const Guid step : StepTracker::Instance->PreviousSteps()) SetVisibilityStateOnStep(false, step);
}

void GuidesObject::HideInFutureSteps() {
  for (const Guid step : StepTracker::Instance->FutureSteps()) SetVisibilityStateOnStep(false, step);
}

void GuidesObject::RestoreOrientation() {
  ComponentInstance* const moved[] = {compInstance_};
  // Made before the turn and committed after it, so that the recorder spans the whole change.
  MoveRecorder recorder(moved);
  activeTransform_->SetRotation(originalRotation_);
  recorder.Commit();
}

void GuidesObject::RemoveFromData() {
  // Monitoring ends first, so that no step is loaded or saved for an object whose record is gone.
  StopMonitoringSteps();
  hasRecord_ = false;
  DataManager().RemoveFromData(*this);
}

void GuidesObject::Delete() {
  // A second call, or one after RemoveFromData, ends here.
  if (!hasRecord_) return;
  // The order matters: listeners and the models manager let go while the record and the object
  // still exist, then the record goes, and the scene object last.
  GuideObjectEvents::Deleting(*this);
  GuideModelsManager::Instance->ObjectDeleted(*this);
  RemoveFromData();
  Owner().World().Destroy(&Owner());
}

// Kinds -----------------------------------------------------------------------------------------------

template <class T>
T* GuidesObject::As(bool isThatKind, const char* complaint) {
  // The cast itself checks nothing and relies on the kind test that is passed in. On the wrong
  // kind, such as AsShape on a ghost, an error with the object's name is logged and the result is
  // null, so ask for the kind first when it is uncertain.
  if (isThatKind) return static_cast<T*>(this);
  engine::Log::Error("{} {}", name_, complaint);
  return nullptr;
}

bool GuidesObject::IsAssembly() const {
  return IsType<GuideAssembly>();
}

GuidesComponent* GuidesObject::AsComponent() {
  // The cast needs the complete class, so a new kind needs its header included above as well as a
  // method here.
  return As<GuidesComponent>(IsComponent(), "is not a component!");
}

GuideAssembly* GuidesObject::AsAssembly() {
  return As<GuideAssembly>(IsAssembly(), "is not an assembly!");
}

GuideAssemblyNode* GuidesObject::AsAssemblyNode() {
  return As<GuideAssemblyNode>(IsAssemblyNode(), "is not an assembly node!");
}

AssemblyNodeGroup* GuidesObject::AsGroup() {
  return As<AssemblyNodeGroup>(IsGroup(), "is not a group!");
}

GhostParent* GuidesObject::AsGhostParent() {
  return As<GhostParent>(IsGhostParent(), "is not a ghostParent!");
}

GuidesGhost* GuidesObject::AsGhost() {
  return As<GuidesGhost>(IsGhost(), "is not a ghost!");
}

GuideShape* GuidesObject::AsShape() {
  return As<GuideShape>(IsShape(), "is not a shape!");
}

ToolActivator* GuidesObject::AsToolActivator() {
  return As<ToolActivator>(IsToolActivator(), "is not a tool activator!");
}

GuidesMediaItem* GuidesObject::AsMedia() {
  return As<GuidesMediaItem>(IsMedia(), "is not media!");
}

AnimatedModel* GuidesObject::AsAnimatedModel() {
  return As<AnimatedModel>(IsAnimatedModel(), "is not an animated model!");
}

PointCloudObject* GuidesObject::AsPointCloud() {
  return As<PointCloudObject>(IsPointCloud(), "is not a point cloud!");
}

}  // namespace brindlow
