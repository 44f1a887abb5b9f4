#pragma once

#include <atomic>
#include <mutex>
#include <string>

namespace brindlow {

// Checks the connection to the web platform in the background, and keeps the flag that says whether
// the user works offline. Readable on any thread.
class ConnectionValidationManager {
 public:
  static ConnectionValidationManager& Instance();

  // Each request checks the client that is current then. A newer one, or AbortValidateOstrel, makes
  // the answer of the one before it count no more.
  void StartOstrelValidateRequest();
  void AbortValidateOstrel();

  bool IsChecking() const { return isChecking_; }  // once false, the two below hold the answer
  bool IsValid() const { return isValid_; }
  std::string Error() const;

  bool IsWorkingOffline() const { return isWorkingOffline_; }
  void SetIsWorkingOffline(bool isWorkingOffline) { isWorkingOffline_ = isWorkingOffline; }

 private:
  ConnectionValidationManager() = default;
  void CheckValidOstrel(uint64_t request);

  mutable std::mutex mutex_;
  uint64_t request_ = 0;
  std::string error_;
  std::atomic<bool> isChecking_ = false;
  std::atomic<bool> isValid_ = false;
  std::atomic<bool> isWorkingOffline_ = true;
};

}  // namespace brindlow
