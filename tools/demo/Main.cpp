// The engine at work: a lit pump station to walk round and take apart, and every widget in every
// state. Opens a window or headset; without either it plays a tour and saves pictures.
#include <iostream>

#include "engine/app/Application.h"
#include "engine/app/PlainRig.h"
#include "engine/core/Log.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiInput.h"
#include "PartsPanel.h"
#include "SamplePump.h"

namespace engine {
namespace {

void MakeRoom() {
  SceneObject* sun = World::Get().Create("Sun");
  sun->Add<Light>()->SetIntensity(2.2f);
  sun->SetAngles({52, -35, 0});
  const auto square = std::make_shared<Mesh>("Floor", shapes::Floor({60, 60}));
  SceneObject* floor = World::Get().Create("Floor");
  floor->Add<MeshRenderer>()->Show(square, Material::Opaque({0.42f, 0.44f, 0.46f, 1}, 0, 0.25f));
  SceneObject* grid = World::Get().Create("Grid");
  grid->SetPosition({0, 0.002f, 0});
  const auto lines = Material::SeeThrough({0.25f, 0.28f, 0.31f, 0.5f});
  lines->SetShader(*Shader::Find("Grid"));
  grid->Add<MeshRenderer>()->Show(square, lines);
  for (SceneObject* level : {floor, grid}) level->Get<Renderable>()->SetCastsShadows(false);
}

void MakeScene() {
  PlainRig::Make();
  MakeRoom();
  SamplePump& pump = SamplePump::Make({0.45f, 0, 3.1f});
  SceneObject& parts = PartsPanel::Make(pump).Owner();
  parts.SetPose({-0.75f, 1.62f, 1.3f}, glm::angleAxis(glm::radians(-30.0f), kUp));
}

// The panel with every widget hangs to the right of the person.
void HangGallery(Application& application) {
  const SceneLoad load = Scenes::Add("Gallery");
  while (!load.IsDone()) application.RunFrame();
  if (load.HasFailed()) return;
  for (SceneObject* panel : load.Loaded()->Roots())
    panel->SetPose({1.55f, 1.6f, -0.15f}, glm::angleAxis(glm::radians(95.0f), kUp));
  UiInput::Get().Select(nullptr);  // the field shown as being edited would take the keys
}

int Run(int count, char** values) {
  std::string fault;
  std::optional<ApplicationOptions> options = ApplicationOptions::Read(count, values, fault);
  if (!options || !options->arguments.empty()) {
    std::cerr << (fault.empty() ? "" : fault + "\n") << "demo [options]\n" << ApplicationOptions::Help();
    return 2;
  }
  options->title = "Brindlow XR - demonstration";
  options->tour = Assets::Folder() / "demo/tour.script";
  auto application = Application::Start(std::move(*options), fault);
  if (!application) {
    Log::Error("{}", fault);
    return 1;
  }
  MakeScene();
  HangGallery(*application);
  return application->Run();
}

}  // namespace
}  // namespace engine

int main(int count, char** values) {
  return engine::Run(count, values);
}
