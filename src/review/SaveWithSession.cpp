/*
 * Runs the session save only after the first save succeeded and if a session control exists; an
 * error text from it turns the outcome into a failure with that reason.
 */
#include "review/SaveWithSession.h"

#include "shell/ISessionControl.h"

namespace brindlow {

engine::Task<SaveOutcome> SaveWithSession(engine::Task<SaveOutcome> save) {
  SaveOutcome outcome = co_await std::move(save);
  if (!outcome.isSaved || !ISessionControl::Instance) co_return outcome;
  const std::string error = co_await ISessionControl::Instance->SaveSession();
  co_return SaveOutcome{.isSaved = error.empty(), .reason = error};
}

}  // namespace brindlow
