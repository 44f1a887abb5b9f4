/*
 * Describes one panorama package as the platform lists it, as an item the browser can show and
 * whose file can be cached.
 */
#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "web/records/ICacheableData.h"
#include "web/records/ModelListingSelectable.h"

namespace brindlow {

// A package of panoramic pictures or videos.
class PanoramicFile : public ModelListingSelectable, public ICacheableData {
  RECORD(PanoramicFile, "_360ViewerFiles");

 public:
  engine::Guid Id;
  // CADFileFromPanoramic appends ".exp" to it for the model record, and PanoramicFileFromCADFile
  // takes that off again.
  std::string Name;  // without an extension
  int64_t FileSize = 0;
  std::string Folder;
  engine::Guid FolderId;
  engine::DateTime ModifiedDate;

  EModelListingSelectableType SelectableType() const override { return EModelListingSelectableType::Panoramic; }
  engine::Job<Arrival> DownloadToCache(std::function<void(float)> progressCallback) override;
  void RemoveFromCache() override;
};

}  // namespace brindlow
