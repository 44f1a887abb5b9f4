#pragma once

#include <optional>
#include <string>
#include <vector>

namespace brindlow {

// Cuts a configuration's text into the segments that travel in a session, and joins those that arrive.
class ConfigurationSegments {
 public:
  static constexpr int kSegmentLength = 1320;
  static constexpr int kMostSegments = 8192;
  static constexpr size_t kMostBytes = 16 << 20;

  static std::vector<std::string> Split(const std::string& text);
  // Index 0 begins a new text. Gives the text when this segment completes it; one beyond the limits is dropped.
  std::optional<std::string> Receive(int totalSegments, int index, const std::string& segment);

 private:
  std::vector<std::optional<std::string>> slots_;
  size_t filled_ = 0, bytes_ = 0;
};

}  // namespace brindlow
