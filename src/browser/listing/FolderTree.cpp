/*
 * Builds a pruned tree of cloned project folders for one kind of item. The constructor's order
 * matters: it links the clones, counts the items into them, drops the roots that
 * SanitizeProjectFolder rejects, and only then has the remaining folders count their children.
 * Lookups by id go through folders_, while roots_ holds the top level that is shown.
 */
#include "browser/listing/FolderTree.h"

#include <ranges>

#include "browser/listing/ListedName.h"

namespace brindlow {

namespace {

// Returns a reference, so that CountItems can increment the field in place. Kinds without a case
// of their own, CADFile among them, count as models.
int& CountOf(ProjectFolderContentCounts& counts, EModelListingSelectableType kind) {
  switch (kind) {
    case EModelListingSelectableType::Guide:
      return counts.Guides;
    case EModelListingSelectableType::Panoramic:
      return counts.PanoramicViewerFiles;
    case EModelListingSelectableType::Experience:
      return counts.Experiences;
    default:
      return counts.Models;
  }
}

// Each folder counts the folders below it.
void RefreshCounts(const ProjectFolders& folders) {
  for (const std::shared_ptr<ProjectFolder>& folder : folders) {
    folder->RefreshChildCounts();
    RefreshCounts(folder->GetSubFolders());
  }
}

void CollectIds(const ProjectFolder& folder, std::unordered_set<engine::Guid>& ids) {
  ids.insert(folder.Id);
  for (const std::shared_ptr<ProjectFolder>& below : folder.GetSubFolders()) CollectIds(*below, ids);
}

}  // namespace

FolderTree::FolderTree(const ProjectFolders& projects, const ListingIndex& items, EModelListingSelectableType kind,
                       bool usePagedLogic) {
  LinkProjectFolders(projects);
  if (!usePagedLogic) CountItems(items, kind);
  std::erase_if(roots_, [&](const auto& root) { return root->SanitizeProjectFolder(kind, true); });
  RefreshCounts(roots_);
}

void FolderTree::LinkProjectFolders(const ProjectFolders& projects) {
  roots_ = LinkClones(projects, folders_);
  // Searched from the back: with projects A, Common, B, Common the last one is marked. The flag
  // goes on the clone, not on the platform's record.
  const auto common = std::ranges::find_if(std::views::reverse(projects), [](const auto& project) {
    return project->Name == "Common" || project->Type == "Common";
  });
  if (common != projects.rend()) folders_.at((*common)->Id)->SetIsCommonFolder(true);
}

// Puts the numbers of listed items in place of the platform's counts.
void FolderTree::CountItems(const ListingIndex& items, EModelListingSelectableType kind) {
  // New objects instead of zeroed ones: whoever else holds the former counts keeps their numbers.
  for (const auto& [id, folder] : folders_) folder->ContentCounts = std::make_shared<ProjectFolderContentCounts>();
  ProjectFolders newRoots;
  for (const ListingIndex::Entry& item : items.Entries()) {
    ProjectFolder& folder = FolderOfItem(item.FolderId, item.Folder, folders_, newRoots);
    // A folder from newRoots was not reached by the loop above and may have no counts yet.
    if (!folder.ContentCounts) folder.ContentCounts = std::make_shared<ProjectFolderContentCounts>();
    ++CountOf(*folder.ContentCounts, kind);
  }
  roots_.insert(roots_.begin(), newRoots.begin(), newRoots.end());
}

std::shared_ptr<ProjectFolder> FolderTree::Find(engine::Guid id) const {
  const auto found = folders_.find(id);
  return found != folders_.end() && found->second->SelectableCount() > 0 ? found->second : nullptr;
}

bool FolderTree::IsCommon(engine::Guid id) const {
  const auto found = folders_.find(id);
  return found != folders_.end() && found->second->IsCommonFolder();
}

std::unordered_set<engine::Guid> FolderTree::IdsFrom(const ProjectFolder& folder) {
  std::unordered_set<engine::Guid> ids;
  CollectIds(folder, ids);
  return ids;
}

void SortProjects(ProjectFolders& folders, SortType sortType) {
  // Stands in for a ListingIndex::Entry in CompareBySortType, so the field names have to match;
  // FileSize carries the number of items.
  struct Keys {
    std::string Name;
    int ModifiedDate = 0, FileSize = 0;
    std::shared_ptr<ProjectFolder> folder;
  };
  std::vector<Keys> sorted;
  for (const auto& folder : folders)
    sorted.push_back({DisplayName(folder->Name), 0, folder->SelectableCount(), folder});
  std::ranges::stable_sort(sorted, [sortType](const Keys& x, const Keys& y) {
    // Ties go by ascending name even in a descending sort: with 3 items each, "Attic" stands
    // before "Barn" either way.
    const int order = CompareBySortType(sortType, x, y);
    return (order != 0 ? order : engine::Compare(x.Name, y.Name)) < 0;
  });
  std::ranges::transform(sorted, folders.begin(), &Keys::folder);
}

}  // namespace brindlow
