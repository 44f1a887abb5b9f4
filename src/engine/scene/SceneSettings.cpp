#include "engine/scene/SceneSettings.h"

namespace engine {
namespace {

// Filled while the program's static objects are made, in any order.
std::vector<SceneSettings::Kind>& Kinds() {
  static auto& kinds = *new std::vector<SceneSettings::Kind>;
  return kinds;
}

}  // namespace

const SceneSettings::Kind* SceneSettings::Find(std::string_view name) {
  for (const Kind& kind : Kinds())
    if (kind.record->name == name) return &kind;
  return nullptr;
}

bool SceneSettings::Register(Kind kind) {
  Kinds().push_back(kind);
  return true;
}

}  // namespace engine
