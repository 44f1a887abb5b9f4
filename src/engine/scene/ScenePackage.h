#pragma once

#include <filesystem>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "engine/core/World.h"

namespace engine {

// A scene from outside the program: a zip archive laid out like assets/, with the folders scenes, materials, meshes
// and pictures. It sees its own files and the ready shapes only, and uses neither templates nor bindings.
class ScenePackage {
 public:
  // Reads, decodes and checks the first scene and the files beside it. Any thread. Throws DataError for a damaged
  // package and for a scene with other components than the allowed ones.
  ScenePackage(const std::filesystem::path& file, std::span<const std::string_view> allowedComponents);
  ~ScenePackage();

  bool IsScenePackage() const;  // has a folder of scenes
  int SceneCount() const;

  struct Added {
    Scene* scene;
    std::vector<Ref<SceneObject>> roots;  // those that begin active
  };
  // Puts the first scene beside the loaded ones, at once. Only once, with a scene, on the main thread. Its assets end
  // with the objects that use them.
  Added Add();

 private:
  struct Content;
  std::unique_ptr<Content> content_;
};

}  // namespace engine
