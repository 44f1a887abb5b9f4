#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}

namespace brindlow {

// A title, a message and a close button.
class BaseMessagePanelViewModel : public engine::Component {
  RECORD(BaseMessagePanelViewModel);

 public:
  // Switches on the panel's ancestors too.
  virtual void ShowMessage(const std::string& title, const std::string& message);
  void Close();

  void OnClose() { Close(); }  // the button

 private:
  engine::Ref<engine::UiText> titleText_;
  engine::Ref<engine::UiText> messageText_;
  bool isClosingParents_ = false;  // those that are left without anything shown
};

// Tells the user something.
class MessagePanelViewModel : public BaseMessagePanelViewModel {
  RECORD(MessagePanelViewModel);

 public:
  engine::Event<> PanelShowCallback;  // after each show

  void ShowMessage(const std::string& title, const std::string& message) override;
};

}  // namespace brindlow
