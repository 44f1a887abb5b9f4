/*
 * Gives a placed model or a split-off part its id, its starting pose and its path, and ties it to
 * the registry, its scenery and its alternatives. AddTo and EnsureComponentInstance attach an
 * instance and take its start at once. The id follows separately, from SetReferences or
 * AssignInstanceId, which also register the instance. The original parent recorded at the start is
 * what later finds the scenery and builds the path while the object hangs under a hand, so it has
 * to be taken before the object is moved elsewhere.
 */
#include "layoutmodel/components/ComponentInstance.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/render/Renderable.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/Hierarchy.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/LayoutActions.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/swap/AlternativeComponentModel.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "layoutmodel/undo/UndoManager.h"
#include "model/builder/NodeBounds.h"
#include "model/tree/CADAssembly.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "ui/ghosts/GhostVisuals.h"

namespace brindlow {

using engine::Log;
using engine::Reach;
using engine::SceneObject;

namespace {

// For a mesh that is handled apart from its node. `scale` is that of the model's root.
void AddViewModel(SceneObject& mesh, const MeshNodeViewModel* parent, float scale) {
  auto* viewModel = mesh.Add<MeshNodeViewModel>();
  if (parent) {
    viewModel->SetInstanceName(parent->InstanceName());
    viewModel->SetAssembly(parent->Assembly());
  }
  const auto* renderer = mesh.Get<engine::Renderable>();
  // Without a renderer or with an empty box there is nothing to measure, and the view model gets
  // no bounds.
  if (!renderer || renderer->LocalBounds().IsEmpty()) return;
  const engine::Bounds own = renderer->LocalBounds();
  // Only rendererBounds is scaled: with a root scale of 0.001, a mesh box from 0 to 1000 gives 0
  // to 1 there, while meshBounds and centre stay in mesh units.
  viewModel->SetBounds(
      {.meshBounds = own, .rendererBounds = {own.min * scale, own.max * scale}, .centre = own.Centre()});
}

bool IsInGuideAssembly(const SceneObject& node) {
  for (const SceneObject* object = &node; object; object = object->Parent())
    if (object->Tag() == ComponentInstance::kGuideAssemblyTag) return true;
  return false;
}

}  // namespace

ComponentInstance* ComponentInstance::AddTo(SceneObject& object) {
  auto* instance = object.Add<ComponentInstance>();
  // An inactive object may not have woken yet, so the start is taken here. If OnWake has already
  // done it or does it later, the second call has no effect.
  instance->TakeStart();
  return instance;
}

ComponentInstance* ComponentInstance::EnsureComponentInstance(SceneObject& meshNode, SceneObject& root) {
  if (auto* existing = meshNode.Get<ComponentInstance>()) return existing;

  auto* viewModel = meshNode.Get<MeshNodeViewModel>();
  if (!viewModel) {
    const SceneObject* parent = meshNode.Parent();
    MeshNodeViewModel* above = parent ? parent->Get<MeshNodeViewModel>() : nullptr;
    // An only child stands for its whole node, so it takes over the node's view model, and the box
    // below is fitted as for a node.
    if (above && parent->ChildCount() == 1) {
      meshNode.Add<MeshNodeViewModel>()->Clone(*above, root.LocalScale().x);
      viewModel = above;
    } else {
      // `viewModel` stays null here, which makes the box below follow the mesh's own axes.
      AddViewModel(meshNode, above, root.LocalScale().x);
    }
  }

  ComponentInstance* instance = AddTo(meshNode);
  instance->RootTransform = &root;
  if (viewModel && viewModel->BoundsRecalculated()) {
    // The node is measured first because the instance's bounds build on that measurement.
    viewModel->RecalculateBounds();
    instance->RecalculateBounds();
  } else {
    // A node's box lines up with the model's axes, a single mesh's with its own.
    instance->FitBoxToRenderers(viewModel ? glm::inverse(meshNode.Rotation()) * root.Rotation() : engine::kNoRotation,
                                kBoxMargin);
  }
  if (ExperienceState::Instance().IsGuideRunning() && instance->Scenery() && !IsInGuideAssembly(meshNode)) {
    instance->SetGuidesLayoutModel(true);
    instance->SetGuidesLock(true);
  }
  return instance;
}

void ComponentInstance::TakeStart() {
  // The constraints double as the sign that the start was taken. A second run would replace the
  // starting pose with the present one.
  if (constraints_) return;
  constraints_ = std::make_shared<TransformConstraints>(Owner());
  OriginalParentTransform = Owner().Parent();
  originalPosition_ = Owner().LocalPosition();
  originalRotation_ = layoutStartingRotation_ = Owner().LocalRotation();
  BuildBounds(false);
}

// The object stops its routines right after this, so what they do is ended here.
void ComponentInstance::OnDisable() {
  // Jumps to the target; otherwise a component disabled halfway through a move would stay there.
  EndTransformAnimation();
  isTracking_ = false;
  StopGhosts();
}

void ComponentInstance::OnDestroy() {
  // The box and the ghost are scene objects of their own, so they are destroyed explicitly along
  // with the component.
  if (box_) engine::World::Get().Destroy(box_);
  if (ghostVisuals_) engine::World::Get().Destroy(&ghostVisuals_->Owner());
}

void ComponentInstance::SetReferences(int instanceId, engine::Guid modelId,
                                      std::shared_ptr<brindlow::CADFile> cadFile) {
  // The first id wins. A later call changes neither the id nor the model or the CAD file.
  if (instanceId_ != kNoId) return;
  cadFile_ = std::move(cadFile);
  instanceId_ = instanceId;
  modelId_ = modelId;
  if (BaseComponentManager::Instance) BaseComponentManager::Instance->AddComponent(instanceId, *this);
}

void ComponentInstance::AssignInstanceId(std::optional<int> instanceId) {
  Log::Info("In AssignInstanceId for gameobject {}, InstanceId currently {}", Owner().Name(), instanceId_);
  if (instanceId_ >= 0 || alternativeModel_) {  // alternatives have negative ids
    Log::Info("Component Instance {} has not networked an ID as ID currently = {}", Owner().Name(), instanceId_);
    return;
  }
  BaseComponentManager* registry = BaseComponentManager::Instance;
  // Without a registry no id is given, and a later call can still assign one.
  if (!registry) return;
  // A given id is kept and registered by the next line; otherwise the registry picks one.
  instanceId_ = instanceId ? *instanceId : registry->AssignComponentInstance(*this);
  if (instanceId) registry->AddComponent(*instanceId, *this);
  Log::Info("Component Instance {} assigned id={}", Owner().Name(), instanceId_);

  if (const SceneryAssembly* scenery = Scenery()) registry->AddDisassembledScenery(scenery->InstanceId(), *this);
  // Links the path to this object for undo, which refers to parts by path.
  UndoManager::Instance().SetTransform(FullPath(), &Owner());
  // Comes last because the message carries the id assigned above.
  AnnounceSplit();
}

void ComponentInstance::AnnounceSplit() const {
  ILayoutActionListener* listener = ApplicationManager::Instance().LayoutActionListener();
  if (!listener) return;
  if (const SceneryAssembly* scenery = Scenery())
    return listener->SceneryComponentAdd(scenery->InstanceId(), instanceId_, FullPath());
  // Each instance found on the way up overwrites the last, so the topmost remains: for ids 7, 5
  // and 3 from the part upwards, 3 is sent. If the topmost has no id, nothing is sent.
  int uppermost = kNoId;
  for (const SceneObject* object = &Owner(); object; object = object->Parent())
    if (const auto* instance = object->Get<ComponentInstance>()) uppermost = instance->InstanceId();
  if (uppermost != kNoId) listener->SubComponentAdd(uppermost, instanceId_, FullPath());
}

MeshNodeViewModel* ComponentInstance::MeshNodeVM() const {
  if (!nodeVM_) nodeVM_ = Owner().GetBelow<MeshNodeViewModel>(Reach::InactiveToo);
  return nodeVM_;
}

LayoutComponent* ComponentInstance::LinkedLayoutData() const {
  return BaseComponentManager::Instance ? BaseComponentManager::Instance->GetLayoutData(Owner()).get() : nullptr;
}

SceneryAssembly* ComponentInstance::Scenery() const {
  if (SceneryAssembly* scenery = SceneryAssembly::Around(Owner())) return scenery;
  // While the part is held, its current parents may lie outside the scenery, but its original
  // parent still leads there.
  return OriginalParentTransform ? SceneryAssembly::Around(*OriginalParentTransform) : nullptr;
}

const std::string& ComponentInstance::FullPath() const {
  // The cached path does not follow later changes of name or parent, so it stays a stable key for
  // undo and session messages.
  if (!fullPath_.empty()) return fullPath_;
  const SceneObject* top = BaseComponentManager::Instance ? &BaseComponentManager::Instance->Owner() : nullptr;
  if (ExperienceState::Instance().IsGuideRunning() && LayoutState::Instance().GuidePathRoot)
    top = LayoutState::Instance().GuidePathRoot;

  fullPath_ = Owner().Name();
  // Start at the original parent: the object may currently be a child of a hand or of the manipulation box.
  const SceneObject* above = OriginalParentTransform ? OriginalParentTransform.Get() : Owner().Parent();
  // Builds the path from the end: for Bolt below Frame below the instance Press, it grows from
  // "Bolt" to "Frame|Bolt" to "Press|Frame|Bolt".
  for (; above && above != top; above = above->Parent()) {
    const auto* instance = above->Get<ComponentInstance>();
    fullPath_.insert(0, (instance ? instance->FullPath() : above->Name()) + Hierarchy::kPathSeparator);
    // That instance's path already holds the names above it; going on would add them twice.
    if (instance) break;
  }
  return fullPath_;
}

void ComponentInstance::SetTransformConstraints(std::shared_ptr<TransformConstraints> constraints) {
  if (constraints) constraints_ = std::move(constraints);
}

void ComponentInstance::SetGuidesLock(bool isLocked) {
  // The flag is set even when there is no record to change, as for a part.
  guidesLockOn_ = isLocked;
  if (LayoutComponent* record = LinkedLayoutData())
    record->Type = isLocked ? LayoutComponent::ComponentType::Locked : LayoutComponent::ComponentType::Movable;
}

void ComponentInstance::SetOriginalComponentModelReference(brindlow::OriginalComponentModel* model) {
  originalModel_ = model;
}

void ComponentInstance::SetAlternativeComponentModelReference(brindlow::AlternativeComponentModel* model) {
  alternativeModel_ = model;
}

ComponentInstance& ComponentInstance::Original() {
  const brindlow::OriginalComponentModel* model =
      alternativeModel_ ? alternativeModel_->OriginalComponentModel() : nullptr;
  // Falls back to this instance if any link to the original is missing, so callers always get a
  // valid reference.
  return model && model->ComponentInstance() ? *model->ComponentInstance() : *this;
}

bool ComponentInstance::HasActiveGrabs() const {
  // With null as the requester no hand is excluded, so any grab counts.
  return GetOtherActiveGrabBehaviour(nullptr) != nullptr;
}

GrabBehaviour* ComponentInstance::GetOtherActiveGrabBehaviour(const GrabBehaviour* requester) const {
  // Empty references are skipped. The first match in list order is returned, which is the primary
  // hand unless that is the requester.
  for (GrabBehaviour* grab : ActiveGrabBehaviours)
    if (grab && grab != requester) return grab;
  return nullptr;
}

}  // namespace brindlow
