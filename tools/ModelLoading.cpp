/*
 * Turns loading over many frames into one blocking call: a routine awaits the factory while
 * LoadModel runs the frames of the container's world.
 */
#include "ModelLoading.h"

#include "engine/core/World.h"

using namespace brindlow;

namespace {

// The name is taken by value because the routine outlives the call that starts it.
engine::Routine Load(ModelLoadFactory* factory, std::string fileName, engine::SceneObject* container,
                     CreateModelResult* result) {
  const auto ignoreProgress = [](EProgressStage, int) {};
  *result = co_await factory->CreateModelFromFileAsync(container, {fileName}, {}, ignoreProgress);
}

}  // namespace

CreateModelResult LoadModel(const std::string& fileName, engine::SceneObject& container) {
  ModelLoadFactory factory;
  factory.Initialise(ModelMaterials::Current(), {}, 1);
  CreateModelResult result;
  // The routine holds pointers to the local factory and result, so the loop must not be left
  // before it has ended.
  const engine::RoutineHandle load = engine::StartRoutine(Load(&factory, fileName, &container, &result));
  while (load.IsRunning()) container.World().RunFrame(0.01);
  if (!result.hasCompletedSuccessfully) throw std::runtime_error(result.errorMessage);
  return result;
}
