#pragma once

#include <filesystem>
#include <mutex>
#include <unordered_map>

#include "web/records/CADFile.h"

namespace brindlow {

// Finds models by their id in the kept listing, which may hold tens of thousands: it is read again only when it has
// changed, and its pictures are dropped. Reading takes a while: for workers.
class KeptListing {
 public:
  std::shared_ptr<CADFile> Find(const std::filesystem::path& file, engine::Guid id);  // a record of the caller's own

 private:
  void Read(const std::filesystem::path& file);

  std::mutex mutex_;  // for all below
  std::filesystem::path file_;
  std::filesystem::file_time_type date_;
  std::unordered_map<engine::Guid, std::shared_ptr<CADFile>> models_;
};

}  // namespace brindlow
