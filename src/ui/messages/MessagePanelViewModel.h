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

// Tells the user something.
class MessagePanelViewModel : public engine::Component {
  RECORD(MessagePanelViewModel);

 public:
  engine::Event<> PanelShowCallback;  // after each show

  // Switches on the panel's ancestors too.
  void ShowMessage(const std::string& title, const std::string& message);
  void Close();

  void OnClose() { Close(); }  // the button

 private:
  engine::Ref<engine::UiText> titleText_;
  engine::Ref<engine::UiText> messageText_;
  bool isClosingParents_ = false;  // those that are left without anything shown
};

using BaseMessagePanelViewModel = MessagePanelViewModel;

}  // namespace brindlow
