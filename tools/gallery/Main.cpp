// Saves a picture of every widget in every state: gallery FILE.png
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/render/Renderer.h"
#include "engine/ui/CanvasPicture.h"
#include "engine/ui/Dropdown.h"
#include "Gallery.h"

int main(int count, char** arguments) {
  using namespace engine;
  const std::string file = count > 1 ? arguments[1] : "gallery.png";
  std::string fault;
  auto context = GraphicsContext::CreateOffscreen(fault);
  const auto renderer = context ? Renderer::Create(std::move(context), fault) : nullptr;
  if (!renderer) {
    Log::Error("{}", fault);
    return 1;
  }
  World world;
  Canvas& gallery = MakeGallery();
  // One second in steps of 0.05, so that the looks have settled before the picture.
  for (int frame = 0; frame < 20; ++frame) world.RunFrame(0.05);
  bool saved = TakeCanvasPicture(gallery).SavePng(file);
  // A second file name asks for another picture, with a dropdown open; a quarter of a second is
  // given for it to open.
  if (count > 2) {
    world.Find<Dropdown>()->Open();
    for (int frame = 0; frame < 5; ++frame) world.RunFrame(0.05);
    // The picture comes before the && so that it is taken even when the first one failed.
    saved = TakeCanvasPicture(gallery).SavePng(arguments[2]) && saved;
  }
  if (!saved) Log::Error("{} can't be written", file);
  return saved ? 0 : 1;
}
