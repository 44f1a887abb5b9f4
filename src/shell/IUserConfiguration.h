#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Record.h"

namespace brindlow {

struct ConfigurationFileURL;

enum class PointerSmoothingValue { off, low, medium, high };
ENUM_NAMES(PointerSmoothingValue, off, low, medium, high)

// The user settings as the boot files see them: names of the stored settings, and what the client
// configuration file may set.
class IUserConfiguration {
 public:
  static constexpr std::string_view PointerSmoothing = "PointerSmoothingSetting";
  static constexpr std::string_view EnableControllerTooltips = "ControllerTooltips";
  static constexpr std::string_view TransitionClip = "TransClip";
  static constexpr std::string_view ConfigFileOverride = "ConfigFileOverride";
  static constexpr std::string_view DoubleSided = "DoubleSided";

  virtual ~IUserConfiguration() = default;
  virtual int ConvertPointerSmoothingEnumToInt(PointerSmoothingValue value) const = 0;
  virtual const std::vector<ConfigurationFileURL>& PreDefinedURLs() const = 0;
  virtual void SetPreDefinedURLs(std::vector<ConfigurationFileURL> addresses) = 0;
  virtual const std::string& PreDefinedURLsTitle() const = 0;
  virtual void SetPreDefinedURLsTitle(std::string title) = 0;
  // Sets and stores one setting by its key, even when it does not change; an unknown key is logged.
  virtual void UpdateSettingsProperty(std::string_view key, bool value) = 0;
  virtual void UpdateSettingsProperty(std::string_view key, int value) = 0;
};

}  // namespace brindlow
