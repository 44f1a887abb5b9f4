#pragma once

#include <filesystem>
#include <memory>

#include "experiences/snapshots/annotations/IMeshNodeLookup.h"
#include "experiences/snapshots/SnapshotActions.h"
#include "experiences/snapshots/StagedModel.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace engine {
class Slider;
class Toggle;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class FormattedTextViewModel;

// The panel that plays a snapshot sequence over the main model. Stage 0 is the home view, the model as it was loaded.
class SnapshotSequenceViewModel : public BasePanelBehaviour, public ISnapshotActionHandler, public IMeshNodeLookup {
  RECORD(SnapshotSequenceViewModel);

  void ShowView(std::filesystem::path zipFileName, std::shared_ptr<const SnapshotData> snapshots);
  int Stage() const { return stage_; }
  int StageCount() const { return snapshots_ ? static_cast<int>(snapshots_->snapshots.size()) : 0; }
  bool IsChanging() const { return change_.IsRunning(); }  // the model is still being arranged

  // These tell whether there was anywhere to go.
  bool CommandHome();
  bool CommandBack();
  bool CommandNext();

  // The controls.
  void OnHome() { CommandHome(); }
  void OnBack() { CommandBack(); }
  void OnNext() { CommandNext(); }
  void OnSliderValueChangedHandler(float value);
  void OnAnnotationsToggle(bool isOn);  // on: those of all stages at once
  void OnShowAllToggle(bool isOn);
  void OnHideAllToggle(bool isOn);

  void SetActiveState(bool isActive, bool isError) override;
  void HandleActionHome() override { GoTo(0); }
  void HandleActionShowStage(int stage) override { GoTo(stage); }
  void HandleActionAnnotations(bool isOn) override { ShowAnnotations(isOn); }
  void HandleActionShowAll(bool isOn) override { ShowAll(isOn); }
  void HandleActionHideAll(bool isOn) override { HideAll(isOn); }

  MeshNodeViewModel* TryGetMeshNodeForInstance(const std::string& instancePath) const override;
  void DestroyPanel() override;

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  const SnapshotEntry& Entry() const { return snapshots_->snapshots[stage_ - 1]; }
  void GoTo(int stage);  // ignores a stage that the sequence doesn't have
  void Change(engine::Routine change);
  void ResetToggles();
  void ShowHome();
  engine::Routine ReturnHome();
  engine::Routine ShowSnapshot();
  engine::Routine LoadThumbnail(std::string entryName);
  void ShowDetails(const SnapshotEntry& entry);
  void SetButtons(bool isUsable);
  void UpdateManipulationBoxToggle() const;
  void ShowAnnotations(bool isOn);
  void UpdateAnnotations();
  void ShowAll(bool isOn);
  void HideAll(bool isOn);

  engine::Ref<engine::UiText> title_, description_, stageTitle_, stageDescription_;
  engine::Ref<engine::UiImage> stageThumbnail_;
  engine::Ref<ButtonBehaviour> homeButton_, backButton_, nextButton_;
  engine::Ref<engine::Toggle> showAllToggle_, annotationsToggle_, hideAllToggle_;
  engine::Ref<engine::Slider> slider_;
  engine::Ref<engine::SceneObject> player_;         // all of the above; shown once the package is read
  engine::Ref<engine::SceneObject> inactivePanel_;  // covers the controls while someone else presents
  engine::Ref<engine::SceneObject> detailsPanel_;
  engine::Ref<FormattedTextViewModel> textVM_;
  std::shared_ptr<engine::Material> transparentMaterial_;
  int finalStepPulseTimeMilliseconds_ = 100;

  std::filesystem::path zipFileName_;
  std::shared_ptr<const SnapshotData> snapshots_;
  std::unique_ptr<StagedModel> model_;
  // Not routines of this component: they go on while the panel is minimised.
  engine::RoutineHandle change_, thumbnail_;
  engine::Ref<ISnapshotActionListener> actionListener_;
  int stage_ = 0;
  bool isActive_ = true;
  bool isShowingAnnotations_ = false, isShowingAll_ = false, isHidingAll_ = false;
};

}  // namespace brindlow
