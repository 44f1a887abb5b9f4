#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/core/Object.h"

namespace engine {

// The program's authored files and what is read from them. Main thread.
//
// A class of asset names its loader once, in its source file:
//   ASSET(Texture, [](const std::string& name) { return Texture::Load(Assets::Folder() / name); });
// Scenes then fill a field of type std::shared_ptr<Texture> by `texture="pictures/sky.png"`.
class Assets {
 public:
  using Load = std::function<std::shared_ptr<Object>(const std::string& name)>;
  // What is wrong with a name, empty if nothing. Must work without a display and be quick.
  using Check = std::function<std::string(const std::string& name)>;

  // The folder "assets" beside or above the program, unless set.
  static const std::filesystem::path& Folder();
  static void SetFolder(std::filesystem::path folder);

  // One for each name, shared as long as somebody holds it. None, with a message in the log, when it
  // can't be loaded.
  template <class T>
  static std::shared_ptr<T> Get(std::string_view name) {
    return std::dynamic_pointer_cast<T>(Get(typeid(T), name));
  }
  static std::shared_ptr<Object> Get(const std::type_info& type, std::string_view name);

  // Unless a check says otherwise, a name is good when there is such a file in the folder.
  static std::string Fault(const std::type_info& type, std::string_view name);

  // `folder`: below assets/, holding one .xml file for each name. The check of all assets looks at each.
  static bool Register(const std::type_info& type, Load load, Check check = {}, std::string_view folder = {});
  // Of the assets in such folders: what is wrong with each, if anything, by the file's place below assets/.
  static std::vector<std::pair<std::string, std::string>> FaultsInFolders();
};

}  // namespace engine

#define ASSET(Class, ...) \
  static const bool kIs##Class##Registered = ::engine::Assets::Register(typeid(Class), __VA_ARGS__)
