/*
 * Numbers subscriptions from one atomic counter that all events and threads share, and logs a
 * failed handler under its component's class and owner when the subscriber is a component.
 */
#include "engine/core/Event.h"

#include "engine/core/Component.h"
#include "engine/core/ComponentClass.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"

namespace engine::detail {

uint64_t NextSubscription() {
  static std::atomic<uint64_t> last = 0;
  return ++last;
}

void LogHandlerFailure(const Object* subscriber) {
  std::string origin = "A handler";
  // A null subscriber makes the cast null too, so the general wording stays.
  if (const auto* component = dynamic_cast<const Component*>(subscriber))
    origin = fmt::format("[{}] A handler of '{}'", component->Class().Name(), component->Owner().Name());
  Log::Failure(origin);
}

}  // namespace engine::detail
