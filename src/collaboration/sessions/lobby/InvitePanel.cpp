/*
 * Keeps the choice of whom to invite as a set of user ids plus a flag for everybody, and shows it
 * in a paged list. SetProfiles supplies the users and starts with everybody; rows report their
 * ticks to UserToggled, and a page turn redraws them from the set. The lobby reads the flag and
 * InviteeIds when it creates a session.
 */
#include "collaboration/sessions/lobby/InvitePanel.h"

#include <fmt/format.h>

#include "collaboration/sessions/lobby/UserButtonViewModel.h"
#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "ui/feedback/ButtonBehaviour.h"

namespace brindlow {

COMPONENT(InvitePanel, FIELD(allToggle_).Required(), FIELD(pageText_).Required(), FIELD(selectionText_).Required(),
          FIELD(inviteButtonLabel_).Required(), FIELD(pageBack_).Required(), FIELD(pageNext_).Required(),
          METHOD(ShowInvitePanel), METHOD(InviteClose), METHOD(InvitePageBack), METHOD(InvitePageNext),
          METHOD(InviteToggleAll))

void InvitePanel::OnWake() {
  for (UserButtonViewModel* row : Owner().GetAllBelow<UserButtonViewModel>(engine::Reach::InactiveToo)) {
    row->Toggled.Set(this, std::bind_front(&InvitePanel::UserToggled, this));
    rows_.emplace_back(row);
  }
  // A page holds as many users as there are rows below this object, so InvitePanel needs no number
  // of its own.
  pager_.SetPageSize(static_cast<int>(rows_.size()));
}

void InvitePanel::SetProfiles(std::vector<UserProfile> profiles) {
  userProfiles_ = std::move(profiles);
  SetAllInvited(true);
  isInviteAll_ = true;
  LabelInviteButton();
}

void InvitePanel::SetAllInvited(bool areInvited) {
  invitedUsers_.clear();
  if (areInvited)
    for (const UserProfile& user : userProfiles_) invitedUsers_.insert(user.Id);
}

std::vector<std::string> InvitePanel::InviteeIds() const {
  std::vector<std::string> ids;
  if (!isInviteAll_)
    for (const engine::Guid& id : invitedUsers_) ids.push_back(id.ToText());
  return ids;
}

void InvitePanel::ShowInvitePanel() {
  Owner().SetActive(true);
  pager_.SetCount(static_cast<int>(userProfiles_.size()));
  pager_.SetPage(0);
  UpdateInviteButtons();
  ShowSelection();
}

void InvitePanel::InviteClose() {
  Owner().SetActive(false);
  LabelInviteButton();
}

void InvitePanel::InvitePageBack() {
  pager_.Previous();
  UpdateInviteButtons();
}

void InvitePanel::InvitePageNext() {
  pager_.Next();
  UpdateInviteButtons();
}

void InvitePanel::InviteToggleAll(bool isSelected) {
  SetAllInvited(isSelected);
  UpdateInviteButtons();
  isInviteAll_ = isSelected;  // after the rows have reported their changes
  ShowSelection();
  // Replaces the "Invite 0 Users" that ShowSelection has just written.
  if (!isSelected) selectionText_->SetText("No users invited");
}

void InvitePanel::UserToggled(const UserProfile& user, bool isOn) {
  if (isOn)
    invitedUsers_.insert(user.Id);
  else
    invitedUsers_.erase(user.Id);
  // One change by hand ends inviting everybody, even if the set is full again: of 3 users,
  // unticking one gives "Invite 2 Users", ticking it again "Invite 3 Users", and InviteeIds then
  // lists all 3.
  isInviteAll_ = false;
  ShowSelection();
}

void InvitePanel::UpdateInviteButtons() {
  const auto page = pager_.PageOf(userProfiles_);
  for (size_t i = 0; i < rows_.size(); ++i) {
    // The last page may be short: with 4 rows and 6 users it fills rows 0 and 1 and hides the
    // other two.
    if (i < page.size())
      rows_[i]->Show(page[i], invitedUsers_.contains(page[i].Id));
    else
      rows_[i]->Hide();
  }
  pageText_->SetText(fmt::format("Page: {} of {}", pager_.Page() + 1, pager_.PageCount()));
  pageBack_->SetInteractable(pager_.HasPrevious());
  pageNext_->SetInteractable(pager_.HasNext());
}

void InvitePanel::ShowSelection() {
  allToggle_->SetOnQuietly(isInviteAll_);
  selectionText_->SetText(isInviteAll_ ? "Invite all users" : fmt::format("Invite {} Users", invitedUsers_.size()));
}

void InvitePanel::LabelInviteButton() {
  // Ticks don't reach this label; it catches up when the panel closes or new profiles arrive.
  inviteButtonLabel_->SetText(isInviteAll_ ? "All Users" : fmt::format("{} Users", invitedUsers_.size()));
}

}  // namespace brindlow
