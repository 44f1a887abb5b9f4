#include "shell/MachineID.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <array>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "engine/data/File.h"
#include "engine/data/Guid.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"

namespace brindlow {

namespace {

// The system's own id must not leave the machine: the platform gets a hash of it that only this program uses.
std::string Derived(std::string_view systemId) {
  constexpr std::string_view kPurpose = "Brindlow XR";
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest{};
  HMAC(EVP_sha256(), systemId.data(), static_cast<int>(systemId.size()),
       reinterpret_cast<const unsigned char*>(kPurpose.data()), kPurpose.size(), digest.data(), nullptr);
  constexpr size_t kIdBytes = 16;
  return fmt::format("{:02x}", fmt::join(digest.begin(), digest.begin() + kIdBytes, ""));
}

}  // namespace

const std::string& MachineID::GetID() {
  static const std::string id = [] {
    try {
      const std::string known(engine::Trim(engine::ReadFile("/etc/machine-id")));
      if (!known.empty()) return Derived(known);
    } catch (const std::exception&) {
      // Not every system has an id: then the program makes and stores one.
    }
    engine::Preferences& preferences = engine::Preferences::Instance();
    if (!preferences.Has("MachineID")) preferences.SetText("MachineID", engine::Guid::New().ToText());
    return preferences.GetText("MachineID");
  }();
  return id;
}

}  // namespace brindlow
