#include "shell/DataFolders.h"

#include <cstdlib>
#include <string>

namespace brindlow {

namespace {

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

std::filesystem::path StreamingAssetsFolder() {
  if (const std::string chosen = Variable("BRINDLOW_XR_ASSETS"); !chosen.empty()) return chosen;
  return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "StreamingAssets";
}

}  // namespace brindlow
