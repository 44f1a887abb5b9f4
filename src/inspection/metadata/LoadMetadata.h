/*
 * Pairs a function that fetches a part's data with the outcome of calling it. A caller starts the
 * load, polls for completion, and checks for cancellation and error before reading the record. A
 * shared pointer must own the object before the load starts.
 */
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Tasks.h"
#include "web/records/ItemData.h"

namespace brindlow {

// One request for the data of a part. The results are available once IsComplete returns true. Main thread.
class LoadMetadata : public std::enable_shared_from_this<LoadMetadata> {
 public:
  using Request = std::function<engine::Job<std::optional<ItemData>>()>;

  explicit LoadMetadata(Request requestData) : requestData_(std::move(requestData)) {}

  void LoadInBackgroundAsync();
  // Only marks the result as unwanted: the request itself runs on.
  void CancelLoad() { wasCancelled_ = true; }

  bool IsComplete() const { return isComplete_; }
  bool WasCancelled() const { return wasCancelled_; }
  bool IsError() const { return !error_.empty(); }
  const std::string& Error() const { return error_; }
  const std::optional<ItemData>& Metadata() const { return metadata_; }

 private:
  static engine::Routine GetDataAsync(std::shared_ptr<LoadMetadata> load);

  Request requestData_;
  bool isComplete_ = false;
  bool wasCancelled_ = false;
  std::string error_;
  std::optional<ItemData> metadata_;
};

}  // namespace brindlow
