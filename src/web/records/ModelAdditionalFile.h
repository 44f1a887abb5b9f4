#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "web/records/ModelListingSelectable.h"

namespace brindlow {

class CADFile;

struct RendererRecommendation {
  RECORD(RendererRecommendation);
  std::string Name, Value;
};

// A file that belongs to a model: an experience or an output.
class ModelAdditionalFile : public ModelListingSelectable {
  RECORD(ModelAdditionalFile);

 public:
  engine::Guid Id;
  std::string Name;
  int64_t FileSize = 0;
  engine::DateTime ModifiedDate;  // tells whether a cached copy is fresh

  // The model it was listed under; for an output, the output's own record, whose BaseModelCADFile is
  // the model.
  std::weak_ptr<CADFile> AssociatedCADFile;

  virtual bool IsUserSelectable() const = 0;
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
  std::string ToString() const;
};

class Output : public ModelAdditionalFile {
  RECORD(Output);

 public:
  std::string Type;

  EModelListingSelectableType SelectableType() const override { return EModelListingSelectableType::Output; }
  bool IsUserSelectable() const override;
};

}  // namespace brindlow
