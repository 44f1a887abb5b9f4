/*
 * Remembers, for this run only, hashes of sent packages grouped by the date of the copy they
 * replaced. One mutex guards the map.
 */
#include "web/UndatedUploads.h"

#include <map>
#include <mutex>
#include <set>

namespace brindlow {

namespace {

std::mutex mutex;
std::map<engine::DateTime, std::set<size_t>> hashes;  // by the date of the replaced copy

}  // namespace

void UndatedUploads::Add(const engine::DateTime& opened, std::string_view package) {
  const std::lock_guard lock(mutex);
  // Keeping the hash spares holding whole packages in memory; the same package sent twice for one
  // date leaves a single entry.
  hashes[opened].insert(std::hash<std::string_view>()(package));
}

void UndatedUploads::Forget(const engine::DateTime& opened) {
  const std::lock_guard lock(mutex);
  hashes.erase(opened);
}

bool UndatedUploads::HasAny(const engine::DateTime& opened) {
  const std::lock_guard lock(mutex);
  return hashes.contains(opened);
}

bool UndatedUploads::Has(const engine::DateTime& opened, std::string_view package) {
  const std::lock_guard lock(mutex);
  const auto found = hashes.find(opened);
  return found != hashes.end() && found->second.contains(std::hash<std::string_view>()(package));
}

}  // namespace brindlow
