/*
 * Implements the password store with libsecret's blocking calls and holds the instance in use.
 * Server and user are the attributes by which a password is found again. Each method passes its
 * GError to Failed, which logs and frees it, and so an error becomes a plain result: an empty text
 * or false. Present owns the current store, which Instance shares out and SetInstance replaces.
 */
#include "start/PasswordStore.h"

#include <libsecret/secret.h>

#include "engine/core/Log.h"

namespace brindlow {

using engine::Log;

namespace {

// The attribute names must match those in the calls below, and the null name ends their list. The
// schema's name takes part in lookups, so changing it would hide the passwords stored so far.
const SecretSchema kSchema = {
    "com.brindlow.xr.Password",
    SECRET_SCHEMA_NONE,
    {{"server", SECRET_SCHEMA_ATTRIBUTE_STRING}, {"user", SECRET_SCHEMA_ATTRIBUTE_STRING}, {nullptr, {}}},
    0,
    nullptr,
    nullptr,
    nullptr,
    nullptr,
    nullptr,
    nullptr,
    nullptr};

// Logs and frees the error. False when there is none.
bool Failed(GError* error, const char* what) {
  if (!error) return false;
  Log::Warning("[SignIn] The system's secret service can't {} the password: {}", what, error->message);
  g_error_free(error);
  return true;
}

// Without a secret service nothing is kept anywhere.
class SecretService : public PasswordStore {
 public:
  std::string Find(const std::string& server, const std::string& userName) override {
    GError* error = nullptr;
    gchar* found = secret_password_lookup_sync(&kSchema, nullptr, &error, "server", server.c_str(), "user",
                                               userName.c_str(), nullptr);
    Failed(error, "look up");
    // The pointer is null both after an error and when nothing matches, so both give an empty
    // text. The copy must be made before the buffer is freed.
    const std::string password = found ? found : "";
    secret_password_free(found);
    return password;
  }

  bool Store(const std::string& server, const std::string& userName, const std::string& password) override {
    GError* error = nullptr;
    const std::string label = "Brindlow XR: " + userName + " at " + server;
    // The label is only for people who look at their keyring; lookups go by the attributes.
    // Storing again for the same server and user replaces the password.
    secret_password_store_sync(&kSchema, SECRET_COLLECTION_DEFAULT, label.c_str(), password.c_str(), nullptr, &error,
                               "server", server.c_str(), "user", userName.c_str(), nullptr);
    return !Failed(error, "store");
  }

  void Forget(const std::string& server) override {
    GError* error = nullptr;
    // With the user left out, the items of all users on this server match.
    secret_password_clear_sync(&kSchema, nullptr, &error, "server", server.c_str(), nullptr);
    Failed(error, "delete");
  }

  // Tries to reach the service and open a session, without storing anything. The reference it gets
  // belongs to the caller and is released at once.
  bool IsAvailable() override {
    GError* error = nullptr;
    auto* service = secret_service_get_sync(SECRET_SERVICE_OPEN_SESSION, nullptr, &error);
    if (service) g_object_unref(service);
    return !Failed(error, "keep");
  }
};

// The store is made at the first call. Returned by reference, so that SetInstance can assign to
// it.
std::shared_ptr<PasswordStore>& Present() {
  static std::shared_ptr<PasswordStore> store = std::make_shared<SecretService>();
  return store;
}

}  // namespace

// Callers share ownership: a job that holds the store keeps it alive even if SetInstance replaces
// it meanwhile.
std::shared_ptr<PasswordStore> PasswordStore::Instance() {
  return Present();
}

void PasswordStore::SetInstance(std::shared_ptr<PasswordStore> store) {
  Present() = std::move(store);
}

}  // namespace brindlow
