#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Bytes.h"
#include "engine/data/Deflate.h"

namespace engine {

struct ZipEntry {
  std::string name;   // folders parted by "/"; a folder's own entry ends in one
  uint64_t size = 0;  // unpacked, as the archive says
};

// Reads a zip package from a file or from memory. Damaged archives throw DataError. One thread at a time.
class ZipReader {
 public:
  // More than this is refused, unless the caller allows it: a small archive can unpack to any size.
  static constexpr uint64_t kMostInMemory = uint64_t{1} << 30;
  static constexpr uint64_t kMostOnDisk = uint64_t{16} << 30;

  explicit ZipReader(const std::filesystem::path& file);
  explicit ZipReader(Bytes archive);
  ~ZipReader();
  ZipReader(ZipReader&&) noexcept;
  ZipReader& operator=(ZipReader&&) noexcept;

  const std::vector<ZipEntry>& Entries() const { return entries_; }
  // By its exact name, letter case included; the first of several. None when absent.
  std::optional<Bytes> Read(std::string_view name, uint64_t mostBytes = kMostInMemory) const;
  // Unpacks all entries below the folder, which is made when absent. An entry that would land
  // outside it, damage or too many bytes stop everything before the folder is touched.
  void Extract(const std::filesystem::path& folder, uint64_t mostBytes = kMostOnDisk) const;

 private:
  struct Archive;
  void List();
  std::unique_ptr<Archive> archive_;
  std::vector<ZipEntry> entries_;
};

// Packs entries into an archive in memory.
class ZipWriter {
 public:
  void Add(std::string name, const Bytes& content) { Add(std::move(name), AsText(content)); }
  void Add(std::string name, std::string_view content);
  // The content as `write` hands it over: each piece is packed at once.
  void Add(std::string name, const std::function<void(const TextSink& take)>& write);
  Bytes Finish();  // the whole archive; the writer is then empty

 private:
  struct Entry {
    std::string name;
    PackedBytes content;
  };
  std::vector<Entry> entries_;
};

}  // namespace engine
