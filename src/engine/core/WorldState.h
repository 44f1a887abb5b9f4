#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Lifecycle.h"
#include "engine/core/World.h"

namespace engine {

struct World::State {
  struct Step {
    Phase phase;
    Ref<Object> owner;
    std::function<void()> run;
  };

  Lifecycle lifecycle;
  std::vector<std::unique_ptr<engine::Scene>> scenes;  // the first is that of the kept objects
  std::vector<engine::Scene*> sceneList;
  engine::Scene* active = nullptr;
  std::vector<Ref<engine::Scene>> unloading;
  std::deque<Step> steps;              // one that runs may add others and stays where it is
  std::vector<SceneObject*> moved[2];  // for each Tracked kind
  std::array<double, static_cast<size_t>(Phase::Clean) + 1> phaseTimes{};  // milliseconds
  Stopwatch sincePhase;
  bool inFrame = false;
  bool hasQuit = false;
  bool ends = false;
};

}  // namespace engine
