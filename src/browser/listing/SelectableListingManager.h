#pragma once

#include <functional>
#include <memory>

#include "browser/listing/ListingIndex.h"
#include "browser/listing/SelectableListingFilterOptions.h"
#include "engine/core/Event.h"
#include "web/ListingPageQuery.h"

namespace brindlow {

class ServerCacheHandler;

// Turns the flat lists of one kind of content into what the browser shows: the folders and items of the open level,
// filtered and sorted. Changes only mark what is out of date; the work is done when the listing is next asked for.
class SelectableListingManager : public engine::Object {
 public:
  virtual bool InitialRefreshRequired() const { return initialRefreshRequired_; }
  void SetInitialRefreshState(bool isRequired) { initialRefreshRequired_ = isRequired; }

  virtual void SetProjects(ProjectFolders projectFolders);
  void ClearProjects();
  void SetServerCacheHandler(std::shared_ptr<ServerCacheHandler> serverCacheHandler);
  virtual void CachedFilesChanged() { MarkDataChanged(true); }
  virtual void ClearData();  // forgets all that came from the platform

  // Takes the options of a browser that begins to show this listing; true when they differ from those before.
  bool SetFilteringState(const SelectableListingFilterOptions& options);
  // Takes the user's change, and leaves a folder that can no longer be shown.
  void ChangeFilterState(const SelectableListingFilterOptions& options);

  // Folders first, then items. A search lists what it finds in the open folder and all below, without the folders.
  // With `usePagedFolderSanitization` the platform's counts tell which folders are empty.
  // Good until the next call that changes a listing.
  virtual const ListedRecords& GetCurrentListing(bool usePagedFolderSanitization);
  // Puts the open level's folders on the query's first pages and sends it, unless it is under way already.
  void RequestCurrentListingPageAsync(std::shared_ptr<BaseListingPageQuery> query,
                                      std::function<void(const ListingPageResult&)> onComplete);
  void ForceFilterListing() { currentListing_.reset(); }
  virtual void ForceRefreshCurrentListing() {}

  const std::shared_ptr<ProjectFolder>& CurrentFolder() const { return currentFolder_; }  // none at the root
  void OpenProjectFolder(std::shared_ptr<ProjectFolder> projectFolder);
  bool PageBackAvailable() const { return currentFolder_ != nullptr; }
  void PageBack();  // to the open folder's parent

 protected:
  // Builds the folders of the side on show. Gives the one that stands for the open folder, or none.
  virtual std::shared_ptr<ProjectFolder> PrepareData(bool usePagedLogicForFolders) = 0;
  virtual ProjectFolders GetFilteredProjects() const = 0;  // of the open level, in any order
  virtual void CollectItems(ListedRecords& listing) const = 0;
  virtual bool IsItemDataSet() const = 0;

  void MarkDataChanged(bool isOfCache);
  void MarkUnprepared() { preparedFor_.reset(); }
  const SelectableListingFilterOptions& Options() const { return filterOptions_; }
  bool IsSearching() const { return !filterOptions_.SearchTerm().empty(); }
  // The platform sends the items page by page. It can't be asked for those of a folder and all below: during a search
  // the open folder keeps its sub-folders.
  bool IsPaged() const { return preparedFor_ && preparedFor_->usesPagedLogic; }
  const ProjectFolders& Projects() const { return projectFolders_; }
  std::shared_ptr<ServerCacheHandler> ServerCache() const { return serverCacheHandler_.lock(); }  // may be none

 private:
  struct Side {
    bool isCachedOnly, usesPagedLogic;
    friend bool operator==(Side, Side) = default;
  };
  void EnsurePrepared(bool usePagedLogicForFolders);
  ProjectFolders SortedProjects() const;

  ProjectFolders projectFolders_;
  bool projectDataSet_ = false;
  bool initialRefreshRequired_ = true;
  std::weak_ptr<ServerCacheHandler> serverCacheHandler_;
  SelectableListingFilterOptions filterOptions_;
  std::optional<Side> preparedFor_;
  std::shared_ptr<ProjectFolder> currentFolder_;
  std::optional<ListedRecords> currentListing_;  // none: out of date
};

}  // namespace brindlow
