#pragma once

#include <functional>
#include <string>

#include "guides/ui/GuidesBasePanel.h"
#include "shell/UnsavedWork.h"

namespace engine {
class Slider;
class UiText;
}  // namespace engine

namespace brindlow {

class ErrorPanelViewModel;

// Asks an operator whether to quit and an author whether to save, and shows every save of the guide.
class QuitGuidePanel : public GuidesBasePanel {
  RECORD(QuitGuidePanel);

 public:
  static constexpr const char* AUTHOR_MESSAGE = "Would you like to save the guide?";
  static constexpr const char* OPERATOR_MESSAGE = "Are you sure you want to quit?";

  struct SaveOptions {
    bool asNew = false;
    bool onExit = false;     // leave the guide after a successful save
    bool onProtect = false;  // the guide has just been protected, and is overwritten once more
    bool commentSaving = false;
  };

  void ShowPanel() override;  // the question; nothing while a save runs
  void ClosePanel() override;
  bool IsSaving() const { return isSaving_; }
  bool IsGuideUnsaved() const { return wasAuthored_ && !isAnswered_; }

  // Its buttons.
  void SaveClicked() { StartSave({}); }
  void SaveAsNewClicked() { StartSave({.asNew = true}); }
  void SaveClickedOnExit() { StartSave({.onExit = true}); }
  void SaveAsNewClickedOnExit() { StartSave({.asNew = true, .onExit = true}); }
  // These two leave the guide, after saving the comments that an operator has accepted.
  void ExitYesClicked();
  void ExitWithoutSavingClicked();

  // Both tell whether the guide was saved. Await them in a routine that doesn't end when the panels are hidden.
  engine::Task<bool> SaveProtectedGuide() { return SaveGuide({.onProtect = true}); }
  engine::Task<bool> SaveGuide(SaveOptions options);

  void ShowErrorPanel(const std::string& title, const std::string& message, std::function<void()> onClose = nullptr);

 protected:
  void OnStart() override;

 private:
  void StartSave(SaveOptions options);
  engine::Routine RunSave(SaveOptions options);
  engine::Routine SaveCommentsAndExit();
  void RegisterUnsavedWork();
  std::optional<UnsavedItem> FindUnsavedGuide() const;
  std::optional<UnsavedItem> FindUnsavedComments() const;
  engine::Task<SaveOutcome> SaveToLeave(std::function<void()> save);
  void Leave(bool isAnswered);
  engine::Routine ShowSaved(SaveOptions options);
  engine::Task<bool> MonitorSaveSlider();
  void Open(const std::string& title, const std::string& message);
  void SetCanBeClosed(bool canBeClosed);
  void ShowButtons(bool forOperator, bool forAuthor);

  engine::Ref<ErrorPanelViewModel> errorPanel_;
  engine::Ref<engine::UiText> titleText_, messageText_, sliderText_;
  engine::Ref<engine::SceneObject> yesButton_, noButton_, saveButton_, saveAsNewButton_, exitWithoutSavingButton_,
      closeButton_, sliderObject_;
  engine::Ref<engine::Slider> slider_;
  bool isSaving_ = false;
  bool wasAuthored_ = false;  // a guide keeps no mark of its changes
  bool isAnswered_ = false;   // the user has saved the guide or given it up, and is leaving it
};

}  // namespace brindlow
