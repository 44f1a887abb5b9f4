/*
 * Compresses bytes with zlib into one zip entry while tracking their unpacked size and CRC-32. Add
 * may be called repeatedly and feeds Pack, which appends the output to `packed_`; Finish then
 * flushes what zlib still holds and moves the result out.
 */
#include "engine/data/Deflate.h"

#include <algorithm>
#include <limits>

#include <zlib.h>

#include "engine/data/DataError.h"

namespace engine {

namespace {

constexpr size_t kChunk = 64 << 10;
constexpr int kWithoutHeader = -MAX_WBITS;  // the archive has one of its own

}  // namespace

Deflate::Deflate() : stream_(std::make_unique<z_stream_s>()) {
  if (deflateInit2(stream_.get(), Z_DEFAULT_COMPRESSION, Z_DEFLATED, kWithoutHeader, MAX_MEM_LEVEL,
                   Z_DEFAULT_STRATEGY) != Z_OK)
    throw DataError("zip: packing can't begin");
}

Deflate::~Deflate() {
  deflateEnd(stream_.get());
}

void Deflate::Add(std::string_view piece) {
  packed_.size += piece.size();
  packed_.checksum =
      static_cast<uint32_t>(crc32_z(packed_.checksum, reinterpret_cast<const Bytef*>(piece.data()), piece.size()));
  // zlib counts input in uInt, so a longer piece goes in by parts.
  for (constexpr size_t kMost = std::numeric_limits<uInt>::max(); !piece.empty();) {
    const size_t length = std::min(piece.size(), kMost);
    Pack(piece.substr(0, length), Z_NO_FLUSH);
    piece.remove_prefix(length);
  }
}

PackedBytes Deflate::Finish() {
  Pack({}, Z_FINISH);
  return std::move(packed_);
}

void Deflate::Pack(std::string_view piece, int flush) {
  stream_->next_in = reinterpret_cast<Bytef*>(const_cast<char*>(piece.data()));
  stream_->avail_in = static_cast<uInt>(piece.size());
  Bytef chunk[kChunk];
  do {
    stream_->next_out = chunk;
    stream_->avail_out = kChunk;
    // Z_BUF_ERROR is no failure: it comes when the last round filled the chunk exactly and nothing
    // is left to do.
    if (deflate(stream_.get(), flush) == Z_STREAM_ERROR) throw DataError("zip: packing failed");
    packed_.content.insert(packed_.content.end(), chunk, stream_->next_out);
  } while (stream_->avail_out == 0);
}

}  // namespace engine
