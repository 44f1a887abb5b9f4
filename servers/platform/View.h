#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "Store.h"

namespace platform {

// The folder tree as one request may see it: without a sign-in only what lies in a common folder shows.
class View {
 public:
  View(const Store& store, bool isSignedIn);

  bool Shows(std::string_view folderId) const { return isSignedIn_ || IsCommon(folderId); }
  // In a folder named or typed "Common", or anywhere below one.
  bool IsCommon(std::string_view folderId) const { return common_.contains(folderId); }
  // The folder's name, or the text that the record itself has for it.
  const std::string& FolderName(const Record& record) const;

  // The folders that show, in the data's order.
  Records Folders() const;

 private:
  bool isSignedIn_;
  Records folders_;
  std::map<std::string_view, RecordPtr> byId_;
  std::set<std::string, std::less<>> common_;
};

}  // namespace platform
