#pragma once

#include <memory>

#include "web/records/CADFile.h"
#include "web/records/PanoramicFile.h"

namespace brindlow {

// A model record that represents the panorama where it is handled like a model.
std::shared_ptr<CADFile> CADFileFromPanoramic(const PanoramicFile& panoramic);
std::shared_ptr<PanoramicFile> PanoramicFileFromCADFile(const CADFile& file);  // the reverse

}  // namespace brindlow
