#pragma once

#include <functional>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "guides/model/IStepMonitor.h"

namespace engine {
class Button;
class InputField;
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

class ErrorPanelViewModel;
enum class StepAlignment;

// Accompanies a running guide: the task and step with their texts, what is still to be done, and the buttons that
// change the step and open the other panels. An author edits the texts in place.
class StepPanel : public engine::Component, public IStepMonitor {
  RECORD(StepPanel);

 public:
  void LoadAStep(engine::Guid stepId) override;
  void UnloadAStep(engine::Guid stepId) override;

  void SetStepPanelActive(bool isActive);
  void WriteCurrentStep(engine::Guid stepId);
  static void RewriteLoadedStep();   // after a change elsewhere that the panel shows
  void WriteActionsRequiredPanel();  // 0.1 s later, when all objects have registered what they require

  // The button's label stays "Next" whatever the text; one that isn't active is hidden.
  void SetNextStepButtonFunction(std::function<void()> action, std::string text, bool isActive);
  const std::string& NextStepButtonText() const { return nextStepText_; }
  void SetToolPanelButtonActive(bool isActive);  // never shown to an author
  void SetSelectModeToggleActive(bool isActive);
  void SetAnimationButtonActive(bool isActive);  // stays while an animated model is visible
  void SetResetTetherButtonActive(bool isActive);
  void SetGenerateTetherButtonActive(bool isActive);

  // Also while the panel itself is hidden.
  void ShowErrorPanel(const std::string& title, const std::string& message, std::function<void()> onClose = nullptr);
  void ShowIncorrectActionPanel(const std::string& text);  // records a failure on this step; shows nothing

  // Its controls.
  void OnPreviousStepPressed();
  void OnNextStepPressed();
  void ToggleSelectionMode(bool isOn);
  void ToggleMiscMenu(bool isOn);
  void SetStepAsCritical(bool isCritical);
  void AlignText(std::string alignment);  // "Left", "Center", "Right" or "Justified"
  void OnToggleModePressed();
  void OnCameraButtonPressed();
  void OnGenerateTetherButtonPressed();
  void OnResetTetherButtonPressed();
  void OnAutoPlaybackButtonPressed();
  void OnCommentsButtonPressed();
  void OnLabelsButtonPressed();
  void OnSettingsButtonPressed();
  void OnQuitButtonPressed();
  void UpdateTaskAndStepDescriptions();  // at each key, so that no edit is lost to a save or a step change

  // No caller yet.
  void SetStepButtonsEnabled(bool isEnabled);

 protected:
  void OnStart() override;

 private:
  void EndEditing();
  void WriteTexts(engine::Guid stepId);
  void ShowControls(engine::Guid stepId);
  void ShowAlignment(StepAlignment alignment);

  engine::Ref<engine::SceneObject> stepPanelObj_, miscMenu_, textAlignmentButtons_;
  engine::Ref<engine::UiText> taskIndicator_, stepIndicator_, taskDescription_, stepString_, actionsText_,
      modeIndicator_;
  engine::Ref<engine::InputField> taskInputField_, stepInputField_;
  engine::Ref<engine::Toggle> stepIsCriticalToggle_, selectionModeToggle_, miscMenuToggle_;
  engine::Ref<engine::SceneObject> stepIsCriticalToggleOutlineObject_;
  engine::Ref<engine::Button> previousStepButton_, nextStepButton_, authorOperatorModeToggle_;
  engine::Ref<engine::SceneObject> settingsButton_, cameraViewButton_, labelsButton_, commentsButton_, animationButton_,
      autoPlaybackButton_, resetTetherButton_, generateTetherButton_, toolsPanelButton_, toolsButton_;
  engine::Ref<ErrorPanelViewModel> errorPanelVM_;

  std::function<void()> nextStepAction_;
  std::string nextStepText_;
  engine::Guid editedStep_;  // whose texts the input fields hold for an author; else empty
};

}  // namespace brindlow
