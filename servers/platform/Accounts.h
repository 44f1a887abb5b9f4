#pragma once

#include <map>
#include <mutex>
#include <string>
#include <string_view>

#include "Store.h"

namespace platform {

// The user accounts and the sessions of signed-in users. Secrets are kept as salted hashes in the users' records.
class Accounts {
 public:
  explicit Accounts(Store& store) : store_(store) {}

  // Adds the account, or changes it when there is one for the address. secretField is "Password" or "AccessToken".
  void SetSecret(std::string_view email, const char* secretField, std::string_view secret);

  // The session's id for the cookie; empty when the sign-in is refused.
  std::string SignIn(std::string_view email, std::string_view password);
  std::string SignInWithToken(std::string_view accessToken);

  // None for an unknown or expired session.
  RecordPtr UserOf(const std::string& session, int maxSeconds);
  void ExpireAll();

 private:
  struct Session {
    std::string userId;
    std::chrono::steady_clock::time_point start;
  };

  std::string Open(const Record& user);

  Store& store_;
  std::mutex mutex_;
  std::map<std::string, Session> sessions_;
};

}  // namespace platform
