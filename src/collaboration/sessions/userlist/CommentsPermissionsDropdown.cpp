/*
 * The place of a toggle in options_ is the number of its permission, both when a user picks one
 * and when the current one is shown. A pick changes the display and then goes to the handler.
 */
#include "collaboration/sessions/userlist/CommentsPermissionsDropdown.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"

namespace brindlow {

COMPONENT(CommentsPermissionsDropdown, FIELD(options_).Required(), FIELD(currentText_).Required(), FIELD(handler_))

void CommentsPermissionsDropdown::OnWake() {
  for (size_t i = 0; i < options_.size(); ++i)
    options_[i]->Changed.Add(this, [this, i](bool isOn) {
      if (isOn) Choose(static_cast<CommentsPermissions>(i));
    });
}

void CommentsPermissionsDropdown::Choose(CommentsPermissions permissions) {
  ChangeCommentsPermissionDisplayState(permissions);
  if (handler_) handler_->SetCommentsPermissions(permissions);
}

void CommentsPermissionsDropdown::ChangeCommentsPermissionDisplayState(CommentsPermissions permissions) {
  // A number without an option, such as 7 with three options, leaves all of them on offer and the
  // text unchanged.
  const auto current = static_cast<size_t>(permissions);  // any number, from the server
  for (size_t i = 0; i < options_.size(); ++i) {
    engine::SceneObject& option = options_[i]->Owner();
    options_[i]->SetOnQuietly(false);
    option.SetActive(i != current);
    // The option has just been made inactive, so its label is found only if inactive objects are
    // searched too.
    if (i == current) currentText_->SetText(option.GetBelow<engine::UiText>(engine::Reach::InactiveToo)->Text());
  }
}

}  // namespace brindlow
