/*
 * Maps each asset type to the functions that load and check it, and shares loaded assets by name.
 * Register fills the table, Get loads what isn't alive yet, and the fault queries run the checks
 * without touching the loaded assets. Nothing here locks, so calls from several threads need their
 * own order.
 */
#include "engine/scene/Assets.h"

#include <typeindex>

#include "engine/core/Log.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

struct Loader {
  Assets::Load load;
  Assets::Check check;
  std::string_view folder;
  // Weak, so the table keeps no asset alive.
  std::map<std::string, std::weak_ptr<Object>, std::less<>> loaded;
};

// Filled while the program's static objects are made, in any order.
std::map<std::type_index, Loader>& Loaders() {
  // Made on first use, so it exists for whichever static object registers first, and never
  // deleted, so it outlasts them all.
  static auto& loaders = *new std::map<std::type_index, Loader>;
  return loaders;
}

Loader* Find(const std::type_info& type) {
  const auto found = Loaders().find(type);
  return found == Loaders().end() ? nullptr : &found->second;
}

// Empty if there is no fault. Without a check, the name is taken as a path below assets/.
std::string FaultOf(const Loader& loader, const std::string& name) {
  std::error_code error;
  if (!loader.check)
    return fs::is_regular_file(Assets::Folder() / name, error) ? "" : "there is no such file in assets/";
  try {
    return loader.check(name);
  } catch (const std::exception& fault) {
    return fault.what();
  }
}

// From /opt/game/bin/run it tries /opt/game/bin/assets, /opt/game/assets, /opt/assets and /assets.
// If the link can't be read, the path is empty and the working directory's assets is used.
fs::path FindFolder() {
  std::error_code error;
  for (fs::path at = fs::read_symlink("/proc/self/exe", error); at.has_relative_path(); at = at.parent_path())
    if (fs::is_directory(at.parent_path() / "assets", error)) return at.parent_path() / "assets";
  return "assets";
}

fs::path& TheFolder() {
  static fs::path folder = FindFolder();
  return folder;
}

}  // namespace

const fs::path& Assets::Folder() {
  return TheFolder();
}
void Assets::SetFolder(fs::path folder) {
  TheFolder() = std::move(folder);
}

// Registering a type again replaces its loader, forgets its loaded assets and returns false. The
// text behind `folder` must outlive the table, which keeps only a view.
bool Assets::Register(const std::type_info& type, Load load, Check check, std::string_view folder) {
  return Loaders().insert_or_assign(type, Loader{std::move(load), std::move(check), folder, {}}).second;
}

std::vector<std::pair<std::string, std::string>> Assets::FaultsInFolders() {
  std::vector<std::pair<std::string, std::string>> faults;
  for (const auto& [type, loader] : Loaders()) {
    std::error_code error;
    if (loader.folder.empty() || !loader.check) continue;
    for (const auto& entry : fs::directory_iterator(Folder() / loader.folder, error)) {
      if (entry.path().extension() != ".xml") continue;
      // Checks take the bare name: "a" for a.xml.
      std::string fault = FaultOf(loader, entry.path().stem().string());
      if (!fault.empty()) faults.emplace_back(entry.path().lexically_relative(Folder()).string(), std::move(fault));
    }
  }
  return faults;
}

std::shared_ptr<Object> Assets::Get(const std::type_info& type, std::string_view name) {
  Loader* loader = Find(type);
  if (!loader) {
    Log::Error("[Assets] {}: nothing loads this kind of asset", name);
    return nullptr;
  }
  // An expired asset counts as missing and is replaced below.
  if (const auto known = loader->loaded.find(name); known != loader->loaded.end())
    if (auto asset = known->second.lock(); asset && !asset->HasExpired()) return asset;
  try {
    auto asset = loader->load(std::string(name));
    // A null result isn't kept, so the next call tries again.
    if (asset) loader->loaded.insert_or_assign(std::string(name), asset);
    return asset;
  } catch (const std::exception& error) {
    Log::Error("[Assets] {}: {}", name, error.what());
    return nullptr;
  }
}

std::string Assets::Fault(const std::type_info& type, std::string_view name) {
  const Loader* loader = Find(type);
  return loader ? FaultOf(*loader, std::string(name)) : "nothing loads this kind of asset";
}

}  // namespace engine
