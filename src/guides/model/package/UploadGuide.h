#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"

namespace brindlow {

class Guide;
class GuideDataSaver;

struct GuideSaveResult {
  bool IsSaved = false;
  std::string Text;  // the name that it was stored under, or a text that begins with "Error"
  std::optional<engine::DateTime> NewerCopy = {};  // somebody has saved since: nothing was sent, the user must be asked
  std::shared_ptr<Guide> Listed = nullptr;         // the record of what was saved in place
};

// Packs a guide and sends it to the platform, over the listed guide or as a new one beside it whose name has the time
// appended. Blocks: for a worker. Never throws.
GuideSaveResult UploadGuide(GuideDataSaver& saver, const Guide& listed, bool saveAsNew);

// Sends the guide's comments alone: those that were not among the `opened` ones are added to the guide as it now is on
// the platform, and opened ones that were deleted are deleted there. Like UploadGuide.
GuideSaveResult UploadComments(GuideDataSaver& saver, const Guide& listed, const std::vector<engine::Guid>& opened);

}  // namespace brindlow
