#include "ui/messages/ErrorPanelViewModel.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiText.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/text/ShortText.h"

namespace brindlow {

COMPONENT(ErrorPanelViewModel, FIELD(titleText_).Required(), FIELD(errorText_).Required(), FIELD(PanelShowCallback),
          METHOD(OnClose))

void ErrorPanelViewModel::ShowError(const std::string& title, const std::string& message, std::function<void()> onClose,
                                    bool forceActiveRecursively) {
  if (!Owner().IsActive())
    covered_.clear();  // the panel was put away with all that it had to say
  else if (message_.onClose && (message_.title != title || message_.text != message))
    covered_.push_back(std::move(message_));
  Display({title, message, std::move(onClose)});
  if (forceActiveRecursively)
    SceneObjectExtensions::EnsureActive(&Owner());
  else
    Owner().SetActive(true);
  PanelShowCallback();
}

void ErrorPanelViewModel::Display(Message message) {
  // A press on "Close" that began before would close what nobody has read.
  if (message.title != message_.title || message.text != message_.text) engine::UiInput::Get().CancelClick(Owner());
  message_ = std::move(message);
  titleText_->SetText(ShortText(message_.title, 60, 1));
  errorText_->SetText(ShortText(message_.text));
}

void ErrorPanelViewModel::Close() {
  SceneObjectExtensions::DeactivateParentHierarchy(&Owner());  // before the action, which may show the next message
  const std::function<void()> action = std::exchange(message_.onClose, nullptr);
  if (std::vector<Message> covered = std::exchange(covered_, {}); !covered.empty()) {
    Message last = std::move(covered.back());
    covered.pop_back();
    ShowError(last.title, last.text, std::move(last.onClose));
    covered_ = std::move(covered);
  }
  if (action) action();
}

}  // namespace brindlow
