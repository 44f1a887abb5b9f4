/*
 * Declares the panel that holds one object and one pending delete action until the author confirms
 * or cancels.
 */
#pragma once

#include <functional>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}

namespace brindlow {

class AuthorMenuInfoPanel;
class GuidesObject;

// Lets the author choose what to delete of the displayed object, and asks before it is done.
class DeleteActionPanel : public engine::Component {
  RECORD(DeleteActionPanel);

 public:
  using DeleteMethod = std::function<void()>;

  void ShowPanel(GuidesObject& objectToDelete);
  void HidePanel();
  void ShowConfirmationPanel(bool deleteAssembly);
  void SetConfirmDeleteMethod(DeleteMethod deleteMethod) { deleteMethod_ = std::move(deleteMethod); }
  // Only hides the areas. The stored action stays until the next question replaces it or a
  // confirmation takes it.
  void OnCancelPressed() { HidePanel(); }
  void OnConfirmDeletePressed();
  void DeleteGroup();

 private:
  void Ask(const std::string& question, DeleteMethod deleteMethod);

  engine::Ref<AuthorMenuInfoPanel> infoPanel_;
  engine::Ref<engine::SceneObject> choiceArea_, confirmationArea_, deleteGroupButton_, reattachButton_;
  engine::Ref<engine::UiText> confirmationText_;
  // Checked again on confirmation, because the action reads it only then.
  engine::Ref<GuidesObject> objectToDelete_;
  DeleteMethod deleteMethod_;
};

}  // namespace brindlow
