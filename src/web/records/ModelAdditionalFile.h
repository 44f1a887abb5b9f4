#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "web/records/ICacheableData.h"
#include "web/records/ModelListingSelectable.h"

namespace brindlow {

class CADFile;

struct RendererRecommendation {
  RECORD(RendererRecommendation);
  std::string Name, Value;
};

// A file that belongs to a model: an experience or an output.
class ModelAdditionalFile : public ModelListingSelectable, public ICacheableData {
  RECORD(ModelAdditionalFile);

 public:
  engine::Guid Id;
  std::string Name;
  int64_t FileSize = 0;
  engine::DateTime ModifiedDate;  // tells whether a cached copy is fresh

  // The model it was listed under; for an output, the output's own record, whose BaseModelCADFile is
  // the model.
  std::weak_ptr<CADFile> AssociatedCADFile;

  // For a file that comes without a listing to own its model.
  void KeepModel(std::shared_ptr<CADFile> model);

  virtual bool IsUserSelectable() const = 0;
  // Of its model; asks the cached model listing when it came without one. Empty when that doesn't know it.
  virtual engine::Guid GetLinkedModelGUID() const = 0;

  float DownloadToCacheProgress() const override;  // half its own, half its model's
  engine::Job<bool> DownloadToCache(std::function<void(float)> progressCallback) override;  // with its model
  void RemoveFromCache() override;

 private:
  std::shared_ptr<CADFile> keptModel_;
};

class Experience : public ModelAdditionalFile {
  RECORD(Experience);

 public:
  Experience() = default;
  explicit Experience(std::string name) { Name = std::move(name); }
  Experience(engine::Guid id, std::string name, std::string type, engine::DateTime modifiedDate, std::string file);

  std::string Description;
  std::string Type;  // "Guide", "FactoryLayout", …; some are told by their Name
  std::string File;  // name of the package on the platform
  engine::Guid FolderId;
  std::vector<RendererRecommendation> RendererRecommendations;

  EModelListingSelectableType SelectableType() const override { return EModelListingSelectableType::Experience; }
  bool IsUserSelectable() const override;
  engine::Guid GetLinkedModelGUID() const override;
  std::string ToString() const;
};

class Output : public ModelAdditionalFile {
  RECORD(Output);

 public:
  std::string Type;

  EModelListingSelectableType SelectableType() const override { return EModelListingSelectableType::Output; }
  bool IsUserSelectable() const override;
  engine::Guid GetLinkedModelGUID() const override;
};

}  // namespace brindlow
