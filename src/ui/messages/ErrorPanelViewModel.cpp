#include "ui/messages/ErrorPanelViewModel.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

FIELDS(BaseErrorPanelViewModel, FIELD(titleText_).Required(), FIELD(errorText_).Required(), METHOD(OnClose))
COMPONENT(ErrorPanelViewModel, BASE(BaseErrorPanelViewModel), FIELD(PanelShowCallback))

void BaseErrorPanelViewModel::ShowError(const std::string& title, const std::string& message,
                                        bool forceActiveRecursively) {
  titleText_->SetText(title);
  errorText_->SetText(message);
  if (forceActiveRecursively)
    SceneObjectExtensions::EnsureActive(&Owner());
  else
    Owner().SetActive(true);
}

void BaseErrorPanelViewModel::Close() {
  const std::function<void()> action = onClose_;  // which may set another one
  if (action) action();
}

void ErrorPanelViewModel::ShowError(const std::string& title, const std::string& message, bool forceActiveRecursively) {
  BaseErrorPanelViewModel::ShowError(title, message, forceActiveRecursively);
  PanelShowCallback();
}

void ErrorPanelViewModel::Close() {
  BaseErrorPanelViewModel::Close();
  SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
}

}  // namespace brindlow
