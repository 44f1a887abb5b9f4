/*
 * Splits a text into pieces small enough to send, and puts received pieces together again in index
 * order.
 */
#include "scenes/waypoints/WaypointsXmlPieces.h"

#include <algorithm>
#include <utility>

#include "engine/core/Log.h"

namespace brindlow {

namespace {

constexpr size_t kMaxCharacterBytes = 4;

bool IsContinuationByte(char byte) {
  return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

}  // namespace

std::vector<std::string> WaypointsXmlPieces::Cut(std::string_view text) {
  std::vector<std::string> pieces;
  while (!text.empty()) {
    // A cut must not fall inside a character. If one of three bytes starts at 1323, byte 1324 is a
    // continuation byte, so the piece ends at 1323. The lower limit keeps malformed text from
    // shrinking a piece to nothing.
    size_t size = std::min(text.size(), kPieceBytes);
    while (size < text.size() && size > kPieceBytes - kMaxCharacterBytes && IsContinuationByte(text[size])) --size;
    pieces.emplace_back(text.substr(0, size));
    text.remove_prefix(size);
  }
  return pieces;
}

std::optional<std::string> WaypointsXmlPieces::Add(int total, int index, const std::string& piece) {
  // Other clients count a piece's length in characters.
  const bool isSound = index >= 0 && index < total && total <= kMaxPieces && !piece.empty() &&
                       piece.size() <= kPieceBytes * kMaxCharacterBytes;
  if (isSound && index == 0) pieces_.assign(total, {});
  // Until piece 0 has sized the list, no other piece fits: total is at least 1, the size 0. Later
  // pieces may come in any order.
  if (!isSound || std::cmp_not_equal(total, pieces_.size())) {
    engine::Log::Warning("Dropped piece {} of {} of a Waypoints XML string", index, total);
    return std::nullopt;
  }
  pieces_[index] = piece;
  if (std::ranges::any_of(pieces_, &std::string::empty)) return std::nullopt;

  std::string text;
  for (const std::string& part : std::exchange(pieces_, {})) text += part;
  return text;
}

}  // namespace brindlow
