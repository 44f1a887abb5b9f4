#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "web/records/PlatformRecords.h"

namespace engine {
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

// A row of the lobby's invite list.
class UserButtonViewModel : public engine::Component {
  RECORD(UserButtonViewModel);

 public:
  engine::Callback<const UserProfile&, bool> Toggled;  // also when Show changes the toggle

  void Show(const UserProfile& user, bool isInvited);
  void Hide();
  void ToggleInvite(bool isOn) { Toggled(user_, isOn); }

 private:
  engine::Ref<engine::Toggle> inviteToggle_;
  engine::Ref<engine::UiText> userName_, email_;
  UserProfile user_;
};

}  // namespace brindlow
