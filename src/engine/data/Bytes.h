#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

using Bytes = std::vector<uint8_t>;
// Takes a long text piece by piece. As one string it would be copied whole each time it outgrows its memory.
using TextSink = std::function<void(std::string_view piece)>;

inline std::string_view AsText(std::span<const uint8_t> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
inline std::span<const uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

}  // namespace engine
