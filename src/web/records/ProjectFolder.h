#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Guid.h"
#include "web/records/ModelListingSelectable.h"

namespace brindlow {

// How many items of each kind the platform has in one folder.
struct ProjectFolderContentCounts {
  RECORD(ProjectFolderContentCounts, "ContentCounts");
  int Models = 0, Experiences = 0, Guides = 0, NonProcFiles = 0, PointCloudScans = 0, PanoramicViewerFiles = 0,
      QRCodeImageTargets = 0, Subfolders = 0;
};

// A folder of the platform, and the node of the tree that the model browser builds from them. A
// folder owns its sub-folders; its items are shared with the listings.
class ProjectFolder : public ModelListingSelectable {
  RECORD(ProjectFolder, "Folder");

 public:
  engine::Guid Id;
  std::string Name, Description;
  std::string Type;  // "Library" for a category of library components
  engine::Guid ParentId;
  std::shared_ptr<ProjectFolderContentCounts> ContentCounts;

  EModelListingSelectableType SelectableType() const override { return EModelListingSelectableType::ProjectFolder; }

  std::shared_ptr<ProjectFolder> ParentFolder() const { return parent_.lock(); }
  void SetParentFolder(const std::shared_ptr<ProjectFolder>& parent) { parent_ = parent; }

  using Item = std::shared_ptr<ModelListingSelectable>;
  void AddSubFolder(std::shared_ptr<ProjectFolder> folder);
  void AddProjectSelectable(Item item);
  void AddProjectSelectables(const std::vector<Item>& items);
  void ClearSelectables();
  std::vector<std::shared_ptr<ProjectFolder>> GetSubFolders() const { return subFolders_; }
  std::vector<Item> GetProjectSelectables() const { return items_; }
  // Of this folder and all below. Collected at the first call and kept as it was then.
  const std::vector<Item>& GetAllSelectables();

  int FoldersCount() const { return folderCount_; }
  int TotalChildCount() const { return folderCount_ + itemCount_; }
  int SelectableCount() const;
  int GetContentCountRecursive(EModelListingSelectableType type, int runningTotal) const;
  int GetContentCountImmediate(EModelListingSelectableType type) const;
  void RefreshChildCounts();  // both become totals of all below

  // Removes sub-folders without anything of the kind; true when this one has nothing either.
  bool SanitizeProjectFolder(EModelListingSelectableType type, bool usePagedLogic);

  bool IsCommonFolder() const { return isCommonFolder_; }
  void SetIsCommonFolder(bool isCommon);  // with all below

  std::shared_ptr<ProjectFolder> Clone() const;  // the folder alone: no parent, sub-folders or items
  bool Equals(const ProjectFolder* other) const;
  // Appends " > Root > … > Name", or a line for each folder; gives this folder's depth plus one.
  int GetProjectFolderPath(std::string& builder, bool isMultiLine) const;

  // No caller yet.
  void SetProjectSelectables(const std::vector<Item>& items);
  // Puts a model's new record in place of the one with the same id; other kinds stay.
  void UpdateProjectSelectable(const Item& oldItem, const Item& newItem);

 private:
  int CountFoldersBelow() const;
  int CountItemsBelow() const;

  std::weak_ptr<ProjectFolder> parent_;
  std::vector<std::shared_ptr<ProjectFolder>> subFolders_;
  std::vector<Item> items_;
  std::optional<std::vector<Item>> allItems_;
  int folderCount_ = 0;
  int itemCount_ = 0;
  bool isPaged_ = false;
  EModelListingSelectableType pagedItemType_ = EModelListingSelectableType::None;
  bool isCommonFolder_ = false;
};

using ProjectFolders = std::vector<std::shared_ptr<ProjectFolder>>;

struct ProjectFolderList {
  RECORD(ProjectFolderList, "ArrayOfFolder");
  brindlow::ProjectFolders ProjectFolders;
};

// The older form of the same listing.
struct ProjectFolderListLegacy {
  RECORD(ProjectFolderListLegacy, "Table");
  brindlow::ProjectFolders ProjectFolders;
};

struct LibraryComponentCategory {
  RECORD(LibraryComponentCategory);
  std::string Name;
  std::shared_ptr<ProjectFolderContentCounts> ContentCounts;

  std::shared_ptr<ProjectFolder> ToProjectFolder() const;
};

struct LibraryComponentCategoryPage {
  RECORD(LibraryComponentCategoryPage, "ArrayOfLibraryComponentCategory");
  std::vector<LibraryComponentCategory> LibraryComponentCategories;
};

}  // namespace brindlow
