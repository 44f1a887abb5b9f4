/*
 * Takes the list of folders once and climbs from each one through its parents to find those in or
 * below a common root. Later questions are answered from that copy, so changes in the store show
 * only in a new View.
 */
#include "View.h"

namespace platform {
namespace {

bool IsCommonRoot(const Record& folder) {
  return folder["Name"] == "Common" || folder["Type"] == "Common";
}

}  // namespace

View::View(const Store& store, bool isSignedIn) : isSignedIn_(isSignedIn), folders_(store.All(Kind::kFolders)) {
  for (const RecordPtr& folder : folders_) byId_.emplace((*folder)["Id"], folder);
  for (const RecordPtr& folder : folders_) {
    std::set<std::string_view> path;  // guards against folders that lie in each other
    const Record* at = folder.get();
    // Ends at a folder without a known parent, or at one already passed; neither way makes the
    // starting folder common.
    while (at != nullptr && path.insert((*at)["Id"]).second) {
      if (IsCommonRoot(*at)) {
        common_.insert((*folder)["Id"]);
        break;
      }
      const auto parent = byId_.find((*at)["ParentId"]);
      at = parent == byId_.end() ? nullptr : parent->second.get();
    }
  }
}

const std::string& View::FolderName(const Record& record) const {
  const auto folder = byId_.find(record["FolderId"]);
  // A folder id that is unknown falls back to the name the record itself carries.
  return folder == byId_.end() ? record["Folder"] : (*folder->second)["Name"];
}

Records View::Folders() const {
  Records shown;
  for (const RecordPtr& folder : folders_) {
    if (Shows((*folder)["Id"])) shown.push_back(folder);
  }
  return shown;
}

}  // namespace platform
