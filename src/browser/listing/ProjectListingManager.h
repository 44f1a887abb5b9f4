#pragma once

#include "browser/listing/FolderTree.h"
#include "browser/listing/SelectableListingManager.h"

namespace brindlow {

// The listing of one kind of item that lies in the platform's project folders: models, guides, panoramas or
// experiences. It shows either the platform's items or those in the cache, by the option CachedOnly.
class ProjectListingManager : public SelectableListingManager {
 public:
  explicit ProjectListingManager(EModelListingSelectableType kind) : kind_(kind) {}

  void SetItems(std::shared_ptr<const ListingIndex> items);  // the platform's; none forgets them
  void ItemsChanged() { MarkDataChanged(false); }
  void ClearData() override;

 protected:
  std::shared_ptr<ProjectFolder> PrepareData(bool usePagedLogicForFolders) override;
  ProjectFolders GetFilteredProjects() const override;
  void CollectItems(ListedRecords& listing) const override;
  bool IsItemDataSet() const override { return items_ != nullptr; }

 private:
  ListingIndex ReadCachedItems() const;
  bool PassesCommonRules(engine::Guid folderId) const;

  const EModelListingSelectableType kind_;
  std::shared_ptr<const ListingIndex> items_;
  std::shared_ptr<const ListingIndex> shownItems_;  // those, or the cache's
  FolderTree tree_;                                 // of the shown items
};

}  // namespace brindlow
