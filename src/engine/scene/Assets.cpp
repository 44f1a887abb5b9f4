#include "engine/scene/Assets.h"

#include <typeindex>

#include "engine/core/Log.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

struct Loader {
  Assets::Load load;
  Assets::Check check;
  std::map<std::string, std::weak_ptr<Object>, std::less<>> loaded;
};

// Filled while the program's static objects are made, in any order.
std::map<std::type_index, Loader>& Loaders() {
  static auto& loaders = *new std::map<std::type_index, Loader>;
  return loaders;
}

Loader* Find(const std::type_info& type) {
  const auto found = Loaders().find(type);
  return found == Loaders().end() ? nullptr : &found->second;
}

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

bool Assets::Register(const std::type_info& type, Load load, Check check) {
  return Loaders().insert_or_assign(type, Loader{std::move(load), std::move(check), {}}).second;
}

std::shared_ptr<Object> Assets::Get(const std::type_info& type, std::string_view name) {
  Loader* loader = Find(type);
  if (!loader) {
    Log::Error("[Assets] {}: nothing loads this kind of asset", name);
    return nullptr;
  }
  if (const auto known = loader->loaded.find(name); known != loader->loaded.end())
    if (auto asset = known->second.lock(); asset && !asset->HasExpired()) return asset;
  try {
    auto asset = loader->load(std::string(name));
    if (asset) loader->loaded.insert_or_assign(std::string(name), asset);
    return asset;
  } catch (const std::exception& error) {
    Log::Error("[Assets] {}: {}", name, error.what());
    return nullptr;
  }
}

std::string Assets::Fault(const std::type_info& type, std::string_view name) {
  const Loader* loader = Find(type);
  if (!loader) return "nothing loads this kind of asset";
  if (loader->check) try {
      return loader->check(std::string(name));
    } catch (const std::exception& error) {
      return error.what();
    }
  std::error_code error;
  return fs::is_regular_file(Folder() / name, error) ? "" : "there is no such file in assets/";
}

}  // namespace engine
