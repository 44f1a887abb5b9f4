#pragma once

#include <cstring>
#include <filesystem>
#include <fstream>
#include <memory>

#include "Bench.h"

namespace bench {

inline const std::filesystem::path kPlant = SAMPLES_FOLDER "/plant.bin";  // 20,000 parts of 10 million triangles

// The least that any reader of it does: the bytes read, and copied once into fresh memory.
inline void ReadAndCopyPlant() {
  const size_t size = std::filesystem::file_size(kPlant);
  const std::unique_ptr<char[]> bytes(new char[size]), copy(new char[size]);
  std::ifstream(kPlant, std::ios::binary).read(bytes.get(), static_cast<std::streamsize>(size));
  std::memcpy(copy.get(), bytes.get(), size);
  Use(copy[size / 2]);
}

}  // namespace bench
