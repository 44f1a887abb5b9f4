#include "ui/messages/MessagePanelViewModel.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

FIELDS(BaseMessagePanelViewModel, FIELD(titleText_).Required(), FIELD(messageText_).Required(),
       FIELD(isClosingParents_), METHOD(OnClose))
COMPONENT(MessagePanelViewModel, BASE(BaseMessagePanelViewModel), FIELD(PanelShowCallback))

void BaseMessagePanelViewModel::ShowMessage(const std::string& title, const std::string& message) {
  titleText_->SetText(title);
  messageText_->SetText(message);
  SceneObjectExtensions::EnsureActive(&Owner());
}

void BaseMessagePanelViewModel::Close() {
  if (isClosingParents_)
    SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
  else
    Owner().SetActive(false);
}

void MessagePanelViewModel::ShowMessage(const std::string& title, const std::string& message) {
  BaseMessagePanelViewModel::ShowMessage(title, message);
  PanelShowCallback();
}

}  // namespace brindlow
