/*
 * Reads, writes, compares and describes presets through one table that ties each option to a label
 * and a member of the preset, so these operations agree on what an option is. Name and Index are
 * not in the table, so the Preset option has branches of its own where text is made. Wording for
 * indexed values and replacement labels come from two maps that other code fills; without an entry
 * there, the text is made from the value itself.
 */
#include "scenes/graphics/GraphicsSettingsPresetHelper.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "shell/TrueOrFalse.h"

using namespace engine;

namespace brindlow {

namespace {

using Preset = GraphicsSettingsPreset;
using Value = GraphicsSettingsPresetHelper::Value;

// The member pointers stand in the same order as the types in Value: int, float, bool. SetValue
// compares the two variant indices, so a change to one order must be made in the other.
struct OptionField {
  GraphicsOption option;
  const char* name;
  std::variant<int Preset::*, float Preset::*, bool Preset::*> field;

  Value Of(const Preset& preset) const {
    return std::visit([&](auto member) { return Value(preset.*member); }, field);
  }
};

// In the order in which differences are listed.
constexpr OptionField kOptions[] = {
    {GraphicsOption::AntiAliasing, "Anti-Aliasing", &Preset::AntiAliasing},
    {GraphicsOption::SmallMeshScreenPercentage, "Screen Percentage", &Preset::SmallMeshScreenPercentage},
    {GraphicsOption::UseShadows, "Shadows", &Preset::CastShadows},
    {GraphicsOption::ShadowDistance, "Shadows Distance", &Preset::ShadowCastDistance},
    {GraphicsOption::UseSoftShadows, "Soft Shadows", &Preset::UseSoftShadows},
    {GraphicsOption::SoftShadowsQuality, "Shadows Quality", &Preset::ShadowQuality},
    {GraphicsOption::UseVsync, "Vsync", &Preset::Vsync},
    {GraphicsOption::MaxFrameRate, "Max Frame Rate", &Preset::FrameRateLimit},
    {GraphicsOption::EyeTextureResolutionScale, "Eye Resolution Scale", &Preset::EyeTextureResolutionScale},
};
constexpr int kMostDecimals = 4;

// Returns null for values without a table row, which include Unknown and Preset, so callers must
// check before use.
const OptionField* Find(GraphicsOption option) {
  const auto found = std::ranges::find(kOptions, option, &OptionField::option);
  return found == std::end(kOptions) ? nullptr : found;
}

// Names the option for log messages and falls back to its number when EnumText gives an empty
// name.
std::string Identifier(GraphicsOption option) {
  const std::string_view name = EnumText(option);
  return name.empty() ? std::to_string(static_cast<int>(option)) : std::string(name);
}

}  // namespace

// The assignment replaces the target's Name and Index too, so the custom ones have to be set after
// it.
void GraphicsSettingsPresetHelper::Copy(const Preset& from, Preset& to, bool setCustomPresetFlags) {
  to = from;
  if (!setCustomPresetFlags) return;
  to.Name = Preset::kCustomName;
  to.Index = Preset::kCustomIndex;
}

// Floats are compared exactly, so values that differ only by rounding count as different.
bool GraphicsSettingsPresetHelper::Equals(const Preset& a, const Preset& b) {
  return std::ranges::all_of(kOptions, [&](const OptionField& option) { return option.Of(a) == option.Of(b); });
}

std::optional<Value> GraphicsSettingsPresetHelper::GetValue(const Preset& preset, GraphicsOption option) {
  if (const OptionField* found = Find(option)) return found->Of(preset);
  Log::Error("Option Type missing from value retrieval within GetValue(): {}", Identifier(option));
  return std::nullopt;
}

// The kinds must match exactly: an int 60 for MaxFrameRate is refused because that field is a
// float. The preset then stays as it was, and std::get below cannot meet the wrong type.
void GraphicsSettingsPresetHelper::SetValue(Preset& preset, GraphicsOption option, Value value) {
  const OptionField* found = Find(option);
  if (!found || found->field.index() != value.index()) {
    Log::Warning("Unknown type attempting to be set without matching case: {}", Identifier(option));
    return;
  }
  std::visit([&]<class T>(T Preset::*member) { preset.*member = std::get<T>(value); }, found->field);
}

// Options with a unit are handled before the table lookup, so texts registered for them are not
// used here. Other floats are printed as plain numbers, while ints and bools first look for a
// registered text.
std::string GraphicsSettingsPresetHelper::GetValueText(const Preset& preset, GraphicsOption option) const {
  if (option == GraphicsOption::Preset) return RegisteredText(option, preset.Index).value_or(preset.Name);
  if (option == GraphicsOption::SmallMeshScreenPercentage) return GetSmallMeshScreenPercentageText(preset);
  if (option == GraphicsOption::ShadowDistance) return GetShadowDistanceText(preset);
  if (option == GraphicsOption::EyeTextureResolutionScale) return GetEyeTextureResolutionScaleText(preset);
  const OptionField* found = Find(option);
  if (!found) {
    Log::Error("Option Type missing from value retrieval within GetValueText(): {}", Identifier(option));
    return {};
  }
  const Value value = found->Of(preset);
  if (std::holds_alternative<float>(value)) return ConvertValueToString(value);
  // A bool becomes 0 or 1 to pick its text: with "Off" and "On" registered, true gives "On". With
  // nothing registered it is written by TrueOrFalse.
  const int index =
      std::holds_alternative<bool>(value) ? ConvertBoolToInt(std::get<bool>(value)) : std::get<int>(value);
  return RegisteredText(option, index).value_or(ConvertValueToString(value));
}

// With three texts, 0 to 2 find one, while 3 or the default preset index of -1 gives nullopt and
// leaves the fallback to the caller.
std::optional<std::string> GraphicsSettingsPresetHelper::RegisteredText(GraphicsOption option, int value) const {
  const auto texts = displayedSettingsValues_.find(option);
  if (texts == displayedSettingsValues_.end() || value < 0 || value >= std::ssize(texts->second)) return std::nullopt;
  return texts->second[value];
}

std::string GraphicsSettingsPresetHelper::OptionTypeNameFromOptionType(GraphicsOption option) const {
  const auto replaced = displayedSettingsOptionTypeNameOverrides_.find(option);
  if (replaced != displayedSettingsOptionTypeNameOverrides_.end()) return replaced->second;
  if (option == GraphicsOption::Preset) return "Preset";
  const OptionField* found = Find(option);
  return found ? found->name : "Unknown Type: " + Identifier(option);
}

// The preset line comes first and depends on the names alone. The list can therefore hold an entry
// for two presets that Equals calls equal, and two with the same name but different indices give
// no such entry.
std::vector<PendingChangeEntry> GraphicsSettingsPresetHelper::GetPresetDifferences(const Preset& from,
                                                                                   const Preset& to) const {
  std::vector<PendingChangeEntry> changes;
  const auto add = [&](GraphicsOption option) {
    changes.push_back({OptionTypeNameFromOptionType(option), GetValueText(from, option), GetValueText(to, option)});
  };
  if (from.Name != to.Name) add(GraphicsOption::Preset);
  for (const OptionField& option : kOptions)
    if (option.Of(from) != option.Of(to)) add(option.option);
  return changes;
}

void GraphicsSettingsPresetHelper::AddDisplayedSettingsOptionTypeNameOverride(GraphicsOption option, std::string name) {
  displayedSettingsOptionTypeNameOverrides_.try_emplace(option, std::move(name));
}

void GraphicsSettingsPresetHelper::AddDisplayedSettingsValues(GraphicsOption option, std::vector<std::string> texts) {
  displayedSettingsValues_.try_emplace(option, std::move(texts));
}

std::string GraphicsSettingsPresetHelper::GetSmallMeshScreenPercentageText(const Preset& preset) {
  return GroupedNumber(preset.SmallMeshScreenPercentage, 1) + "%";
}

std::string GraphicsSettingsPresetHelper::GetShadowDistanceText(const Preset& preset) {
  return ConvertValueToString(preset.ShadowCastDistance) + "m";
}

std::string GraphicsSettingsPresetHelper::GetEyeTextureResolutionScaleText(const Preset& preset) {
  return ConvertValueToString(preset.EyeTextureResolutionScale) + "x";
}

// Only float is left once the first two checks fail, so the last std::get cannot throw.
std::string GraphicsSettingsPresetHelper::ConvertValueToString(Value value) {
  if (const bool* flag = std::get_if<bool>(&value)) return TrueOrFalse(*flag);
  if (const int* number = std::get_if<int>(&value)) return std::to_string(*number);
  return PlainNumber(std::get<float>(value), kMostDecimals);
}

}  // namespace brindlow
