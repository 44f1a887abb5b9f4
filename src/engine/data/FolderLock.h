#pragma once

#include <filesystem>

namespace engine {

// Keeps other programs that use this lock away from the folder's files. Waits for them. Where the lock can't be had, as
// on some network drives, work goes on without it.
class FolderLock {
 public:
  explicit FolderLock(const std::filesystem::path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int descriptor_;
};

}  // namespace engine
