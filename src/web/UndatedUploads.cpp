#include "web/UndatedUploads.h"

#include <mutex>
#include <unordered_map>

namespace brindlow {

namespace {

struct Upload {
  engine::DateTime opened;
  int64_t bytes = 0;
};

std::mutex mutex;
std::unordered_map<engine::Guid, Upload> uploads;  // the latest of each id

}  // namespace

void UndatedUploads::Add(engine::Guid id, const engine::DateTime& opened, size_t bytes) {
  const std::lock_guard lock(mutex);
  uploads[id] = {opened, static_cast<int64_t>(bytes)};
}

void UndatedUploads::Forget(engine::Guid id) {
  const std::lock_guard lock(mutex);
  uploads.erase(id);
}

bool UndatedUploads::Has(engine::Guid id, const engine::DateTime& opened, int64_t bytes) {
  const std::lock_guard lock(mutex);
  const auto found = uploads.find(id);
  return found != uploads.end() && found->second.opened == opened && found->second.bytes == bytes;
}

}  // namespace brindlow
