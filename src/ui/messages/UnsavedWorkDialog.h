#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "shell/InteractionMenuMode.h"
#include "shell/IUnsavedWorkDialog.h"
#include "ui/lists/RowList.h"
#include "ui/messages/UnsavedWorkRow.h"

namespace engine {
class UiText;
}

namespace brindlow {

// The question before every way out, see UnsavedWork. It also takes the wish to close the program.
class UnsavedWorkDialog : public engine::Component, public IUnsavedWorkDialog {
  RECORD(UnsavedWorkDialog);

 public:
  engine::Event<> PanelShowCallback;  // after each show

  void Ask(const std::vector<UnsavedItem>& unsaved, const std::string& failure,
           std::function<void(Answer)> onAnswer) override;
  void Withdraw() override;

  // The buttons: the dialog closes, then the answer is given.
  void OnCancelButtonPressed() { Give(Answer::Cancel); }
  void OnDoNotSaveButtonPressed() { Give(Answer::DoNotSave); }
  void OnSaveAsNewButtonPressed() { Give(Answer::SaveAsNew); }
  void OnSaveButtonPressed() { Give(Answer::Save); }

 private:
  void Give(Answer answer);

  engine::Ref<engine::SceneObject> failureRow_, rowParent_, saveAsNewButton_, saveButton_;
  engine::Ref<engine::UiText> titleText_, failureText_, hintText_;
  std::shared_ptr<engine::Template> rowTemplate_;

  RowList<UnsavedWorkRow> rows_;
  std::function<void(Answer)> onAnswer_;
};

}  // namespace brindlow
