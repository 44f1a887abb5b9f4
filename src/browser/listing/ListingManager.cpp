/*
 * Passes the browser's calls on to one of five listing managers and hands new data to those it
 * concerns. A display mode picks the current manager; GetCurrentListing then starts its first
 * refresh if that is due and returns null while refreshManager_ is busy, until
 * RefreshCompleteAction tells the browser to ask again. Models, projects and cache events come in
 * through the setters and handlers below, whatever the mode. The models are shared: models_ and
 * the managers refer to one ModelListing, which is changed in place when a single record changes.
 */
#include "browser/listing/ListingManager.h"

#include "engine/core/Log.h"
#include "layoutmodel/library/LibraryManager.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "web/ModelRecords.h"
#include "web/PreferenceManager.h"

namespace brindlow {

namespace {

// Used both to subscribe and to unsubscribe, so that the two can't drift apart. The pointers lead
// into `cache` and are good only as long as it lives.
auto ListingEventsOf(ServerCacheHandler& cache) {
  return std::array{&cache.CachedModelListingChanged, &cache.CachedExperienceListingChanged,
                    &cache.CachedGuideListingChanged, &cache.CachedPanoramicListingChanged,
                    &cache.CachedScanListingChanged};
}

}  // namespace

ListingManager& ListingManager::Instance() {
  static ListingManager& manager = *new ListingManager;  // never destroyed: thumbnails must not outlive the renderer
  return manager;
}

ListingManager::ListingManager() {
  ApplicationManager::Instance().OstrelConnectionChanged.Add(this, &ListingManager::ClearData);
  ModelRecords::Instance().Changed.Add(this, &ListingManager::OnModelRecordChanged);
  // The lambda looks at RefreshCompleteAction when the event fires, so it reaches whatever browser
  // has set it by then.
  refreshManager_.OnRefreshCompleteAction.Add(this, [this] { RefreshCompleteAction(); });
  refreshManager_.OnRefreshErrorAction.Add(this, &ListingManager::OnRefreshError);
  componentListingManager_.LibrariesChanged.Add(this, [this] { RefreshCompleteAction(); });
  // Ready covers a library manager that comes later, the next line one that is there already.
  LibraryManager::Ready.Add(this, &ListingManager::SetLibraryManager);
  if (LibraryManager::Instance) SetLibraryManager(LibraryManager::Instance);
}

// A manager missing here would get no projects, no server cache and no ClearData.
std::vector<SelectableListingManager*> ListingManager::All() {
  return {&modelListingManager_, &guideListingManager_, &panoramicListingManager_, &experienceListingManager_,
          &componentListingManager_};
}

// The mode ------------------------------------------------------------------------------------------

bool ListingManager::ChangeDisplayMode(BrowserMenuType newMenuType, EDataViewMode newDisplayType,
                                       const SelectableListingFilterOptions& filterOptions) {
  // A change of menu alone returns true as well, but leaves the filter options and the current
  // manager as they are.
  const bool isOtherMenu = std::exchange(currentSelectModelMenuType_, newMenuType) != newMenuType;
  if (newDisplayType == currentDataViewMode_) return isOtherMenu;
  // Stored first, because ChangeDisplayType hands them to the manager it makes current.
  currentFilteringOptions_ = filterOptions;
  return ChangeDisplayType(newDisplayType);
}

bool ListingManager::ChangeDisplayType(EDataViewMode newDisplayType) {
  if (std::exchange(currentDataViewMode_, newDisplayType) == newDisplayType) return false;
  // Has to precede Current(), or the filter would go to the manager of the former mode.
  MakeCurrent(newDisplayType);
  if (Current().SetFilteringState(currentFilteringOptions_) && !currentFilteringOptions_.ProjectsListing)
    Current().OpenProjectFolder(nullptr);
  return true;
}

void ListingManager::MakeCurrent(EDataViewMode mode) {
  switch (mode) {
    case EDataViewMode::CADFiles:
      currentSelectableListingManager_ = &modelListingManager_;
      break;
    case EDataViewMode::Guides:
      currentSelectableListingManager_ = &guideListingManager_;
      break;
    case EDataViewMode::Panoramics:
      currentSelectableListingManager_ = &panoramicListingManager_;
      break;
    case EDataViewMode::Experiences:
      currentSelectableListingManager_ = &experienceListingManager_;
      break;
    // These modes keep the former manager, so Current() has one to return in every mode.
    case EDataViewMode::None:
    case EDataViewMode::Outputs:
      break;
    // Modes without a case above, such as Libraries, Scenery and Points, share one manager, which
    // must also be told which of them is meant.
    default:
      componentListingManager_.ChangeViewMode(mode);
      currentSelectableListingManager_ = &componentListingManager_;
  }
}

// RefreshListingData marks the first refresh as done when it starts. If it is cancelled here, the
// mark is taken back on refreshed_, which need not be the current manager any more.
void ListingManager::ResetListingManagerState() {
  // Its progress panel would go on standing before whatever comes next.
  if (refreshManager_.Cancel() && refreshed_) refreshed_->SetInitialRefreshState(true);
  currentSelectModelMenuType_ = BrowserMenuType::None;
  // With None stored, going back to the same display type counts as a change and takes the filter
  // options anew.
  currentDataViewMode_ = EDataViewMode::None;
  RefreshCompleteAction.Clear();
  OnRefreshErrorAction.Clear();
}

// Browsing ------------------------------------------------------------------------------------------

void ListingManager::FilterOptionsChanged(const SelectableListingFilterOptions& filterOptions) {
  // Kept for the next change of display type, which passes them to another manager.
  currentFilteringOptions_ = filterOptions;
  Current().ChangeFilterState(filterOptions);
}

const ListedRecords* ListingManager::GetCurrentListing(bool usePagedFolderSanitization) {
  if (RefreshRequired()) RefreshListingData();
  // Asked after the call above, so that a refresh it has just started already yields null.
  return refreshManager_.IsRefreshing() ? nullptr : &Current().GetCurrentListing(usePagedFolderSanitization);
}

void ListingManager::RefreshListingData() {
  if (refreshManager_.IsRefreshing()) return;  // perhaps of another kind: a first refresh stays due
  refreshed_ = &Current();
  // Cleared before the refresh starts; otherwise each GetCurrentListing after it would find a
  // first refresh due again.
  refreshed_->SetInitialRefreshState(false);
  void (SelectableRefreshManager::*refresh)(bool) = nullptr;
  switch (currentDataViewMode_) {
    case EDataViewMode::CADFiles:
    case EDataViewMode::Experiences:
    case EDataViewMode::Libraries:
    case EDataViewMode::Scenery:
      refresh = &SelectableRefreshManager::RefreshModels;
      break;
    case EDataViewMode::Guides:
      refresh = &SelectableRefreshManager::RefreshGuides;
      break;
    case EDataViewMode::Panoramics:
      refresh = &SelectableRefreshManager::RefreshPanoramics;
      break;
    case EDataViewMode::Points:
      // Scans are the component manager's own affair and skip the client and paging checks below.
      return componentListingManager_.RefreshScans();
    default:
      return;
  }
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  // Overrides the choice made above: without an enabled client, or with paged listing, only the
  // projects are fetched.
  if (!client || !client->IsEnabled() || PreferenceManager::Instance().UsePagedModelListing())
    refresh = &SelectableRefreshManager::RefreshProjectsOnly;
  (refreshManager_.*refresh)(true);
}

void ListingManager::OnRefreshError(const std::string& errorTitle, const std::string& errorMessage) {
  OnRefreshErrorAction(errorTitle, errorMessage);
  Current().SetInitialRefreshState(true);  // a listing that has never arrived is tried again when it is next asked for
}

// What is listed ------------------------------------------------------------------------------------

void ListingManager::SetProjects(const ProjectFolders& projectFolders) {
  for (SelectableListingManager* manager : All()) manager->SetProjects(projectFolders);
}

void ListingManager::ClearProjects() {
  for (SelectableListingManager* manager : All()) manager->ClearProjects();
}

void ListingManager::SetModelFiles(std::shared_ptr<ModelListing> models) {
  models_ = std::move(models);
  using Index = std::shared_ptr<const ListingIndex>;
  // Points at the index inside the ModelListing but shares ownership of the whole, so the listing
  // lives as long as a manager holds either index.
  modelListingManager_.SetItems(models_ ? Index(models_, &models_->Models()) : nullptr);
  experienceListingManager_.SetItems(models_ ? Index(models_, &models_->Experiences()) : nullptr);
  componentListingManager_.SetModelFiles(models_);
}

void ListingManager::SetLibraryManager(LibraryManager* libraryManager) {
  FollowFileCache();
  componentListingManager_.SetLibraryManager(libraryManager);
}

void ListingManager::SetPanoramicFiles(std::shared_ptr<const ListingIndex> panoramas) {
  panoramicListingManager_.SetItems(std::move(panoramas));
}

void ListingManager::ClearData() {
  refreshManager_.Cancel();  // what it would bring is of the platform or the user before
  models_.reset();
  for (SelectableListingManager* manager : All()) manager->ClearData();
  // Last, so that a browser asking again at once finds the managers emptied.
  RefreshCompleteAction();
}

void ListingManager::FollowFileCache() {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  // Stops when the cache is the one already followed: subscribing twice would run each handler
  // twice.
  if (!cache || cache == fileCache_.lock()) return;
  fileCache_ = cache;
  cache->CacheCleared.Add(this, &ListingManager::ClearData);
  cache->CacheChanged.Add(this, &ListingManager::OnServerCacheChanged);
  // The cache may have a current server cache already, for which no event would come.
  OnServerCacheChanged();
}

void ListingManager::OnServerCacheChanged() {
  // Unsubscribing first also keeps the handlers single when the server cache is still the same.
  // The weak pointer is empty if the former one is gone.
  if (const std::shared_ptr<ServerCacheHandler> before = serverCache_.lock())
    for (engine::Event<>* changed : ListingEventsOf(*before)) changed->RemoveAll(this);
  const std::shared_ptr<FileCacheManager> cache = fileCache_.lock();
  const std::shared_ptr<ServerCacheHandler> server = cache ? cache->CurrentServerCache() : nullptr;
  serverCache_ = server;
  if (server)
    for (engine::Event<>* changed : ListingEventsOf(*server)) changed->Add(this, &ListingManager::OnCachedFilesChanged);
  for (SelectableListingManager* manager : All()) manager->SetServerCacheHandler(server);
}

void ListingManager::OnCachedFilesChanged() {
  // The managers hear of it before the browsers, which may then ask them for the listing.
  for (SelectableListingManager* manager : All()) manager->CachedFilesChanged();
  CachedFilesChanged();
}

void ListingManager::OnModelRecordChanged(std::shared_ptr<CADFile> file) {
  if (!models_) return engine::Log::Info("CAD File listing not obtained");
  const bool isListed = models_->Replace(file);
  for (ProjectListingManager* manager : {&modelListingManager_, &experienceListingManager_}) {
    if (!isListed) manager->OpenProjectFolder(nullptr);
    // The managers keep the same index pointers while Replace alters the content behind them, so
    // they have to be told. Lists of bare pointers collected earlier may still name the replaced
    // record.
    manager->ItemsChanged();
  }
  componentListingManager_.SetModelFiles(models_);
  RefreshCompleteAction();
}

engine::Task<AcquireCADFileResult> ListingManager::GetModelByIDAsync(engine::Guid id, bool forceAcquireFromServer) {
  if (id.IsEmpty()) co_return AcquireCADFileResult{.Error = "Empty request GUID, can not obtain CADFile"};
  // A listed model or output answers without a request; only a miss or `forceAcquireFromServer`
  // goes on to ModelRecords.
  if (!forceAcquireFromServer && models_)
    if (std::shared_ptr<CADFile> listed = models_->GetModelByID(id)) co_return AcquireCADFileResult{.CADFile = listed};
  co_return co_await ModelRecords::Instance().Acquire(id, true, forceAcquireFromServer);
}

}  // namespace brindlow
