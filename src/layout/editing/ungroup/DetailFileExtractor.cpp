/*
 * Copies one named entry of a package into a folder, unless the same content is there already.
 * Failures are thrown inside and leave LoadFromZip as false with a message.
 */
#include "layout/editing/ungroup/DetailFileExtractor.h"

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/File.h"
#include "engine/data/Zip.h"

namespace brindlow {

namespace fs = std::filesystem;

namespace {

bool IsPlainFileName(std::string_view name) {
  using namespace std::string_view_literals;
  // The sv suffix keeps the zero character in the set; a plain literal would end before it.
  return !name.empty() && name != "." && name != ".." && name.find_first_of("/\\\0"sv) == name.npos;
}

bool HasContent(const fs::path& file, std::string_view content) {
  // For a missing file the size comes back as the largest value instead of an exception, so it
  // matches no content and the file isn't read.
  std::error_code absent;
  return fs::file_size(file, absent) == content.size() && engine::ReadFile(file) == content;
}

}  // namespace

bool DetailFileExtractor::LoadFromZip(const fs::path& zipFile, std::string& error) {
  try {
    ExtractSpecificBinaryFileToCache(zipFile);
    return true;
  } catch (const std::exception& failure) {
    error = std::string("Failed to process the Layout Load Detail data:\n") + failure.what();
    return false;
  }
}

void DetailFileExtractor::ExtractSpecificBinaryFileToCache(const fs::path& zipFile) const {
  // Checked before the name is joined to the folder, where a path could lead out of it.
  if (!IsPlainFileName(fileName_)) throw engine::DataError(fmt::format("\"{}\" is not a plain file name.", fileName_));
  const std::optional<engine::Bytes> entry = engine::ZipReader(zipFile).Read(fileName_);
  if (!entry) throw engine::DataError(fmt::format("The package has no {}.", fileName_));
  if (HasContent(folder_ / fileName_, engine::AsText(*entry)))
    return engine::Log::Warning("{} in Ungroup exp found in cache, not extracting from Exp", fileName_);
  engine::Log::Info("{} in Ungroup exp not found in cache, extracting now", fileName_);
  fs::create_directories(folder_);
  engine::WriteFile(folder_ / fileName_, engine::AsText(*entry));
}

}  // namespace brindlow
