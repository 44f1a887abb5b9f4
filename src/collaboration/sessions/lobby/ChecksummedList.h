#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Routine.h"
#include "engine/data/DateTime.h"
#include "web/WebClientManager.h"

namespace brindlow {

// A list of the web platform that is downloaded again only when its checksum has changed.
template <class Item>
class ChecksummedList {
 public:
  using ChecksumCall = std::function<engine::Job<Reply<std::string>>(WebClientManager&)>;
  using ListCall = std::function<engine::Job<Reply<std::vector<Item>>>(WebClientManager&)>;
  struct Outcome {
    bool wasFetched = false;
    std::optional<std::string> error;  // the list stays as it was
  };

  ChecksummedList(ChecksumCall checksumCall, ListCall listCall)
      : checksumCall_(std::move(checksumCall)), listCall_(std::move(listCall)) {}

  const std::vector<Item>& Items() const { return items_; }
  const std::optional<engine::DateTime>& FetchedAt() const { return fetchedAt_; }  // none before the first success

  // Await it in a routine of the list's owner.
  engine::Task<Outcome> Refresh() {
    const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
    if (!client) co_return Outcome{.error = "There is no connection to a web service."};
    const Reply<std::string> current = co_await checksumCall_(*client);
    const std::string checksum = current.Result.value_or("");
    if (!checksum_.empty() && checksum == checksum_) {
      fetchedAt_ = engine::DateTime::Now();
      co_return Outcome{};
    }

    Reply<std::vector<Item>> list = co_await listCall_(*client);
    if (!list) co_return Outcome{.error = list.Error};
    items_ = std::move(*list.Result);
    checksum_ = checksum;
    fetchedAt_ = engine::DateTime::Now();
    co_return Outcome{.wasFetched = true};
  }

  void Forget() {
    items_.clear();
    checksum_.clear();
    fetchedAt_.reset();
  }

 private:
  ChecksumCall checksumCall_;
  ListCall listCall_;
  std::vector<Item> items_;
  std::string checksum_;  // of `items_`
  std::optional<engine::DateTime> fetchedAt_;
};

}  // namespace brindlow
