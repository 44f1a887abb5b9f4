#pragma once

#include <filesystem>
#include <vector>

namespace brindlow {

// One recorder's files in the folder that all recorders, and all running copies of the program, share.
class TemporaryVideos {
 public:
  static std::filesystem::path Folder();

  std::filesystem::path NewFile();  // its name only
  // Deletes the files named by NewFile, and what programs that no longer run have left behind.
  void DeleteAll();

 private:
  std::vector<std::filesystem::path> files_;
};

}  // namespace brindlow
