/*
 * Holds one identity for the whole process; the mutex keeps a reader from seeing a half-replaced
 * pair of names.
 */
#include "web/SessionIdentity.h"

#include <mutex>

namespace brindlow {

namespace {
std::mutex mutex;
SessionIdentity present;
}  // namespace

void SessionIdentity::Set(SessionIdentity identity) {
  std::lock_guard lock(mutex);
  present = std::move(identity);
}

SessionIdentity SessionIdentity::Get() {
  std::lock_guard lock(mutex);
  return present;
}

}  // namespace brindlow
