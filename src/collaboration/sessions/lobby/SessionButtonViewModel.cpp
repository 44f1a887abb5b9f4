/*
 * Fills one row of a session list with a session's name and creator, and lets its button be
 * pressed only while it holds a session. A press hands on the session that was last shown.
 */
#include "collaboration/sessions/lobby/SessionButtonViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "ui/feedback/ButtonBehaviour.h"

namespace brindlow {

COMPONENT(SessionButtonViewModel, FIELD(sessionName_).Required(), FIELD(createdBy_), METHOD(Selected))

ButtonBehaviour* SessionButtonViewModel::Button() const {
  return Owner().Get<ButtonBehaviour>();
}

void SessionButtonViewModel::Show(const SessionData& session) {
  sessionData_ = session;
  Fill(session.name, session.creator);
  Button()->SetInteractable(true);
}

void SessionButtonViewModel::Hide() {
  // sessionData_ keeps the previous session, so an empty row relies on its disabled button to
  // select nothing.
  Fill("", "");
  Button()->SetInteractable(false);
}

void SessionButtonViewModel::Fill(const std::string& name, const std::string& creator) {
  sessionName_->SetText(name);
  sessionName_->Owner().SetActive(!name.empty());
  if (createdBy_) createdBy_->SetText(creator);
}

}  // namespace brindlow
