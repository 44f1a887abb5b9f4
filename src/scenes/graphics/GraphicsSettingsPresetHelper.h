#pragma once

#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "scenes/graphics/GraphicsSettingsPreset.h"

namespace brindlow {

// One difference between two presets, as the user reads it.
struct PendingChangeEntry {
  std::string PropertyName, FromValue, ToValue;
  friend bool operator==(const PendingChangeEntry&, const PendingChangeEntry&) = default;
};

// Reads, writes, compares and describes presets option by option.
class GraphicsSettingsPresetHelper {
 public:
  using Preset = GraphicsSettingsPreset;
  using Value = std::variant<int, float, bool>;

  static void Copy(const Preset& from, Preset& to, bool setCustomPresetFlags = false);
  static bool Equals(const Preset& a, const Preset& b);  // whatever their names and indices
  // These two log a message for what is no option of a preset, or a value of the wrong kind.
  static std::optional<Value> GetValue(const Preset& preset, GraphicsOption option);
  static void SetValue(Preset& preset, GraphicsOption option, Value value);

  std::string GetValueText(const Preset& preset, GraphicsOption option) const;
  std::string OptionTypeNameFromOptionType(GraphicsOption option) const;
  std::vector<PendingChangeEntry> GetPresetDifferences(const Preset& from, const Preset& to) const;

  // The first registration for an option wins.
  void AddDisplayedSettingsOptionTypeNameOverride(GraphicsOption option, std::string name);
  void AddDisplayedSettingsValues(GraphicsOption option, std::vector<std::string> texts);

  static std::string GetSmallMeshScreenPercentageText(const Preset& preset);
  static std::string GetShadowDistanceText(const Preset& preset);
  static std::string GetEyeTextureResolutionScaleText(const Preset& preset);
  static std::string ConvertValueToString(Value value);
  static int ConvertBoolToInt(bool flag) { return flag ? 1 : 0; }

 private:
  std::optional<std::string> RegisteredText(GraphicsOption option, int value) const;

  std::map<GraphicsOption, std::string> displayedSettingsOptionTypeNameOverrides_;
  std::map<GraphicsOption, std::vector<std::string>> displayedSettingsValues_;
};

}  // namespace brindlow
