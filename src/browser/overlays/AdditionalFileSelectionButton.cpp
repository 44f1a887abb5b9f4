/*
 * Fills a row with the name, icon, date and cache state of one additional file, and passes a press
 * on to the overlay. LinkAdditionalFile must run before a press, as it sets the overlay and
 * decides the kind: an output gets a CADFile made from the model, an experience does not. The
 * press then follows that choice. The date is written again whenever the cached files change.
 */
#include "browser/overlays/AdditionalFileSelectionButton.h"

#include "browser/IsInCache.h"
#include "browser/KeptCopy.h"
#include "browser/listing/ListedName.h"
#include "browser/listing/ListingManager.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "web/records/AdditionalFileHelper.h"

namespace brindlow {

COMPONENT(AdditionalFileSelectionButton, FIELD(additionalFileIcon_).Required(),
          FIELD(additionalFileNameText_).Required(), FIELD(additionalFileDateText_).Required(),
          FIELD(blockingPanel_).Required(), FIELD(cachedIndicatorButton_).Required(),
          METHOD(OnAdditionalFileSelectionButtonPressed))

void AdditionalFileSelectionButton::OnWake() {
  ListingManager::Instance().CachedFilesChanged.Add(this, &AdditionalFileSelectionButton::ShowDate);
}

void AdditionalFileSelectionButton::LinkAdditionalFile(AdditionalFilesOverlay* overlay,
                                                       std::shared_ptr<ModelAdditionalFile> file,
                                                       const std::shared_ptr<CADFile>& linkedCADFile) {
  overlay_ = overlay;
  linkedAdditionalFile_ = file;
  const auto output = std::dynamic_pointer_cast<Output>(file);
  outputCADFile_ = output ? output->MakeCADFile(linkedCADFile) : nullptr;
  // The output and the row share the same CADFile, the one that a press hands to the overlay.
  if (output) output->SetAssociatedCADFile(outputCADFile_);
  cachedIndicatorButton_->SetRecord(file);

  Owner().SetName(DisplayName(file->Name));
  additionalFileIcon_->SetSprite(AdditionalFileHelper::GetSpriteForAdditionalFile(*file));
  additionalFileNameText_->SetText(DisplayName(file->Name));
  ShowDate();
  // The row is still filled when the file can't be opened; the panel gets the reason that fits its
  // kind.
  blockingPanel_->BlockIfUnavailable(IsInCache(*file),
                                     output ? "Output not available in Cache" : "Experience not available in Cache");
}

void AdditionalFileSelectionButton::ShowDate() {
  // The event can arrive between OnWake and the first link, when there is no file to date yet.
  if (linkedAdditionalFile_)
    additionalFileDateText_->SetText(DateWithKeptCopy(*linkedAdditionalFile_, linkedAdditionalFile_->ModifiedDate));
}

void AdditionalFileSelectionButton::OnAdditionalFileSelectionButtonPressed() {
  // A CADFile exists only for outputs, so it is tested first. A file that is neither output nor
  // experience does nothing when pressed.
  if (outputCADFile_)
    overlay_->OnOutputSelected(outputCADFile_);
  else if (auto experience = std::dynamic_pointer_cast<Experience>(linkedAdditionalFile_))
    overlay_->OnExperienceSelected(std::move(experience));
}

}  // namespace brindlow
