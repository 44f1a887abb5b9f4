#pragma once

#include <functional>
#include <optional>

#include "engine/core/Tasks.h"
#include "web/Arrival.h"

namespace brindlow {

// A record whose file the user can fetch into the cache, or remove from it. Main thread.
class ICacheableData {
 public:
  ICacheableData() = default;
  ICacheableData(const ICacheableData&) {}  // a copy has not been asked for yet
  ICacheableData& operator=(const ICacheableData&) { return *this; }
  virtual ~ICacheableData() = default;
  // -1: not asked for or not there. 0 to 1 while it is fetched, 1: cached.
  virtual float DownloadToCacheProgress() const { return progress_; }
  bool IsDownloadingToCache() const {
    const float progress = DownloadToCacheProgress();
    return progress >= 0 && progress < 1;
  }
  // Fetches in the background; `progressCallback` is called on the main thread. Gives whether the file is there.
  virtual engine::Job<Arrival> DownloadToCache(std::function<void(float)> progressCallback) = 0;
  virtual void RemoveFromCache() = 0;
  void SetDownloadToCacheProgress(float progress) { progress_ = progress; }
  void OverrideDownloadToCacheProgress(bool cached) { progress_ = cached ? 1.0f : -1.0f; }

 protected:
  float progress_ = -1;
};

}  // namespace brindlow
