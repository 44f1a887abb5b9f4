/*
 * Gathers the folders and records that a layout's browser lists in its current view mode. Models
 * given to SetModelFiles go on to the LibraryManager, whose LibrariesObtained event leads to
 * OnLibrariesObtained; that drops the prepared data and raises LibrariesChanged. Views with
 * folders draw on PrepareData, GetFilteredProjects and CollectItems, while the others are indexed
 * straight from FlatItems. Cached files take a parallel path through cachedModels_, which is
 * emptied when the cache changes and rebuilt when a cached-only listing is next prepared.
 */
#include "browser/listing/ComponentListingManager.h"

#include <unordered_set>

#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/library/PoseableModelManager.h"
#include "scenes/pointclouds/PointCloudManager.h"
#include "web/cache/ServerCacheHandler.h"
#include "web/IsPlatformEnabled.h"

namespace brindlow {

// A layout waits for its libraries before it loads, so they are built now, whether a browser shows them or not.
void ComponentListingManager::SetLibraryManager(LibraryManager* libraryManager) {
  libraryManager_ = libraryManager;
  libraryManager->LibrariesObtained.Add(this, &ComponentListingManager::OnLibrariesObtained);
  RefreshCachedLibraries();
  RefreshServerLibraries();
  LibrariesChanged();
}

// Outside paged mode, null has the libraries rebuilt from an empty list, so that no forgotten
// model lingers in them.
void ComponentListingManager::SetModelFiles(std::shared_ptr<const ModelListing> models) {
  models_ = std::move(models);
  RefreshServerLibraries();
}

void ComponentListingManager::SetProjects(ProjectFolders projectFolders) {
  SelectableListingManager::SetProjects(std::move(projectFolders));
  if (libraryManager_ && libraryManager_->IsPagedMode()) RefreshServerLibraries();  // no models will follow
}

void ComponentListingManager::RefreshServerLibraries() {
  // Marked even when the refresh below cannot run, since the models or projects may have changed
  // all the same.
  MarkUnprepared();
  if (!libraryManager_ || !IsPlatformEnabled()) return;
  if (libraryManager_->IsPagedMode())
    libraryManager_->ObtainComponentLibrariesFromWeb();
  else
    libraryManager_->Refresh(models_ ? models_->Files() : CADFiles());
}

// The index and the library manager get the same list, because CollectItems later matches their
// records by address. The caller must make sure that libraryManager_ is set.
void ComponentListingManager::RefreshCachedLibraries() {
  const std::shared_ptr<ServerCacheHandler> cache = ServerCache();
  const CADFiles models = cache ? cache->GetCachedModels() : CADFiles();
  cachedModels_.emplace(models);
  libraryManager_->RefreshCache(models);
}

void ComponentListingManager::OnLibrariesObtained() {
  // The mark comes before the event, because a listener may list again at once and must not get
  // the old folders.
  MarkUnprepared();
  LibrariesChanged();
}

void ComponentListingManager::CachedFilesChanged() {
  SelectableListingManager::CachedFilesChanged();
  cachedModels_.reset();
}

void ComponentListingManager::ClearData() {
  SelectableListingManager::ClearData();
  SetModelFiles(nullptr);
  scans_.clear();
}

void ComponentListingManager::ChangeViewMode(EDataViewMode newViewMode) {
  currentDataViewMode_ = newViewMode;
  OpenProjectFolder(nullptr);
  MarkUnprepared();
  if (newViewMode == EDataViewMode::Points) RefreshScans();
}

void ComponentListingManager::RefreshScans() {
  // A fetch in progress is left to finish, and no second one is started beside it.
  if (PointCloudManager::Instance && !scansRefresh_.IsRunning())
    scansRefresh_ = PointCloudManager::Instance->StartRoutine(FetchScans());
}

engine::Routine ComponentListingManager::FetchScans() {
  scans_ = co_await PointCloudManager::Instance->GetPointCloudFiles();
  // The view can have changed during the wait. The scans are kept either way, but the event is
  // raised only for the view that shows them.
  if (currentDataViewMode_ == EDataViewMode::Points) LibrariesChanged();
}

bool ComponentListingManager::InitialRefreshRequired() const {
  return currentDataViewMode_ != EDataViewMode::Cintoo && SelectableListingManager::InitialRefreshRequired();
}

bool ComponentListingManager::HasFolders() const {
  return currentDataViewMode_ == EDataViewMode::Libraries || currentDataViewMode_ == EDataViewMode::Scenery;
}

const ListedRecords& ComponentListingManager::GetCurrentListing(bool usePagedFolderSanitization) {
  // Flat views are indexed again on each call, and the filter is then forced so that the listing
  // is collected from the new index and not kept from the last call.
  if (!HasFolders()) flatItems_ = ListingIndex(FlatItems());
  if (!HasFolders() || !libraryManager_) ForceFilterListing();
  return SelectableListingManager::GetCurrentListing(usePagedFolderSanitization);
}

std::shared_ptr<ProjectFolder> ComponentListingManager::PrepareData(bool) {
  if (!HasFolders() || !libraryManager_) return nullptr;
  const bool isCachedOnly = Options().CachedOnly;
  if (isCachedOnly && !cachedModels_) RefreshCachedLibraries();
  if (currentDataViewMode_ == EDataViewMode::Scenery)
    return libraryManager_->FilterSceneryFiles(Projects(), isCachedOnly, CurrentFolder().get());
  // The open library is looked up by name, so it is found again among rebuilt folders; one that
  // has vanished gives null.
  for (const std::shared_ptr<ProjectFolder>& library : libraryManager_->GetLibraryProjectFolders(isCachedOnly))
    if (CurrentFolder() && library->Name == CurrentFolder()->Name) return library;
  return nullptr;
}

ProjectFolders ComponentListingManager::GetFilteredProjects() const {
  if (!HasFolders() || !libraryManager_) return {};
  const bool isScenery = currentDataViewMode_ == EDataViewMode::Scenery;
  if (isScenery && !Options().ProjectsListing) return {};
  // Outside paged mode a search lists matching records without any folders.
  if (IsSearching() && !IsPaged()) return {};
  if (CurrentFolder()) return CurrentFolder()->GetSubFolders();
  return isScenery ? libraryManager_->GetRootSceneryFolders(Options().CachedOnly)
                   : libraryManager_->GetLibraryProjectFolders(Options().CachedOnly);
}

void ComponentListingManager::CollectItems(ListedRecords& listing) const {
  if (!HasFolders()) return flatItems_.Collect(Options().SortType, Options().SearchTerm(), {}, listing);
  if (!libraryManager_ || (!Options().CachedOnly && !models_)) return;

  // The level's items are picked from the index of all models, which has them in order already.
  std::unordered_set<const ModelListingSelectable*> level;
  const auto add = [&](const auto& items) {
    for (const auto& item : items) level.insert(item.get());
  };
  // A search takes in all of the open folder, or at the root all scenery or every library.
  // Unsearched, the root of the libraries leaves the level empty, so no records are collected and
  // only folders show.
  if (CurrentFolder())
    add(IsSearching() ? CurrentFolder()->GetAllSelectables() : CurrentFolder()->GetProjectSelectables());
  else if (currentDataViewMode_ == EDataViewMode::Scenery && (IsSearching() || !Options().ProjectsListing))
    add(libraryManager_->GetFilteredSceneryFiles(Options().CachedOnly));
  else if (currentDataViewMode_ == EDataViewMode::Libraries && IsSearching())
    for (const auto& library : libraryManager_->GetLibraryProjectFolders(Options().CachedOnly))
      add(library->GetAllSelectables());
  const auto isOnLevel = [&](const ListingIndex::Entry& entry) { return level.contains(entry.Record.get()); };
  // For a cached-only listing cachedModels_ must have a value by now, which PrepareData sees to.
  const ListingIndex& models = Options().CachedOnly ? *cachedModels_ : models_->Models();
  models.Collect(Options().SortType, Options().SearchTerm(), isOnLevel, listing);
}

CADFiles ComponentListingManager::FlatItems() const {
  const BaseComponentManager* layout = BaseComponentManager::Instance;
  const PoseableModelManager* figures = PoseableModelManager::Instance;
  const std::shared_ptr<ServerCacheHandler> cache = ServerCache();
  switch (currentDataViewMode_) {
    case EDataViewMode::Loaded:
      return layout ? layout->LoadedFiles() : CADFiles();
    case EDataViewMode::Recent:
      return layout ? layout->RecentFiles() : CADFiles();
    case EDataViewMode::Posed:
      return figures ? figures->GetPoseableModels().value_or(CADFiles()) : CADFiles();
    case EDataViewMode::Points:
      if (!Options().CachedOnly) return scans_;
      return cache ? cache->GetCachedScans() : CADFiles();
    // GetCurrentListing asks only for views without folders; one that has no source above gets an
    // empty list.
    default:
      return {};
  }
}

}  // namespace brindlow
