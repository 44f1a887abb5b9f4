#pragma once

#include <string>

namespace brindlow {

class Guide;
class GuideDataSaver;

struct GuideSaveResult {
  bool IsSaved = false;
  std::string Text;  // the name that it was stored under, or a text that begins with "Error"
};

// Packs a guide and sends it to the platform, over the listed guide or as a new one beside it whose name has the time
// appended. Blocks: for a worker. Never throws.
GuideSaveResult UploadGuide(GuideDataSaver& saver, const Guide& listed, bool saveAsNew);

}  // namespace brindlow
