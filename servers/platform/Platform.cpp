/*
 * Brings the shared state into order at the start, records the end of sessions, and caches long
 * documents.
 */
#include "Platform.h"

#include "Text.h"

namespace platform {

Platform::Platform(Folders folders) : store(std::move(folders)), accounts(store) {
  const auto all = store.All(Kind::kSettings);
  // The first test also protects the second, since front() needs an entry.
  if (all.size() != 1 || Guid((*all.front())["CacheId"]).empty()) {
    throw std::runtime_error(fmt::format(
        "settings.json of the data folder needs one entry with a \"CacheId\" of its own, such as {}", NewGuid()));
  }
  settings = all.front();
  // Session servers end with the platform, so none of these sessions still runs.
  for (const RecordPtr& session : store.All(Kind::kSessions)) {
    if ((*session)["isRunning"] != "True") continue;
    // The change is made to a copy, which then replaces the stored record. lastEndTime is left
    // alone, as the moment of the end isn't known here.
    Record ended = *session;
    ended.Set("isRunning", "False");
    store.Put(Kind::kSessions, std::move(ended));
  }
}

void Platform::EndSession(const std::string& name) {
  const RecordPtr running = store.Find(Kind::kSessions, "name", name);
  // An unknown name changes nothing.
  if (!running) return;
  Record session = *running;
  session.Set("isRunning", "False");
  session.Set("lastEndTime", Now());
  store.Put(Kind::kSessions, std::move(session));
}

Reply ListingOrChecksum(const Request& request, std::string document) {
  if (EqualIgnoringCase(request.query["crc_only"], "true")) return Text(Digest(document));
  return Xml(std::move(document));
}

// The lock is held while make runs, so callers who ask together share one result; make must
// therefore not call Get on the same cache. A text that is replaced lives on for those who still
// hold its pointer.
std::shared_ptr<const std::string> DocumentCache::Get(const std::string& name, uint64_t version,
                                                      const std::function<std::string()>& make) {
  const std::lock_guard guard(mutex_);
  const auto found = entries_.find(name);
  if (found != entries_.end() && found->second.version == version) return found->second.text;
  auto text = std::make_shared<const std::string>(make());
  entries_[name] = {version, text};
  return text;
}

}  // namespace platform
