/*
 * Holds the address in one string, which starts with the build's value.
 */
#include "start/DefaultPlatform.h"

namespace brindlow {

namespace {
std::string address = BRINDLOW_PLATFORM;
}  // namespace

// Returns a reference, so a later SetDefaultPlatform shows through it.
const std::string& DefaultPlatform() {
  return address;
}

void SetDefaultPlatform(std::string newAddress) {
  address = std::move(newAddress);
}

}  // namespace brindlow
