/*
 * Declares a list row that is wired up once in OnWake and given its content by LinkAdditionalFile,
 * which can be called again to show another file.
 */
#pragma once

#include "browser/overlays/AdditionalFilesOverlay.h"
#include "browser/tiles/FileCacheStatusIndicatorButton.h"
#include "browser/tiles/FileSelectBlockingPanel.h"

namespace brindlow {

// A row of the SelectedModelOverlay: one experience or output, with its cache button.
class AdditionalFileSelectionButton : public engine::Component {
  RECORD(AdditionalFileSelectionButton);

 public:
  // Replaces the whole content of the row. `file` must not be null, while `linkedCADFile` is used
  // only if the file is an output.
  void LinkAdditionalFile(AdditionalFilesOverlay* overlay, std::shared_ptr<ModelAdditionalFile> file,
                          const std::shared_ptr<CADFile>& linkedCADFile);
  void OnAdditionalFileSelectionButtonPressed();

 protected:
  void OnWake() override;

 private:
  void ShowDate();

  engine::Ref<engine::UiImage> additionalFileIcon_;
  engine::Ref<engine::UiText> additionalFileNameText_, additionalFileDateText_;
  engine::Ref<FileSelectBlockingPanel> blockingPanel_;
  engine::Ref<FileCacheStatusIndicatorButton> cachedIndicatorButton_;

  // Not set until the first link, like the two records below.
  engine::Ref<AdditionalFilesOverlay> overlay_;
  std::shared_ptr<ModelAdditionalFile> linkedAdditionalFile_;
  std::shared_ptr<CADFile> outputCADFile_;  // none for an experience
};

}  // namespace brindlow
