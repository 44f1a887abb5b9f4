/*
 * Turns text into numbers, vectors, rotations and colours, and tests or rewrites names and other
 * strings. The numeric readers split the text into parts, read each through ToFloat or ToInt, and
 * then check how many there are before building a value. The functions that work by character
 * share one UTF-8 walk, which hands over each code point together with its original bytes, so that
 * malformed input can be copied unchanged.
 */
#include "shell/StringExtensions.h"

#include <cmath>

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include "engine/data/Text.h"
#include "engine/math/IsFinite.h"
#include "engine/math/Math.h"

namespace brindlow::StringExtensions {

using engine::Mat4;
using engine::Quat;
using engine::Vec3;

namespace {

// Each separator character ends a part, so neighbouring ones leave an empty part between them.
// With both comma and space as separators, "1, 2" gives "1", "" and "2", which ToFloats reads as
// 1, 0, 2. Empty text gives one empty part, not none.
std::vector<std::string_view> Split(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> parts;
  size_t end;
  while ((end = text.find_first_of(separators)) != std::string_view::npos) {
    parts.push_back(text.substr(0, end));
    text.remove_prefix(end + 1);
  }
  parts.push_back(text);
  return parts;
}

// The characters of a text one by one, with their bytes.
template <class Visit>
void EachCharacter(std::string_view text, Visit&& visit) {
  const auto length = static_cast<int32_t>(text.size());
  for (int32_t i = 0; i < length;) {
    const int32_t start = i;
    UChar32 character;
    // Moves i past the character and yields a negative value for malformed bytes, which visitors
    // must test before using it as a code point.
    U8_NEXT(text.data(), i, length, character);
    visit(character, text.substr(start, i - start));
  }
}

// The macro doesn't check its input, so callers must pass a valid code point and handle negative
// values themselves.
void AppendUtf8(std::string& text, UChar32 character) {
  char bytes[U8_MAX_LENGTH];
  int32_t length = 0;
  U8_APPEND_UNSAFE(bytes, length, character);
  text.append(bytes, length);
}

}  // namespace

float ToFloat(std::string_view data) {
  constexpr float kInfinity = std::numeric_limits<float>::infinity();
  const std::string_view text = engine::Trim(data);
  if (text == "Infinity") return kInfinity;
  if (text == "-Infinity") return -kInfinity;
  const float value = engine::ParseFloat(text).value_or(0);
  return std::isinf(value) ? 0 : value;  // "INF" is not accepted here, only "Infinity"
}

float ToFloat01(std::string_view data) {
  const float value = ToFloat(data);
  // NaN fails both comparisons and so becomes 0 as well.
  return value >= 0 && value <= 1 ? value : 0;
}

int ToInt(std::string_view data) {
  return engine::ParseInt(data).value_or(0);
}

std::vector<int> ToInts(std::string_view data) {
  std::vector<int> values;
  for (std::string_view part : Split(data, ",")) values.push_back(ToInt(part));
  return values;
}

std::vector<float> ToFloats(std::string_view data) {
  std::vector<float> values;
  for (std::string_view part : Split(data, ", ")) values.push_back(ToFloat(part));
  return values;
}

Vec3 ToVector3(std::string_view data) {
  // Text of nothing but opening brackets finds no other character; the minimum then removes all of
  // it instead of running past the end.
  data.remove_prefix(std::min(data.find_first_not_of('('), data.size()));
  data = data.substr(0, data.find_last_not_of(')') + 1);
  const std::vector<float> v = ToFloats(data);
  return v.size() == 3 ? Vec3(v[0], v[1], v[2]) : Vec3(0);
}

Vec3 ToLHVector3(std::string_view data) {
  // Splitting at commas alone lets "1, 2, 3" through as three parts, since ToFloat trims the
  // spaces; ToVector3 would count five and give zero.
  const auto parts = Split(data, ",");
  const Vec3 vector = parts.size() == 3 ? Vec3(ToFloat(parts[0]), ToFloat(parts[1]), -ToFloat(parts[2])) : Vec3(0);
  return engine::IsFinite(vector) ? vector : Vec3(0);
}

Vec3 ToEuler(std::string_view matrix) {
  const auto parts = Split(matrix, ",");
  if (parts.size() != 9) return Vec3(0);
  std::array<float, 9> m;
  std::transform(parts.begin(), parts.end(), m.begin(), ToFloat);

  // Rounding can push the value slightly past 1, where asin would give NaN.
  const float sine = std::clamp(-m[5], -1.0f, 1.0f);
  const bool isLooking = std::abs(sine) < 0.999999f;  // else y and z turn about one axis: y takes it all
  // The nine numbers are read row by row. For 0,0,1,0,1,0,-1,0,0 the sine is 0 and y is atan2(1,
  // 0), so the angles are 0, 90, 0.
  Vec3 angles(std::asin(sine), isLooking ? std::atan2(m[2], m[8]) : std::atan2(-m[6], m[0]),
              isLooking ? std::atan2(m[3], m[4]) : 0);
  angles = glm::degrees(angles);
  for (int i = 0; i < 3; ++i) {
    // Brings angles into one turn, so -90 becomes 270, but leaves tiny negative ones alone: -0.001
    // stays, and 359.999 becomes about -0.001 rather than jumping to the far end.
    if (angles[i] < -0.005729578f) angles[i] += 360;
    if (angles[i] > 359.99426f) angles[i] -= 360;
  }
  return angles;
}

Mat4 ToMatrix(std::string_view matrix, bool isTransposed) {
  const std::vector<float> e = ToFloats(matrix);
  if (e.size() != 12) return Mat4(1);
  Mat4 result(1);
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      result[column][row] = isTransposed ? e[3 * column + row] : e[3 * row + column];
  for (int column = 0; column < 3; ++column) result[column][3] = e[9 + column];  // the bottom row
  return result;
}

std::array<float, 16> To4x4Matrix(std::string_view data) {
  const std::vector<float> values = ToFloats(data);
  std::array<float, 16> result{};
  // Missing numbers stay 0 and surplus ones are ignored.
  std::copy_n(values.begin(), std::min(values.size(), result.size()), result.begin());
  return result;
}

Quat MatrixToQuaternion(std::string_view csvMatrix) {
  const std::array<float, 16> m = To4x4Matrix(csvMatrix);
  // Negating z changes handedness, and the viewing direction is the negated third axis, hence the
  // signs. An identity matrix gives forward 0, 0, 1 and up 0, 1, 0.
  const Quat rotation = engine::LookRotation({-m[8], -m[9], m[10]}, {m[4], m[5], -m[6]});
  // One NaN or infinite component is enough to make the dot product non-finite.
  return std::isfinite(glm::dot(rotation, rotation)) ? rotation : engine::kNoRotation;
}

Quat ToQuaternion(std::string_view qString) {
  const std::vector<float> q = ToFloats(qString);
  return q.size() == 4 ? Quat(q[3], q[0], q[1], q[2]) : engine::kNoRotation;
}

engine::Color ToColor(std::string_view colourString) {
  const std::vector<float> c = ToFloats(colourString);
  if (c.size() < 3) return {};
  return {c[0], c[1], c[2], c.size() > 3 ? c[3] : 1};
}

std::string EmailName(std::string_view email) {
  // Without an "@" the whole text is returned, whereas EmailLocation returns an empty one.
  return std::string(email.substr(0, email.find('@')));
}

std::string EmailLocation(std::string_view email) {
  const size_t at = email.find('@');
  return at == std::string_view::npos ? "" : std::string(email.substr(at + 1));
}

bool IsValidFileName(std::string_view fileName) {
  // The explicit length 2 is needed because the view would otherwise end before the null
  // character.
  return !fileName.empty() && fileName.find_first_of(std::string_view("/\0", 2)) == std::string_view::npos;
}

bool IsValidFilePathName(std::string_view filePathName) {
  const size_t slash = filePathName.rfind('/');
  // A slash found only at the start is refused: "/a" fails, while "/a/b" passes.
  if (slash == std::string_view::npos || slash == 0) return false;
  return filePathName.find('\0') == std::string_view::npos && IsValidFileName(filePathName.substr(slash + 1));
}

std::string RemoveWhitespace(std::string_view text) {
  constexpr UChar32 kZeroWidthSpace = 0x200B;
  std::string result;
  EachCharacter(text, [&](UChar32 character, std::string_view bytes) {
    // Unicode doesn't class the zero-width space as white space, so it is tested separately.
    if (character != kZeroWidthSpace && !(character >= 0 && u_isUWhiteSpace(character))) result += bytes;
  });
  return result;
}

std::string RemoveNewLine(std::string_view text) {
  std::string result;
  size_t end;
  while ((end = text.find("\r\n")) != std::string_view::npos) {
    result += text.substr(0, end);
    text.remove_prefix(end + 2);
  }
  return result += text;
}

std::string ToLowerCase(std::string_view text) {
  std::string result;
  EachCharacter(text, [&](UChar32 character, std::string_view bytes) {
    if (character < 0) {
      result += bytes;
      return;
    }
    AppendUtf8(result, u_tolower(character));
  });
  return result;
}

std::string FirstCharToUpper(std::string_view input) {
  std::string result;
  EachCharacter(input, [&](UChar32 character, std::string_view bytes) {
    // An empty result marks the first character; if that one is malformed, its bytes are copied
    // and nothing is capitalised.
    if (!result.empty() || character < 0) {
      result += bytes;
      return;
    }
    AppendUtf8(result, u_toupper(character));
  });
  return result;
}

std::string ReplaceFirst(std::string_view text, std::string_view search, std::string_view replace) {
  std::string result(text);
  const size_t at = text.find(search);
  if (at != std::string_view::npos) result.replace(at, search.size(), replace);
  return result;
}

std::vector<std::string> ChunksUpto(std::string_view text, int maxChunkSize) {
  assert(maxChunkSize >= 1);
  std::vector<std::string> chunks;
  int count = 0;
  EachCharacter(text, [&](UChar32, std::string_view bytes) {
    // Five characters with a limit of 2 make chunks of 2, 2 and 1. Empty text makes none.
    if (count++ % maxChunkSize == 0) chunks.emplace_back();
    chunks.back() += bytes;
  });
  return chunks;
}

}  // namespace brindlow::StringExtensions
