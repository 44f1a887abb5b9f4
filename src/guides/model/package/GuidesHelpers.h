// The text forms of values in "guide.xml". Reading never fails: a text that doesn't fit gives a default.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Types.h"

namespace brindlow {

namespace GuidesHelpers {

// As in stored constraints: up to seven significant digits, separated by spaces.
std::string GetString(float number);
std::string GetString(engine::Vec3 vector);
std::string GetString(engine::Quat rotation);

engine::Vec3 GetV3(std::string_view text);          // "1,2,3", "1 2 3" or "(1,2,3)"; else zero
engine::Quat GetQuaternion(std::string_view text);  // likewise of four numbers; else the identity
bool GetBool(std::string_view text);                // these three warn of a text that doesn't fit
int GetInt(std::string_view text);
float GetFloat(std::string_view text);

}  // namespace GuidesHelpers

// Field types of GuideXML. They are converted while the document is parsed, so its texts are never held.

struct VectorText {  // "1,0.5,-2"
  engine::Vec3 Value{0};
};
bool FromText(std::string_view text, VectorText& vector);
void AppendText(std::string& text, const VectorText& vector);

struct BoolText {             // "True"
  std::optional<bool> Value;  // none: the element is absent
  bool Read() const { return Value ? *Value : GuidesHelpers::GetBool(""); }
};
bool FromText(std::string_view text, BoolText& flag);
void AppendText(std::string& text, const BoolText& flag);

}  // namespace brindlow
