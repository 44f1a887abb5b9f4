#pragma once

#include "browser/listing/ModelListing.h"
#include "browser/listing/SelectableListingManager.h"

namespace brindlow {

class LibraryManager;

// The listing behind the tabs of a layout's browser. Libraries and scenery folders come from the LibraryManager, which
// this feeds with the models; the other tabs are short flat lists that are read afresh each time.
class ComponentListingManager : public SelectableListingManager {
 public:
  engine::Event<> LibrariesChanged;

  void SetLibraryManager(LibraryManager* libraryManager);
  void SetModelFiles(std::shared_ptr<const ModelListing> models);  // none forgets them; also after a change in them
  void ChangeViewMode(EDataViewMode newViewMode);                  // shows its root
  void RefreshScans();                                             // LibrariesChanged follows

  bool InitialRefreshRequired() const override;
  void SetProjects(ProjectFolders projectFolders) override;
  void CachedFilesChanged() override;
  void ClearData() override;
  const ListedRecords& GetCurrentListing(bool usePagedFolderSanitization) override;
  void ForceRefreshCurrentListing() override { MarkUnprepared(); }

 protected:
  std::shared_ptr<ProjectFolder> PrepareData(bool usePagedLogicForFolders) override;
  ProjectFolders GetFilteredProjects() const override;
  void CollectItems(ListedRecords& listing) const override;
  bool IsItemDataSet() const override { return models_ != nullptr; }

 private:
  bool HasFolders() const;
  void RefreshServerLibraries();
  void RefreshCachedLibraries();
  void OnLibrariesObtained();
  engine::Routine FetchScans();
  CADFiles FlatItems() const;

  engine::Ref<LibraryManager> libraryManager_;
  EDataViewMode currentDataViewMode_ = EDataViewMode::Libraries;
  std::shared_ptr<const ModelListing> models_;
  CADFiles scans_;  // as the platform listed them when their view was opened or refreshed
  engine::RoutineHandle scansRefresh_;
  ListingIndex flatItems_;                    // of a view without folders
  std::optional<ListingIndex> cachedModels_;  // as the library manager has them; none: out of date
};

}  // namespace brindlow
