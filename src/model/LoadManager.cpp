/*
 * Fetches model files through the cache, builds them in the scene and ties the product structure
 * to the parts. Both public entries lead to Manage, which opens a RunningLoad and then runs Fetch,
 * unless the file is local, and Build, which ends with Finish. The steps throw to give up, and
 * Manage turns the exception into an error result. Each load has a stop source of its own in
 * cancelTokens_. The scene can change during every co_await, so containers and tokens are tested
 * again after many of them.
 */
#include "model/LoadManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/MeshRenderer.h"
#include "model/LODGroupsHandler.h"
#include "model/ModelTriangleDefinitionTracker.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/CADAssembly.h"
#include "model/tree/MeshNodeViewModel.h"
#include "model/TriangleCountManager.h"
#include "shell/ApplicationManager.h"
#include "shell/Diagnostics.h"
#include "shell/ExperienceState.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/PreferenceManager.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::Log;
using engine::SceneObject;
using engine::Task;

COMPONENT(LoadManager, FIELD(modelContainer_), FIELD(taskLimit_))

namespace {

// Ends a load. Its text is shown to the user.
struct LoadFailure : std::runtime_error {
  using runtime_error::runtime_error;
};

constexpr const char* kCancelled = "Cancelled";

void ThrowIfCancelled(const std::stop_token& cancel) {
  if (cancel.stop_requested()) throw engine::Cancelled();
}

// Removes a model that stands in the scene when its load ends early.
struct UnfinishedModel {
  // Runs on a thrown failure too. A root that AssemblyManager has already taken over is removed by
  // its Clear; another is destroyed directly. Build empties root after a success, which keeps the
  // model.
  ~UnfinishedModel() {
    if (!root) return;
    AssemblyManager& manager = AssemblyManager::Instance();
    if (manager.Root() == root)
      manager.Clear();
    else
      engine::World::Get().DestroyNow(root);
  }
  engine::Ref<SceneObject> root;
};

// Replaces the model's path in the cache, which means nothing to the user, by its name.
std::string DescribeFailure(std::string reason, const std::string& name, const std::string& path) {
  // With the path "/c/7.bin" and the name "Pump", "Bad data in /c/7.bin" becomes "Bad data in
  // Pump". An empty path would be found at position 0 and put the name before the reason, hence
  // the test.
  if (const size_t at = reason.find(path); !path.empty() && at != reason.npos) reason.replace(at, path.size(), name);
  return fmt::format("{} can't be read.\n\n{}", name, reason);
}

void AddLevelOfDetail(engine::SceneObject& modelRoot) {
  // Parts that are switched off are included, so that culling applies when they are shown later.
  const auto parts = modelRoot.GetAllBelow<engine::MeshRenderer>(engine::Reach::InactiveToo);
  modelRoot.Add<LODGroupsHandler>()->SetLODGroups({parts.begin(), parts.end()});
}

}  // namespace

// Ends the display of progress however the load ends.
class LoadManager::RunningLoad {
 public:
  // The copy in source_ shares its stop state with the entry in the list, so a request made on
  // either reaches Token().
  explicit RunningLoad(LoadManager& manager) : manager_(&manager), source_(manager.cancelTokens_.emplace_back()) {}
  RunningLoad(const RunningLoad&) = delete;
  ~RunningLoad() {
    source_.request_stop();  // a download may go on for the cache, but reports no more progress
    if (!manager_) return;
    // Stop sources are equal when they share a state, so this takes out the entry of this load
    // alone.
    manager_->cancelTokens_.remove(source_);
    manager_->isComplete_ = true;
    if (const auto display = ApplicationManager::Instance().ProgressIndicator()) display->SetProgress(1, true);
  }
  std::stop_token Token() const { return source_.get_token(); }

 private:
  engine::Ref<LoadManager> manager_;
  std::stop_source source_;
};

void LoadManager::OnWake() {
  if (ILoadManager::Instance) {
    Log::Error("Duplicate LoadManager class");
    return;
  }
  ILoadManager::Instance = this;
  downloads_ = engine::Semaphore(taskLimit_);
  MeshObjectSettings settings;
  settings.layer = engine::kHiddenLayer;
  // The Ref becomes null when the manager is destroyed, which a captured this would not.
  settings.pointCloudListener = [manager = engine::Ref(this)](bool areThere) {
    if (manager) manager->PointCloudsChanged(areThere);
  };
  factory_.Initialise(ModelMaterials::Current(), settings, taskLimit_);
}

void LoadManager::OnDestroy() {
  CancelLoad();
  // A duplicate that is destroyed must leave the registered manager in place.
  if (ILoadManager::Instance.Get() == this) ILoadManager::Instance = nullptr;
}

void LoadManager::CancelLoad() {
  if (cancelTokens_.empty()) return;
  VerboseDebug::Log("[Load] cancelling load");
  Show("Cancelling", 0);
  // A stop request can run callbacks at once, and a load that ends in one removes its entry from
  // cancelTokens_. The loop therefore goes over a copy, whose sources share their state with the
  // originals.
  const auto tokens = cancelTokens_;
  for (std::stop_source source : tokens) source.request_stop();
}

