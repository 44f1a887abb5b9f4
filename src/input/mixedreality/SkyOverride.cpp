/*
 * Takes the active scene's sky on construction and gives it back on destruction, always in that
 * same scene, even if another has become active since.
 */
#include "input/mixedreality/SkyOverride.h"

#include "engine/render/Surroundings.h"

namespace brindlow {

using engine::Surroundings;

SkyOverride::SkyOverride() : scene_(engine::World::Get().ActiveScene()) {
  if (scene_) original_ = std::exchange(Surroundings::Of(*scene_).sky, nullptr);
}

SkyOverride::~SkyOverride() {
  // shown_ is null until Show is called, so an untouched, still empty sky also counts as this
  // object's own.
  if (scene_ && Surroundings::Of(*scene_).sky == shown_) Surroundings::Of(*scene_).sky = original_;
}

void SkyOverride::Show(std::shared_ptr<engine::Material> sky) {
  shown_ = std::move(sky);
  if (scene_) Surroundings::Of(*scene_).sky = shown_;
}

}  // namespace brindlow
