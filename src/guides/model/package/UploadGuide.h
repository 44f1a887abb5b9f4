#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "guides/model/package/GuideXML.h"

namespace brindlow {

class Guide;
class GuideDataSaver;

// The stored copy that the open guide was read from, or last saved as.
struct StoredGuide {
  std::shared_ptr<Guide> Listed;       // with that copy's date
  std::vector<engine::Guid> Comments;  // those in it
  size_t Content = 0;                  // see ContentOf
  size_t Sent = 0;                     // the same of the latest save, which may have arrived though it failed
};

// A hash of all that an author writes: comments that others send don't change it, nor does a save without edits.
size_t ContentOf(GuideXML guide);

struct GuideSaveResult {
  bool IsSaved = false;
  std::string Text;  // the name that it was stored under, or a text that begins with "Error"; empty: the user declined
  std::optional<engine::DateTime> NewerCopy = {};  // somebody has saved since: nothing was sent, the user must be asked
  StoredGuide Stored = {};                         // what was saved
  std::vector<GuideXML::Comment> NewComments = {};  // that others had sent, and that were saved with the guide
};

struct GuideSaveOrder {
  StoredGuide Opened;
  bool AsNew = false;             // beside the opened one, under its name with the time appended
  engine::DateTime Overwritable;  // what others have saved up to then may be overwritten: the user was asked
};

// Packs a guide and sends it to the platform. Saved in place, it takes along the comments that were sent since it was
// opened. Blocks: for a worker. Never throws.
GuideSaveResult UploadGuide(GuideDataSaver& saver, const GuideSaveOrder& order);

// Adds these of the guide's comments to the guide as it now is on the platform, and sends nothing else. Like
// UploadGuide.
GuideSaveResult UploadComments(GuideDataSaver& saver, const std::vector<engine::Guid>& comments,
                               const StoredGuide& opened);

}  // namespace brindlow
