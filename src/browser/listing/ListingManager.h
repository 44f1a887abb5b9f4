#pragma once

#include <memory>
#include <string>
#include <vector>

#include "browser/listing/ComponentListingManager.h"
#include "browser/listing/ModelListing.h"
#include "browser/listing/ProjectListingManager.h"
#include "browser/listing/SelectableRefreshManager.h"

namespace brindlow {

// Which browser: the one that opens models, or the one that adds components to a layout.
enum class BrowserMenuType { Main, Layout, None };
ENUM_NAMES(BrowserMenuType, Main, Layout, None)

// The listings behind all browsers, which use it in turn: what one has fetched, the next shows without fetching. It
// has a listing manager for each kind of content and knows which of them is on show. Main thread.
class ListingManager : public engine::Object {
 public:
  static ListingManager& Instance();
  ListingManager();

  // Of the browser that changed the display mode last.
  engine::Callback<> RefreshCompleteAction;  // the listing has changed: ask for it again
  engine::Callback<const std::string&, const std::string&> OnRefreshErrorAction;
  engine::Event<> CachedFilesChanged;  // a file has come into the cache or left it

  // The mode ------------------------------------------------------------------------------------------
  // False when neither changes. The options are taken only with a new display type.
  bool ChangeDisplayMode(BrowserMenuType newMenuType, EDataViewMode newDisplayType,
                         const SelectableListingFilterOptions& filterOptions);
  bool ChangeDisplayType(EDataViewMode newDisplayType);
  void ResetListingManagerState();  // the next browser that is shown starts afresh; a refresh under way is given up
  BrowserMenuType CurrentMenuType() const { return currentSelectModelMenuType_; }

  // Browsing ------------------------------------------------------------------------------------------
  SelectableListingManager& Current() const { return *currentSelectableListingManager_; }
  bool RefreshRequired() const { return Current().InitialRefreshRequired(); }
  void FilterOptionsChanged(const SelectableListingFilterOptions& filterOptions);
  // Starts the listing's first refresh if that is still due. None while a refresh runs: RefreshCompleteAction follows.
  const ListedRecords* GetCurrentListing(bool usePagedFolderSanitization);
  void RefreshListingData();  // of the current mode
  SelectableRefreshManager& RefreshManager() { return refreshManager_; }

  // What is listed ------------------------------------------------------------------------------------
  void SetProjects(const ProjectFolders& projectFolders);
  void ClearProjects();
  void SetModelFiles(std::shared_ptr<ModelListing> models);
  void ClearModels() { SetModelFiles(nullptr); }
  void SetGuideFiles(std::shared_ptr<const ListingIndex> guides) { guideListingManager_.SetItems(std::move(guides)); }
  void SetPanoramicFiles(std::shared_ptr<const ListingIndex> panoramas);
  void FollowFileCache();  // the one that is registered now
  void ClearData();        // everything is fetched again when it is next shown

  // The listed record unless `forceAcquireFromServer`, else the platform's.
  engine::Task<AcquireCADFileResult> GetModelByIDAsync(engine::Guid id, bool forceAcquireFromServer);

 private:
  std::vector<SelectableListingManager*> All();
  void MakeCurrent(EDataViewMode mode);
  void SetLibraryManager(LibraryManager* libraryManager);
  void OnRefreshError(const std::string& errorTitle, const std::string& errorMessage);
  void OnServerCacheChanged();
  void OnCachedFilesChanged();
  void OnModelRecordChanged(std::shared_ptr<CADFile> file);

  ProjectListingManager modelListingManager_{EModelListingSelectableType::CADFile};
  ProjectListingManager guideListingManager_{EModelListingSelectableType::Guide};
  ProjectListingManager panoramicListingManager_{EModelListingSelectableType::Panoramic};
  ProjectListingManager experienceListingManager_{EModelListingSelectableType::Experience};
  ComponentListingManager componentListingManager_;
  SelectableListingManager* currentSelectableListingManager_ = &modelListingManager_;
  SelectableRefreshManager refreshManager_{*this};
  SelectableListingManager* refreshed_ = nullptr;  // by the latest refresh

  BrowserMenuType currentSelectModelMenuType_ = BrowserMenuType::None;
  EDataViewMode currentDataViewMode_ = EDataViewMode::None;
  SelectableListingFilterOptions currentFilteringOptions_;
  std::shared_ptr<ModelListing> models_;
  std::weak_ptr<FileCacheManager> fileCache_;
  std::weak_ptr<ServerCacheHandler> serverCache_;
};

}  // namespace brindlow
