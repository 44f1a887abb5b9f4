/*
 * Runs the overlay in which the sampling of a scan is chosen, and passes the state of a read on to
 * the progress and error panels. Opening the overlay takes the scan from PointCloudReadManager
 * into chosenScan_, and the start and remove buttons act on that scan through ILayoutPointClouds.
 * The slider feeds both its text and the read manager. OnDownloadStarted locks the options and
 * hides the start button; OnReadEnded, or opening the overlay again, undoes both.
 */
#include "scenes/pointclouds/PointCloudUI.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiText.h"
#include "scenes/pointclouds/ILayoutPointClouds.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/records/CADFile.h"

using namespace engine;

namespace brindlow {

COMPONENT(PointCloudUI, FIELD(pointCloudOverlayPanel_).Required(), FIELD(loadPointCloudButton_).Required(),
          FIELD(fileReadOptionsGroup_).Required(), FIELD(errorPanel_).Required(), FIELD(progressPanel_).Required(),
          FIELD(scanNameText_).Required(), FIELD(readingOneInXText_).Required(), FIELD(readingOneInXSlider_).Required(),
          FIELD(colorCompressionText_), FIELD(colorCompressionSlider_), FIELD(removeButton_), FIELD(OverlayShown),
          METHOD(OnRemoveButtonPressed), METHOD(OnStartButtonPressed), METHOD(OnExitButtonPressed),
          METHOD(OnReadOneInXSliderValueChanged))

void PointCloudUI::OnWake() {
  // The Instance until now is kept, so that OnDestroy can put it back.
  layoutsUI_ = std::exchange(Instance, this);
}

void PointCloudUI::OnStart() {
  // Brings the text and the read manager in line with the slider before anyone has moved it.
  OnReadOneInXSliderValueChanged();
  if (!colorCompressionText_ || !colorCompressionSlider_) return;
  // The position is cut to a whole number before the division: 3.7 on a slider up to 10 gives 3 /
  // 10 = 0.3.
  const float compression = std::trunc(colorCompressionSlider_->Value()) / colorCompressionSlider_->Maximum();
  colorCompressionText_->SetText("Color compression: " + PlainNumber(compression, 3));
}

void PointCloudUI::OnDestroy() {
  // If a panel that woke later is the Instance, it stays so when this one goes.
  if (!Instance || Instance == this) Instance = layoutsUI_;
}

// The overlay -----------------------------------------------------------------------------------------

std::string PointCloudUI::GetReadOneInXString(uint32_t readOneInEvery) {
  return fmt::format("Read 1/{} of all Points", readOneInEvery);
}

void PointCloudUI::SetPointCloudOverlayPanelActive(bool isActive) {
  isActive_ = isActive;
  // Closing keeps chosenScan_: the start and remove handlers close the overlay first and use the
  // scan afterwards.
  if (!isActive) return pointCloudOverlayPanel_->SetActive(false);
  const PointCloudReadManager* reads = PointCloudReadManager::Instance;
  chosenScan_ = reads ? reads->PTSFileContainer() : nullptr;
  scanNameText_->SetText(chosenScan_ ? chosenScan_->Name : "");
  OnReadOneInXSliderValueChanged();  // a stored cloud has set its own sampling meanwhile
  SetStartButtonActive(true);
  SetFileReadOptionsGroupInteractable(true);
  const ILayoutPointClouds* layout = ILayoutPointClouds::Instance;
  // Removal is offered just for a scan that the layout already holds. With no scan or no layout
  // the button is hidden.
  if (removeButton_) removeButton_->SetActive(chosenScan_ && layout && layout->HasPointCloud(*chosenScan_));
  SceneObjectExtensions::EnsureActive(pointCloudOverlayPanel_);
  // Raised last, so that listeners find the panel filled in and active.
  OverlayShown();
}

void PointCloudUI::SetStartButtonActive(bool isActive) {
  loadPointCloudButton_->SetActive(isActive);
}

void PointCloudUI::SetFileReadOptionsGroupInteractable(bool isInteractable) {
  fileReadOptionsGroup_->SetInteractable(isInteractable);
}

void PointCloudUI::OnReadOneInXSliderValueChanged() {
  // The cast drops a fraction: 10.9 reads one point in 10.
  const auto readOneInEvery = static_cast<uint32_t>(readingOneInXSlider_->Value());
  readingOneInXText_->SetText(GetReadOneInXString(readOneInEvery));
  if (PointCloudReadManager* reads = PointCloudReadManager::Instance) reads->SetReadOneLineInEveryX(readOneInEvery);
}

void PointCloudUI::OnStartButtonPressed() {
  // Stays hidden until the read ends or the overlay is opened again.
  SetStartButtonActive(false);
  SetPointCloudOverlayPanelActive(false);
  // What the overlay shows: a stored or redone scan may have set the read manager's file and sampling meanwhile.
  if (chosenScan_) LoadScan(chosenScan_, static_cast<uint32_t>(readingOneInXSlider_->Value()));
}

void PointCloudUI::OnRemoveButtonPressed() {
  SetPointCloudOverlayPanelActive(false);
  ILayoutPointClouds* layout = ILayoutPointClouds::Instance;
  if (layout && chosenScan_) layout->RemovePointCloud(*chosenScan_);
}

// Derived panels can override this to send the scan elsewhere. Without a layout the request is
// dropped.
void PointCloudUI::LoadScan(std::shared_ptr<CADFile> scan, uint32_t readOneInEvery) {
  if (ILayoutPointClouds* layout = ILayoutPointClouds::Instance)
    layout->LoadPointCloud(std::move(scan), readOneInEvery);
}

// Progress and errors -----------------------------------------------------------------------------------

void PointCloudUI::SetProgressPanelMessage(const std::string& message) {
  progressPanel_->SetMessage(message);
}

void PointCloudUI::ShowProgressPanel(const std::string& message) {
  progressPanel_->ShowProgress(message, nullptr, true);
}

void PointCloudUI::SetProgressPanelProgress(float progress) {
  progressPanel_->SetProgress(progress, true);
}

void PointCloudUI::OnDownloadStarted() {
  SetFileReadOptionsGroupInteractable(false);
  SetStartButtonActive(false);
  ShowProgressPanel("Downloading...");
}

void PointCloudUI::OnReadEnded() {
  SetProgressPanelProgress(1);
  SetStartButtonActive(true);
  SetFileReadOptionsGroupInteractable(true);
}

void PointCloudUI::ShowError(const std::string& errorName, const std::string& errorMessage) {
  // The options stay locked after an error until OnReadEnded or the next opening of the overlay.
  SetFileReadOptionsGroupInteractable(false);
  errorPanel_->ShowError(errorName, errorMessage);
}

}  // namespace brindlow
