#pragma once

#include "collaboration/sessions/userlist/ICommentsPermissions.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class CommentsPermissionsDropdown;

// What the presenter sets for the whole session: the comment permission with which newcomers start.
class HostSettings : public engine::Component, public ICommentsPermissions {
  RECORD(HostSettings);

 public:
  void OpenHostSettingsButtonPressed() { Owner().SetActive(true); }
  void CloseButtonPressed() { Owner().SetActive(false); }
  void SetCommentsPermissions(CommentsPermissions permissions) override;

 protected:
  void OnEnable() override;

 private:
  engine::Ref<CommentsPermissionsDropdown> permissionsDropdown_;
};

}  // namespace brindlow
