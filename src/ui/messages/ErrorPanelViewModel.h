#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "shell/IErrorDisplay.h"

namespace engine {
class UiText;
}

namespace brindlow {

// A title, a message and a close button.
class BaseErrorPanelViewModel : public engine::Component, public IErrorDisplay {
  RECORD(BaseErrorPanelViewModel);

 public:
  void SetCloseAction(std::function<void()> onClose) final { onClose_ = std::move(onClose); }
  void ShowError(const std::string& title, const std::string& message, bool forceActiveRecursively = false) override;
  virtual void Close();

  void OnClose() { Close(); }  // the button

 private:
  engine::Ref<engine::UiText> titleText_;
  engine::Ref<engine::UiText> errorText_;
  std::function<void()> onClose_;
};

// Tells the user of a failure. Give it to whoever asks for an IErrorDisplay.
class ErrorPanelViewModel : public BaseErrorPanelViewModel {
  RECORD(ErrorPanelViewModel);

 public:
  engine::Event<> PanelShowCallback;  // after each show

  void ShowError(const std::string& title, const std::string& message, bool forceActiveRecursively = false) override;
  void Close() override;  // runs the close action, then hides the panel and what would be left empty around it
};

}  // namespace brindlow
