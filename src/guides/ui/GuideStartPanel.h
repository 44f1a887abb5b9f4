#pragma once

#include <array>
#include <functional>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "guides/model/DifficultyManager.h"

namespace engine {
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

class ErrorPanelViewModel;
class ProgressPanelViewModel;

// What the user sees of a guide first: its title and description, and the choice of mode and training level. It also
// shows the progress and the errors of loading.
class GuideStartPanel : public engine::Component {
  RECORD(GuideStartPanel);

 public:
  static inline engine::Ref<GuideStartPanel> Instance;

  void SetStartPanelActive(bool isActive);  // showing it clears the choices

  void ShowLoadingProgressPanel(const std::string& message);
  void UpdateProgressPanel(const std::string& message);
  void HideProgressPanel();
  // Without a close action the error panel keeps the one it had.
  void ShowErrorPanel(const std::string& title, const std::string& message,
                      std::function<void()> closeAction = nullptr);
  bool IsShowingError() const;

  // Its buttons.
  void OnStartPressed();
  void ShowExitPrompt();
  void Exit(bool yes);

 protected:
  void OnWake() override;
  void OnStart() override { Initialise(); }

 private:
  void Initialise();
  std::array<engine::Toggle*, 4> LevelToggles() const;
  void OnModeToggled(engine::Toggle& toggle, bool isOn);
  void OnLevelToggled(size_t index, bool isOn);
  void ClearLevelToggles();

  engine::Ref<engine::SceneObject> panelObj_, guideDescArea_, modeSelectionArea_, difficultySelectionArea_, startArea_,
      offlineNotice_, exitPanel_;
  engine::Ref<engine::UiText> guideTitle_, guideDesc_;
  engine::Ref<engine::Toggle> authorModeToggle_, operatorModeToggle_;
  engine::Ref<engine::Toggle> level1Toggle_, level2Toggle_, level3Toggle_, level4Toggle_;
  engine::Ref<ProgressPanelViewModel> progressPanel_;
  engine::Ref<ErrorPanelViewModel> errorPanel_;

  bool isAuthorChosen_ = false;
  GuideDifficulty selectedDifficulty_ = GuideDifficulty::Level1;
  bool initialised_ = false;
};

}  // namespace brindlow
