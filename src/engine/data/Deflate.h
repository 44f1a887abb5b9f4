#pragma once

#include <memory>
#include <string_view>

#include "engine/data/Bytes.h"

struct z_stream_s;

namespace engine {

// An entry of a zip archive as it is stored there.
struct PackedBytes {
  Bytes content;
  uint64_t size = 0;      // unpacked
  uint32_t checksum = 0;  // of the unpacked bytes
};

// Packs bytes piece by piece.
class Deflate {
 public:
  Deflate();  // throws DataError, as Add does
  ~Deflate();
  Deflate(const Deflate&) = delete;
  Deflate& operator=(const Deflate&) = delete;

  void Add(std::string_view piece);
  PackedBytes Finish();  // the last call

 private:
  void Pack(std::string_view piece, int flush);

  std::unique_ptr<z_stream_s> stream_;
  PackedBytes packed_;
};

}  // namespace engine
