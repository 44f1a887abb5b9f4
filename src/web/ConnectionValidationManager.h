#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>

namespace brindlow {

class WebClientManager;

// Checks the connection to the web platform in the background, and keeps the flag that says whether
// the user works offline. Readable on any thread.
class ConnectionValidationManager {
 public:
  static ConnectionValidationManager& Instance();

  // Checks the present client, unless that is under way already. The answer about a client that was replaced
  // meanwhile counts no more, nor does one after AbortValidateOstrel.
  void StartOstrelValidateRequest();
  void AbortValidateOstrel();

  bool IsChecking() const { return isChecking_; }  // once false, the two below hold the answer
  bool IsValid() const { return isValid_; }
  std::string Error() const;

  bool IsWorkingOffline() const { return isWorkingOffline_; }
  void SetIsWorkingOffline(bool isWorkingOffline) { isWorkingOffline_ = isWorkingOffline; }

 private:
  ConnectionValidationManager() = default;
  void CheckValidOstrel(const std::shared_ptr<WebClientManager>& client, uint64_t request);

  mutable std::mutex mutex_;
  std::weak_ptr<WebClientManager> client_;  // that the last request is about
  uint64_t request_ = 0;
  std::string error_;
  std::atomic<bool> isChecking_ = false;
  std::atomic<bool> isValid_ = false;
  std::atomic<bool> isWorkingOffline_ = true;
};

}  // namespace brindlow
