/*
 * Takes requests for models from lookup to placing and ends each of them once. A request sits in
 * the waiting queue, which Drain works off in order, and in the open map, which holds it until
 * Close. Drain finds a missing file, then hands scans and posed models to the layout and the
 * others to Load, which has the layout place the result. Withdrawing, failing and placing all meet
 * in Close, where the first one wins, so code that resumes after a wait has to look at isOpen
 * again.
 */
#include "layout/editing/ModelLoadQueue.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "layout/editing/LayoutFiles.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layoutmodel/components/ComponentLoadManager.h"
#include "layoutmodel/LayoutActions.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/library/PoseableModelManager.h"
#include "layoutmodel/undo/UndoManager.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/CADAssembly.h"
#include "scenes/pointclouds/PointCloudManager.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::Log;
using engine::SceneObject;

namespace {

constexpr double kSliceMilliseconds = 2;

// Destroys a loaded model that was not placed in the layout, however its routine ends.
struct UnplacedModel {
  ~UnplacedModel() {
    // An empty container means that the layout has taken the model over.
    if (!container) return;
    if (assembly->HasInitialised() && AssemblyDictionary::Instance)
      AssemblyDictionary::Instance->RemoveAssembly(*assembly);
    engine::World::Get().Destroy(container);
  }
  engine::Ref<SceneObject> container;
  std::shared_ptr<CADAssembly> assembly;
};

}  // namespace

// Requests --------------------------------------------------------------------------------------------

void ModelLoadQueue::Add(LoadData data) {
  assert(data.file || data.savedLayoutComponent);
  const auto request = std::make_shared<Request>(Request{std::move(data)});
  // Withdrawing a request takes it out of open_ only; Drain skips it when its turn comes.
  waiting_.push_back(request);
  open_.emplace(request->instanceId, request);
  // A running Drain finds the new request by itself, as it looks at the queue again after each
  // one.
  if (!drain_) drain_ = StartRoutine(Drain());
}

// A load that has begun is not stopped, but its result is dropped: the load manager can only cancel all loads together.
void ModelLoadQueue::Cancel(int instanceId) {
  // Collected first, because Close takes entries out of the map and runs callbacks that may change
  // it further. Several requests can share an id.
  std::vector<std::shared_ptr<Request>> requests;
  for (auto [found, end] = open_.equal_range(instanceId); found != end; ++found) requests.push_back(found->second);
  for (const std::shared_ptr<Request>& request : requests) Close(*request, nullptr);
}

void ModelLoadQueue::CancelAll() {
  // Runs over a copy, as Close changes the map. Closing comes before CancelLoad so that loads
  // which then end with an error find their request closed, and Fail stays silent.
  for (const auto& [id, request] : std::multimap(open_)) Close(*request, nullptr);
  if (ILoadManager::Instance) ILoadManager::Instance->CancelLoad();
}

// Loading ---------------------------------------------------------------------------------------------

// Hands the requests to the load manager, which limits how many it works on at once.
engine::Routine ModelLoadQueue::Drain() {
  co_await engine::NextFrame();  // so that no callback runs within LoadModel
  KnownFiles known;
  engine::TimeSlice slice(kSliceMilliseconds);
  while (!waiting_.empty()) {
    const std::shared_ptr<Request> request = waiting_.front();
    waiting_.pop_front();
    // The lookup may take a while and the request may be withdrawn meanwhile, hence the second
    // look at isOpen.
    if (request->isOpen && !request->file) request->file = co_await FindFileOf(request->savedLayoutComponent, &known);
    if (!request->isOpen) continue;

    // Without a saved record both casts give null, so a new model goes to Load.
    const auto figure = std::dynamic_pointer_cast<LayoutComponentPoseable>(request->savedLayoutComponent);
    const auto scan = std::dynamic_pointer_cast<LayoutComponentPointCloud>(request->savedLayoutComponent);
    if (!request->file)
      Fail(*request, "The model was not found.");
    else if (scan)
      Close(*request, layout_->LoadPointCloud(request->file, request->instanceId, scan));
    else if (figure)
      layout_->LoadPosedModel(request->file, figure, request->instanceId, request->isOwner,
                              [&](SceneObject* model) { Close(*request, model); });
    else
      StartRoutine(Load(request));
    co_await slice;
  }
}

