/*
 * Looks models up in a map that is filled again when the listing's path or date differs from the
 * last one read. The mutex is held while reading, so callers that come meanwhile wait and then use
 * the same map.
 */
#include "web/cache/KeptListing.h"

#include "engine/core/Log.h"
#include "engine/data/Xml.h"

namespace brindlow {

std::shared_ptr<CADFile> KeptListing::Find(const std::filesystem::path& file, engine::Guid id) {
  std::error_code missing;
  const std::filesystem::file_time_type date = std::filesystem::last_write_time(file, missing);
  if (missing) return nullptr;
  const std::lock_guard lock(mutex_);
  if (file != file_ || date != date_) {
    // Noted before reading: a listing that can't be read leaves the map empty and isn't tried
    // again until its path or date changes.
    file_ = file;
    date_ = date;
    Read(file);
  }
  const auto found = models_.find(id);
  return found == models_.end() ? nullptr : found->second->Clone();
}

void KeptListing::Read(const std::filesystem::path& file) {
  models_.clear();
  try {
    for (const std::shared_ptr<CADFile>& model : engine::ReadXmlFile<CADFiles>(file)) {
      model->Image = {};
      models_.emplace(model->Id, model);
    }
  } catch (const std::exception& error) {
    engine::Log::Warning("[Cache] {}", error.what());
  }
}

}  // namespace brindlow
