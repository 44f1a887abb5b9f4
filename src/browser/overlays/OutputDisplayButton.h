/*
 * Declares a row that keeps the overlay and the CADFile made for its output from DisplayOutput
 * until the click.
 */
#pragma once

#include "browser/overlays/AdditionalFilesOverlay.h"
#include "browser/tiles/FileSelectBlockingPanel.h"

namespace brindlow {

// A row of the LayoutSelectOutput overlay.
class OutputDisplayButton : public engine::Component {
  RECORD(OutputDisplayButton);

 public:
  void DisplayOutput(AdditionalFilesOverlay* overlay, const std::shared_ptr<Output>& output,
                     const std::shared_ptr<CADFile>& linkedCADFile);
  void OnOutputSelectedClicked();

 private:
  engine::Ref<engine::UiText> displayName_;
  engine::Ref<FileSelectBlockingPanel> blockingPanel_;

  engine::Ref<AdditionalFilesOverlay> overlay_;
  // Empty until DisplayOutput has set it along with overlay_, so testing it in the click handler
  // covers both.
  std::shared_ptr<CADFile> outputCADFile_;
};

}  // namespace brindlow
