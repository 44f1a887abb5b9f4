#include "Bench.h"
#include "engine/core/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Widgets.h"

using namespace engine;

namespace {

constexpr int kRows = 500;
constexpr int kFrames = 60;

ScrollView& MakeLongPanel() {
  Canvas& canvas = widgets::MakeCanvas("Panel", {900, 1000});
  canvas.Owner().SetPosition({0, 0, 1.5f});
  widgets::MakePanel(canvas.Owner());
  ScrollView& view = widgets::MakeScrollView(canvas.Owner(), 4);
  for (int i = 0; i < kRows; ++i) {
    Button& row =
        widgets::MakeButton(view.Content()->Owner(), fmt::format("Pump housing {}", i), ControlLook::Quiet, "cube");
    widgets::MakeText(row.Owner(), fmt::format("{} parts, changed today", i * 7), TextKind::Caption);
    widgets::MakeIcon(row.Owner(), "eye");
  }
  return view;
}

}  // namespace

// A frame in which a list scrolls: events, layout and all drawing calls; the driver drops the drawing itself.
FIGURES(Scrolling, {"ui.scroll", "ms", 1}, {"ui.idle", "ms", 0.2}, {"ui.hover", "ms", 0.5}, {"ui.rows", "ms", 4},
        {"ui.build", "ms"}) {
  setenv("GALLIUM_NOOP", "1", 1);
  setenv("GALLIUM_THREAD", "0", 1);  // the driver that drops all has none
  std::string fault;
  auto context = GraphicsContext::CreateOffscreen(fault);
  const auto renderer = context ? Renderer::Create(std::move(context), fault) : nullptr;
  if (!renderer) throw std::runtime_error(fault);
  World world;
  world.Create("Camera")->Add<Camera>();
  auto frame = [&] {
    world.RunFrame(0.01);
    renderer->DrawFrame({1280, 720});
  };

  widgets::MakeText(widgets::MakeCanvas("First", {10, 10}).Owner(), "A");
  for (int i = 0; i < 100; ++i) frame();  // until the renderer and the common glyphs are there

  const Stopwatch building;
  ScrollView& view = MakeLongPanel();
  frame();
  bench::Report("ui.build", building.Milliseconds());
  for (int i = 0; i < 100; ++i) frame();

  auto frames = [&](auto&& change) {
    const double all = bench::BestOf(5, [&] {
      for (int i = 0; i < kFrames; ++i) {
        change(i);
        frame();
      }
    });
    return all / kFrames;
  };
  bench::Report("ui.idle", frames([](int) {}));
  bench::Report("ui.scroll", frames([&](int i) { view.SetVerticalPosition(1 - static_cast<float>(i) / kFrames); }));

  // A ray moves over the rows, whose looks fade.
  const std::vector<Button*> rows = view.Content()->Owner().GetAllBelow<Button>();
  bench::Report("ui.hover", frames([&](int i) {
                  rows[i]->OnPointerExit({});
                  rows[i + 1]->OnPointerEnter({});
                }));

  // Lists switch off what is far from their window.
  bench::Report("ui.rows", frames([&](int i) {
                  SceneObject* part = rows[i]->Owner().Child(2);
                  part->SetActive(!part->IsActive());
                }));
}
