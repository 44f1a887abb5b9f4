/*
 * Swaps a component's model for an alternative, puts the original back, and reports what is chosen
 * or shown. A request records the choice in the component's entry of originalComponents_ first and
 * then shows a loaded alternative or starts a load. When the load ends, its result is compared
 * with that choice, so an overtaken request stays hidden. A choice made by this user is also
 * published to the session, under the same negative instance id. Outlines and the minimap follow
 * through ShownModelChanged and are partly put off to the next OnUpdate. OnWake must have run
 * first, since it connects the events and the panel.
 */
#include "layout/alignment/swap/SwapComponentManager.h"

#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "layout/alignment/AlignmentManager.h"
#include "layout/alignment/swap/panels/SwapComponentContentPanel.h"
#include "layout/alignment/swap/panels/SwapComponentLinkingPanel.h"
#include "layout/alignment/swap/panels/SwapComponentPanel.h"
#include "layout/alignment/swap/SwapComponentConfigurationManager.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/swap/AlternativeComponentModel.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "manipulation/box/ManipulationManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "shell/SessionState.h"
#include "web/cache/FileCacheManager.h"
#include "web/PreferenceManager.h"
#include "web/ShowProgressOf.h"

namespace brindlow {

using engine::SceneObject;

// OnWake uses the panel, and ProcessSwapConfigurations the configuration manager, without a null
// check, so both must be set in the scene.
COMPONENT(SwapComponentManager, FIELD(configurationManager_).Required(), FIELD(swapComponentPanel_).Required(),
          FIELD(outlineColour_), FIELD(outlineWidth_), FIELD(matchingComponentsOutlineColour_))

namespace {

// Components are centred on their boxes. An alternative is shifted so that the origins of the two models coincide:
// a taller machine then stands on the same floor. Its component takes the original's rotation, so a model with another
// up axis is turned within it.
void AlignOrigins(ComponentInstance& alternative, const ComponentInstance& original) {
  // Without a mesh on both sides there are no two origins to compare, and the alternative keeps
  // the pose it was loaded with.
  if (!alternative.MeshNodeVM() || !original.MeshNodeVM()) return;
  SceneObject& model = alternative.MeshNodeVM()->Owner();
  const engine::Vec3 origin = original.MeshNodeVM()->Owner().LocalPosition();
  // The alternative's own rotation, seen from the original's. With equal rotations this is the
  // identity, and the model is just shifted.
  const engine::Quat turn = glm::inverse(original.OriginalRotation()) * alternative.OriginalRotation();
  alternative.BuildBounds(false);
  // Takes the vector from the model's origin to its box centre, turns it, and sets it off from the
  // original's origin. Say the original is 1 high with its origin at -0.5, and the alternative 2
  // high with its origin at -1 and its box centre at 0. Without a turn the centre becomes -0.5 +
  // (0 + 1) = 0.5, so the box reaches from -0.5 to 1.5 and keeps the floor. This has to be worked
  // out before SetLocalPose changes the position it reads.
  const engine::Vec3 boxCentre = origin + turn * (alternative.BoxCentre() - model.LocalPosition());
  model.SetLocalPose(origin, turn * model.LocalRotation());
  alternative.SetBoundingBoxRotation(turn);
  alternative.SetBoundingBoxCentre(boxCentre, 1);
  // Comes last because the turn above is derived from the rotation that this overwrites.
  alternative.SetOriginalRotation(original.OriginalRotation());
}

}  // namespace

void SwapComponentManager::OnWake() {
  Instance = this;
  swapComponentEnabled_ = PreferenceManager::Instance().EnableSwapComponent();
  // The panel is initialised even when swapping is switched off, so that it learns of this.
  // Nothing after the return happens then: no events, no action handler and no model listing.
  swapComponentPanel_->Initialise(*this, swapComponentEnabled_);
  if (!swapComponentEnabled_) return;

  swapComponentPanel_->EstablishActionGroupLinking(
      InteractionMenuLayoutManager::Instance->LayoutActiveActionToggleGroupKey());
  if (PreferenceManager::Instance().UsePagedModelListing())
    swapComponentPanel_->LinkingPanel().Shown.Add(this, [this] {
      // Opening the panel again while a download runs, or once models are there, starts no second
      // download.
      if (!swapComponentPanel_->LinkingPanel().HasModels() && !listingDownload_.IsRunning())
        listingDownload_ = StartRoutine(DownloadAndOfferModels());
    });
  else
    StartRoutine(OfferCachedModels());
  actionListener_ = ApplicationManager::Instance().SwapComponentActionListener();
  if (actionListener_) actionListener_->SetActionHandler(this);
  UpdateReplayState();

  // Ignores the state it is handed. The event speaks for one tool, while the panel is blocked as
  // long as either is active, so the handler asks both.
  const auto onToolChanged = [this](bool) { SwapComponentInteractionBlocked(); };
  ManipulationManager::Instance->OnManipulationStateChange.Add(this, onToolChanged);
  AlignmentManager::Instance->AlignmentActiveStateChanged.Add(this, onToolChanged);
  ProductionLayoutManager::Instance->ComponentLoaded.Add(this, &SwapComponentManager::ComponentLoaded);
  LayoutState::Instance().ComponentRemoved.Add(this, &SwapComponentManager::OriginalComponentRemoved);
  LayoutState::Instance().Loaded.Add(this, &SwapComponentManager::ProcessSwapConfigurations);
}

void SwapComponentManager::OnUpdate() {
  if (monitoringSelection_) TrackPointer();
  HighlightWaitingComponents();
  // Several swaps in one frame just set the flag, so they cost one rendering of the minimap here
  // instead of one each.
  if (std::exchange(isMinimapStale_, false)) SceneUpdates::RenderMinimap();
}

void SwapComponentManager::OnDestroy() {
  if (swapComponentPanel_) swapComponentPanel_->DestroyPanel();
  // Going on would take the action handler away from that newer instance and end its replay state.
  if (Instance && Instance != this) return;  // the next layout's instance is in place
  if (actionListener_) actionListener_->SetActionHandler(nullptr);
  SessionState::Instance().SetReplaying(SessionState::Replay::SwapComponent, false);
}

engine::Routine SwapComponentManager::OfferCachedModels() {
  // If the cache has no answer, the panel gets an empty list.
  const auto read = [cache = Managers::Get<FileCacheManager>()] { return cache->RequestModels().value_or(CADFiles()); };
  CADFiles models = co_await engine::StartJob(read);
  swapComponentPanel_->LinkingPanel().SetCADFiles(std::move(models));
}

// With a paged browser the whole listing, which may be large, is fetched only when the user wants to link models.
engine::Routine SwapComponentManager::DownloadAndOfferModels() {
  const auto download = engine::StartJob([cache = Managers::Get<FileCacheManager>()] { cache->DownloadModels(false); });
  const WorkInProgress work{.isComplete = [download] { return download.IsComplete(); }};
  co_await ShowProgressOf(work, ApplicationManager::Instance().ProgressIndicator(), "Downloading Model Data...");
  // The job only fills the cache. The panel gets its models by the same route as without paging,
  // once the download is complete.
  StartRoutine(OfferCachedModels());
}

void SwapComponentManager::ProcessSwapConfigurations() {
  configurationManager_->ProcessSwapConfigurations();
}

// Swapping --------------------------------------------------------------------------------------------

void SwapComponentManager::AlternativeModelSwapSelected(ComponentInstance& component,
                                                        const std::shared_ptr<CADFile>& alternativeModel) {
  // Empty options mean a request of this user, shown once loaded, under the next free id. Each
  // matching component gets an instance and an id of its own.
  SwapComponentForAlternative(component, alternativeModel, {});
  if (!swapAllMatching_) return;
  for (ComponentInstance* matching : BaseComponentManager::Instance->GetMatchingComponentInstances(component))
    SwapComponentForAlternative(*matching, alternativeModel, {});
}

int SwapComponentManager::SwapComponentForAlternative(ComponentInstance& component,
                                                      const std::shared_ptr<CADFile>& alternativeModel,
                                                      SwapOptions options) {
  Swaps& swaps = SwapsOf(component);
  // Recorded before anything is loaded, as the load's end is judged by it. If A is requested and
  // then B, the choice is B, and A stays hidden even if it finishes last. An invisible request
  // leaves the choice alone and just gets the model loaded.
  if (options.isVisible) swaps.chosen = alternativeModel->Id;
  Alternative& alternative = swaps.alternatives[alternativeModel->Id];
  int index = -1, loadedId = 0;
  if (swaps.original->CheckAlternativeModelAlreadyLoaded(*alternativeModel, index, loadedId)) {
    if (options.isVisible) swaps.original->EnableExistingAlternativeModel(index, MovesComponents());
    // If the alternative is still loading, neither branch runs: the new choice is recorded and the
    // running load will honour it.
    ShownModelChanged(component);
  } else if (!alternative.isLoading) {
    // Takes the requested id, else the one kept from a failed load, else the next free one. A
    // retry thus keeps the id that other users may already have. The loading flag must be set
    // before the load starts, because the completion clears it.
    alternative = {TakeInstanceId(options.instanceId != 0 ? options.instanceId : alternative.instanceId), true};
    LoadAlternative(component.InstanceId(), alternativeModel, alternative.instanceId, options.isHost);
  }
  // Received requests are not published again, which would send them back into the session.
  if (options.isHost) PublishChoice(component.InstanceId(), swaps);
  return alternative.instanceId;
}

SwapComponentManager::Swaps& SwapComponentManager::SwapsOf(ComponentInstance& component) {
  Swaps& swaps = originalComponents_[component.InstanceId()];
  // Holds for a new entry and for one whose original model is gone. The whole entry is replaced,
  // so alternatives and a choice from before are not carried over.
  if (!swaps.original) {
    swaps = {.original = component.Owner().Add<OriginalComponentModel>()};
    swaps.original->SetOriginalComponentModel(component);
  }
  return swaps;
}

// The counter stays below every id that was received, so that the next presenter doesn't reuse one.
int SwapComponentManager::TakeInstanceId(int wanted) {
  const int id = wanted != 0 ? wanted : nextSwappedComponentInstance_;
  // From -1, a request without an id takes -1 and leaves the counter at -2. A received -7 moves it
  // to -8, and a later -3 leaves it there, since min(-8, -4) is -8.
  nextSwappedComponentInstance_ = std::min(nextSwappedComponentInstance_, id - 1);
  return id;
}

// Loads it without isOwner, because the layout channel must not publish an alternative, not even a failed load.
void SwapComponentManager::LoadAlternative(int componentId, const std::shared_ptr<CADFile>& model, int alternativeId,
                                           bool isHost) {
  // Counted before the load begins, so that the completion below has something to take off.
  if (isHost) CountOwnLoads(1);
  // Captures the component's id and not its entry, because the component may be removed while the
  // model loads. The entry is looked up again at the end, and a manager that is gone by then does
  // nothing.
  const auto onCompleted = [=, this, alive = engine::Ref(this)](SceneObject* root) {
    if (!alive) return;
    if (const auto found = originalComponents_.find(componentId);
        found != originalComponents_.end() && found->second.original) {
      Swaps& swaps = found->second;
      swaps.alternatives[model->Id].isLoading = false;
      root ? AlternativeLoaded(swaps, model, *root) : AlternativeFailed(componentId, swaps, model->Id);
    }
    // Counted down even if the component has gone or the load failed. Otherwise the progress panel
    // would stay up and block the user.
    if (isHost) CountOwnLoads(-1);
  };
  ProductionLayoutManager::Instance->LoadModel(
      {.file = model, .instanceId = alternativeId, .isComponent = true, .onCompleted = onCompleted});
}

void SwapComponentManager::AlternativeLoaded(Swaps& swaps, const std::shared_ptr<CADFile>& model, SceneObject& root) {
  ComponentInstance& component = *swaps.original->ComponentInstance();
  ComponentInstance& instance = *root.Get<ComponentInstance>();
  auto* alternative = root.Add<AlternativeComponentModel>();
  // The alternative has to know its original and be aligned before it is handed over in
  // AlternativeComponentModelLoaded, which may show it at once.
  alternative->SetAlternativeProperties(*swaps.original, model, instance);
  AlignOrigins(instance, component);
  swaps.original->AlternativeComponentModelLoaded(*alternative, MovesComponents(), swaps.chosen == model->Id);
  ShownModelChanged(component);
}

// The layout manager has shown the error. Other users may have loaded the alternative, so publish what is shown here.
void SwapComponentManager::AlternativeFailed(int componentId, Swaps& swaps, engine::Guid model) {
  // The failure of a model that is no longer wanted changes nothing on screen and nothing in the
  // session.
  if (swaps.chosen != model) return;
  // Falls back to what the component still shows. With A shown and B failing, the choice returns
  // to A; with no alternative shown it stays empty, and a reset is published.
  swaps.chosen.reset();
  if (const AlternativeComponentModel* shown = swaps.original->CurrentAlternativeComponentModel())
    swaps.chosen = shown->AlternativeModelCADFile()->Id;
  PublishChoice(componentId, swaps);
  ShownModelChanged(*swaps.original->ComponentInstance());
}

void SwapComponentManager::CountOwnLoads(int change) {
  const bool wasLoading = ownLoads_ > 0;
  ownLoads_ += change;
  // Acts only on the step between none and some. For two loads the count runs 0, 1, 2, 1, 0, and
  // the panel is switched on at the first step and off at the last.
  if (wasLoading != (ownLoads_ > 0)) swapComponentPanel_->ContentPanel().SetBlockingProgressPanelState(!wasLoading);
}

void SwapComponentManager::ShownModelChanged(ComponentInstance& component) {
  isMinimapStale_ = true;
  // An outline sits on the object that is shown, so it has to move with the swap. The selected
  // component is done at once, while the others of its model go into the queue that OnUpdate works
  // off in slices.
  if (&component == currentInstance_) {
    ChangeOutlineOnSelectedComponent();
    swapComponentPanel_->ContentPanel().FrameChosenAlternative();
  } else if (matchingOutlines_.contains(component.InstanceId())) {
    waitingHighlights_.emplace_back(&component);
  }
}

// Resetting -------------------------------------------------------------------------------------------

void SwapComponentManager::ResetComponent(ComponentInstance& component) {
  const auto found = originalComponents_.find(component.InstanceId());
  // Without a choice the component shows its original already, so nothing is published.
  if (found == originalComponents_.end() || !found->second.original || !found->second.chosen) return;
  Swaps& swaps = found->second;
  // Clearing the choice also settles a load that is still running: its model will arrive hidden.
  // The entry and its loaded alternatives stay, so swapping back needs no new load. PublishChoice
  // reads the empty choice as a reset, so this must come before it.
  swaps.chosen.reset();
  swaps.original->ReturnToOriginalModel();
  PublishChoice(component.InstanceId(), swaps);
  ShownModelChanged(component);
}

void SwapComponentManager::ResetSelectedComponent() {
  if (!currentInstance_) return;
  ResetComponent(*currentInstance_);
  if (!swapAllMatching_) return;
  for (ComponentInstance* matching : BaseComponentManager::Instance->GetMatchingComponentInstances(*currentInstance_))
    ResetComponent(*matching);
}

void SwapComponentManager::ResetAllComponents() {
  // ResetComponent neither adds nor removes entries, which keeps this iteration valid. Ids without
  // a component in the layout are passed over.
  for (const auto& [id, swaps] : originalComponents_)
    if (ComponentInstance* component = FindComponent(id)) ResetComponent(*component);
}

void SwapComponentManager::ResetToOriginalConfiguration() {
  ResetAllComponents();
  SwapMaterialManager::Instance->ResetAllMaterials();
}

// Its alternatives were destroyed with it. Closing the layout does not raise this event, so the session keeps its
// swaps.
void SwapComponentManager::OriginalComponentRemoved(int instanceId) {
  if (currentInstance_ && currentInstance_->InstanceId() == instanceId) ClearCurrentSelection();
  // Taken out before the loads are cancelled, so a completion that still arrives finds no entry
  // and leaves the removed component alone. A component that was never swapped has no entry, and
  // nothing is sent for it.
  const auto removed = originalComponents_.extract(instanceId);
  if (!removed) return;
  for (const auto& [model, alternative] : removed.mapped().alternatives)
    if (alternative.isLoading) ProductionLayoutManager::Instance->CancelLoad(alternative.instanceId);
  if (ISwapComponentActionListener* listener = Listener()) listener->RemoveModel(instanceId);
}

// What is swapped ---------------------------------------------------------------------------------------

std::optional<engine::Guid> SwapComponentManager::ChosenAlternative(const ComponentInstance& component) const {
  // Gives what was asked for, which runs ahead of the screen during a load.
  // GetCurrentModelConfiguration goes by what is shown: with A shown and B loading, this gives B
  // and the record there names A.
  const auto found = originalComponents_.find(component.InstanceId());
  return found == originalComponents_.end() ? std::nullopt : found->second.chosen;
}

std::vector<SwappedComponentInstance> SwapComponentManager::GetCurrentModelConfiguration() const {
  std::vector<SwappedComponentInstance> records;
  for (const auto& [id, swaps] : originalComponents_) {
    // An entry remains after a reset or a failed load, so its presence alone does not mean that
    // the component is swapped.
    if (!swaps.original || !swaps.original->IsCurrentlySwapped()) continue;
    const AlternativeComponentModel& shown = *swaps.original->CurrentAlternativeComponentModel();
    records.push_back({.OriginalInstanceID = id,
                       .OriginalCADFileGuid = swaps.original->ComponentInstance()->ModelId().ToText(),
                       .AlternativeInstanceID = shown.ComponentInstanceID(),
                       .AlternativeCADFileGuid = shown.AlternativeModelCADFile()->Id.ToText(),
                       .LoadedAsInstanceID = shown.ComponentInstanceID()});
  }
  return records;
}

}  // namespace brindlow
