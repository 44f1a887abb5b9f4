#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/lists/Pager.h"
#include "web/records/PlatformRecords.h"

namespace engine {
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class UserButtonViewModel;

// Whom a new session invites: everybody, or those who are ticked in a list of the platform's users.
class InvitePanel : public engine::Component {
  RECORD(InvitePanel);

 public:
  void SetProfiles(std::vector<UserProfile> profiles);  // and invites everybody
  bool IsInviteAll() const { return isInviteAll_; }
  std::vector<std::string> InviteeIds() const;  // none when everybody is invited

  void ShowInvitePanel();
  void InviteClose();
  void InvitePageBack();
  void InvitePageNext();
  void InviteToggleAll(bool isSelected);
  void UserToggled(const UserProfile& user, bool isOn);

 protected:
  void OnWake() override;

 private:
  void SetAllInvited(bool areInvited);
  void UpdateInviteButtons();
  void ShowSelection();
  void LabelInviteButton();

  engine::Ref<engine::Toggle> allToggle_;
  engine::Ref<engine::UiText> pageText_, selectionText_, inviteButtonLabel_;
  engine::Ref<ButtonBehaviour> pageBack_, pageNext_;

  std::vector<engine::Ref<UserButtonViewModel>> rows_;
  std::vector<UserProfile> userProfiles_;
  std::set<engine::Guid> invitedUsers_;
  bool isInviteAll_ = false;
  Pager pager_;
};

}  // namespace brindlow
