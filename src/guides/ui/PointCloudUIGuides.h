#pragma once

#include "scenes/pointclouds/PointCloudUI.h"

namespace brindlow {

// The dialogs of scans while a guide is open.
class PointCloudUIGuides : public PointCloudUI {
  RECORD(PointCloudUIGuides);

 public:
  // Unlike a layout's, the progress doesn't switch on parents that are hidden.
  void ShowProgressPanel(const std::string& message) override;
  void SetProgressPanelProgress(float progress) override;

 protected:
  void LoadScan(std::shared_ptr<CADFile> scan, uint32_t readOneInEvery) override;  // into the guide
};

}  // namespace brindlow
