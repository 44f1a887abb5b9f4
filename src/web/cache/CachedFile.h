#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Record.h"
#include "web/cache/PackageNeeds.h"
#include "web/records/CADFile.h"
#include "web/records/Guide.h"
#include "web/records/PanoramicFile.h"

namespace brindlow {

enum class CachedFileType { Data, Miscellaneous, Model, Experience, Output, Guide, Panoramic, Scan };
ENUM_NAMES(CachedFileType, Data, Miscellaneous, Model, Experience, Output, Guide, Panoramic, Scan)

enum class MiscellaneousType { PathAnalysisVideo };
ENUM_NAMES(MiscellaneousType, PathAnalysisVideo)

// One file that a server cache keeps, with the listing record it was fetched for. It stays as it is once it
// is in the bookkeeping, so that every thread may read it.
class CachedFile {
  RECORD(CachedFile);

 public:
  virtual ~CachedFile() = default;

  CachedFileType FileType = CachedFileType::Data;
  std::string FilePath;          // stored relative to the cache's folder, which may be moved
  engine::DateTime DateCreated;  // the file's last write, local
  bool IsIdentified = false;     // of a known kind

  virtual std::string FileName() const = 0;
  virtual int64_t FileSize() const = 0;
  virtual std::string Guid() const = 0;  // the id within its kind

  virtual void DeleteCachedFile() const;  // a folder at that path stays

  // For the bookkeeping alone, before others see the entry:
  void StoreBelow(const std::filesystem::path& folder);
  void FindBelow(const std::filesystem::path& folder);  // after it was read from a file

 protected:
  CachedFile() = default;
  CachedFile(CachedFileType type, const std::filesystem::path& file, bool isIdentified);

 private:
  std::string storedPath_;
};

class DataCachedFile : public CachedFile {
  RECORD(DataCachedFile);

 public:
  DataCachedFile() = default;
  explicit DataCachedFile(const std::filesystem::path& file);
  std::string DataFileName;  // "Models Listing File"
  std::string FileName() const override { return DataFileName; }
  int64_t FileSize() const override { return 0; }
  std::string Guid() const override { return ""; }
};

class MiscellaneousCachedFile : public CachedFile {
  RECORD(MiscellaneousCachedFile);

 public:
  MiscellaneousCachedFile() = default;
  MiscellaneousCachedFile(const std::filesystem::path& file, std::string linkedLayoutName);
  MiscellaneousType FileMiscellaneousType = MiscellaneousType::PathAnalysisVideo;
  std::string LinkedLayoutName, MiscFileName;
  std::string FileName() const override { return MiscFileName; }
  int64_t FileSize() const override { return 0; }
  std::string Guid() const override { return id_; }

 private:
  std::string id_;
};

class ModelCachedFile : public CachedFile {
  RECORD(ModelCachedFile);

 public:
  ModelCachedFile() = default;
  ModelCachedFile(const std::filesystem::path& file, std::shared_ptr<brindlow::CADFile> cadFile);
  std::shared_ptr<brindlow::CADFile> CADFile;
  std::string FileName() const override { return CADFile->Name; }
  int64_t FileSize() const override { return CADFile->FileSize; }
  std::string Guid() const override { return CADFile->Id.ToText(); }
};

class OutputCachedFile : public ModelCachedFile {
  RECORD(OutputCachedFile);

 public:
  OutputCachedFile() = default;
  OutputCachedFile(const std::filesystem::path& file, std::shared_ptr<brindlow::CADFile> output);
  std::shared_ptr<brindlow::CADFile> BaseModelCADFile;  // of the model it belongs to
};

class ExperienceCachedFile : public CachedFile {
  RECORD(ExperienceCachedFile);

 public:
  ExperienceCachedFile() = default;
  // Without its needs they are read from the file.
  ExperienceCachedFile(const std::filesystem::path& file, std::shared_ptr<brindlow::Experience> experience,
                       std::shared_ptr<brindlow::CADFile> cadFile, std::optional<PackageNeeds> needs = {});
  std::shared_ptr<brindlow::Experience> Experience;
  std::shared_ptr<brindlow::CADFile> CADFile;  // the model it belongs to, or none
  std::string LinkedLayoutName;
  PackageNeeds Needs;  // what the package names
  std::string FileName() const override { return Experience->Name; }
  int64_t FileSize() const override { return Experience->FileSize; }
  std::string Guid() const override { return Experience->Id.ToText(); }
};

class GuideCachedFile : public ExperienceCachedFile {
  RECORD(GuideCachedFile);

 public:
  GuideCachedFile() = default;
  GuideCachedFile(const std::filesystem::path& file, std::shared_ptr<Guide> guide,
                  std::optional<PackageNeeds> needs = {});
  std::shared_ptr<Guide> GuideFile;
  std::string FileName() const override { return GuideFile->Name; }
  int64_t FileSize() const override { return GuideFile->FileSize; }
  std::string Guid() const override { return GuideFile->Id.ToText(); }
};

class PanoramicCachedFile : public ExperienceCachedFile {
  RECORD(PanoramicCachedFile);

 public:
  PanoramicCachedFile() = default;
  PanoramicCachedFile(const std::filesystem::path& file, std::shared_ptr<brindlow::PanoramicFile> panoramicFile);
  std::shared_ptr<brindlow::PanoramicFile> PanoramicFile;
  void DeleteCachedFile() const override;  // with the pictures that were unpacked from it
  std::string FileName() const override { return PanoramicFile->Name; }
  int64_t FileSize() const override { return PanoramicFile->FileSize; }
  std::string Guid() const override { return PanoramicFile->Id.ToText(); }
};

class ScanCachedFile : public CachedFile {
  RECORD(ScanCachedFile);

 public:
  ScanCachedFile() = default;
  ScanCachedFile(const std::filesystem::path& file, std::shared_ptr<CADFile> scanFile);
  std::shared_ptr<CADFile> ScanFile;
  std::string FileName() const override { return ScanFile->Name; }
  int64_t FileSize() const override { return ScanFile->FileSize; }
  std::string Guid() const override { return ScanFile->Id.ToText(); }
};

}  // namespace brindlow
