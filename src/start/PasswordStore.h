#pragma once

#include <memory>
#include <string>

namespace brindlow {

// Keeps passwords that users want remembered, one for each server and user. Calls may block for long, as while the
// system asks the user to unlock the store, so make them on workers.
class PasswordStore {
 public:
  virtual ~PasswordStore() = default;
  virtual std::string Find(const std::string& server, const std::string& userName) = 0;  // empty when there is none
  // False, with a message in the log, when nothing could be stored.
  virtual bool Store(const std::string& server, const std::string& userName, const std::string& password) = 0;
  virtual void Forget(const std::string& server) = 0;  // the passwords of all users there
  virtual bool IsAvailable() { return true; }

  // The system's secret service, unless another one is set.
  static std::shared_ptr<PasswordStore> Instance();
  static void SetInstance(std::shared_ptr<PasswordStore> store);
};

}  // namespace brindlow
