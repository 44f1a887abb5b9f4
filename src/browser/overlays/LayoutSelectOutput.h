#pragma once

#include "browser/overlays/AdditionalFilesOverlay.h"

namespace brindlow {

class FileSelectBlockingPanel;
class ListingPicture;

// The layout browser's overlay for a model that has outputs: adds the model itself or one of them.
class LayoutSelectOutput : public AdditionalFilesOverlay {
  RECORD(LayoutSelectOutput);

 protected:
  AdditionalFiles ShowModel(const std::shared_ptr<CADFile>& file) override;
  void LinkRow(engine::SceneObject& row, const std::shared_ptr<ModelAdditionalFile>& file) override;

 private:
  engine::Ref<ListingPicture> modelThumbnail_;
  engine::Ref<FileSelectBlockingPanel> loadDefaultBlockingPanel_;
};

}  // namespace brindlow