// Loading ---------------------------------------------------------------------------------------

Task<LoadManagerResult> LoadManager::ManageAsync(std::shared_ptr<CADFile> file, bool isComponent) {
  Log::Info("[Load] Loading: {}", file->Name);
  return Manage({file->Name, file, {}, isComponent});
}

Task<LoadManagerResult> LoadManager::ManageUngroupAsync(std::string folderPath, std::string binFileName) {
  Log::Info("[Load] Loading: {} - ungroup", binFileName);
  // Without a CADFile, Manage skips Fetch and Build has no cached copy to drop.
  return Manage({binFileName, nullptr, (std::filesystem::path(folderPath) / binFileName).string(), true});
}

Task<LoadManagerResult> LoadManager::Manage(LoadRequest request) {
  error_.clear();
  isComplete_ = false;
  // Lives until the coroutine ends, so the load is also signed off after a failure.
  const RunningLoad load(*this);
  LoadManagerResult result;
  try {
    if (request.file) request.path = co_await Fetch(request.file, load.Token());
    result = co_await Build(request, load.Token());
  } catch (const std::exception& failure) {
    result.IsError = true;
    // A cancelled load can fail in many ways, so the token decides the text, not the kind of
    // exception.
    result.Error = error_ = load.Token().stop_requested() ? kCancelled : failure.what();
    Log::Info("[LoadManager] load failed - {}", error_);
  }
  co_return result;
}

// Gives the path of the local copy.
Task<std::string> LoadManager::Fetch(std::shared_ptr<CADFile> file, std::stop_token cancel) {
  // Held until this method ends, so that no more than taskLimit_ calls are past this point.
  const auto turn = co_await downloads_.Take(cancel);
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  if (!cache) throw LoadFailure("There is no file cache to load models from.");
  const bool isCached = cache->GetFileCachedStatus(*file);
  const std::string stage = (isCached ? "Loading " : "Downloading ") + file->Name;
  Show(stage, 0);
  const auto progress = [=, manager = engine::Ref(this)](float value) {
    // A finished download shows 0.99, because building still follows; RunningLoad shows the 1.
    // Negative values are passed over.
    if (manager && !cancel.stop_requested() && value >= 0) manager->Show(stage, std::min(value, 0.99f));
  };
  // After a cancel the job can outlive this method, so it holds copies of all that it uses.
  const auto request = [=] {
    return file->BaseModelCADFile ? cache->RequestOutput(file, file->ModifiedDate, false, progress)
                                  : cache->RequestCADModel(file->Id, file->ModifiedDate, progress);
  };
  auto download = engine::StartJob(request, cancel);
  // Nobody waits for a download that was cancelled: it ends by itself, and what it brings stays cached.
  co_await engine::Until([&] { return download.IsComplete() || cancel.stop_requested(); });
  // Has to come before Result(), since the wait also ends while a cancelled download is still
  // running.
  ThrowIfCancelled(cancel);
  const FileCacheManager::FilePath path = download.Result();
  std::error_code ignored;
  if (!path) throw LoadFailure(file->Name + " is not available at this time.\n\n" + path.Arrival().Advice());
  // Only a real size of 0 counts. If the size can't be read, file_size gives its largest value,
  // and the file goes on to Build.
  if (std::filesystem::file_size(*path, ignored) == 0) {
    cache->DropUnreadableModel(*file);
    throw LoadFailure(file->Name + " is not available for local download.");
  }
  co_return path->string();
}

Task<LoadManagerResult> LoadManager::Build(LoadRequest request, std::stop_token cancel) {
  struct OwnContainer {  // ends with a load that failed
    ~OwnContainer() {
      if (object) engine::World::Get().Destroy(object);
    }
    engine::Ref<SceneObject> object;
  } own;
  if (request.isComponent) own.object = engine::World::Get().Create("Container");
  const engine::Ref<SceneObject> container = request.isComponent ? own.object : modelContainer_;
  if (!container) throw LoadFailure("There is no place for the model");

  const ModelFileRequest fileRequest{request.path, ApplicationManager::Instance().IsDoubleSided(),
                                     PreferenceManager::Instance().IgnoreMaterialSpecular()};
  const auto progress = [this](EProgressStage stage, int percent) {
    // 42 percent is shown as 0.42, and 100 as 0.99.
    Show(std::string(engine::EnumText(stage)), static_cast<float>(std::min(percent, 99)) / 100);
  };
  CreateModelResult model = co_await factory_.CreateModelFromFileAsync(container, fileRequest, cancel, progress);
  if (!model.hasCompletedSuccessfully) {
    const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
    // The cached copy is dropped only if the file itself is the likely cause. After a cancel, or
    // with the container gone, it may be good and need no second download.
    if (cache && request.file && container && !cancel.stop_requested()) cache->DropUnreadableModel(*request.file);
    throw LoadFailure(DescribeFailure(model.errorMessage, request.name, request.path));
  }
  if (!container || container->ChildCount() == 0) throw LoadFailure("The model is empty");
  // Declared after own and so destroyed before it: on a failure the model goes first, then its
  // container.
  UnfinishedModel unfinished{container->Child(0)};
  co_await engine::NextFrame();
  if (container && container->ChildCount() > 0) AddLevelOfDetail(*container->Child(0));
  co_await engine::NextFrame();
  LoadManagerResult result = co_await Finish(request, container, std::move(model), cancel);
  // Both guards are released only now, after Finish has succeeded. Until here a failure or a
  // cancel takes the built objects away again.
  unfinished.root = nullptr;
  own.object = nullptr;
  co_return result;
}

