#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}

namespace brindlow {

// Asks the user before something is done.
class QuestionDialogViewModel : public engine::Component {
  RECORD(QuestionDialogViewModel);

 public:
  enum class Buttons { None, Yes, No, YesNo, Cancel, YesCancel, NoCancel, All };  // a bit for each button
  using Action = std::function<void()>;

  engine::Event<> PanelShowCallback;  // after each show

  // Returns at once. A question that is still open is replaced, and its actions never run.
  void Show(const std::string& question, Buttons buttons, Action yesCallback, Action noCallback = nullptr,
            Action cancelCallback = nullptr);
  void SetTitleText(const std::string& title);

  // The buttons: the dialog closes, then the action runs. Cancel also dismisses an open dialog from code.
  void Yes();
  void No();
  void Cancel();

 private:
  void Answer(Action& action);

  engine::Ref<engine::UiText> questionText_;
  engine::Ref<engine::SceneObject> yesButton_, noButton_, cancelButton_;
  engine::Ref<engine::UiText> titleText_;
  Action yesCallback_, noCallback_, cancelCallback_;
};

}  // namespace brindlow
