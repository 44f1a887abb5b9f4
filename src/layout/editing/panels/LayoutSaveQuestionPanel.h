#pragma once

#include <functional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layoutmodel/package/LayoutSaveInfo.h"

namespace engine {
class UiText;
}

namespace brindlow {

// Asks whether to save before a layout or design review is left.
class LayoutSaveQuestionPanel : public engine::Component {
  RECORD(LayoutSaveQuestionPanel);

 public:
  using Action = std::function<void()>;

  engine::Event<> PanelShowCallback;

  // `experienceType` is "Layout" or "Design Review".
  void Show(const std::string& experienceType, const LayoutSaveInfo& saveInfo, Action saveAsNewCallback,
            Action saveOverwriteCallback, Action doNotSaveCallback);
  void SetTimeLastSavedText(engine::DateTime time);
  void UpdateUnsavedPathAnalysisWarningVisibility();  // shows what the layout's ILayoutContents have not saved

  // The buttons: the panel closes, then the action runs.
  void OnSaveAsNewButtonPressed() { Answer(saveAsNewCallback_); }
  void OnSaveOverwriteButtonPressed() { Answer(saveOverwriteCallback_); }
  void OnDoNotSaveButtonPressed() { Answer(doNotSaveCallback_); }
  void OnCancelButtonPressed() { Answer(nullptr); }

 private:
  void Answer(Action action);

  engine::Ref<engine::UiText> titleBarText_, layoutNameHintText_, layoutNameText_, layoutTimeSavedHintText_,
      layoutTimeSavedText_, unsavedPathAnalysisWarningBodyText_;
  engine::Ref<engine::SceneObject> unsavedPathAnalysisWarningPanel_;
  Action saveAsNewCallback_, saveOverwriteCallback_, doNotSaveCallback_;
};

}  // namespace brindlow
