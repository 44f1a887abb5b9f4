#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "Accounts.h"
#include "Reply.h"
#include "Request.h"
#include "SessionServers.h"
#include "Store.h"
#include "Switches.h"

namespace platform {

// Keeps long documents until the data changes.
class DocumentCache {
 public:
  std::shared_ptr<const std::string> Get(const std::string& name, uint64_t version,
                                         const std::function<std::string()>& make);

 private:
  struct Entry {
    uint64_t version;
    std::shared_ptr<const std::string> text;
  };
  std::mutex mutex_;
  std::map<std::string, Entry> entries_;
};

// The state that all endpoints share.
struct Platform {
  explicit Platform(Folders folders);

  // The one record of the site's settings.
  const Record& Settings() const { return *settings; }

  // Records that a session has ended.
  void EndSession(const std::string& name);

  std::mutex changes;  // endpoints that change the data run one at a time
  Store store;
  Accounts accounts;
  Switches switches;
  DocumentCache documents;
  RecordPtr settings;
  int firstSessionPort = 12770;
  int nextSessionPortOffset = 0;
  std::string sessionAddress;  // where the session servers listen
  SessionServers sessionServers{changes, [this](const std::string& name) { EndSession(name); }};
};

// The document, or with "crc_only=true" a short text that changes with it.
Reply ListingOrChecksum(const Request& request, std::string document);

}  // namespace platform
