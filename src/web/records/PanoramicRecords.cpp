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
  experience->Type = AdditionalFileKinds::ExpNamePanoramicImageGroup;
  file->Experiences = {std::move(experience)};
  return file;
}

}  // namespace brindlow
