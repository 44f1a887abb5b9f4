/*
 * Runs a refresh as one routine that loads the project folders, then the items of one kind, and
 * stores both in the ListingManager. Start launches MonitorRefresh unless one is running; this
 * awaits AcquireProjectList and then the Acquire method it was given, each of which waits in
 * MonitorLoad while the progress is shown. Items are indexed in a job before they are stored. An
 * error travels back as the Outcome and becomes OnRefreshErrorAction; otherwise
 * OnRefreshCompleteAction is raised.
 */
#include "browser/listing/SelectableRefreshManager.h"

#include "browser/listing/FreedOnWorker.h"
#include "browser/listing/ListingManager.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

namespace {

void ShowMessage(std::string_view activity, const std::string& kind) {
  if (IProgressIndicator* indicator = ApplicationManager::Instance().ProgressIndicator())
    indicator->ShowProgress(fmt::format("{} {} Data...", activity, kind));
}

void ShowProgress(float value) {
  if (IProgressIndicator* indicator = ApplicationManager::Instance().ProgressIndicator()) indicator->SetProgress(value);
}

// The job shares ownership of the load, so the result that it indexes stays alive even if the
// routine awaiting it is stopped.
template <class Record>
engine::Job<std::shared_ptr<ListingIndex>> StartIndexing(std::shared_ptr<SelectionLoad<Record>> load) {
  return engine::StartJob([load = std::move(load)] { return FreedOnWorker(ListingIndex(load->Result())); });
}

}  // namespace

void CorrectLegacyFolderNames(const ProjectFolders& folders) {
  // The first folder decides for the whole list: if it has a type, no name is touched.
  if (folders.empty() || !folders.front()->Type.empty()) return;
  for (const std::shared_ptr<ProjectFolder>& folder : folders)
    for (const std::string_view start : {"(User) ", "(Project) "})
      if (folder->Name.starts_with(start)) {
        folder->Name.erase(0, start.size());
        // At most one start is removed, so "(User) (Project) Bridge" becomes "(Project) Bridge".
        break;
      }
}

SelectableRefreshManager& SelectableRefreshManager::Instance() {
  return ListingManager::Instance().RefreshManager();
}

void SelectableRefreshManager::RefreshModels(bool forceRefresh) {
  Start("Model", &SelectableRefreshManager::AcquireModelList, forceRefresh);
}

void SelectableRefreshManager::RefreshGuides(bool forceRefresh) {
  Start("Guides", &SelectableRefreshManager::AcquireGuideList, forceRefresh);
}

void SelectableRefreshManager::RefreshPanoramics(bool forceRefresh) {
  Start("Panoramic", &SelectableRefreshManager::AcquirePanoramicList, forceRefresh);
}

void SelectableRefreshManager::RefreshProjectsOnly(bool forceRefresh) {
  Start("Projects", nullptr, forceRefresh);
}

// A null `acquireItems` refreshes the project folders alone. The request is dropped, even with
// `forceRefresh`, while another refresh is running.
void SelectableRefreshManager::Start(std::string kind, Acquire acquireItems, bool forceRefresh) {
  if (!IsRefreshing()) refresh_ = engine::StartRoutine(MonitorRefresh(std::move(kind), acquireItems, forceRefresh));
}

bool SelectableRefreshManager::Cancel() {
  if (!IsRefreshing()) return false;
  // Empties refresh_ before stopping the routine, so IsRefreshing is already false while Stop
  // runs.
  std::exchange(refresh_, {}).Stop();
  // The stopped routine no longer reaches its own final ShowProgress, so the indicator is brought
  // to its end here.
  ShowProgress(1);
  return true;
}

