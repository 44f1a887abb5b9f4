#pragma once

#include <vector>

#include "collaboration/sessions/userlist/ICommentsPermissions.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

// Shows a comment permission, and offers the two others.
class CommentsPermissionsDropdown : public engine::Component {
  RECORD(CommentsPermissionsDropdown);

 public:
  void ChangeCommentsPermissionDisplayState(CommentsPermissions permissions);  // the handler isn't told

 protected:
  void OnWake() override;

 private:
  void Choose(CommentsPermissions permissions);

  std::vector<engine::Ref<engine::Toggle>> options_;  // None, Write, Edit; each with its label below it
  engine::Ref<engine::UiText> currentText_;
  engine::Ref<ICommentsPermissions> handler_;
};

}  // namespace brindlow
