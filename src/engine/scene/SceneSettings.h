#pragma once

#include <string_view>

#include "engine/core/World.h"
#include "engine/data/Fields.h"

namespace engine {

// Records that each scene has one of, as its light. Scene files set them with an element of the
// record's name beside the objects. In the record's source file, after its FIELDS:
//   SCENE_SETTINGS(Surroundings);   // Surroundings::Of(scene) gives the scene's own
class SceneSettings {
 public:
  struct Kind {
    const RecordClass* record;
    void* (*of)(Scene& scene);
  };
  static const Kind* Find(std::string_view name);
  static bool Register(Kind kind);
};

}  // namespace engine

#define SCENE_SETTINGS(Class)                                                    \
  static const bool kAre##Class##Registered = ::engine::SceneSettings::Register( \
      {&Class::kClass, [](::engine::Scene& scene) -> void* { return &Class::Of(scene); }})
