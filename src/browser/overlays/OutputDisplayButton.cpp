/*
 * Binds one row to an output: makes a CADFile from it, shows its name and covers the row when it
 * can't be chosen. A click hands that CADFile, not the output, to the overlay.
 */
#include "browser/overlays/OutputDisplayButton.h"

#include "browser/IsInCache.h"
#include "browser/listing/ListedName.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"

namespace brindlow {

COMPONENT(OutputDisplayButton, FIELD(displayName_).Required(), FIELD(blockingPanel_).Required(),
          METHOD(OnOutputSelectedClicked))

void OutputDisplayButton::DisplayOutput(AdditionalFilesOverlay* overlay, const std::shared_ptr<Output>& output,
                                        const std::shared_ptr<CADFile>& linkedCADFile) {
  overlay_ = overlay;
  outputCADFile_ = output->MakeCADFile(linkedCADFile);
  output->SetAssociatedCADFile(outputCADFile_);
  displayName_->SetText(DisplayName(output->Name));
  blockingPanel_->BlockIfLoadedAsScenery(output->Id);
  // Each of the two calls sets the panel anew, so without this test a cached output would lose its
  // scenery block again.
  if (!blockingPanel_->IsShown()) blockingPanel_->BlockIfUnavailable(IsInCache(*output), "Not available in Cache");
}

void OutputDisplayButton::OnOutputSelectedClicked() {
  if (outputCADFile_) overlay_->OnOutputSelected(outputCADFile_);
}

}  // namespace brindlow
