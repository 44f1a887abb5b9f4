#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Bytes.h"
#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "engine/math/Types.h"
#include "web/records/ModelAdditionalFile.h"
#include "web/records/ModelListingSelectable.h"

namespace engine {
class Texture;
}

namespace brindlow {

class Guide;

// A model file as the platform lists it. Guides, panoramas, scans, outputs and posed models of a
// layout go by the same record where they behave like models.
class CADFile : public ModelListingSelectable, public ICacheableData {
  RECORD(CADFile);

 public:
  static constexpr std::string_view PROPERTY_ROTATION = "Axis Rotation";
  static constexpr std::string_view ARR_UPLOAD_TYPE = "ARR_Upload_Type";

  engine::Guid Id;
  std::string Name;
  engine::Bytes Image;  // thumbnail, PNG or JPEG; may be empty
  int64_t FileSize = 0;
  engine::Guid GuideId;  // when the record stands for a guide
  std::string CintooId;
  engine::DateTime ModifiedDate;  // tells whether a cached copy is fresh
  std::vector<std::shared_ptr<Experience>> Experiences;
  std::vector<RendererRecommendation> RendererRecommendations;
  std::vector<std::shared_ptr<Output>> Outputs;
  std::string Folder;
  engine::Guid FolderId;
  std::string ArrBlobSasUrl;  // of the model's copy for remote rendering

  // Known at run time only.
  bool IsPosedModel = false;
  engine::Ref<engine::SceneObject> PosedModelObject;
  std::shared_ptr<CADFile> BaseModelCADFile;  // of an output's record
  float UnitScale = 0.001f;                   // set by the model loader
  float Diameter = 1;
  bool IsPanoramic = false;
  std::vector<std::shared_ptr<CADFile>> AlternativeCADFiles;  // may be swapped in for this one
  std::shared_ptr<brindlow::Guide> Guide;                     // that the record was made for

  EModelListingSelectableType SelectableType() const override { return EModelListingSelectableType::CADFile; }
  // By id; two posed models by name.
  bool Equals(const CADFile* other) const;
  bool HasImage() const { return !Image.empty(); }
  // Decoded on first use, which must be on the main thread; none without an image.
  std::shared_ptr<engine::Texture> ImageSprite();
  void SetImageSprite(std::shared_ptr<engine::Texture> picture);

  std::optional<std::string> GetProperty(std::string_view rendererRecommendationKey) const;
  engine::Quat AxisRotation() const;  // of the renderer recommendation; none is no rotation
  bool HasAnimationExperience() const;
  int GetUngroupIndexForCADFile() const;  // -1: none
  std::shared_ptr<Experience> GetExperienceByName(std::string_view name) const;
  std::shared_ptr<Experience> GetExperienceByID(engine::Guid id) const;

  // For a guide: its layout's model, with that layout and the guide as experiences. Asks the platform for the
  // model's renderer recommendations: for workers.
  static std::shared_ptr<CADFile> FromGuide(const std::shared_ptr<brindlow::Guide>& guide);
  // A record of its own for the same file, without what was found out at run time.
  std::shared_ptr<CADFile> Copy() const;
  // A copy of all that the platform sends, with its own experiences and outputs: for passing records between threads.
  std::shared_ptr<CADFile> Clone() const;
  // To be called once after reading: links the experiences to this record.
  void SetExperienceReferences();

  std::string ARRUploadType() const;

  // With `asOriginalCADFile` also the other way round.
  void AddAlternateCADFile(const std::shared_ptr<CADFile>& cadFile, bool asOriginalCADFile);
  void RemoveAlternateCADFile(const std::shared_ptr<CADFile>& cadFile, bool asOriginalCADFile);
  bool AlternateCADFile(const CADFile& cadFile) const { return GetAlternativeCADFileIndex(cadFile) != -1; }
  int GetAlternativeCADFileIndex(const CADFile& cadFile) const;  // -1: none
  engine::Job<Arrival> DownloadToCache(std::function<void(float)> progressCallback) override;
  void RemoveFromCache() override;
  std::shared_ptr<CADFile> Self() { return std::static_pointer_cast<CADFile>(shared_from_this()); }

  // No caller yet.
  std::shared_ptr<Experience> GetFirstLayout() const;  // none, and a line in the log, without one

 private:
  std::shared_ptr<engine::Texture> imageSprite_;
};

using BaseCADFile = CADFile;
using CADFiles = std::vector<std::shared_ptr<CADFile>>;

struct AcquireCADFileResult {
  std::shared_ptr<brindlow::CADFile> CADFile;
  std::string Error;  // also with a record that was kept, since the platform didn't answer: it may be out of date
};

}  // namespace brindlow
