#pragma once

#include <unordered_map>

#include "web/records/ProjectFolder.h"

namespace brindlow {

using FoldersById = std::unordered_map<engine::Guid, std::shared_ptr<ProjectFolder>>;

// Clones the listed folders into `byId`, links them to trees and gives the roots. A folder whose parent is unknown, or
// lies below it, is a root.
ProjectFolders LinkClones(const ProjectFolders& listed, FoldersById& byId);

// The folder of an item. One that isn't listed is created, and added to `created` as a root.
ProjectFolder& FolderOfItem(engine::Guid id, const std::string& name, FoldersById& byId, ProjectFolders& created);

}  // namespace brindlow