// `known` also holds the models that were not found, so that the platform is asked once for each.
engine::Task<std::shared_ptr<CADFile>> ModelLoadQueue::FindFileOf(Record record, KnownFiles* known) {
  if (dynamic_cast<const LayoutComponentPoseable*>(record.get()))
    co_return PoseableModelManager::Instance->GetPoseableModelByName(record->Name);
  if (dynamic_cast<const LayoutComponentPointCloud*>(record.get()))
    co_return co_await PointCloudManager::Instance->GetPointCloudFile(record->GUID);

  const auto* slice = dynamic_cast<const LayoutComponentSliceFile*>(record.get());
  // For an output the base model is looked up, and the output's record is made from it. Five
  // outputs of one model thus cost one request.
  const engine::Guid modelId = slice ? slice->BaseModelGUID : record->GUID;
  if (!known->contains(modelId)) {
    const std::shared_ptr<CADFile> found = co_await LibraryManager::Instance->GetCADFileFromGUIDAsync(modelId);
    known->emplace(modelId, found);
  }
  co_return slice ? LayoutFiles::OutputOf(known->at(modelId), record->GUID) : known->at(modelId);
}

engine::Routine ModelLoadQueue::Load(std::shared_ptr<Request> request) {
  if (!ILoadManager::Instance) co_return Fail(*request, "Models can't be loaded here.");
  const std::shared_ptr<CADFile> file = request->file;
  engine::Task<LoadManagerResult> load = request->isUngroupLoad
                                             ? ILoadManager::Instance->ManageUngroupAsync(file->Folder, file->Name)
                                             : ILoadManager::Instance->ManageAsync(file, true);
  const LoadManagerResult result = co_await load;
  if (result.IsError) co_return Fail(*request, result.Error);

  // From here on every early return, and the catch below, destroys the model through this guard.
  UnplacedModel unplaced{result.ModelContainer, result.Assembly};
  if (!request->isOpen) co_return;
  Log::Info("[Layout] Successfully loaded: {}", file->Name);
  try {
    engine::TimeSlice slice(kSliceMilliseconds);
    ComponentLoadManager::CreateInstanceNames(std::to_string(request->instanceId), *result.CentredRoot);
    co_await ComponentLoadManager::CompleteAssemblyCreation(result.Assembly, result.ModelContainer, request->instanceId,
                                                            file, &slice);
    // Completing the assembly is spread over time, so the request may have been withdrawn since
    // the last look.
    if (!request->isOpen) co_return;
    if (!layout_->PlaceLoadedModel(*request, result)) co_return Fail(*request, "Its instance id is in use.");
  } catch (const std::exception& failure) {  // a request left open would keep gestures off permanently
    Log::Failure("Placing a model");
    co_return Fail(*request, failure.what());
  }
  // The layout has the model now, so the guard must let go of it before this routine ends.
  unplaced.container = nullptr;
  // Comes before Close, so that onCompleted and Emptied find the model already dealt with by the
  // layout.
  layout_->ModelPlaced(*request, result);
  Close(*request, result.ModelContainer);
}

// Ending ----------------------------------------------------------------------------------------------

void ModelLoadQueue::Fail(Request& request, const std::string& reason) {
  if (!request.isOpen) return;
  // Add requires a file or a saved record, so one of the two has a name.
  const std::string& name = request.file ? request.file->Name : request.savedLayoutComponent->Name;
  Log::Info("[Layout] Failed to load file: {}", name);
  Log::Info("[Layout] load failed reason: {}", reason);
  ILayoutActionListener* listener = ApplicationManager::Instance().LayoutActionListener();
  // Only a load that this user asked for is passed on as a removal; a stored component that fails
  // here stays in the layout for the others.
  if (request.isOwner && listener) listener->ComponentRemove(request.instanceId, request.isComponent);
  // Raised while the request is still open, so IsEmpty() is false for the listeners. Emptied can
  // only follow from Close.
  Failed(request, reason);
  Close(request, nullptr);
}

void ModelLoadQueue::Close(Request& request, SceneObject* container) {
  if (!std::exchange(request.isOpen, false)) return;
  // Ids may repeat, so the request is found by its address. An open request is always in the map,
  // which is why the entry needs no check.
  const auto [first, last] = open_.equal_range(request.instanceId);
  const auto entry = std::find_if(first, last, [&](const auto& open) { return open.second.get() == &request; });
  // The map may have held the last reference, and the request is still used below.
  const std::shared_ptr<Request> kept = open_.extract(entry).mapped();
  if (container) {
    UndoManager::Instance().SetTransform(request.instanceId, container);
    LayoutState::Instance().ComponentPlaced(request.instanceId);
  }
  // An exception from the callback must not keep Emptied from being raised, since the end of
  // loading hangs on it.
  try {
    if (request.onCompleted) request.onCompleted(container);
  } catch (...) {
    Log::Failure("After loading a model");
  }
  // Asked only now, because the callback may have added another request.
  if (IsEmpty()) Emptied();
}

}  // namespace brindlow
