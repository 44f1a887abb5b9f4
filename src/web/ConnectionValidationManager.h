#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <stop_token>
#include <string>

namespace brindlow {

class WebClientManager;

// Checks the connection to the web platform in the background. Readable on any thread.
class ConnectionValidationManager {
 public:
  static ConnectionValidationManager& Instance();

  // Checks the client, or the present one if none is given, unless that is under way already. Only the answer about the
  // latest client counts, and none after AbortValidateOstrel, which ends the request.
  void StartOstrelValidateRequest(std::shared_ptr<WebClientManager> client = nullptr);
  void AbortValidateOstrel();

  bool IsChecking() const { return isChecking_; }  // once false, the two below hold the answer
  bool IsValid() const { return isValid_; }
  std::string Error() const;

  bool IsWorkingOffline() const;  // the web client is off, or there is none

 private:
  ConnectionValidationManager() = default;
  void CheckValidOstrel(const std::shared_ptr<WebClientManager>& client, uint64_t request, std::stop_token cancel);

  mutable std::mutex mutex_;
  std::weak_ptr<WebClientManager> client_;  // that the last request is about
  uint64_t request_ = 0;
  std::stop_source cancel_;  // of that request
  std::string error_;
  std::atomic<bool> isChecking_ = false;
  std::atomic<bool> isValid_ = false;
};

}  // namespace brindlow
