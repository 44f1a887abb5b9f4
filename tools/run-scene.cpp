// Opens one scene of assets/scenes with a plain rig, for trying it out while it is made.
#include <iostream>

#include "engine/app/Application.h"
#include "engine/app/PlainRig.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/scene/Scenes.h"

using namespace engine;

// Ends with 2 when the command line is unusable, with 1 when the application cannot start or the
// scene fails to load, and otherwise with what Run returns.
int main(int count, char** values) {
  std::string fault;
  std::optional<ApplicationOptions> options = ApplicationOptions::Read(count, values, fault);
  if (!options || options->arguments.size() != 1) {
    std::cerr << (fault.empty() ? "" : fault + "\n") << "run-scene NAME [options]\n" << ApplicationOptions::Help();
    return 2;
  }
  // Copied out first, since the options are moved into Start below and loading still needs the
  // name.
  const std::string scene = options->arguments[0];
  options->title = scene;
  const auto application = Application::Start(std::move(*options), fault);
  if (!application) {
    std::cerr << fault << '\n';
    return 1;
  }
  const SceneLoad load = Scenes::Load(scene);
  while (!load.IsDone()) application->RunFrame();
  if (load.HasFailed()) return 1;
  // Asked only once loading has ended, when the scene has had its chance to bring its own.
  if (!World::Get().Find<Camera>()) PlainRig::Make();
  if (!World::Get().Find<Light>()) World::Get().Create("Sun")->Add<Light>()->Owner().SetAngles({50, -30, 0});
  return application->Run();
}
