#pragma once

#include <memory>
#include <unordered_map>

#include "browser/listing/ListingIndex.h"

namespace brindlow {

// The platform's models with their experiences, ready to be browsed. Built on a worker, then the main thread's; the
// model, experience and component listings share it.
class ModelListing {
 public:
  explicit ModelListing(CADFiles files);

  const CADFiles& Files() const { return files_; }
  const ListingIndex& Models() const { return models_; }
  const ListingIndex& Experiences() const { return experiences_; }  // those that a user may pick

  // The model with this id, else the record made for the output with this id, else none.
  std::shared_ptr<CADFile> GetModelByID(engine::Guid id) const;
  // Puts a newer record in place of the equal ones and gives it their thumbnail. False when there is none.
  bool Replace(const std::shared_ptr<CADFile>& updatedModel);

 private:
  void CreateOutputFileReferences(const std::shared_ptr<CADFile>& file);

  CADFiles files_;
  ListingIndex models_, experiences_;
  std::unordered_map<engine::Guid, std::shared_ptr<CADFile>> modelsById_, outputsById_;
};

}  // namespace brindlow
