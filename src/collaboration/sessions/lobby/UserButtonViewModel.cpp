/*
 * Shows one user in an invite row, with the name taken from the e-mail address, and reports
 * changes of the invite toggle together with that user.
 */
#include "collaboration/sessions/lobby/UserButtonViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "shell/StringExtensions.h"

namespace brindlow {

COMPONENT(UserButtonViewModel, FIELD(inviteToggle_).Required(), FIELD(userName_).Required(), FIELD(email_),
          METHOD(ToggleInvite))

void UserButtonViewModel::Show(const UserProfile& user, bool isInvited) {
  // Comes before SetOn, which can raise Toggled; the listener would otherwise get the row's
  // previous user.
  user_ = user;
  inviteToggle_->SetOn(isInvited);
  userName_->SetText(StringExtensions::EmailName(user.Email));
  if (email_) email_->SetText(user.Email);
  Owner().SetActive(true);
}

void UserButtonViewModel::Hide() {
  userName_->SetText("");
  if (email_) email_->SetText("");
  Owner().SetActive(false);
}

}  // namespace brindlow
