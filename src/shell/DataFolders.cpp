/*
 * Finds the program's folders from environment variables, with a default for each, and tests
 * whether a folder can be written to. Finding a path creates nothing; FaultOfFolder does that.
 */
#include "shell/DataFolders.h"

#include <unistd.h>

#include <cerrno>
#include <cstdlib>

namespace brindlow {

namespace {

// Callers can't tell an unset variable from an empty one, as null becomes an empty text.
std::string Variable(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

}  // namespace

std::filesystem::path PersistentDataFolder() {
  if (const std::string chosen = Variable("BRINDLOW_XR_DATA"); !chosen.empty()) return chosen;
  const std::string data = Variable("XDG_DATA_HOME");
  const std::filesystem::path base = data.empty() ? Variable("HOME") + "/.local/share" : data;
  return base / "Brindlow" / "Brindlow XR";
}

std::string FaultOfFolder(const std::filesystem::path& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  // access reports through errno, which is wrapped so that both failures give their text alike.
  // Creating files in a folder needs search permission as well, hence X_OK.
  if (!error && access(folder.c_str(), W_OK | X_OK) != 0) error = {errno, std::generic_category()};
  return error ? error.message() : "";
}

std::filesystem::path StreamingAssetsFolder() {
  if (const std::string chosen = Variable("BRINDLOW_XR_ASSETS"); !chosen.empty()) return chosen;
  return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "StreamingAssets";
}

}  // namespace brindlow
