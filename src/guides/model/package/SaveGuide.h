#pragma once

#include "guides/model/package/GuideXML.h"
#include "shell/ZipUtilities.h"

namespace brindlow {

// Writes a guide package. Any thread.
class SaveGuide {
 public:
  static engine::Bytes SaveToZipBytes(const GuideXML& guide) {
    return ZipUtilities::SaveToZipBytes(guide, GuideXML::kEntryName);
  }
};

}  // namespace brindlow