// Names the parts and binds the product structure to them.
Task<LoadManagerResult> LoadManager::Finish(LoadRequest request, engine::Ref<SceneObject> container,
                                            CreateModelResult model, std::stop_token cancel) {
  // Shared by the steps below, so that a large model's work is spread over frames.
  engine::TimeSlice slice(5);
  ThrowIfCancelled(cancel);
  for (const NodeBounds& node : model.nodeBounds) {
    if (node.object) node.object->Add<MeshNodeViewModel>()->SetBounds(node.bounds);
    co_await slice;
    ThrowIfCancelled(cancel);
  }
  LoadManagerResult result;
  result.Assembly = co_await CADAssembly::Create(model.assemblyDefinition, &slice);
  ThrowIfCancelled(cancel);
  // The caller's own record gets the values, as the file is shared and not copied.
  if (request.file) {
    request.file->UnitScale = model.unitScale;
    request.file->Diameter = model.modelDiameter;
  }
  // A component carries its triangle counts on its own top object, while those of the main model
  // go to the TriangleCountManager.
  if (request.isComponent) {
    container->SetName(model.assemblyDefinition->RootName());
    if (container->ChildCount() > 0)
      container->Child(0)->Add<ModelTriangleDefinitionTracker>()->Initialize(
          static_cast<int32_t>(model.trianglesDefined), static_cast<int32_t>(model.trianglesInstanced));
  } else {
    TriangleCountManager::Instance().SetTriangleValues(static_cast<int32_t>(model.trianglesDefined),
                                                       static_cast<int32_t>(model.trianglesInstanced));
    AssemblyManager& manager = AssemblyManager::Instance();
    // Comes before AssignNodeComponents, which needs the manager's list of parts.
    co_await manager.ManageAssembly(container, request.file, &slice);
    co_await engine::NextFrame();  // the list of all parts is made in one go
    ThrowIfCancelled(cancel);
    slice.Restart();
    co_await result.Assembly->AssignNodeComponents(manager.ListComponents(), request.file, 0, &slice);
    // The throw below discards the result, so an assembly that has already initialised is first
    // taken out of the dictionary.
    if (cancel.stop_requested() && result.Assembly->HasInitialised() && AssemblyDictionary::Instance)
      AssemblyDictionary::Instance->RemoveAssembly(*result.Assembly);
    ThrowIfCancelled(cancel);
  }
  if (!container || container->ChildCount() == 0) throw LoadFailure("The model was removed while it was built");
  result.ModelContainer = container;
  result.CentredRoot = request.isComponent ? container->Child(0) : container.Get();
  result.UnitScale = model.unitScale;
  result.Diameter = model.modelDiameter;
  result.TrianglesDefined = model.trianglesDefined;
  result.TrianglesInstanced = model.trianglesInstanced;
  ModelLoadFinished(result, request.isComponent);
  co_return result;
}

// Looks at nothing but the objects: models have tens of thousands.
void LoadManager::SetModelLayers(SceneObject& modelRoot) {
  // An inactive object ends the descent, so everything below it keeps its layer too.
  if (!modelRoot.IsActiveInHierarchy()) return;
  // Objects on a layer other than the hidden one stay where they are.
  if (modelRoot.Layer() == engine::kHiddenLayer) modelRoot.SetLayer(engine::kCadModelLayer);
  for (SceneObject* child : modelRoot.Children()) SetModelLayers(*child);
}

// Progress --------------------------------------------------------------------------------------

void LoadManager::Show(const std::string& stage, float progress) {
  const auto display = ApplicationManager::Instance().ProgressIndicator();
  if (!display || ExperienceState::Instance().IsGuideRunning()) return;
  // The oldest load stands for the others, since CancelLoad stops all that are running.
  const bool isCancelling = !cancelTokens_.empty() && cancelTokens_.front().stop_requested();
  const std::string message = (isCancelling ? "Cancelling" : stage) + "...";
  // ShowProgress runs only when the text changes. Reports of 0.1 and 0.2 for one stage call it
  // once at most and otherwise just move the bar.
  if (display->Message() != message) {
    const bool isInSession = ApplicationManager::Instance().OperationMode() == OperationMode::Collaborative;
    const auto cancel = [manager = engine::Ref(this)] {
      if (manager) manager->CancelLoad();
    };
    // In a collaborative session the display is given an empty function, so it has no way to
    // cancel the load.
    display->ShowProgress(message, isInSession ? std::function<void()>() : cancel, true);
  }
  display->SetProgress(progress, true);
}

}  // namespace brindlow
