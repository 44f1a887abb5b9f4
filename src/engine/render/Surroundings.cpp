/*
 * Keeps the surroundings of each scene in one table under the scene's key, and makes default ones
 * when a scene is first asked for. Without an active scene, the entry under key 0 serves.
 */
#include "engine/render/Surroundings.h"

#include <unordered_map>

#include "engine/core/World.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneSettings.h"

namespace engine {

FIELDS(Surroundings, FIELD(sky), FIELD(ambient), FIELD(ambientSky), FIELD(ambientHorizon), FIELD(ambientGround),
       FIELD(ambientIntensity), FIELD(reflectionIntensity))
SCENE_SETTINGS(Surroundings);

namespace {

struct Entry {
  Ref<const Scene> scene;
  Surroundings surroundings;
};

std::unordered_map<uint64_t, Entry>& Entries() {
  // Never deleted, so it can still be used while other static objects are destroyed at exit.
  static auto* entries = new std::unordered_map<uint64_t, Entry>;
  return *entries;
}

}  // namespace

Surroundings& Surroundings::Of(const Scene& scene) {
  auto& entries = Entries();
  const auto found = entries.find(scene.Key());
  if (found != entries.end()) return found->second.surroundings;
  // Clears out ended scenes before adding one. Entry 0 has no scene by design and must stay.
  std::erase_if(entries, [](const auto& entry) { return entry.first != 0 && !entry.second.scene; });
  return entries.emplace(scene.Key(), Entry{&scene, {}}).first->second.surroundings;
}

Surroundings& Surroundings::Active() {
  const Scene* scene = World::Exists() ? World::Get().ActiveScene() : nullptr;
  return scene ? Of(*scene) : Entries()[0].surroundings;
}

}  // namespace engine
