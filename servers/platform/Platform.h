#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "Accounts.h"
#include "Reply.h"
#include "Request.h"
#include "Store.h"
#include "Switches.h"

namespace platform {

// Long documents made once for each state of the data.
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

// What the endpoints work on.
struct Platform {
  explicit Platform(Folders folders);

  // The one record of the site's settings.
  const Record& Settings() const { return *settings; }

  Store store;
  Accounts accounts;
  Switches switches;
  DocumentCache documents;
  RecordPtr settings;
  int firstSessionPort = 12770;
};

// The document, or with "crc_only=true" a short text that changes with it.
Reply ListingOrChecksum(const Request& request, std::string document);

}  // namespace platform
