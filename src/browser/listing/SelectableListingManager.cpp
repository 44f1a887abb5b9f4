/*
 * Keeps the options, the open folder and the finished listing, and rebuilds them in two steps.
 * EnsurePrepared has the derived class build its folders when the side on show (cache or platform,
 * paged or not) differs from the one last prepared; GetCurrentListing then collects sorted folders
 * and items once and keeps them. Changed data resets preparedFor_, while a changed option or
 * folder drops only currentListing_. Paged requests use the same prepared folders but leave the
 * items to PagedListingManager.
 */
#include "browser/listing/SelectableListingManager.h"

#include "browser/listing/FolderTree.h"
#include "browser/listing/PagedListingManager.h"
#include "engine/core/Log.h"

namespace brindlow {

void SelectableListingManager::SetProjects(ProjectFolders projectFolders) {
  projectFolders_ = std::move(projectFolders);
  projectDataSet_ = true;
  MarkUnprepared();
}

void SelectableListingManager::ClearProjects() {
  SetProjects({});
  // Has to follow SetProjects, which sets the flag even for an empty list.
  projectDataSet_ = false;
}

void SelectableListingManager::SetServerCacheHandler(std::shared_ptr<ServerCacheHandler> serverCacheHandler) {
  serverCacheHandler_ = std::move(serverCacheHandler);
  CachedFilesChanged();
}

void SelectableListingManager::MarkDataChanged(bool isOfCache) {
  // A change on the side that is not prepared needs no mark, since switching to that side makes
  // EnsurePrepared rebuild anyway.
  if (preparedFor_ && preparedFor_->isCachedOnly == isOfCache) MarkUnprepared();
}

void SelectableListingManager::ClearData() {
  ClearProjects();
  OpenProjectFolder(nullptr);
  initialRefreshRequired_ = true;
}

bool SelectableListingManager::SetFilteringState(const SelectableListingFilterOptions& options) {
  // Comes before the comparison, so that unchanged options also end the initial refresh once both
  // folders and items are there.
  if (projectDataSet_ && IsItemDataSet()) initialRefreshRequired_ = false;
  if (options == filterOptions_) return false;
  filterOptions_ = options;
  ForceFilterListing();
  return true;
}

void SelectableListingManager::ChangeFilterState(const SelectableListingFilterOptions& options) {
  // Both tests compare the old options with the new, so they must run before SetFilteringState
  // overwrites the old ones.
  const bool endsGrouping = filterOptions_.ProjectsListing && !options.ProjectsListing;
  const bool hidesOpenFolder = filterOptions_.ShowCommonFiles && !options.ShowCommonFiles && options.ProjectsListing &&
                               currentFolder_ && currentFolder_->IsCommonFolder();
  if (endsGrouping || hidesOpenFolder) OpenProjectFolder(nullptr);
  SetFilteringState(options);
}

void SelectableListingManager::OpenProjectFolder(std::shared_ptr<ProjectFolder> projectFolder) {
  currentFolder_ = std::move(projectFolder);
  ForceFilterListing();
}

void SelectableListingManager::PageBack() {
  if (currentFolder_) OpenProjectFolder(currentFolder_->ParentFolder());
}

void SelectableListingManager::EnsurePrepared(bool usePagedLogicForFolders) {
  // The cache is never paged: with CachedOnly set, a paged and an unpaged call both give {true,
  // false}, and alternating between them rebuilds nothing.
  const Side side{filterOptions_.CachedOnly, usePagedLogicForFolders && !filterOptions_.CachedOnly};
  if (preparedFor_ == side) return;
  // Opening the folder from the new tree also drops the finished listing, which may still point to
  // folders of the old one.
  OpenProjectFolder(PrepareData(side.usesPagedLogic));
  preparedFor_ = side;
}

ProjectFolders SelectableListingManager::SortedProjects() const {
  ProjectFolders folders = GetFilteredProjects();
  SortProjects(folders, filterOptions_.SortType);
  return folders;
}

const ListedRecords& SelectableListingManager::GetCurrentListing(bool usePagedFolderSanitization) {
  EnsurePrepared(usePagedFolderSanitization);
  initialRefreshRequired_ = false;
  if (!currentListing_) {
    currentListing_.emplace();
    // The listing holds plain pointers and the shared ones end with this loop, so the derived
    // class must keep the folders alive.
    for (const std::shared_ptr<ProjectFolder>& folder : SortedProjects()) currentListing_->push_back(folder.get());
    CollectItems(*currentListing_);
  }
  return *currentListing_;
}

void SelectableListingManager::RequestCurrentListingPageAsync(
    std::shared_ptr<BaseListingPageQuery> query, std::function<void(const ListingPageResult&)> onComplete) {
  EnsurePrepared(true);
  query->UpdateQueryWithFoldersAlreadyOnPage(SortedProjects());
  query->EscapeSearchTerm();  // to compare it with the running query, which is escaped
  PagedListingManager& pages = PagedListingManager::Instance();
  // A repeated query is dropped together with its onComplete; only the callback of the running
  // request remains.
  if (pages.IsQueryCurrentlyBeingProcessed(*query))
    engine::Log::Info("This Page Query is already being processed, so this new request will be ignored");
  else
    pages.AcquireListingPageAsync(std::move(query), std::move(onComplete));
}

}  // namespace brindlow
