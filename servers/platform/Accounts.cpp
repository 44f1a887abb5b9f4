/*
 * Checks passwords and access tokens against salted scrypt hashes in the user records, and keeps
 * the resulting sessions in memory. Both ways to sign in end in Open, which files a random session
 * id; UserOf later turns that id back into the user's record. The mutex guards the session map,
 * which isn't stored, so a restart signs everyone out.
 */
#include "Accounts.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include "Text.h"

namespace platform {
namespace {

// The cost numbers are part of the stored form: changing one makes the kept hashes fail to match.
// They need 128 * 16384 * 8 bytes, or 16 MiB, within the limit of 64 MiB.
std::string Hash(std::string_view secret, std::string_view salt) {
  unsigned char key[32];
  if (EVP_PBE_scrypt(secret.data(), secret.size(), reinterpret_cast<const unsigned char*>(salt.data()), salt.size(),
                     1 << 14, 8, 1, 64 << 20, key, sizeof key) != 1) {
    throw std::runtime_error("The secret can't be hashed.");
  }
  std::string hex;
  for (const unsigned char byte : key) hex += fmt::format("{:02x}", byte);
  return hex;
}

// The stored form of a secret: "salt:hash".
std::string Salted(std::string_view secret) {
  const std::string salt = RandomHex(16);
  return salt + ":" + Hash(secret, salt);
}

// A field that the user lacks reads as an empty string, has no colon and so matches nothing.
bool Matches(std::string_view kept, std::string_view secret) {
  const size_t colon = kept.find(':');
  if (colon == kept.npos) return false;
  const std::string hash = Hash(secret, kept.substr(0, colon));
  kept.remove_prefix(colon + 1);
  // The sizes are compared first because CRYPTO_memcmp reads the same number of bytes from both.
  return kept.size() == hash.size() && CRYPTO_memcmp(kept.data(), hash.data(), hash.size()) == 0;
}

}  // namespace

void Accounts::SetSecret(std::string_view email, const char* secretField, std::string_view secret) {
  Record user;
  user.Set("Id", NewGuid());
  user.Set("Email", std::string(email));
  // A known account replaces the fresh record whole, so it keeps its id and its other secret.
  for (const RecordPtr& known : store_.All(Kind::kUsers)) {
    if (EqualIgnoringCase((*known)["Email"], email)) user = *known;
  }
  user.Set(secretField, Salted(secret));
  store_.Put(Kind::kUsers, std::move(user));
}

std::string Accounts::SignIn(std::string_view email, std::string_view password) {
  // Needs the full "salt:hash" form, as Matches returns before hashing when there is no colon.
  static const std::string kNobody = Salted(RandomHex(16));
  for (const RecordPtr& user : store_.All(Kind::kUsers)) {
    if (!EqualIgnoringCase((*user)["Email"], email)) continue;
    return Matches((*user)["Password"], password) ? Open(*user) : std::string();
  }
  Matches(kNobody, password);  // takes as long as for a known address
  return {};
}

// The token comes without an address, and each user has a salt of their own, so it's hashed anew
// for each user who has a token, until one matches.
std::string Accounts::SignInWithToken(std::string_view accessToken) {
  for (const RecordPtr& user : store_.All(Kind::kUsers)) {
    if (Matches((*user)["AccessToken"], accessToken)) return Open(*user);
  }
  return {};
}

std::string Accounts::Open(const Record& user) {
  const std::string session = RandomHex(32);
  const std::lock_guard guard(mutex_);
  sessions_[session] = {user["Id"], std::chrono::steady_clock::now()};
  return session;
}

// The time counts from the sign-in, and use doesn't extend it: with 3600, a session ends an hour
// after it began. An expired one is erased when it's next asked for.
RecordPtr Accounts::UserOf(const std::string& session, int maxSeconds) {
  const std::lock_guard guard(mutex_);
  const auto found = sessions_.find(session);
  if (found == sessions_.end()) return nullptr;
  if (std::chrono::steady_clock::now() - found->second.start >= std::chrono::seconds(maxSeconds)) {
    sessions_.erase(found);
    return nullptr;
  }
  return store_.Find(Kind::kUsers, found->second.userId);
}

void Accounts::ExpireAll() {
  const std::lock_guard guard(mutex_);
  sessions_.clear();
}

}  // namespace platform
