// GuidesManager: from the listed guide to the start panel.
#include <fmt/ranges.h>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/package/LoadGuideFile.h"
#include "guides/model/playback/AutoPlaybackManager.h"
#include "guides/model/ProgressTracker.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuideMediaManager.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/ShapesManager.h"
#include "guides/objects/Toolbox.h"
#include "guides/ui/GuideSnapCommentManager.h"
#include "guides/ui/GuideStartPanel.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"
#include "layout/editing/grab/GrabBehaviour.h"
#include "layout/editing/grab/GrabManager.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/ShowProgressOf.h"

namespace brindlow {

using engine::Log;
using engine::Routine;

namespace {

constexpr const char* kLoading = "Loading guide...";

// The package couldn't be fetched, or isn't a guide. The text is for people.
struct UnreadablePackage : std::runtime_error {
  using runtime_error::runtime_error;
};

// The predicate is moved into the work item, and this routine stays suspended until ShowProgressOf
// ends. ReadGuide's two predicates capture the job or the loader by value, so what they poll stays
// alive across the wait.
Routine ShowProgressUntil(std::function<bool()> isComplete) {
  WorkInProgress work{.isComplete = std::move(isComplete), .progress = &BackgroundLoad::Progress};
  co_await ShowProgressOf(std::move(work), ApplicationManager::Instance().ProgressIndicator(), kLoading);
}

// The guide has hands of its own. The layout's scene ends with the guide's, so a later layout brings new ones.
void DestroyLayoutGrabs() {
  // Without a grab manager there are no layout hands to look for.
  if (!GrabManager::Instance) return;
  for (GrabBehaviour* hand : GrabManager::Instance->GrabBehaviours()) engine::World::Get().Destroy(hand);
}

// A model that the platform doesn't list stays without a file; the model loader tells the user.
Routine InitialiseCADFileLinkages(std::shared_ptr<GuideDataManager> guide) {
  Log::Warning("Initialising CADFile linkages for Models in guide");
  for (const auto& model : guide->Models()) {
    // The job gets copies of the cache pointer and the id, so the worker doesn't touch the model.
    // A missing cache and an empty result both come back as null.
    const auto fetch = [cache = Managers::Get<FileCacheManager>(), id = model->Id()] {
      return cache ? cache->FindRecord(id).Result.value_or(nullptr) : nullptr;
    };
    // The model is written here, after the job, and the next lookup starts only when this one has
    // ended.
    model->SetCADFile(co_await engine::StartJob(fetch));
    if (!model->CADFile()) Log::Error("Failed to find CADFile in models listing with Id = {}", model->Id().ToText());
  }
}

Routine InitialiseMediaImageSprites(std::shared_ptr<GuideDataManager> guide) {
  Log::Warning("Initialising Image Sprites for Media items in guide");
  for (int i = 0; i < std::ssize(guide->Media()); ++i) {
    Data::Media& media = *guide->Media()[i];
    if (!media.IsImage()) continue;
    // The try stands inside the loop, so one unreadable image marks only its own item and the next
    // is still fetched. Exceptions that aren't runtime errors leave the routine and end the load
    // in LoadGuideManager.
    try {
      media.SetImageSprite(co_await GuideMediaManager::Instance->GetMediaImageData(i));
    } catch (const std::runtime_error&) {
      media.SetFoundOnServer(false);
      Log::Error("Failed to find Media with Id = {}", media.Id().ToText());
    }
  }
}

// As many as the panel has room for.
std::string FirstLines(std::vector<std::string> lines) {
  constexpr size_t kMost = 8;
  // With 11 lines the first 8 stay and the ellipsis becomes the ninth; exactly 8 lines pass
  // unchanged. The parameter is a copy, so the caller's list keeps its length.
  if (lines.size() > kMost) {
    lines.resize(kMost);
    lines.emplace_back("…");
  }
  return fmt::format("{}", fmt::join(lines, "\n"));
}

}  // namespace

// A load that is still running is stopped first; otherwise two routines would both write stored_
// and fill the same managers.
void GuidesManager::LoadGuide(std::shared_ptr<Guide> guide) {
  loading_.Stop();
  loading_ = StartRoutine(LoadGuideManager(std::move(guide)));
}

// Reads the package, then builds the scene from it. An unreadable package leaves the guide
// altogether, while other exceptions keep stored_.Listed and show a message whose closing calls
// OnDeniedPermissions. UnreadablePackage is itself a std::exception, so its handler has to stand
// first.
Routine GuidesManager::LoadGuideManager(std::shared_ptr<Guide> guide) {
  // Copied before the move below, because ReturnToTitle later reloads from this pointer.
  stored_.Listed = guide;
  try {
    std::shared_ptr<GuideDataManager> dataManager = co_await ReadGuide(std::move(guide));
    co_await SuccessfulGuideRead(std::move(dataManager));
  } catch (const UnreadablePackage& failure) {
    Log::Error("Error loading Guide: {}", failure.what());
    stored_.Listed = nullptr;
    loading_ = {};  // or ExitGuides would stop this routine
    ExitGuides();
    if (IErrorDisplay* errors = ApplicationManager::Instance().ErrorDisplay())
      errors->ShowError("Error loading Guide", failure.what());
  } catch (const std::exception& failure) {
    Log::Error("Error loading Guide: {}", failure.what());
    GuidesUI::GuideStartPanel()->HideProgressPanel();
    GuidesUI::Instance->PlaceInFrontOfHead();
    GuidesUI::StepPanel()->ShowErrorPanel("Error:", std::string("The guide can't be opened.\n") + failure.what(),
                                          [guides = engine::Ref(this)] {
                                            if (guides) guides->OnDeniedPermissions();
                                          });
  }
}

// Downloading, parsing and building all run on workers.
engine::Task<std::shared_ptr<GuideDataManager>> GuidesManager::ReadGuide(std::shared_ptr<Guide> guide) {
  const auto fetch = [cache = Managers::Get<FileCacheManager>(), guide]() mutable {
    // Without a cache or a guide the path is empty, and the loader below gets it as it is. The
    // pair is made in a separate statement after the request, so it holds the guide as the request
    // left it.
    const FileCacheManager::FilePath file = cache && guide ? cache->RequestLatest(guide) : std::nullopt;
    return std::pair(file, guide);
  };
  auto fetching = engine::StartJob(fetch);
  const auto isFetched = [fetching] { return fetching.IsComplete(); };
  co_await ShowProgressUntil(isFetched);

  const auto [file, latest] = fetching.Result();
  // From here on a reload starts from the guide that came back with the file, not from the one
  // that was passed in.
  stored_.Listed = latest;
  const auto reader = std::make_shared<LoadGuideFile>();
  const auto loader = std::make_shared<GuideFileLoader>(reader, file);
  loader->LoadInBackground();
  const auto isRead = [loader] { return loader->IsComplete(); };
  co_await ShowProgressUntil(isRead);
  // Missing XML is the sign of failure. The loader's text travels in the exception to the first
  // handler in LoadGuideManager.
  if (!reader->GuideXML()) throw UnreadablePackage(loader->Error());

  const auto build = [reader] {
    GuideXML document = *reader->TakeGuideXML();
    // The data manager is built from the document before the document is moved into ContentOf; the
    // other way round it would read a moved-from object.
    auto dataManager = std::make_shared<GuideDataManager>(document);
    return std::pair(std::move(dataManager), ContentOf(std::move(document)));
  };
  auto [dataManager, content] = co_await engine::StartJob(build);
  stored_.Content = content;
  // A structured binding isn't moved implicitly on return, so without std::move the pointer would
  // be copied.
  co_return std::move(dataManager);
}

// The order matters: the data manager is set before the UI and the loaders start, and files and
// sprites are attached to the records before models and media are loaded.
Routine GuidesManager::SuccessfulGuideRead(std::shared_ptr<GuideDataManager> dataManager) {
  SetDataManager(dataManager);
  DestroyLayoutGrabs();
  GuidesUI::Instance->Initialise();
  GuidesUI::GuideStartPanel()->ShowLoadingProgressPanel(kLoading);
  co_await InitialiseCADFileLinkages(dataManager);
  co_await InitialiseMediaImageSprites(dataManager);
  co_await GuideModelsManager::Instance->LoadGuideModels();
  // Leaving here keeps isGuideLoaded_ false, so ReturnToTitle does nothing for a guide that got no
  // further.
  if (!GuideModelsManager::Instance->StartingModelsLoaded()) co_return;  // closing its message leaves the guide
  co_await GuideMediaManager::Instance->LoadGuideMedia();
  // Set before the event, so its handlers already find the guide marked as loaded.
  isGuideLoaded_ = true;
  OnGuideReadSuccessful();
  // Records that couldn't be used don't stop the load; they are listed once the guide is ready.
  if (!dataManager->UnusableRecords().empty())
    GuidesUI::GuideStartPanel()->ShowErrorPanel("Error:", FirstLines(dataManager->UnusableRecords()));
}

// Clearing the flag first makes a second call return at once until a reload has finished. The step
// is unloaded before models, media and shapes, so its monitors can still save and hide what they
// show.
void GuidesManager::ReturnToTitle() {
  if (!isGuideLoaded_) return;
  isGuideLoaded_ = false;
  starting_.Stop();
  if (stepTracker_->IsStepLoaded()) stepTracker_->OnUnloadStep();
  OnReturnToTitle();
  if (GuideSnapCommentManager::Instance) GuideSnapCommentManager::Instance->Hide();
  GuidesUI::Instance->ShowGuideStartPanel();
  GuideModelsManager::Instance->UnloadAllModels();
  GuideMediaManager::Instance->UnloadAllMedia();
  ShapesManager::Instance->UnloadAllShapes();
  Toolbox::Instance->UnloadTools();
  if (AutoPlaybackManager::IsOn()) AutoPlaybackManager::Instance->SetAutoPlaybackModeOn(false);
  loading_ = StartRoutine(ReloadGuide());
}

Routine GuidesManager::ReloadGuide() {
  co_await engine::EndOfFrame();  // the unloaded objects are gone
  stepTracker_->Reset();
  // Refresh looks up the failed steps in the present data manager to clear their marks, so it has
  // to run before the reload replaces that manager.
  progressTracker_->Refresh();
  co_await LoadGuideManager(stored_.Listed);
}

}  // namespace brindlow
