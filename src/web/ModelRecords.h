#pragma once

#include <memory>
#include <unordered_map>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "web/records/CADFile.h"

namespace brindlow {

// Finds a model's record by its id, for features without a listing. Main thread.
class ModelRecords : public engine::Object {
 public:
  static ModelRecords& Instance();

  // Refresh has fetched a record. The model browser puts it into its listing and gives it the listed thumbnail.
  engine::Event<std::shared_ptr<CADFile>> Changed;

  // The record that is known, else (or always, with `forceAcquisition`) that of FileCacheManager::FindRecord. The
  // platform's is then captured. Without a record the result has an error text.
  engine::Task<AcquireCADFileResult> Acquire(engine::Guid id, bool includeThumbnail, bool forceAcquisition);
  // Fetches the record as it now stands, as after saving an experience, and raises Changed. None when offline.
  engine::Task<std::shared_ptr<CADFile>> Refresh(engine::Guid id);

  std::shared_ptr<CADFile> Find(engine::Guid id) const;  // none when it is not known
  void Capture(const std::shared_ptr<CADFile>& file);    // the first record of an id stays

 private:
  ModelRecords();
  void Clear() { records_.clear(); }

  std::unordered_map<engine::Guid, std::shared_ptr<CADFile>> records_;
};

}  // namespace brindlow
