/*
 * Packs the regular files of a folder and its subfolders into a new zip archive, replacing an
 * existing one.
 */
#include "Package.h"

#include <zip.h>

namespace platform {

namespace fs = std::filesystem;

void PackFolder(const fs::path& folder, const fs::path& archive) {
  zip_t* zip = zip_open(archive.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  if (zip == nullptr) throw std::runtime_error(fmt::format("{} can't be written.", archive.string()));
  bool isWhole = true;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (!entry.is_regular_file()) continue;
    // libzip opens the file now or reads it later, but its content is packed in zip_close, so the
    // files must stay until then.
    zip_source_t* source = zip_source_file(zip, entry.path().c_str(), 0, -1);
    // Relative to the folder and with forward slashes, as in "sub/a.txt".
    const std::string name = fs::relative(entry.path(), folder).generic_string();
    if (zip_file_add(zip, name.c_str(), source, ZIP_FL_ENC_UTF_8) >= 0) continue;
    // zip_file_add takes over the source only when it succeeds.
    zip_source_free(source);
    isWhole = false;
    break;
  }
  // A successful zip_close frees the archive. After a failure it still exists, so the error is
  // read before zip_discard frees it.
  if (isWhole && zip_close(zip) == 0) return;
  const std::string error = zip_strerror(zip);
  zip_discard(zip);
  throw std::runtime_error(fmt::format("{} can't be packed: {}", folder.string(), error));
}

}  // namespace platform
