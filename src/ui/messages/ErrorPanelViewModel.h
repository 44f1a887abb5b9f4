#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "shell/IErrorDisplay.h"

namespace engine {
class UiText;
}

namespace brindlow {

// Tells the user of a failure. Give it to whoever asks for an IErrorDisplay.
class ErrorPanelViewModel : public engine::Component, public IErrorDisplay {
  RECORD(ErrorPanelViewModel);

 public:
  engine::Event<> PanelShowCallback;  // after each show

  // A message that still has something to do at its close comes back when a later one has been closed.
  void ShowError(const std::string& title, const std::string& message, std::function<void()> onClose = nullptr,
                 bool forceActiveRecursively = true) override;
  void Close();  // also hides what would be left empty around the panel

  void OnClose() { Close(); }  // the button

 private:
  engine::Ref<engine::UiText> titleText_;
  engine::Ref<engine::UiText> errorText_;

  struct Message {
    std::string title, text;
    std::function<void()> onClose;
  };
  void Display(Message message);

  Message message_;               // on show, if the panel is
  std::vector<Message> covered_;  // by later ones, the first at the front
};

using BaseErrorPanelViewModel = ErrorPanelViewModel;

}  // namespace brindlow
