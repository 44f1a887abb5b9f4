/*
 * Checks a connection on a worker and keeps the latest answer for polling. Starting and aborting
 * both raise a request number under the mutex, and a job stores its answer only if its own number
 * is still the latest. The blocking check runs without the mutex, so an abort or a read of the
 * error doesn't wait for it.
 */
#include "web/ConnectionValidationManager.h"

#include "shell/ApplicationManager.h"
#include "web/IsPlatformEnabled.h"

namespace brindlow {

ConnectionValidationManager& ConnectionValidationManager::Instance() {
  static ConnectionValidationManager instance;
  return instance;
}

bool ConnectionValidationManager::IsWorkingOffline() const {
  return !IsPlatformEnabled();
}

void ConnectionValidationManager::StartOstrelValidateRequest(std::shared_ptr<WebClientManager> client) {
  if (!client) client = WebClientManager::Instance();
  std::lock_guard lock(mutex_);
  if (isChecking_ && client == client_.lock()) return;
  cancel_.request_stop();
  // A stop source stays stopped once asked, so each request gets a fresh one.
  cancel_ = {};
  client_ = client;
  isValid_ = false;
  isChecking_ = true;
  error_.clear();
  engine::StartJob([this, client, request = ++request_, cancel = cancel_.get_token()] {
    CheckValidOstrel(client, request, cancel);
  });
}

void ConnectionValidationManager::AbortValidateOstrel() {
  std::lock_guard lock(mutex_);
  cancel_.request_stop();
  ++request_;
  error_ = WebClientManager::kNotLocated;
  isValid_ = false;
  isChecking_ = false;
}

std::string ConnectionValidationManager::Error() const {
  std::lock_guard lock(mutex_);
  return error_;
}

void ConnectionValidationManager::CheckValidOstrel(const std::shared_ptr<WebClientManager>& client, uint64_t request,
                                                   std::stop_token cancel) {
  std::string error;
  try {
    if (!client) throw std::runtime_error("no web platform is chosen");
    error = client->CheckValidOstrelAsync(std::move(cancel)).Result();
  } catch (const std::exception&) {
    error = fmt::format(
        "There was an issue communicating with the {} Web Service\nPlease check all network settings and try again.",
        ApplicationManager::XR_PRODUCT_GROUP_NAME);
  }
  std::lock_guard lock(mutex_);
  // If request 4 is replaced by 5, the late answer of 4 ends here.
  if (request != request_) return;
  error_ = error;
  isValid_ = error.empty();
  isChecking_ = false;
}

}  // namespace brindlow
