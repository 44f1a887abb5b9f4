/*
 * Chooses the folders and items that the open level shows for one kind of item. PrepareData takes
 * either the platform's items or the cache's and builds the folder tree from them;
 * GetFilteredProjects and CollectItems only read that tree and those items, so it has to run
 * before them. SetItems and ClearData change the source and leave the rebuilding to the next
 * request.
 */
#include "browser/listing/ProjectListingManager.h"

#include "browser/listing/FreedOnWorker.h"
#include "web/cache/ServerCacheHandler.h"

namespace brindlow {

void ProjectListingManager::SetItems(std::shared_ptr<const ListingIndex> items) {
  items_ = std::move(items);
  ItemsChanged();
}

void ProjectListingManager::ClearData() {
  SelectableListingManager::ClearData();
  // shownItems_ stays null only until PrepareData runs again, which the base call ensures by
  // marking the listing unprepared.
  items_ = shownItems_ = nullptr;
  tree_ = {};
}

ListingIndex ProjectListingManager::ReadCachedItems() const {
  const std::shared_ptr<ServerCacheHandler> cache = ServerCache();
  if (!cache) return {};
  switch (kind_) {
    case EModelListingSelectableType::Guide:
      return ListingIndex(cache->GetCachedGuides());
    case EModelListingSelectableType::Panoramic:
      return ListingIndex(cache->GetCachedPanoramicFiles());
    case EModelListingSelectableType::Experience:
      return ListingIndex(cache->GetCachedExperiences());
    default:
      return ListingIndex(cache->GetCachedModels());
  }
}

std::shared_ptr<ProjectFolder> ProjectListingManager::PrepareData(bool usePagedLogicForFolders) {
  if (Options().CachedOnly)
    shownItems_ = FreedOnWorker(ReadCachedItems());
  else
    shownItems_ = items_ ? items_ : std::make_shared<ListingIndex>();
  tree_ = FolderTree(Projects(), *shownItems_, kind_, usePagedLogicForFolders);
  // The new tree has new folder objects, so the open folder is looked up by its id. If it is gone,
  // the null result leads back to the root.
  return CurrentFolder() ? tree_.Find(CurrentFolder()->Id) : nullptr;
}

bool ProjectListingManager::PassesCommonRules(engine::Guid folderId) const {
  // ShowOnlyCommonFiles wins: when it is set, ShowCommonFiles is not looked at.
  if (Options().ShowOnlyCommonFiles) return tree_.IsCommon(folderId);
  return Options().ShowCommonFiles || !tree_.IsCommon(folderId);
}

ProjectFolders ProjectListingManager::GetFilteredProjects() const {
  // A search hides the folders, except in a paged listing with a folder open, which keeps its
  // sub-folders.
  if (!Options().ProjectsListing || (IsSearching() && !(IsPaged() && CurrentFolder()))) return {};
  if (CurrentFolder()) return CurrentFolder()->GetSubFolders();
  ProjectFolders roots = tree_.Roots();
  std::erase_if(roots, [this](const auto& root) { return !PassesCommonRules(root->Id); });
  return roots;
}

void ProjectListingManager::CollectItems(ListedRecords& listing) const {
  const ProjectFolder* open = CurrentFolder().get();
  // At the root of a grouped listing the items stay inside their folders, until a search lists
  // them directly.
  if (!open && Options().ProjectsListing && !IsSearching()) return;
  std::unordered_set<engine::Guid> folders;
  if (open) folders = IsSearching() ? FolderTree::IdsFrom(*open) : std::unordered_set{open->Id};
  const auto isShown = [&](const ListingIndex::Entry& item) {
    return (!open || folders.contains(item.FolderId)) && PassesCommonRules(item.FolderId);
  };
  shownItems_->Collect(Options().SortType, Options().SearchTerm(), isShown, listing);
}

}  // namespace brindlow
