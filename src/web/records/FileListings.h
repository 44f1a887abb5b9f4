// Whole listings of the platform's files other than models.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "web/records/PanoramicFile.h"

namespace brindlow {

struct PanoramicPackageXMLHandler {
  RECORD(PanoramicPackageXMLHandler, "ArrayOf360ViewerFiles");
  std::vector<std::shared_ptr<PanoramicFile>> NonProcFile;
};

// A file that the platform keeps as it is: a document, a picture or video for guides, a point cloud.
struct ScanDataXMLElement {
  RECORD(ScanDataXMLElement, "NonProcFile");
  engine::Guid Id;
  std::string Name;
  int64_t FileSize = 0;
  std::string Type, Folder;
  engine::DateTime ModifiedDate;
};

struct ScanDataXMLHandler {
  RECORD(ScanDataXMLHandler, "ArrayOfNonProcFile");
  std::vector<ScanDataXMLElement> NonProcFile;
};

}  // namespace brindlow
