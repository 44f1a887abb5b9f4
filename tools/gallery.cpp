// Saves a picture of each canvas of a scene, drawn without a display: gallery FILE.png [scene]
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasPicture.h"

using namespace engine;

namespace {

bool SavePictures(World& world, const std::filesystem::path& file) {
  bool isSaved = true;
  int count = 0;
  for (Canvas* canvas : world.FindAll<Canvas>()) {
    if (!canvas->IsRoot()) continue;
    std::filesystem::path own = file;
    // The first root canvas keeps the given name and later ones get a number: a.png, a-2.png,
    // a-3.png.
    if (++count > 1)
      own.replace_filename(fmt::format("{}-{}{}", file.stem().string(), count, file.extension().string()));
    if (!TakeCanvasPicture(*canvas).SavePng(own)) {
      // A failed file doesn't stop the others, but it makes the result false.
      Log::Error("{} can't be written", own.string());
      isSaved = false;
    }
  }
  // A scene without a root canvas counts as a failure too.
  return isSaved && count > 0;
}

}  // namespace

int main(int count, char** arguments) {
  const std::string file = count > 1 ? arguments[1] : "gallery.png";
  std::string fault;
  auto context = GraphicsContext::CreateOffscreen(fault);
  // Either step can fail, and the reason is then left in fault. The renderer is declared before
  // the world and so outlives it.
  const auto renderer = context ? Renderer::Create(std::move(context), fault) : nullptr;
  if (!renderer) {
    Log::Error("{}", fault);
    return 1;
  }
  World world;
  const SceneLoad load = Scenes::Load(count > 2 ? arguments[2] : "Gallery");
  // Twenty steps of 0.05 make one second.
  for (int frame = 0; frame < 20; ++frame) world.RunFrame(0.05);  // looks have faded in
  return !load.HasFailed() && SavePictures(world, file) ? 0 : 1;
}
