// Curves and gradients as texts.
#include "engine/data/Text.h"
#include "engine/data/Values.h"
#include "engine/math/AnimationCurve.h"
#include "engine/math/Gradient.h"

namespace engine {
namespace {

float SlopeBetween(const AnimationCurve::Key& a, const AnimationCurve::Key& b) {
  // Keys at the same time give a level slope instead of a division by zero.
  return b.time > a.time ? (b.value - a.value) / (b.time - a.time) : 0;
}

template <class Keys>
bool AreInOrder(const Keys& keys) {
  return std::ranges::is_sorted(keys, {}, [](const auto& key) { return key.time; });
}

}  // namespace

// Keys gather in `read` and move out at the end, so a refused text leaves the caller's curve as it
// was.
bool FromText(std::string_view text, AnimationCurve& curve) {
  AnimationCurve read;
  std::vector<size_t> smooth;  // keys without slopes of their own
  for (const std::string_view piece : Split(text, ';')) {
    if (Trim(piece).empty()) continue;
    std::vector<float> numbers;
    if (!ReadText(detail::kFieldType<std::vector<float>>, &numbers, piece) || numbers.size() < 2 || numbers.size() > 4)
      return false;
    if (numbers.size() == 2) smooth.push_back(read.keys.size());
    // A third number alone serves as both slopes: "1 2 3" becomes 1, 2, 3, 3. With two numbers the
    // slopes stay 0 until the loop below.
    numbers.resize(4, numbers.size() == 3 ? numbers[2] : 0);
    read.keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
  }
  if (!AreInOrder(read.keys)) return false;
  for (const size_t i : smooth) {
    AnimationCurve::Key& key = read.keys[i];
    // Needs all keys read and in order. At either end the key stands in for its missing neighbour:
    // "0 0; 1 2; 3 3" gets the slopes 2, 1 and 0.5, and a lone key gets 0.
    key.in = key.out = SlopeBetween(read.keys[i ? i - 1 : 0], read.keys[std::min(i + 1, read.keys.size() - 1)]);
  }
  curve = std::move(read);
  return true;
}

void AppendText(std::string& text, const AnimationCurve& curve) {
  for (const AnimationCurve::Key& key : curve.keys) {
    if (&key != curve.keys.data()) text += "; ";
    // Reads the key's memory as four floats, so slopes that FromText derived are written out as
    // well.
    WriteText(detail::kFieldType<Vec4>, &key, text);
  }
}
static_assert(sizeof(AnimationCurve::Key) == sizeof(Vec4));

bool FromText(std::string_view text, Gradient& gradient) {
  Gradient read;
  for (std::string_view piece : Split(text, ';')) {
    if ((piece = Trim(piece)).empty()) continue;
    // Without a blank, find gives npos, for which the later substr would throw; the size yields an
    // empty rest instead.
    const size_t blank = std::min(piece.find(' '), piece.size());
    const auto time = ParseFloat(piece.substr(0, blank));
    Color color;
    if (!time || !ReadText(detail::kFieldType<Color>, &color, piece.substr(blank))) return false;
    read.keys.push_back({*time, color});
  }
  if (!AreInOrder(read.keys)) return false;
  gradient = std::move(read);
  return true;
}

void AppendText(std::string& text, const Gradient& gradient) {
  for (const Gradient::Key& key : gradient.keys) {
    if (&key != gradient.keys.data()) text += "; ";
    AppendNumber(text, key.time);
    text += ' ';
    WriteText(detail::kFieldType<Color>, &key.color, text);
  }
}

}  // namespace engine
