/*
 * Sends the progress of a scan to the progress panel and hands a chosen scan to the
 * PointCloudReadManager.
 */
#include "guides/ui/PointCloudUIGuides.h"

#include "engine/data/Fields.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "ui/messages/ProgressPanelViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(PointCloudUIGuides, BASE(PointCloudUI))

void PointCloudUIGuides::ShowProgressPanel(const std::string& message) {
  progressPanel_->ShowProgress(message);
}

void PointCloudUIGuides::SetProgressPanelProgress(float progress) {
  progressPanel_->SetProgress(progress);
}

// GuideModelsManager hears of the read, and makes a guide object of the cloud.
void PointCloudUIGuides::LoadScan(std::shared_ptr<CADFile> scan, uint32_t readOneInEvery) {
  // The file and its sampling are set before StartRead, which takes neither as an argument. The
  // scan is moved into the manager, so the parameter is not to be used after that.
  PointCloudReadManager& reads = *PointCloudReadManager::Instance;
  reads.SetOverrideQuestionOverride(false);
  reads.SetFile(std::move(scan), readOneInEvery);
  reads.StartRead(true);
}

}  // namespace brindlow
