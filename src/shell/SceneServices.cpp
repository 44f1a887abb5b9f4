/*
 * Implements small components that act at fixed points of their object's life: waking, starting,
 * updating, or being switched on and off. They are independent except that LightingManager reads
 * the level from QualityManager, whose Instance is set on waking and read on starting.
 */
#include "shell/SceneServices.h"

#include <cstdlib>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "engine/render/Surroundings.h"
#include "engine/scene/Scenes.h"

namespace brindlow {

COMPONENT(KeepLoadedBehaviour, FIELD(removeOnReload_))
COMPONENT(Rotate)
COMPONENT(EnvVarBehaviour, FIELD(environmentVariable_), FIELD(objects_))
COMPONENT(DebugState)
FIELDS(QualityLevel, FIELD(Name), FIELD(opaque), FIELD(transparent), FIELD(points), FIELD(castShadows),
       FIELD(receiveShadows), FIELD(renderScale))
COMPONENT(QualityManager, FIELD(levels_).Required(), FIELD(level_))
COMPONENT(LightingManager, FIELD(highQualityLights_), FIELD(ambientColour_), FIELD(qualityLevel_))

void KeepLoadedBehaviour::Unload() {
  Owner().World().Destroy(&Owner());
}

void KeepLoadedBehaviour::OnWake() {
  creationScene_ = Owner().Scene().Name();
  Owner().World().KeepAcrossLoads(&Owner());
}

void KeepLoadedBehaviour::OnStart() {
  // The flag is read only here, so changing it after the start neither adds nor removes the
  // listener.
  if (removeOnReload_) engine::Scenes::Loaded().Add(this, &KeepLoadedBehaviour::OnSceneLoaded);
}

void KeepLoadedBehaviour::OnSceneLoaded(engine::Scene* scene) {
  if (scene->Name() == creationScene_) Owner().World().DestroyNow(&Owner());
}

void Rotate::OnUpdate() {
  constexpr float kDegreesPerSecond = 10;
  // Scaling by the step keeps the speed independent of the frame rate: a step of 0.02 seconds
  // turns 0.2 degrees.
  Owner().SetLocalRotation(Owner().LocalRotation() *
                           engine::AngleAxis(kDegreesPerSecond * engine::Clock::Step(), engine::kUp));
}

void EnvVarBehaviour::OnWake() {
  const char* value = std::getenv(environmentVariable_.c_str());
  // A variable that is set but empty counts as unset.
  if (value && *value) return;
  for (const auto& object : objects_)
    if (object) Owner().World().Destroy(object.Get());
}

void DebugState::OnEnable() {
  engine::Log::Info("{} enabled", Owner().Name());
}
void DebugState::OnDisable() {
  engine::Log::Info("{} disabled", Owner().Name());
}

void QualityManager::SetQuality(int level) {
  // Checking before the assignment keeps level_ a valid index for Current.
  if (level < 0 || level >= static_cast<int>(levels_.size())) throw std::out_of_range("SetQuality level");
  level_ = level;
}

void LightingManager::OnStart() {
  const int level = QualityManager::Instance ? QualityManager::Instance->Level() : 0;
  // Higher levels mean lower quality: with qualityLevel_ 1, levels 0 and 1 get the good lights and
  // level 2 doesn't. This is decided once, so a later SetQuality leaves the lights as they are.
  const bool hasGoodLights = qualityLevel_ >= level;
  if (highQualityLights_) highQualityLights_->SetActive(hasGoodLights);
  engine::Surroundings& surroundings = engine::Surroundings::Of(Owner().Scene());
  surroundings.ambient =
      hasGoodLights ? engine::Surroundings::Ambient::Flat : engine::Surroundings::Ambient::ThreeColours;
  surroundings.ambientSky = hasGoodLights ? ambientColour_ : engine::Color{1, 1, 1, 1};
}

}  // namespace brindlow
