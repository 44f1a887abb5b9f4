/*
 * Finds the nodes of a scenery's model that a definition names, and replaces them by detailed
 * models on request. Initialise builds the dictionary of nodes and joins the ungroup manager,
 * whose mode switches the bounding boxes. UngroupChildNode reserves an id and starts LoadDetail,
 * which waits for its turn, extracts the model file into the cache and has it loaded. The reserved
 * id, kept by the node, tells after a wait whether that load is still wanted.
 */
#include "layout/editing/ungroup/UngroupBehaviour.h"

#include "engine/core/Log.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/ungroup/DetailFileExtractor.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/undo/EditActions.h"
#include "layoutmodel/undo/UndoManager.h"
#include "shell/Managers.h"
#include "shell/SessionState.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/cache/FileCacheManager.h"
#include "web/Packages.h"

namespace brindlow {

using engine::Log;
using engine::SceneObject;

namespace {

// Searches depth first, the object itself included, and returns the first match. An inactive
// object hides everything below it from the search.
SceneObject* FindActive(SceneObject& object, const std::string& name) {
  if (!object.IsActive()) return nullptr;
  if (object.Name() == name) return &object;
  for (SceneObject* child : object.Children())
    if (SceneObject* found = FindActive(*child, name)) return found;
  return nullptr;
}

}  // namespace

void UngroupBehaviour::Initialise(const UngroupDefinition& definition, engine::Guid modelId,
                                  std::shared_ptr<Experience> experience) {
  modelId_ = modelId;
  experience_ = std::move(experience);
  CreateDictionary(definition);
  UngroupManager& manager = *UngroupManager::Instance;
  manager.AddNewUngroupBehaviour(*this);
  manager.UngroupModeChanged.Add(this, &UngroupBehaviour::OnUngroupModeChanged);
  // The event reports changes only, so a scenery that arrives while the mode is on has to catch up
  // here.
  if (manager.IsUngroupModeOn()) OnUngroupModeChanged(true);
}

void UngroupBehaviour::OnDestroy() {
  if (UngroupManager::Instance) UngroupManager::Instance->RemoveUngroupBehaviour(*this);
}

void UngroupBehaviour::CreateDictionary(const UngroupDefinition& definition) {
  for (const UngroupObject& entry : definition.UngroupObjects) {
    // The model is the first child. An entry without a node, or with a name used before, is logged
    // and skipped, and the others still count.
    SceneObject* object = Owner().ChildCount() > 0 ? FindActive(*Owner().Child(0), entry.Name) : nullptr;
    if (!object || ungroupDict_.contains(entry.Name)) {
      Log::Error(
          "Could not create Dictionary entry for {}, Error = {}", entry.Name,
          object ? "The name is listed twice" : fmt::format("No Load Detail node with name {} found", entry.Name));
      continue;
    }
    // Set once an entry has found its node, so ModelInstanceId must not be called for a scenery
    // without nodes.
    childComponentInstance_ = ComponentInstance::EnsureComponentInstance(*Owner().Child(0), Owner());
    auto* node = object->Add<UngroupNode>();
    node->Initialise(*this, entry);
    ungroupDict_[entry.Name] = node;
  }
}

void UngroupBehaviour::OnUngroupModeChanged(bool inUngroupMode) {
  for (const auto& [name, node] : ungroupDict_) {
    // A node may have been destroyed since the dictionary was made.
    if (!node) continue;
    if (inUngroupMode)
      node->BoundingBoxComponentInstance()->ShowBoundingBox(UngroupManager::Instance->BoundingBoxMaterial());
    else
      node->BoundingBoxComponentInstance()->HideBoundingBox();
  }
}

int UngroupBehaviour::ModelInstanceId() const {
  return childComponentInstance_->InstanceId();
}

// The detail's id is taken, and the others are told, before anything is waited for: so all users count alike.
void UngroupBehaviour::UngroupChildNode(UngroupNode& node, UngroupNode::Cause cause) {
  if (node.IsUngrouped()) return;
  Log::Warning("For Load Detail node {}, binary file to load is {}", node.UngroupObject().Name,
               node.UngroupObject().File);
  // The model takes its id before the detail does. Swapping the two would number them differently
  // from other users.
  childComponentInstance_->AssignInstanceId();
  const int detailId = BaseComponentManager::Instance->ReserveInstanceId();
  node.AwaitReplacement(detailId);
  ILayoutActionListener* listener = SessionState::Publish(ApplicationManager::Instance().LayoutActionListener());
  // A repeat is not published, only what the user did here.
  if (listener && cause == UngroupNode::Cause::User) listener->UngroupComponent(ModelInstanceId(), node.Owner().Name());
  StartRoutine(LoadDetail(&node, detailId, cause));
}

engine::Routine UngroupBehaviour::LoadDetail(engine::Ref<UngroupNode> node, int detailId, UngroupNode::Cause cause) {
  const UngroupManager::Processing processing = UngroupManager::Instance->BeginDetail();
  // Copied, because the node may be gone after a wait while its name is still needed.
  const UngroupObject entry = node->UngroupObject();
  // Comparing ids also catches a node that was undone and ungrouped again: if it now awaits 15,
  // the load for 12 stops.
  const auto isWanted = [=] { return node && node->ReplacementId() == detailId; };  // not undone meanwhile
  const auto giveUp = [=, this] { LayoutBehaviour::Instance->UndoUngroup(ModelInstanceId(), entry.Name); };

  // Shared, so that the callback below can hold the turn as well; it is given back when the last
  // copy goes, not when this routine ends.
  const auto turn = std::make_shared<engine::Semaphore::Hold>(co_await UngroupManager::Instance->DetailLoads().Take());
  if (!isWanted()) co_return;
  const auto folder = Managers::Get<FileCacheManager>()->FileInCache("ungroup-" + experience_->Id.ToText());
  const PackageRequest request{.ModelId = modelId_,
                               .Experience = experience_,
                               .Indicator = InteractionMenuLayoutManager::Instance->ProgressVM(),
                               .Message = "Preparing Load Detail Files..."};
  // This error stands if there is no cache folder, as the extraction is then skipped.
  PackageResult extracted{.Error = "There is no file cache."};
  if (folder) extracted = co_await LoadPackage(std::make_shared<DetailFileExtractor>(*folder, entry.File), request);
  if (!isWanted()) co_return;
  if (!extracted) {
    InteractionMenuLayoutManager::Instance->ShowError("Layout Ungroup", extracted.Error);
    co_return giveUp();
  }

  // The two named captures are not used in the body, so the default capture would leave them out,
  // and the processing and the turn would end before the model has arrived.
  const auto onLoaded = [=, this, processing = processing, turn = turn](SceneObject* model) {
    if (!isWanted()) {  // its scenery was removed
      // The model came too late for its node and would otherwise stay in the layout without an
      // owner.
      if (model) LayoutBehaviour::Instance->RemoveComponent(detailId, true);
    } else if (!model) {
      giveUp();  // the load queue has shown why
    } else {
      node->LinkUngroupedReplacement(*model);
      // Recorded only once the detail is in place, so a failed load leaves no undo step. A repeat
      // adds none either.
      if (cause == UngroupNode::Cause::User)
        UndoManager::Instance().Record(std::make_shared<UngroupAction>(ModelInstanceId(), entry.Name));
    }
  };
  ProductionLayoutManager::Instance->LoadUngroupSubModel(folder->string(), entry.File, detailId, onLoaded);
}

}  // namespace brindlow
