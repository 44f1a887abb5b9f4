/*
 * Keeps the one shared record of the session; Enter clears what the last one left and must come
 * before SetPresenter.
 */
#include "shell/SessionState.h"

namespace brindlow {

SessionState& SessionState::Instance() {
  static SessionState instance;
  return instance;
}

void SessionState::Enter(std::string sessionName) {
  Leave();
  isInSession_ = true;
  sessionName_ = std::move(sessionName);
}

// Clears the presenter flag without raising PresenterChanged, so its listeners hear nothing from
// here.
void SessionState::Leave() {
  isInSession_ = isPresenter_ = isSharing_ = false;
  sessionName_.clear();
  replaying_ = {};
  SetIsLoading(false);
}

void SessionState::SetPresenter(bool isPresenter) {
  assert(isInSession_);
  isPresenter_ = isSharing_ = isPresenter;
  PresenterChanged(isPresenter);
}

void SessionState::FinishPresenting() {
  isPresenter_ = false;
  PresenterChanged(false);
}

}  // namespace brindlow
