/*
 * Builds, saves and deletes the entries of the cache's list, each of which ties a file on disk to
 * a copy of the record it was fetched for. The base constructor sets path, date and kind; derived
 * constructors add their records, and those building on a model or experience entry then replace
 * the kind. StoreBelow turns the path into the form that is saved, and FindBelow turns it back
 * after a list has been read. An entry therefore needs StoreBelow before saving and FindBelow
 * after loading.
 */
#include "web/cache/CachedFile.h"

#include "engine/data/Fields.h"
#include "web/PlainFiles.h"
#include "web/records/AdditionalFileKinds.h"
#include "web/records/PanoramicRecords.h"

namespace brindlow {

// What is saved as "FilePath" is storedPath_. The member FilePath isn't read or written here, so
// it stays unset after loading until FindBelow has run.
FIELDS(CachedFile, FIELD(FileType), FIELD(storedPath_).Elem("FilePath"), FIELD(DateCreated), FIELD(IsIdentified))
FIELDS(DataCachedFile, BASE(CachedFile), FIELD(DataFileName))
FIELDS(MiscellaneousCachedFile, BASE(CachedFile), FIELD(FileMiscellaneousType), FIELD(LinkedLayoutName),
       FIELD(MiscFileName))
FIELDS(ModelCachedFile, BASE(CachedFile), FIELD(CADFile))
FIELDS(OutputCachedFile, BASE(ModelCachedFile), FIELD(BaseModelCADFile))
FIELDS(ExperienceCachedFile, BASE(CachedFile), FIELD(Experience), FIELD(CADFile), FIELD(LinkedLayoutName), FIELD(Needs))
FIELDS(GuideCachedFile, BASE(ExperienceCachedFile), FIELD(GuideFile))
FIELDS(PanoramicCachedFile, BASE(ExperienceCachedFile), FIELD(PanoramicFile))
FIELDS(ScanCachedFile, BASE(CachedFile), FIELD(ScanFile))

namespace {

// The text form of a GUID: 32 hex digits and 4 hyphens.
constexpr size_t kGuidLength = 36;

constexpr std::pair<std::string_view, std::string_view> kDataFileNames[] = {
    {"guides.dat", "Guides Listing File"},
    {"customMaterials.dat", "Custom Materials Listing File"},
    {"sceneColours.dat", "Scene Colours Listing File"},
    {"ptsFiles.dat", "Scans Listing File"},
    {"cachedUnderstanding.dat", "Cached Listing File"},
    {"PanoramicPackages.dat", "Panoramas Listing File"},
    {"models.dat", "Models Listing File"},
    {"projects.dat", "Projects Listing File"},
    {"mediaFiles.dat", "Media Listing File"},
};

// The cache's list keeps copies of the records, because callers go on changing theirs.
std::shared_ptr<CADFile> OwnCopy(const std::shared_ptr<CADFile>& record) {
  // This overload is chosen over the template below for CADFile, which is copied by its own Clone.
  // The template uses the copy constructor, so pointers inside those records still lead to the
  // same objects. Null stays null in both.
  return record ? record->Clone() : nullptr;
}
template <class Record>
std::shared_ptr<Record> OwnCopy(const std::shared_ptr<Record>& record) {
  return record ? std::make_shared<Record>(*record) : nullptr;
}

}  // namespace

CachedFile::CachedFile(CachedFileType type, const std::filesystem::path& file, bool isIdentified)
    : FileType(type), FilePath(file.string()), IsIdentified(isIdentified) {
  std::error_code missing;
  // With the error code a missing file doesn't throw and just leaves DateCreated as it was. The
  // date is that of the last writing.
  const std::filesystem::file_time_type written = std::filesystem::last_write_time(file, missing);
  if (!missing) DateCreated = engine::DateTime::FromFile(written).ToLocal();
}

void CachedFile::StoreBelow(const std::filesystem::path& folder) {
  const std::filesystem::path file = FilePath;
  // Only a file directly in the folder is shortened: below "/cache", "/cache/Hall.exp" is stored
  // as "Hall.exp", while "/cache/a/Hall.exp" keeps its whole path. The folder has to come without
  // a slash at its end, or the comparison fails.
  storedPath_ = file.parent_path() == folder ? file.filename().string() : FilePath;
}

// Older lists hold whole paths. The file may have been moved since, with its folder.
void CachedFile::FindBelow(const std::filesystem::path& folder) {
  const std::filesystem::path stored = storedPath_, here = folder / stored.filename();
  std::error_code ignored;
  // A bare name is taken to be in the folder without looking. A whole path is replaced only if a
  // file of that name exists there; otherwise the old path stays.
  const bool isHere = stored.is_relative() || std::filesystem::exists(here, ignored);
  FilePath = isHere ? here.string() : storedPath_;
  // Brings the stored form in line, so a whole path from an older list is saved as a bare name
  // next time.
  StoreBelow(folder);
}

void CachedFile::DeleteCachedFile() const {
  std::error_code ignored;
  // Directories are left alone, and a failed removal isn't reported.
  if (std::filesystem::is_regular_file(FilePath, ignored)) std::filesystem::remove(FilePath, ignored);
}

DataCachedFile::DataCachedFile(const std::filesystem::path& file)
    : CachedFile(CachedFileType::Data, file, false), DataFileName(file.filename()) {
  for (const auto& [name, shown] : kDataFileNames) {
    if (name != DataFileName) continue;
    // The file name gives way to the text shown to users, so it can't be compared with the table
    // after this. A name that isn't in the table stays as it is and unidentified.
    DataFileName = shown;
    IsIdentified = true;
    break;
  }
}

MiscellaneousCachedFile::MiscellaneousCachedFile(const std::filesystem::path& file, std::string linkedLayoutName)
    : CachedFile(CachedFileType::Miscellaneous, file, file.filename().string().ends_with(kPathVideoSuffix)),
      LinkedLayoutName(std::move(linkedLayoutName)),
      MiscFileName(file.filename()) {
  // Only names with the path video's suffix are expected to begin with an id, and one shorter than
  // an id can't hold it. If the first 36 characters are no GUID, id_ stays unset.
  if (!IsIdentified || MiscFileName.size() < kGuidLength) return;
  if (const auto id = engine::Guid::Parse(MiscFileName.substr(0, kGuidLength))) id_ = id->ToText();
}

ModelCachedFile::ModelCachedFile(const std::filesystem::path& file, std::shared_ptr<brindlow::CADFile> cadFile)
    : CachedFile(CachedFileType::Model, file, false), CADFile(OwnCopy(cadFile)) {}

// output must not be null, as its base model is read here; ModelCachedFile alone would accept
// null.
OutputCachedFile::OutputCachedFile(const std::filesystem::path& file, std::shared_ptr<brindlow::CADFile> output)
    : ModelCachedFile(file, output), BaseModelCADFile(OwnCopy(output->BaseModelCADFile)) {
  FileType = CachedFileType::Output;
  IsIdentified = true;
}

// Needs that are handed over spare reading the package. An empty list counts as handed over; only
// nullopt has the file read.
ExperienceCachedFile::ExperienceCachedFile(const std::filesystem::path& file,
                                           std::shared_ptr<brindlow::Experience> experience,
                                           std::shared_ptr<brindlow::CADFile> cadFile,
                                           std::optional<PackageNeeds> needs)
    : CachedFile(CachedFileType::Experience, file, true),
      Experience(OwnCopy(experience)),
      CADFile(OwnCopy(cadFile)),
      Needs(needs ? std::move(*needs) : ReadPackageNeeds(file)) {}

// A guide is kept as an experience with the guide's id and name and without a model record. guide
// must not be null.
GuideCachedFile::GuideCachedFile(const std::filesystem::path& file, std::shared_ptr<Guide> guide,
                                 std::optional<PackageNeeds> needs)
    : ExperienceCachedFile(
          file,
          std::make_shared<brindlow::Experience>(
              guide->Id, guide->Name, std::string(AdditionalFileKinds::ExpNameGuides), guide->ModifiedDate, ""),
          nullptr, std::move(needs)),
      GuideFile(OwnCopy(guide)) {
  FileType = CachedFileType::Guide;
  LinkedLayoutName = guide->ProductionLayoutName;
  // The layout is added to the needs together with the id of its model. A guide without a layout
  // adds nothing.
  if (!guide->ProductionLayoutId.IsEmpty())
    Needs.push_back({PackageNeedKind::Layout, guide->ProductionLayoutId, guide->ProductionLayoutModelId, ""});
}

// The record is first turned into a model record, whose first experience serves the base class. No
// needs are handed over, so they are read from the package.
PanoramicCachedFile::PanoramicCachedFile(const std::filesystem::path& file,
                                         std::shared_ptr<brindlow::PanoramicFile> panoramicFile)
    : ExperienceCachedFile(file, CADFileFromPanoramic(*panoramicFile)->Experiences.front(), nullptr),
      PanoramicFile(OwnCopy(panoramicFile)) {
  FileType = CachedFileType::Panoramic;
}

// Removes the unpacked panorama as well, which lies beside the package under the same name without
// its ending.
void PanoramicCachedFile::DeleteCachedFile() const {
  CachedFile::DeleteCachedFile();
  const std::filesystem::path package = FilePath;
  const std::string name = package.stem();  // "Hall" of "Hall.exp"
  std::error_code ignored;
  // A package called "...exp" has the stem "..", which would lead remove_all to the folder above;
  // "..exp" has ".", the cache folder itself. Both are therefore ruled out before anything is
  // removed.
  if (package.extension() == ".exp" && name != "." && name != ".." &&
      std::filesystem::is_directory(package.parent_path() / name, ignored))
    std::filesystem::remove_all(package.parent_path() / name, ignored);
}

ScanCachedFile::ScanCachedFile(const std::filesystem::path& file, std::shared_ptr<CADFile> scanFile)
    : CachedFile(CachedFileType::Scan, file, true), ScanFile(OwnCopy(scanFile)) {}

}  // namespace brindlow
