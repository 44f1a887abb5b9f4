/*
 * Keeps the tree of folders that the model browser shows, with two ways to count what is in it:
 * the platform's own numbers in ContentCounts, and the counters folderCount_ and itemCount_ beside
 * the lists. Adding and clearing move the counters along, while RefreshChildCounts turns them into
 * totals of everything below. SanitizeProjectFolder prunes the tree and also sets the mode and
 * kind by which SelectableCount answers afterwards. Most walks go down through subFolders_; only
 * the path goes up, through the weak link to the parent.
 */
#include "web/records/ProjectFolder.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "web/records/CADFile.h"

namespace brindlow {

FIELDS(ProjectFolderContentCounts, FIELD(Models).Elem("Model"), FIELD(Experiences).Elem("Experience"),
       FIELD(Guides).Elem("Guide"), FIELD(NonProcFiles).Elem("NonProc"), FIELD(PointCloudScans).Elem("ScanData"),
       FIELD(PanoramicViewerFiles).Elem("Viewer360"), FIELD(QRCodeImageTargets).Elem("QrCodeImageTarget"),
       FIELD(Subfolders).Elem("Subfolder"))
FIELDS(ProjectFolder, FIELD(Id), FIELD(Name), FIELD(Description), FIELD(Type), FIELD(ParentId), FIELD(ContentCounts))
FIELDS(ProjectFolderList, FIELD(ProjectFolders).Flat("Folder"))
FIELDS(ProjectFolderListLegacy, FIELD(ProjectFolders).Flat("FolderName"))
FIELDS(LibraryComponentCategory, FIELD(Name), FIELD(ContentCounts))
FIELDS(LibraryComponentCategoryPage, FIELD(LibraryComponentCategories).Flat("LibraryComponentCategory"))

void ProjectFolder::AddSubFolder(std::shared_ptr<ProjectFolder> folder) {
  // The parent link of the added folder is not set here; a caller that needs paths calls
  // SetParentFolder as well, as LinkClones does.
  subFolders_.push_back(std::move(folder));
  ++folderCount_;
}

void ProjectFolder::AddProjectSelectable(Item item) {
  items_.push_back(std::move(item));
  ++itemCount_;
}

void ProjectFolder::AddProjectSelectables(const std::vector<Item>& items) {
  items_.insert(items_.end(), items.begin(), items.end());
  itemCount_ += static_cast<int>(items.size());
}

void ProjectFolder::SetProjectSelectables(const std::vector<Item>& items) {
  ClearSelectables();
  AddProjectSelectables(items);
}

void ProjectFolder::ClearSelectables() {
  items_.clear();
  itemCount_ = 0;
}

// The old item only has to be a model too. The place is found by comparing each entry with the new
// record, and the first match is replaced, so the position in the list stays the same. Without a
// match nothing changes.
void ProjectFolder::UpdateProjectSelectable(const Item& oldItem, const Item& newItem) {
  const auto* newFile = dynamic_cast<const BaseCADFile*>(newItem.get());
  if (!newFile || !dynamic_cast<const BaseCADFile*>(oldItem.get())) return;
  for (Item& item : items_) {
    const auto* file = dynamic_cast<const BaseCADFile*>(item.get());
    if (!file || !file->Equals(newFile)) continue;
    item = newItem;
    return;
  }
}

// Each folder below keeps a collected list of its own as well. Call this once the tree is
// complete, because adding or clearing items later doesn't reset what was collected. The reference
// stays valid as long as the folder lives.
const std::vector<ProjectFolder::Item>& ProjectFolder::GetAllSelectables() {
  if (!allItems_) {
    std::vector<Item> all = items_;
    for (const auto& folder : subFolders_) {
      const std::vector<Item>& below = folder->GetAllSelectables();
      all.insert(all.end(), below.begin(), below.end());
    }
    allItems_ = std::move(all);
  }
  return *allItems_;
}

// In paged mode the items may not be loaded yet, so the platform's numbers for this folder and all
// below are summed. A folder without such numbers falls back to itemCount_, which covers the
// folder alone until RefreshChildCounts has run.
int ProjectFolder::SelectableCount() const {
  return isPaged_ && ContentCounts ? GetContentCountRecursive(pagedItemType_, 0) : itemCount_;
}

// The total is handed from folder to folder. With 3 in this folder and 2 and 5 in its two
// sub-folders, a start at 0 gives 3, then 5, then 10.
int ProjectFolder::GetContentCountRecursive(EModelListingSelectableType type, int runningTotal) const {
  runningTotal += GetContentCountImmediate(type);
  for (const auto& folder : subFolders_) runningTotal = folder->GetContentCountRecursive(type, runningTotal);
  return runningTotal;
}

int ProjectFolder::GetContentCountImmediate(EModelListingSelectableType type) const {
  if (!ContentCounts) return 0;
  switch (type) {
    case EModelListingSelectableType::CADFile:
      return ContentCounts->Models;
    case EModelListingSelectableType::Guide:
      return ContentCounts->Guides;
    case EModelListingSelectableType::Panoramic:
      return ContentCounts->PanoramicViewerFiles;
    case EModelListingSelectableType::Experience:
      return ContentCounts->Experiences;
    default:
      return 0;
  }
}

int ProjectFolder::CountFoldersBelow() const {
  int count = static_cast<int>(subFolders_.size());
  for (const auto& folder : subFolders_) count += folder->CountFoldersBelow();
  return count;
}

int ProjectFolder::CountItemsBelow() const {
  int count = static_cast<int>(items_.size());
  for (const auto& folder : subFolders_) count += folder->CountItemsBelow();
  return count;
}

// Both are counted afresh from the lists, so calling it twice doesn't double them. A folder with 2
// items and one sub-folder with 3 gets a folderCount_ of 1 and an itemCount_ of 5.
void ProjectFolder::RefreshChildCounts() {
  folderCount_ = CountFoldersBelow();
  itemCount_ = CountItemsBelow();
}

bool ProjectFolder::SanitizeProjectFolder(EModelListingSelectableType type, bool usePagedLogic) {
  pagedItemType_ = type;
  isPaged_ = usePagedLogic;
  // The test itself prunes each sub-folder before judging it, so empty branches vanish from the
  // leaves upwards. A folder with nothing of its own stays while one below it has something.
  // folderCount_ keeps its old value until RefreshChildCounts.
  std::erase_if(subFolders_, [&](const auto& folder) { return folder->SanitizeProjectFolder(type, usePagedLogic); });
  // Paged, only the folder's own number counts here, since sub-folders that have something are
  // still in the list and are tested next.
  const int own = usePagedLogic ? GetContentCountImmediate(type) : SelectableCount();
  return own == 0 && subFolders_.empty();
}

void ProjectFolder::SetIsCommonFolder(bool isCommon) {
  isCommonFolder_ = isCommon;
  for (const auto& folder : subFolders_) folder->SetIsCommonFolder(isCommon);
}

std::shared_ptr<ProjectFolder> ProjectFolder::Clone() const {
  auto clone = std::make_shared<ProjectFolder>();
  clone->Id = Id;
  clone->Name = Name;
  clone->Description = Description;
  clone->Type = Type;
  clone->ParentId = ParentId;
  // The counts are shared with the original, not copied: a change to them through one shows in the
  // other.
  clone->ContentCounts = ContentCounts;
  return clone;
}

bool ProjectFolder::Equals(const ProjectFolder* other) const {
  if (other) return Id == other->Id;
  engine::Log::Error("In ProjectFolder equality operator, other ProjectFolder is null");
  return false;
}

// The parent writes first, so the root comes first. For Root, A and B the calls return 1, 2 and 3,
// and with several lines A is indented by one space more than Root, and B by two. A parent that no
// longer exists ends the path, as the link is weak.
int ProjectFolder::GetProjectFolderPath(std::string& builder, bool isMultiLine) const {
  const std::shared_ptr<ProjectFolder> parent = ParentFolder();
  const int depth = parent ? parent->GetProjectFolderPath(builder, isMultiLine) : 0;
  if (isMultiLine) builder.append(static_cast<size_t>(depth), ' ');
  builder += " > " + Name;
  if (isMultiLine) builder += '\n';
  return depth + 1;
}

std::shared_ptr<ProjectFolder> LibraryComponentCategory::ToProjectFolder() const {
  auto folder = std::make_shared<ProjectFolder>();
  folder->Name = Name;
  folder->Type = "Library";
  folder->ContentCounts = ContentCounts;
  return folder;
}

}  // namespace brindlow