engine::Routine SelectableRefreshManager::MonitorRefresh(std::string kind, Acquire acquireItems, bool forceRefresh) {
  ShowMessage("Refreshing", kind);
  co_await AcquireProjectList(forceRefresh);
  std::optional<RefreshError> error;
  // A failed load of the items comes back as a value, so the clean-up below runs for success and
  // failure alike.
  if (acquireItems) error = co_await (this->*acquireItems)(forceRefresh);
  // Before the events: their handlers ask for the listing, and may begin the next refresh.
  refresh_ = {};
  ShowProgress(1);
  if (error)
    OnRefreshErrorAction(error->title, error->message);
  else
    OnRefreshCompleteAction();
}

// Starts the load and returns when it is complete, whether it succeeded or not; the caller has to
// ask IsError. It polls once a frame, and the first check comes a frame after the start.
engine::Routine SelectableRefreshManager::MonitorLoad(std::shared_ptr<BackgroundLoad> load, std::string kind) {
  ShowMessage("Downloading", kind);
  load->LoadInBackground();
  bool isProcessing = false;
  do {
    co_await engine::NextFrame();
    // The exchange lets the message through only the first time that processing is seen, not on
    // each later frame.
    if (load->IsProcessing() && !std::exchange(isProcessing, true)) ShowMessage("Processing", kind);
    ShowProgress(BackgroundLoad::Progress());
  } while (!load->IsComplete());
}

// Without folders the items still get those that they name, so a failure here is no error.
engine::Routine SelectableRefreshManager::AcquireProjectList(bool forceRefresh) {
  const auto load = std::make_shared<LoadProjectSelection>(forceRefresh);
  co_await MonitorLoad(load, "Project");
  // Changes the folder records in place, so it must come before they are handed to the listing
  // manager.
  CorrectLegacyFolderNames(load->Result());
  if (load->Result().empty())
    listingManager_.ClearProjects();
  else
    listingManager_.SetProjects(load->Result());
}

SelectableRefreshManager::Outcome SelectableRefreshManager::AcquireModelList(bool forceRefresh) {
  auto load = std::make_shared<LoadModelSelection>(forceRefresh);
  co_await MonitorLoad(load, "Model");
  // After a failed load the models stored earlier stay, whereas a load that succeeds with an empty
  // list clears them below and is reported as an error too.
  if (load->IsError()) co_return RefreshError{"Model Selection", load->Error()};
  if (load->Result().empty()) {
    listingManager_.ClearModels();
    co_return RefreshError{"Model Selection", "No models are available.\n\nPlease try again later."};
  }
  auto index = [load = std::move(load)] {  // which then ends on the worker too
    CADFiles files = load->Result();
    // Files of the upload type "ARR_Only" are kept out of the listing. They are removed from the
    // job's own list before the index is built.
    std::erase_if(files, [](const auto& file) { return file->ARRUploadType() == "ARR_Only"; });
    return FreedOnWorker(ModelListing(std::move(files)));
  };
  // Only the indexing happens in the job; storing waits until the routine resumes, so a refresh
  // cancelled meanwhile stores nothing.
  listingManager_.SetModelFiles(co_await engine::StartJob(std::move(index)));
  co_return std::nullopt;
}

SelectableRefreshManager::Outcome SelectableRefreshManager::AcquireGuideList(bool forceRefresh) {
  const auto load = std::make_shared<LoadGuideSelection>(forceRefresh);
  co_await MonitorLoad(load, "Guide");
  if (load->IsError()) co_return RefreshError{"Guide Selection", load->Error()};
  // Unlike for models, an empty result is no error here: it is indexed and stored like any other.
  listingManager_.SetGuideFiles(co_await StartIndexing(load));
  co_return std::nullopt;
}

SelectableRefreshManager::Outcome SelectableRefreshManager::AcquirePanoramicList(bool forceRefresh) {
  const auto load = std::make_shared<LoadPanoramicSelection>(forceRefresh);
  co_await MonitorLoad(load, "Panoramic");
  if (load->IsError()) co_return RefreshError{"Panoramic Selection", load->Error()};
  // As with guides, an empty list is stored and the refresh counts as complete.
  listingManager_.SetPanoramicFiles(co_await StartIndexing(load));
  co_return std::nullopt;
}

}  // namespace brindlow
