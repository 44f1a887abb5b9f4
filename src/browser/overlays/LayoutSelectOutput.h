#pragma once

#include "browser/overlays/AdditionalFilesOverlay.h"
#include "ui/lists/RowList.h"

namespace brindlow {

class FileSelectBlockingPanel;
class ListingPicture;
class OutputDisplayButton;

// The layout browser's overlay for a model that has outputs: adds the model itself or one of them.
class LayoutSelectOutput : public AdditionalFilesOverlay {
  RECORD(LayoutSelectOutput);

 protected:
  AdditionalFiles ShowModel(const std::shared_ptr<CADFile>& file) override;
  void ShowRows(engine::Template& rowTemplate, engine::SceneObject& parent, const AdditionalFiles& files) override;

 private:
  engine::Ref<ListingPicture> modelThumbnail_;
  engine::Ref<FileSelectBlockingPanel> loadDefaultBlockingPanel_;
  RowList<OutputDisplayButton> rows_;
};

}  // namespace brindlow
