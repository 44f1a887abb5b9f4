/*
 * Turns a panorama into a model record and back. Id, size, folder and date pass unchanged both
 * ways, while the name gains and loses an ending.
 */
#include "web/records/PanoramicRecords.h"

#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

std::shared_ptr<CADFile> CADFileFromPanoramic(const PanoramicFile& panoramic) {
  auto file = std::make_shared<CADFile>();
  file->Id = panoramic.Id;
  file->Name = panoramic.Name + ".exp";
  file->FileSize = panoramic.FileSize;
  file->Folder = panoramic.Folder;
  file->FolderId = panoramic.FolderId;
  file->ModifiedDate = panoramic.ModifiedDate;
  file->IsPanoramic = true;
  auto experience = std::make_shared<Experience>(panoramic.Name);
  // The constructor used above sets Name only, so the kind is given separately.
  experience->Type = AdditionalFileKinds::ExpNamePanoramicImageGroup;
  file->Experiences = {std::move(experience)};
  return file;
}

std::shared_ptr<PanoramicFile> PanoramicFileFromCADFile(const CADFile& file) {
  constexpr std::string_view kEnding = ".exp";
  auto panoramic = std::make_shared<PanoramicFile>();
  panoramic->Id = file.Id;
  // Cuts the ending only if it is there, in lower case: "Hall.exp" gives "Hall", and "Hall" stays
  // as it is.
  panoramic->Name = file.Name.substr(0, file.Name.size() - (file.Name.ends_with(kEnding) ? kEnding.size() : 0));
  panoramic->FileSize = file.FileSize;
  panoramic->Folder = file.Folder;
  panoramic->FolderId = file.FolderId;
  panoramic->ModifiedDate = file.ModifiedDate;
  return panoramic;
}

}  // namespace brindlow
