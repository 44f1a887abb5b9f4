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
  sun->Add<Light>();
  sun->SetAngles({52, -35, 0});
  SceneObject* floor = World::Get().Create("Floor");
  const auto grid = std::make_shared<Material>("Grid");  // fades into the sky
  grid->SetMainColor({0.45f, 0.48f, 0.51f, 1});
  grid->SetColor("_BackColor", {0.66f, 0.67f, 0.69f, 1});
  grid->SetFloat("_FadeDistance", 32);
  floor->Add<MeshRenderer>()->Show(std::make_shared<Mesh>("Floor", shapes::Floor({70, 70})), grid);
  floor->Get<Renderable>()->SetCastsShadows(false);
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
  application.RunFrame();          // its controls take the states they show
  UiInput::Get().Select(nullptr);  // and the field that is being edited would take the keys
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
