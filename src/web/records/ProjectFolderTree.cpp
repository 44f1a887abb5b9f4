/*
 * Builds folder trees from the flat list of the platform, and finds or makes the folder for an
 * item. Both functions share the map by id: LinkClones fills it, and FolderOfItem looks there
 * first and adds what is missing.
 */
#include "web/records/ProjectFolderTree.h"

namespace brindlow {

namespace {

// The walk ends because LinkClones never closes a ring of parents.
bool IsSelfOrBelow(std::shared_ptr<ProjectFolder> folder, const std::shared_ptr<ProjectFolder>& ancestor) {
  while (folder && folder != ancestor) folder = folder->ParentFolder();
  return folder != nullptr;
}

}  // namespace

ProjectFolders LinkClones(const ProjectFolders& listed, FoldersById& byId) {
  ProjectFolders clones, roots;
  // All clones exist before any is linked, so a folder may be listed ahead of its parent. An id
  // that is already in the map keeps its first folder, and the repeated one is dropped.
  for (const std::shared_ptr<ProjectFolder>& folder : listed)
    if (const auto [entry, isNew] = byId.emplace(folder->Id, folder->Clone()); isNew) clones.push_back(entry->second);
  for (const std::shared_ptr<ProjectFolder>& clone : clones) {
    const auto parent = clone->ParentId.IsEmpty() ? byId.end() : byId.find(clone->ParentId);
    // If A and B name each other as parent, A goes below B first; B then finds itself above A and
    // becomes a root. A ring would make the recursive counts endless and its folders would keep
    // each other alive.
    if (parent == byId.end() || IsSelfOrBelow(parent->second, clone)) {
      roots.push_back(clone);
    } else {
      clone->SetParentFolder(parent->second);
      parent->second->AddSubFolder(clone);
    }
  }
  return roots;
}

ProjectFolder& FolderOfItem(engine::Guid id, const std::string& name, FoldersById& byId, ProjectFolders& created) {
  // A reference into the map, so filling it below also stores the new folder there for the next
  // item with this id.
  std::shared_ptr<ProjectFolder>& folder = byId[id];
  if (!folder) {
    folder = created.emplace_back(std::make_shared<ProjectFolder>());
    folder->Id = id;
    folder->Name = folder->Type = folder->Description = name;
  }
  return *folder;
}

}  // namespace brindlow
