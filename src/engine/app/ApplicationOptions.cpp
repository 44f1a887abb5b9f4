/*
 * Turns the command line into an ApplicationOptions, or into a sentence in `fault` when an option
 * lacks its value or has one that can't be read. Read goes through the words once, from left to
 * right, so a repeated option overwrites its earlier value. Words it doesn't know are no error:
 * they are handed on in `arguments`.
 */
#include "engine/app/ApplicationOptions.h"

#include <charconv>

namespace engine {
namespace {

// Both limits are themselves allowed: 64x64 passes, 63x900 does not.
constexpr int kSmallestSide = 64, kLargestSide = 16384;

std::optional<Int2> ReadSize(std::string_view text) {
  Int2 size{0};
  const char* end = text.data() + text.size();
  auto width = std::from_chars(text.data(), end, size.x);
  // from_chars stops at the first character that is not part of the number, so for "1600x900"
  // `ptr` is at the x. The test against `end` has to come before `*width.ptr`, which would
  // otherwise read past the text of "1600".
  if (width.ec != std::errc() || width.ptr == end || *width.ptr != 'x') return {};
  auto height = std::from_chars(width.ptr + 1, end, size.y);
  if (height.ec != std::errc() || height.ptr != end) return {};
  if (std::min(size.x, size.y) < kSmallestSide || std::max(size.x, size.y) > kLargestSide) return {};
  return size;
}

}  // namespace

// The defaults named here repeat those of the struct's fields; change both together.
const char* ApplicationOptions::Help() {
  return "  --script FILE       play a script and end (its words: docs/driver.md);\n"
         "                      -: commands from standard input, each answered at once\n"
         "  --pictures FOLDER   where scripts save pictures (default: pictures)\n"
         "  --no-display        open no window\n"
         "  --no-headset        use the desktop view even when a headset is there\n"
         "  --size WxH          size of the window and of pictures (default: 1600x900)\n";
}

std::optional<ApplicationOptions> ApplicationOptions::Read(int count, const char* const* values, std::string& fault) {
  ApplicationOptions options;
  for (int i = 1; i < count; i++) {
    std::string_view name = values[i];
    // An option that takes a value has to be in this list: the check below is what keeps each
    // `values[++i]` within the array.
    bool takesValue = name == "--script" || name == "--pictures" || name == "--size" || name == "--script-host" ||
                      name == "--script-restarts";
    if (takesValue && i + 1 == count) {
      fault = fmt::format("{} needs a value", name);
      return {};
    }
    if (name == "--no-display") {
      options.withDisplay = false;
    } else if (name == "--no-headset") {
      options.withHeadset = false;
    } else if (name == "--script") {
      options.script = values[++i];
    } else if (name == "--script-measured") {
      options.isScriptMeasured = options.drawsUnseen = true;
    } else if (name == "--script-host" || name == "--script-restarts") {
      const std::string_view text = values[++i];
      int& number = name == "--script-host" ? options.scriptHost : options.scriptRestarts;
      if (std::from_chars(text.data(), text.data() + text.size(), number).ec != std::errc()) {
        fault = fmt::format("{} wants a number", name);
        return {};
      }
    } else if (name == "--pictures") {
      options.pictures = values[++i];
    } else if (name == "--size") {
      std::optional<Int2> size = ReadSize(values[++i]);
      if (!size) {
        // `i` already stands at the value here, not at the option's name.
        fault = fmt::format("--size wants something like 1600x900, not \"{}\"", values[i]);
        return {};
      }
      options.size = *size;
    } else {
      options.arguments.emplace_back(name);
    }
  }
  return options;
}

}  // namespace engine
