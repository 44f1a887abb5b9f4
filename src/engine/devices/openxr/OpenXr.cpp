/*
 * Logs failed OpenXR calls without needing an Instance. Check lets every success code pass and
 * remembers each failed pair of call and result, so that a repeated failure is logged once.
 */
#include "engine/devices/openxr/OpenXr.h"

#include <set>

#include <openxr/openxr_reflection.h>

#include "engine/core/Log.h"

namespace engine::openxr {
namespace {

std::string NameOf(XrResult result) {
  switch (result) {
#define RESULT_NAME(name, number) \
  case name:                      \
    return #name;
    XR_LIST_ENUM_XrResult(RESULT_NAME)
#undef RESULT_NAME
        default : return fmt::format("result {}", static_cast<int>(result));
  }
}

}  // namespace

bool Check(XrResult result, const char* call) {
  if (XR_SUCCEEDED(result)) return true;
  // Kept apart from the set in Instance::Check.
  static std::set<std::pair<std::string, XrResult>> told;
  if (told.emplace(call, result).second) Log::Warning("[OpenXR] {}: {}", call, NameOf(result));
  return false;
}

}  // namespace engine::openxr
