/*
 * Asks the session for its state and waits for the answer before returning the layout's version.
 */
#include "layout/editing/ISharedLayout.h"

#include "shell/ISessionControl.h"

namespace brindlow {

engine::Task<std::optional<LayoutSaveInfo>> ISharedLayout::AskForVersion() {
  if (!ISessionControl::Instance) co_return std::nullopt;
  ISessionControl::Instance->RequestState();
  // Also ends when Instance goes away during the wait, as no answer could be read then.
  co_await engine::Until([] { return !Instance || Instance->HasAnswer(); });
  co_return Instance ? Instance->Version() : std::nullopt;
}

}  // namespace brindlow
