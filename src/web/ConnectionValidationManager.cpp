#include "web/ConnectionValidationManager.h"

#include "shell/ApplicationManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

ConnectionValidationManager& ConnectionValidationManager::Instance() {
  static ConnectionValidationManager instance;
  return instance;
}

void ConnectionValidationManager::StartOstrelValidateRequest() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  std::lock_guard lock(mutex_);
  if (isChecking_ && client == client_.lock()) return;
  client_ = client;
  isValid_ = false;
  isChecking_ = true;
  error_.clear();
  engine::StartJob([this, client, request = ++request_] { CheckValidOstrel(client, request); });
}

void ConnectionValidationManager::AbortValidateOstrel() {
  std::lock_guard lock(mutex_);
  ++request_;
  error_ = "Failed to locate a Ostrel service at the provided URL. Please validate the provided URL and try again.";
  isValid_ = false;
  isChecking_ = false;
}

std::string ConnectionValidationManager::Error() const {
  std::lock_guard lock(mutex_);
  return error_;
}

void ConnectionValidationManager::CheckValidOstrel(const std::shared_ptr<WebClientManager>& client, uint64_t request) {
  std::string error;
  try {
    if (!client) throw std::runtime_error("no web platform is chosen");
    error = client->CheckValidOstrelAsync().Result();
  } catch (const std::exception&) {
    error = fmt::format(
        "There was an issue communicating with the {} Web Service\nPlease check all network settings and try again.",
        ApplicationManager::XR_PRODUCT_GROUP_NAME);
  }
  std::lock_guard lock(mutex_);
  if (request != request_) return;
  error_ = error;
  isValid_ = error.empty();
  isChecking_ = false;
}

}  // namespace brindlow
