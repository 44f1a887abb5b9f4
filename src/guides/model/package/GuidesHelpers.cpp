/*
 * Converts numbers, vectors, rotations and flags between values and document text. The FromText
 * functions go through GetV3 and GetBool and return true whatever the text holds, so a bad value
 * does not make them report failure.
 */
#include "guides/model/package/GuidesHelpers.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/data/Text.h"
#include "shell/DecimalText.h"
#include "shell/StringExtensions.h"
#include "shell/TrueOrFalse.h"
#include "shell/VectorExtensions.h"

namespace brindlow {

using engine::Log;

namespace {

constexpr int kSignificantDigits = 7;

// Strips only when both ends have a parenthesis, and then takes off repeated ones: "((0, 0, 0,
// 1))" becomes "0, 0, 0, 1", while "(0, 0, 0, 1" stays as it is.
std::string_view WithoutParentheses(std::string_view text) {
  if (!text.starts_with('(') || !text.ends_with(')')) return text;
  while (text.starts_with('(')) text.remove_prefix(1);
  while (text.ends_with(')')) text.remove_suffix(1);
  return text;
}

// Infinity or NaN in a pose would spread to everything below and around the object.
template <class Numbers>
Numbers Finite(Numbers numbers) {
  // Components are replaced one by one, so the good ones survive: (1, NaN, 3) gives (1, 0, 3).
  for (int i = 0; i < Numbers::length(); ++i)
    if (!std::isfinite(numbers[i])) numbers[i] = 0;
  return numbers;
}

}  // namespace

std::string GuidesHelpers::GetString(float number) {
  return DecimalText(number, kSignificantDigits).General();
}

std::string GuidesHelpers::GetString(engine::Vec3 vector) {
  return fmt::format("{} {} {}", GetString(vector.x), GetString(vector.y), GetString(vector.z));
}

// The order is x, y, z and then w, parted by single spaces.
std::string GuidesHelpers::GetString(engine::Quat rotation) {
  return GetString(engine::Vec3(rotation.x, rotation.y, rotation.z)) + ' ' + GetString(rotation.w);
}

engine::Vec3 GuidesHelpers::GetV3(std::string_view text) {
  return Finite(StringExtensions::ToVector3(text));
}

engine::Quat GuidesHelpers::GetQuaternion(std::string_view text) {
  return Finite(StringExtensions::ToQuaternion(WithoutParentheses(text)));
}

bool GuidesHelpers::GetBool(std::string_view text) {
  if (const std::optional<bool> value = engine::ParseBool(engine::Trim(text))) return *value;
  Log::Warning("Error parsing bool. Boolstring was: '{}'. Returning false.", text);
  return false;
}

int GuidesHelpers::GetInt(std::string_view text) {
  if (const std::optional<int> value = engine::ParseInt(text)) return *value;
  Log::Warning("Error parsing int. Intstring was: '{}'. Returning 0.", text);
  return 0;
}

float GuidesHelpers::GetFloat(std::string_view text) {
  // Text may parse to infinity or NaN, so the result is tested too and ends like unreadable text,
  // in a warning and 0.
  if (const std::optional<float> value = engine::ParseFloat(text); value && std::isfinite(*value)) return *value;
  Log::Warning("Error parsing float. Floatstring was: '{}'. Returning 0.", text);
  return 0;
}

bool FromText(std::string_view text, VectorText& vector) {
  vector.Value = GuidesHelpers::GetV3(text);
  return true;
}

void AppendText(std::string& text, const VectorText& vector) {
  text += VectorExtensions::ToFullString(vector.Value);
}

bool FromText(std::string_view text, BoolText& flag) {
  flag.Value = GuidesHelpers::GetBool(text);
  return true;
}

void AppendText(std::string& text, const BoolText& flag) {
  // A flag that was never set is written as false.
  text += TrueOrFalse(flag.Value.value_or(false));
}

}  // namespace brindlow
