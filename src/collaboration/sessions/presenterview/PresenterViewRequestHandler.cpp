/*
 * Fills a request row, and runs one of its two actions when it is answered.
 */
#include "collaboration/sessions/presenterview/PresenterViewRequestHandler.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"

namespace brindlow {

COMPONENT(PresenterViewRequestHandler, FIELD(requesterName_).Required(), METHOD(RejectRequest), METHOD(AcceptRequest))

void PresenterViewRequestHandler::SetPresenterViewRequestHandler(std::string requesterName, Action reject,
                                                                 Action accept) {
  requesterName_->SetText(std::move(requesterName));
  rejectAction_ = std::move(reject);
  acceptAction_ = std::move(accept);
}

void PresenterViewRequestHandler::Answer(Action action) {
  // The action came in by value, so clearing both members leaves it intact, and a second press
  // before the row is gone does nothing.
  rejectAction_ = acceptAction_ = nullptr;
  Owner().World().Destroy(&Owner());
  if (action) action();
}

}  // namespace brindlow
