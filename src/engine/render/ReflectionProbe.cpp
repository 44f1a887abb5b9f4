/*
 * Lists probes in the order they were switched on, and asks for a new capture from the one at the
 * back after each change.
 */
#include "engine/render/ReflectionProbe.h"

#include "engine/data/Fields.h"
#include "engine/render/RenderScene.h"

namespace engine {

COMPONENT(ReflectionProbe, FIELD(resolution_), FIELD(intensity_), FIELD(layerMask_))

void ReflectionProbe::OnEnable() {
  RenderScene::Get().probes.push_back(this);
  RequestRender();
}

void ReflectionProbe::OnDisable() {
  auto& probes = RenderScene::Get().probes;
  std::erase(probes, this);
  if (!probes.empty()) probes.back()->RequestRender();
}

}  // namespace engine
