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
  // the model. A model owns the files that it lists, so these don't keep it alive: none once it is gone.
  virtual std::shared_ptr<CADFile> AssociatedCADFile() const = 0;
  virtual void SetAssociatedCADFile(const std::shared_ptr<CADFile>& file) = 0;

  virtual bool IsUserSelectable() const = 0;
  // Of its model; asks the cached model listing when it came without one. Empty when that doesn't know it.
  virtual engine::Guid GetLinkedModelGUID() const = 0;

  float DownloadToCacheProgress() const override;  // half its own, half its model's
  engine::Job<Arrival> DownloadToCache(std::function<void(float)> progressCallback) override;  // with its model
  void RemoveFromCache() override;
};

class Experience : public ModelAdditionalFile {
  RECORD(Experience);

 public:
  Experience() = default;
  explicit Experience(std::string name) { Name = std::move(name); }
  Experience(engine::Guid id, std::string name, std::string type, engine::DateTime modifiedDate, std::string file);

  std::string Description;
  std::string Type;  // "Guide", "FactoryLayout", …; some experiences are identified by Name instead
  std::string File;  // name of the package on the platform
  engine::Guid FolderId;
  std::vector<RendererRecommendation> RendererRecommendations;

  EModelListingSelectableType SelectableType() const override { return EModelListingSelectableType::Experience; }
  bool IsUserSelectable() const override;
  engine::Guid GetLinkedModelGUID() const override;
  std::shared_ptr<CADFile> AssociatedCADFile() const override { return model_.lock(); }
  void SetAssociatedCADFile(const std::shared_ptr<CADFile>& file) override;
  std::string ToString() const;

 private:
  std::weak_ptr<CADFile> model_;
  std::shared_ptr<CADFile> keptModel_;  // the same, when it doesn't list this experience
};

class Output : public ModelAdditionalFile {
  RECORD(Output);

 public:
  std::string Type;

  EModelListingSelectableType SelectableType() const override { return EModelListingSelectableType::Output; }
  bool IsUserSelectable() const override;
  engine::Guid GetLinkedModelGUID() const override;
  // The record that was set, or an equal one if that has been destroyed.
  std::shared_ptr<CADFile> AssociatedCADFile() const override;
  void SetAssociatedCADFile(const std::shared_ptr<CADFile>& file) override;
  // A record that loads this output like a model, with the output's own date and size.
  std::shared_ptr<CADFile> MakeCADFile(const std::shared_ptr<CADFile>& baseModel) const;

 private:
  // The record owns the model, and the model owns this output.
  mutable std::weak_ptr<CADFile> record_;
  std::weak_ptr<CADFile> baseModel_;
  std::shared_ptr<const CADFile> recordWithoutModel_;
};

}  // namespace brindlow
