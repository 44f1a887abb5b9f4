/*
 * Turns a cached file into the name, details and pictures that a list shows. Of lets OfKind pick
 * the text and icon by the file's class, then adds the id and the linked picture. Records may be
 * missing, so each kind has a substitute text and a plain file icon.
 */
#include "start/cache/CachedFileDisplay.h"

#include "engine/ui/Sprite.h"
#include "web/cache/CachedFile.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

using engine::Sprite;

namespace {

std::shared_ptr<Sprite> Thumbnail(CADFile& record, std::string_view iconWithoutOne) {
  return record.HasImage() ? Sprite::Of(record.ImageSprite()) : Sprite::Icon(iconWithoutOne);
}

CachedFileDisplay OfModel(const ModelCachedFile& file, bool isAlternate, std::string_view kind) {
  // Without a record there is neither name nor image, but the kind is still known from the file's
  // class.
  if (!file.CADFile) return {"Model Name Unknown", std::string(kind), Sprite::Icon("file-outline")};
  return {file.CADFile->Name, std::string(kind),
          Thumbnail(*file.CADFile, isAlternate ? "cube-unfolded" : "cube-outline")};
}

std::string RelatedContent(const ExperienceCachedFile& file) {
  // Tested first, so a panoramic image group never names a link. For the others a linked layout
  // goes before a linked model. The caller has already made sure that Experience is set.
  if (file.Experience->Type == AdditionalFileKinds::ExpNamePanoramicImageGroup) return "No Linked Data";
  if (!file.LinkedLayoutName.empty()) return "Linked Experience: " + file.LinkedLayoutName;
  return file.CADFile ? "Linked Model: " + file.CADFile->Name : "Linked Content Unknown";
}

CachedFileDisplay OfExperience(const ExperienceCachedFile& file) {
  if (!file.Experience) return {file.FileName(), "Linked Content Unknown", Sprite::Icon("file-outline")};
  const std::string kind(AdditionalFileKinds::GetDisplayNameForExperience(*file.Experience));
  return {file.FileName(), kind + " - " + RelatedContent(file),
          Sprite::Icon(AdditionalFileKinds::GetIconForExperience(*file.Experience))};
}

CachedFileDisplay OfKind(const CachedFile& file) {
  // Must come before the model test: an output file is also a ModelCachedFile and would otherwise
  // be shown as "Model".
  if (const auto* output = dynamic_cast<const OutputCachedFile*>(&file))
    return OfModel(*output, output->BaseModelCADFile != nullptr, "Output");
  if (const auto* model = dynamic_cast<const ModelCachedFile*>(&file))
    return OfModel(*model, model->CADFile && model->CADFile->BaseModelCADFile, "Model");
  if (const auto* experience = dynamic_cast<const ExperienceCachedFile*>(&file)) return OfExperience(*experience);
  if (const auto* scan = dynamic_cast<const ScanCachedFile*>(&file))
    return scan->ScanFile ? CachedFileDisplay{scan->ScanFile->Name, "Scan", Thumbnail(*scan->ScanFile, "chart-bubble")}
                          : CachedFileDisplay{"Scan Name Unknown", "Scan", Sprite::Icon("file-outline")};
  // What is left after this test counts as a listing. One that isn't identified gets the plain
  // file icon and, unlike the others, may be deleted.
  if (dynamic_cast<const MiscellaneousCachedFile*>(&file))
    return {file.FileName(), "Path Analysis Video", Sprite::Icon("file-video")};
  // A listing can't be deleted alone, only with the whole cache.
  return {file.FileName(), "Listing", Sprite::Icon(file.IsIdentified ? "format-list-bulleted" : "file-outline"),
          !file.IsIdentified};
}

// Entries that were read from a damaged list may lack the record that has their id.
bool HasRecord(const CachedFile& file) {
  if (const auto* model = dynamic_cast<const ModelCachedFile*>(&file)) return model->CADFile != nullptr;
  if (const auto* scan = dynamic_cast<const ScanCachedFile*>(&file)) return scan->ScanFile != nullptr;
  if (const auto* experience = dynamic_cast<const ExperienceCachedFile*>(&file))
    return experience->Experience != nullptr;
  // Videos and listings end here, so their display keeps an empty Id.
  return false;
}

}  // namespace

CachedFileDisplay CachedFileDisplay::Of(const CachedFile& file) {
  CachedFileDisplay display = OfKind(file);
  if (HasRecord(file)) display.Id = file.Guid();
  // An experience has its own icon as Picture, so its model's thumbnail goes in a separate field,
  // which stays null when no model is linked.
  if (const auto* experience = dynamic_cast<const ExperienceCachedFile*>(&file); experience && experience->CADFile)
    display.LinkedPicture = Thumbnail(*experience->CADFile, "cube-outline");
  return display;
}

}  // namespace brindlow
