#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace brindlow {

// Cuts the waypoints' XML into session messages, and joins those that arrive.
class WaypointsXmlPieces {
 public:
  static constexpr size_t kPieceBytes = 1324;
  static constexpr int kMaxPieces = 8192;  // some 50,000 waypoints

  // Pieces of at most kPieceBytes, cut between UTF-8 characters.
  static std::vector<std::string> Cut(std::string_view text);

  // The whole text, once no piece is missing. Piece 0 discards a half-received text; a piece that fits none is dropped.
  std::optional<std::string> Add(int total, int index, const std::string& piece);

 private:
  std::vector<std::string> pieces_;  // empty: still missing
};

}  // namespace brindlow
