#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class CanvasGroup;
class Slider;
class UiText;
}  // namespace engine

namespace brindlow {

class CADFile;
class ErrorPanelViewModel;
class ProgressPanelViewModel;

// Asks how densely the chosen scan is to be read, and shows the progress and the errors of reads. A panel that wakes
// later, such as a guide's, is the Instance until it is destroyed.
class PointCloudUI : public engine::Component {
  RECORD(PointCloudUI);

 public:
  static inline engine::Ref<PointCloudUI> Instance;
  static std::string GetReadOneInXString(uint32_t readOneInEvery);

  engine::Event<> OverlayShown;

  bool IsActive() const { return isActive_; }
  void SetPointCloudOverlayPanelActive(bool isActive);  // for the read manager's PTSFileContainer
  void SetStartButtonActive(bool isActive);
  void SetFileReadOptionsGroupInteractable(bool isInteractable);
  void ShowError(const std::string& errorName, const std::string& errorMessage);

  // From the read manager.
  virtual void SetProgressPanelMessage(const std::string& message);
  virtual void ShowProgressPanel(const std::string& message);
  virtual void SetProgressPanelProgress(float progress);  // 1 closes it
  void OnDownloadStarted();
  void OnReadEnded();

  // Its controls.
  void OnStartButtonPressed();
  void OnRemoveButtonPressed();  // takes the chosen scan out of the layout
  void OnExitButtonPressed() { SetPointCloudOverlayPanelActive(false); }
  void OnReadOneInXSliderValueChanged();

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;
  virtual void LoadScan(std::shared_ptr<CADFile> scan, uint32_t readOneInEvery);  // into the layout

  engine::Ref<ProgressPanelViewModel> progressPanel_;

 private:
  engine::Ref<engine::SceneObject> pointCloudOverlayPanel_, loadPointCloudButton_;
  engine::Ref<engine::SceneObject> removeButton_;  // layouts only
  engine::Ref<engine::CanvasGroup> fileReadOptionsGroup_;
  engine::Ref<ErrorPanelViewModel> errorPanel_;
  engine::Ref<engine::UiText> scanNameText_, readingOneInXText_, colorCompressionText_;
  engine::Ref<engine::Slider> readingOneInXSlider_, colorCompressionSlider_;

  engine::Ref<PointCloudUI> layoutsUI_;  // the Instance before this one
  std::shared_ptr<CADFile> chosenScan_;  // the one that the overlay names
  bool isActive_ = false;
};

}  // namespace brindlow
