/*
 * Long text is cut into pieces for sending and rebuilt on arrival by slot number, so once index 0
 * has come the others may follow in any order. Cutting keeps no state, while joining holds one
 * text at a time, which a new index 0, a refusal or completion clears.
 */
#include "layout/alignment/swap/ConfigurationSegments.h"

#include "engine/core/Log.h"
#include "shell/StringExtensions.h"

namespace brindlow {

using engine::Log;

std::vector<std::string> ConfigurationSegments::Split(const std::string& text) {
  if (std::ssize(text) <= kSegmentLength) return {text};
  std::vector<std::string> segments = StringExtensions::ChunksUpto(text, kSegmentLength);
  for (const std::string& segment : segments) {
    // Continuation bytes of UTF-8 have the form 10xxxxxx and are not counted, so "é" is one
    // character in two bytes.
    const auto characters = std::ranges::count_if(segment, [](unsigned char byte) { return (byte & 0xC0) != 0x80; });
    Log::Warning("Split string length = {}, Byte size = {}", characters, segment.size());
  }
  return segments;
}

std::optional<std::string> ConfigurationSegments::Receive(int totalSegments, int index, const std::string& segment) {
  if (index == 0) {
    *this = {};
    if (totalSegments > 0 && totalSegments <= kMostSegments)
      slots_.resize(totalSegments);
    else
      Log::Warning("A swap configuration in {} segments is refused", totalSegments);
  }
  // After a refusal there are no slots, so the rest of that text is dropped here. A repeated
  // segment is dropped too and doesn't count twice towards filled_.
  if (index < 0 || index >= std::ssize(slots_) || slots_[index]) return std::nullopt;

  bytes_ += segment.size();
  if (bytes_ > kMostBytes) {
    Log::Warning("A swap configuration of more than {} bytes is refused", kMostBytes);
    *this = {};
    return std::nullopt;
  }
  slots_[index] = segment;
  if (++filled_ < slots_.size()) return std::nullopt;

  std::string text;
  for (const std::optional<std::string>& slot : slots_) text += *slot;
  *this = {};
  return text;
}

}  // namespace brindlow
