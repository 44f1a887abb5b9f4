#pragma once

#include <memory>
#include <unordered_map>
#include <unordered_set>

#include "browser/listing/ListingIndex.h"
#include "web/records/ProjectFolderTree.h"

namespace brindlow {

// The project folders that hold items of one kind, as a tree of clones. They only count their items.
class FolderTree {
 public:
  FolderTree() = default;
  // An item whose folder is not among `projects` gets a root folder of its own, before the others. With
  // `usePagedLogic` the platform's counts tell which folders are empty, in place of `items`.
  FolderTree(const ProjectFolders& projects, const ListingIndex& items, EModelListingSelectableType kind,
             bool usePagedLogic);

  const ProjectFolders& Roots() const { return roots_; }
  std::shared_ptr<ProjectFolder> Find(engine::Guid id) const;  // none when it is unknown or empty
  bool IsCommon(engine::Guid id) const;                        // the folder "Common", or one below it
  // Of the folder itself and all below it.
  static std::unordered_set<engine::Guid> IdsFrom(const ProjectFolder& folder);

 private:
  void LinkProjectFolders(const ProjectFolders& projects);
  void CountItems(const ListingIndex& items, EModelListingSelectableType kind);

  FoldersById folders_;  // the empty ones too
  ProjectFolders roots_;
};

// By name or by the number of items; folders have no date, and then stand by name.
void SortProjects(ProjectFolders& folders, SortType sortType);

}  // namespace brindlow
