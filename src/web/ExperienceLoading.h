// How experience packages reach their readers.
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <vector>

#include "engine/data/Guid.h"
#include "web/Arrival.h"
#include "web/BackgroundLoad.h"
#include "web/records/ModelAdditionalFile.h"

namespace brindlow {

enum class ExperienceType { None, Visualization, Snapshots, Layout, FactoryLayout, DesignReview };

// Which experience of which model is current. Main thread; loaders take a copy when they are made.
struct ExperienceData {
  static inline std::shared_ptr<brindlow::Experience> Experience;  // none: the model alone
  static inline engine::Guid ModelId;
  static inline bool HonourHeightOffset = false;  // whether layouts apply their stored height
};

// Reads one kind of experience. Called on a worker, and kept by its owner for what it has read.
class IExperienceFileLoader {
 public:
  virtual ~IExperienceFileLoader() = default;
  // False with a reason, which may be empty. A failure may also be thrown.
  virtual bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) = 0;
  // Several packages that together are one experience.
  virtual bool LoadFromZips(const std::vector<std::filesystem::path>& zipFiles, std::string& error) = 0;
};

// Gets the packages through the file cache and hands them to the reader. They are the newest that can be had.
class ExperienceFileLoaded : public BackgroundLoad {
 public:
  // The current experience's package, or the given file.
  ExperienceFileLoaded(std::shared_ptr<IExperienceFileLoader> loader, bool forceDownload,
                       std::filesystem::path expPath = {});
  // The package of this experience, whichever is current.
  ExperienceFileLoaded(std::shared_ptr<IExperienceFileLoader> loader, engine::Guid modelId,
                       const Experience* experience, bool forceDownload);
  // All packages of these experiences that can be had.
  ExperienceFileLoaded(std::shared_ptr<IExperienceFileLoader> loader, engine::Guid modelId,
                       std::vector<std::shared_ptr<Experience>> experienceFiles);

  const std::vector<std::filesystem::path>& ZipFileNames() const { return zipFiles_; }
  // The single experience, with the date of the copy that was read. Once complete.
  const std::shared_ptr<Experience>& LoadedExperience() const { return experiences_.front(); }

 protected:
  ExperienceFileLoaded(std::shared_ptr<IExperienceFileLoader> loader, std::vector<std::filesystem::path> zipFiles)
      : loader_(std::move(loader)), zipFiles_(std::move(zipFiles)) {}
  void Load() override;
  std::string FailurePrefix() const override;

 private:
  void Fetch();

  std::shared_ptr<IExperienceFileLoader> loader_;
  engine::Guid modelId_;
  std::vector<std::shared_ptr<Experience>> experiences_;
  bool isSeveral_ = false;
  bool forceDownload_ = false;
  std::vector<std::filesystem::path> zipFiles_;
  Arrival failure_;  // of the file that is missing
};

// Reads a guide's package that the cache gave; none is a failure.
class GuideFileLoader : public ExperienceFileLoaded {
 public:
  GuideFileLoader(std::shared_ptr<IExperienceFileLoader> loader, const std::optional<std::filesystem::path>& zipFile);
};

}  // namespace brindlow
