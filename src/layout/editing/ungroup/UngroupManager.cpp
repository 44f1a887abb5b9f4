/*
 * Runs the ungroup mode and keeps track of the sceneries that have nodes to ungroup. For a scenery
 * whose file has such an experience, the package is read and an UngroupBehaviour added, which
 * registers itself here. While the mode is on, a routine follows the pointer and the trigger
 * ungroups the node it found. Undo, redo and other users' actions address nodes by instance id and
 * name. The details of a removed scenery can be kept by its id and are loaded again when it
 * returns.
 */
#include "layout/editing/ungroup/UngroupManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layout/editing/menu/MenuRowLayoutManipulate.h"
#include "layout/editing/ungroup/UngroupBehaviour.h"
#include "layout/editing/ungroup/UngroupNode.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "shell/SessionState.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/Packages.h"
#include "web/PreferenceManager.h"

namespace brindlow {

using engine::Log;
using engine::SceneObject;

COMPONENT(UngroupManager, FIELD(boundingBoxMaterial_).Required(), FIELD(hoveredMaterial_).Required())

namespace {

// Adding and removing the handler must reach the same event, hence the reference.
ButtonEvent& Trigger() {
  return GestureManager::Instance->PrimaryControllerGestureHandler()->TriggerPressed;
}

}  // namespace

void UngroupManager::OnStart() {
  LayoutBehaviour::Instance->SetTool(InteractionMode::Ungroup, this);
}

// Sceneries with a package --------------------------------------------------------------------------------

engine::Task<> UngroupManager::LoadUngroupExperience(engine::Ref<SceneObject> scenery, std::shared_ptr<CADFile> file) {
  // A negative index, also used for a missing file, means there is nothing to ungroup.
  const int index = file ? file->GetUngroupIndexForCADFile() : -1;
  if (index < 0 || !PreferenceManager::Instance().EnableUngroupStructure()) co_return;
  // Taken before the wait, after which the scenery may no longer exist.
  const int sceneryId = scenery->Get<SceneryAssembly>()->InstanceId();
  // Undo waits for the details that come back with the scenery, but not for a package alone.
  const Processing processing = keptDetails_.contains(sceneryId) ? BeginDetail() : BeginProcessing();
  const auto reader = std::make_shared<LoadUngroupFile>();
  const PackageRequest request{.ModelId = file->Id,
                               .Experience = file->Experiences[index],
                               .Indicator = InteractionMenuLayoutManager::Instance->ProgressVM(),
                               .Message = "Processing Load Detail Experience..."};
  const PackageResult result = co_await LoadPackage(reader, request);
  // A scenery removed meanwhile and a cancelled load both end without a message.
  if (!scenery || result.WasCancelled) co_return;
  if (!result) co_return InteractionMenuLayoutManager::Instance->ShowError("Layout Ungroup", result.Error);
  auto* behaviour = scenery->Add<UngroupBehaviour>();
  // A successful read guarantees that the definition is present.
  behaviour->Initialise(*reader->UngroupDefinition, request.ModelId, request.Experience);
  // Needs the nodes and the model's id, which exist only after Initialise.
  LoadKeptDetails(sceneryId, *behaviour);
}

void UngroupManager::StartLoadingUngroupExperience(SceneObject& scenery, std::shared_ptr<CADFile> file) {
  StartRoutine(LoadUngroupExperience(&scenery, std::move(file)));
}

void UngroupManager::AddNewUngroupBehaviour(UngroupBehaviour& behaviour) {
  ungroupBehaviours_.emplace_back(&behaviour);
  // The mode's toggle is offered as long as at least one scenery can be ungrouped.
  if (MenuRowLayoutManipulate::Instance) MenuRowLayoutManipulate::Instance->SetUngroupModeToggleActiveState(true);
}

void UngroupManager::RemoveUngroupBehaviour(UngroupBehaviour& behaviour) {
  // References to behaviours that are already gone are swept out too; otherwise the list might
  // never become empty and the toggle would stay.
  std::erase_if(ungroupBehaviours_, [&](UngroupBehaviour* known) { return !known || known == &behaviour; });
  if (ungroupBehaviours_.empty() && MenuRowLayoutManipulate::Instance)
    MenuRowLayoutManipulate::Instance->SetUngroupModeToggleActiveState(false);
}

// The mode --------------------------------------------------------------------------------------------

void UngroupManager::EnableUngroup() {
  // Enabling twice must not add the trigger handler twice or start a second hover routine. The
  // event is sent even so.
  if (!IsUngroupModeOn()) {
    Trigger().Add(this, &UngroupManager::UngroupFocusedNode);
    hover_ = StartRoutine(MonitorHover());
  }
  UngroupModeChanged(true);
}

void UngroupManager::DisableUngroup() {
  if (IsUngroupModeOn()) {
    Trigger().Remove(this, &UngroupManager::UngroupFocusedNode);
    hover_.Stop();
    // Must come before the two references are cleared, as it needs both to switch the bounds off.
    ClearHover();
    focusedObject_ = nullptr;
    focusedUngroupNode_ = nullptr;
  }
  UngroupModeChanged(false);
}

engine::Routine UngroupManager::MonitorHover() {
  while (true) {
    co_await engine::NextFrame();
    SceneObject* hovered = GazeManager::Instance->PointerRay()->FocusedObject();
    // Going back to the wait here means that the work below is done only when the pointer moves to
    // another object.
    if (hovered == focusedObject_.Get()) continue;
    ClearHover();
    focusedObject_ = hovered;
    if (!hovered) continue;
    // The pointer hits some part of the model, while the node may sit further up.
    focusedUngroupNode_ = hovered->GetInParents<UngroupNode>();
    if (focusedUngroupNode_) focusedUngroupNode_->SetBoundsState(true, *hovered);
  }
}

void UngroupManager::ClearHover() {
  // The bounds are switched off with the same object they were switched on with.
  if (focusedUngroupNode_ && focusedObject_) focusedUngroupNode_->SetBoundsState(false, *focusedObject_);
}

void UngroupManager::UngroupFocusedNode() {
  // On the UI a trigger press belongs to the control under the pointer, not to a node behind it.
  if (focusedUngroupNode_ && !GazeManager::Instance->PointerRay()->IsOnUI())
    focusedUngroupNode_->RequestNodeUngroup(UngroupNode::Cause::User);
}

// Nodes by name -----------------------------------------------------------------------------------------

UngroupNode* UngroupManager::GetChildUngroupNodeByName(const ComponentInstance& instance, const std::string& nodeName) {
  // Searches inactive objects too, so that a node which is switched off can still be undone.
  for (UngroupNode* node : instance.Owner().GetAllBelow<UngroupNode>(engine::Reach::InactiveToo))
    if (node->Owner().Name() == nodeName) return node;
  return nullptr;
}

void UngroupManager::UngroupNodeFromName(const ComponentInstance& instance, const std::string& nodeName) {
  UngroupNode* node = GetChildUngroupNodeByName(instance, nodeName);
  if (!node) return Log::Error("No UngroupNode with name {} found in instance {}", nodeName, instance.Owner().Name());
  Log::Warning("Ungrouping Node with name {} found in instance {}", nodeName, instance.Owner().Name());
  // As a repeat, this is neither published to the session nor recorded for undo.
  node->RequestNodeUngroup(UngroupNode::Cause::Repeat);
}

void UngroupManager::UndoUngroup(int instanceId, const std::string& nodeName) {
  const ComponentInstance* instance = FindComponent(instanceId);
  // Also forgets the detail among those kept for the scenery, or it would come back with the next
  // load. Without an instance or a scenery, the key is -1.
  if (const auto kept = keptDetails_.find(instance && instance->Scenery() ? instance->Scenery()->InstanceId() : -1);
      kept != keptDetails_.end())
    std::erase_if(kept->second, [&](const auto& detail) { return detail.second == nodeName; });
  if (UngroupNode* node = instance ? GetChildUngroupNodeByName(*instance, nodeName) : nullptr) node->UndoUngroup();
}

void UngroupManager::UndoAllUngroups() {
  // Cleared as well, so that details of sceneries still being loaded don't return afterwards.
  keptDetails_.clear();
  for (const UngroupBehaviour* behaviour : ungroupBehaviours_)
    for (const auto& [name, node] : behaviour->Nodes())
      if (node && node->IsUngrouped()) LayoutBehaviour::Instance->UndoUngroup(behaviour->ModelInstanceId(), name);
}

// Remembers which nodes are ungrouped, under the scenery's id, for LoadKeptDetails to find. A
// scenery without a behaviour has nothing to keep.
void UngroupManager::KeepDetailsOf(const SceneryAssembly& scenery) {
  const auto* behaviour = scenery.Owner().Get<UngroupBehaviour>();
  if (!behaviour) return;
  ILayoutActionListener* listener = SessionState::Publish(ApplicationManager::Instance().LayoutActionListener());
  for (const auto& [name, node] : behaviour->Nodes()) {
    if (!node || !node->IsUngrouped()) continue;
    // An ungrouped node has a replacement id, even while its detail is still loading.
    const int id = *node->ReplacementId();
    keptDetails_[scenery.InstanceId()][id] = name;
    if (listener) listener->ComponentRemove(id, true);  // for late joiners: the id is spent
  }
}

void UngroupManager::LoadKeptDetails(int sceneryId, const UngroupBehaviour& behaviour) {
  // Extracting removes the entry, so the details are brought back once and not again at a later
  // load. A follower's entry is dropped in the same way.
  const auto kept = keptDetails_.extract(sceneryId);
  if (kept.empty() || SessionState::Instance().IsFollower()) return;  // a follower is told
  for (const auto& [id, name] : kept.mapped())
    LayoutBehaviour::Instance->RedoUngroup(behaviour.ModelInstanceId(), name);
}

}  // namespace brindlow
