/*
 * Fills a panel with a title and a message and switches it on, until Close puts it away. The texts
 * are set before the panel is activated and PanelShowCallback comes last, so its listeners find
 * the new message in place.
 */
#include "ui/messages/MessagePanelViewModel.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/text/ShortText.h"

namespace brindlow {

COMPONENT(MessagePanelViewModel, FIELD(titleText_).Required(), FIELD(messageText_).Required(), FIELD(isClosingParents_),
          FIELD(PanelShowCallback), METHOD(OnClose))

void MessagePanelViewModel::ShowMessage(const std::string& title, const std::string& message) {
  titleText_->SetText(ShortText(title, 60, 1));
  messageText_->SetText(ShortText(message));
  SceneObjectExtensions::EnsureActive(&Owner());
  PanelShowCallback();
}

void MessagePanelViewModel::Close() {
  if (isClosingParents_)
    SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
  else
    Owner().SetActive(false);
}

}  // namespace brindlow
