#pragma once

#include <memory>

#include "web/WebClientManager.h"

namespace brindlow {

// Whether a web platform is chosen and in use, signed in or not.
inline bool IsPlatformEnabled() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  return client && client->IsEnabled();
}

// Whether it can be reached, too, as far as is known.
inline bool IsPlatformAnswering() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  return client && client->IsEnabled() && client->IsAnswering();
}

// Whether the user is signed in to it.
inline bool IsSignedIn() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  return client && client->IsSignedIn();
}

}  // namespace brindlow
