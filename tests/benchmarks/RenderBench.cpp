/*
 * Measures what 50,000 parts cost the processor: in unchanged frames, with one part in a hundred
 * changed, in whole frames with the world's behaviour, and for two eyes. Assembly builds the scene
 * and an offscreen renderer once, and the figures share it in turn, so each inherits the changes
 * of those before it. The replaced operator new counts allocations throughout the program, and the
 * benchmark takes the difference over ten frames. The stereo figure comes last, as it raises the
 * quality settings.
 */
#include <cstdlib>
#include <new>

#include "Bench.h"
#include "DroppedDrawing.h"
#include "engine/core/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "engine/render/Renderer.h"
#include "engine/render/UiDrawList.h"

namespace {
// Atomic, because several threads may allocate at once.
std::atomic<int64_t> allocations{0};
}

// Counted for render.allocations. The graphics driver's own, made with malloc, stay out.
void* operator new(size_t bytes) {
  // Relaxed order is enough, since no other memory depends on the count. Arrays are counted too,
  // because the standard new[] calls this function.
  allocations.fetch_add(1, std::memory_order_relaxed);
  // For zero bytes malloc may return null, which would look like a failure, so one byte is asked
  // for.
  if (void* memory = std::malloc(bytes ? bytes : 1)) return memory;
  throw std::bad_alloc();
}
// Memory from the operator above comes from malloc and has to go back through free, in both forms
// of delete.
void operator delete(void* memory) noexcept {
  std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
  std::free(memory);
}

namespace {

using namespace engine;

constexpr int kParts = 50'000;
constexpr Int2 kWindow{1920, 1080};

// 50,000 parts of 100 triangles, a third of which share ten meshes, in 200 materials. All in view. The
// driver drops what it is given, so that the cost on the processor shows alone.
class Assembly {
 public:
  Assembly() {
    bench::DropDrawing();
    std::string fault;
    auto context = GraphicsContext::CreateOffscreen(fault);
    if (context) renderer = Renderer::Create(std::move(context), fault);
    if (!renderer) {
      fmt::print(stderr, "{}\n", fault);
      std::exit(1);
    }
    renderer->SetQuality({.shadowDistance = 0, .minimumScreenSize = 0});
    // Without a limit, the meshes are uploaded in the first frames and not during the measured
    // ones.
    renderer->SetUploadBudget(SIZE_MAX);
    // A floor of 7 by 7 squares has 8 * 8 = 64 corners and 98 * 3 = 294 indices. The room is
    // enough even if no part shared its mesh.
    renderer->ReserveGeometry(kParts * 64, kParts * 294);
    AddParts();
    camera = world.Create("Camera")->Add<Camera>();
    camera->Owner().SetPosition({0, 0, -120});
    SceneObject* sun = world.Create("Sun");
    sun->SetAngles({50, 30, 0});
    sun->Add<Light>();
    for (int i = 0; i < 5; ++i) Frame();
  }

  void Frame() { renderer->DrawFrame(kWindow); }

  World world;
  std::unique_ptr<Renderer> renderer;
  Camera* camera = nullptr;
  std::vector<MeshRenderer*> parts;
  std::vector<std::shared_ptr<Material>> materials;

 private:
  static std::shared_ptr<Mesh> MakeMesh() {
    return std::make_shared<Mesh>("Part", shapes::Floor({0.5f, 0.5f}, 7));  // 98 triangles
  }

  void AddParts() {
    for (int i = 0; i < 200; ++i) materials.push_back(Material::Opaque({i / 200.0f, 0.5f, 0.5f}));
    std::vector<std::shared_ptr<Mesh>> shared;
    for (int i = 0; i < 10; ++i) shared.push_back(MakeMesh());
    SceneObject* root = world.CreateInactive("Assembly");
    for (int i = 0; i < kParts; ++i) {
      SceneObject* object = world.Create("Part", root);
      // The parts fill a cube of 37 places a side, from -18 to 18. Part 1406 is at (0, 1, 1)
      // before the shift, as 1406 = 1369 + 37.
      object->SetLocalPosition(Vec3(i % 37, i / 37 % 37, i / 1369) - 18.0f);
      auto* part = object->Add<MeshRenderer>();
      // Every third part takes a shared mesh: part 33 gets number 11 % 10 = 1.
      part->Show(i % 3 == 0 ? shared[i / 3 % 10] : MakeMesh(), materials[i % 200]);
      parts.push_back(part);
    }
    root->SetActive(true);
  }
};

}  // namespace

FIGURES(Render, {"render.submit", "ms", 1}, {"render.change", "ms", 1.5}, {"render.stereo", "ms", 3},
        {"render.frame", "ms", 4}, {"render.allocations", "", 0}) {
  Assembly assembly;
  bench::Report("render.submit", bench::BestOf(50, [&] { assembly.Frame(); }));

  int next = 0;
  bench::Report("render.change", bench::BestOf(50, [&] {
                  for (int i = 0; i < kParts / 100; ++i) {
                    // 7919 has no factor in common with 50,000, so the walk meets every part
                    // before it repeats one. The changes are thus spread over the whole scene, and
                    // fifty runs of 500 touch no part twice.
                    next = (next + 7919) % kParts;
                    MeshRenderer* part = assembly.parts[next];
                    if (i % 3 == 0) part->Owner().SetLocalPosition(part->Owner().LocalPosition() + Vec3(0.01f, 0, 0));
                    if (i % 3 == 1) part->SetSharedMaterial(assembly.materials[(next + i) % 200]);
                    if (i % 3 == 2) part->SetEnabled(!part->IsEnabled());
                  }
                  assembly.Frame();
                }));

  // The whole frame: behaviour, interface, culling, drawing. A canvas of 500 rows is in view.
  UiDrawList canvas;
  std::vector<UiVertex> corners(500 * 4);
  std::vector<uint32_t> indices;
  for (uint32_t i = 0; i < 500; ++i)
    for (uint32_t corner : {0, 1, 2, 2, 1, 3}) indices.push_back(i * 4 + corner);
  const UiStyle style;
  canvas.SetShapes(corners, indices, {&style, 1});
  std::vector<UiCommand> commands(500);
  // Each row has six indices, so row 3 starts at index 18.
  for (uint32_t i = 0; i < 500; ++i) commands[i].firstIndex = i * 6, commands[i].indexCount = 6;
  canvas.SetCommands(commands);
  const auto wholeFrame = [&] {
    // The camera turns a little every frame, so the view is never the same as in the last one.
    assembly.camera->Owner().RotateAround(Vec3(0), kUp, 0.1f);
    assembly.parts[7]->Owner().RotateAround(Vec3(0), kUp, 1);
    assembly.world.RunFrame(1.0 / 90);
    assembly.Frame();
  };
  bench::Report("render.frame", bench::BestOf(50, wholeFrame));
  // Read after the timed frames, so that buffers which grow in the first of them are not counted.
  const int64_t before = allocations;
  for (int i = 0; i < 10; ++i) wholeFrame();
  bench::Report("render.allocations", static_cast<double>(allocations - before) / 10);

  assembly.renderer->SetQuality({.shadowDistance = 100, .minimumScreenSize = 0, .occlusion = 1});
  const EyeView eyes[] = {{.pose = {{-0.03f, 0, -120}}}, {.pose = {{0.03f, 0, -120}}}};
  const PictureTarget targets[] = {{.size = {2000, 2000}}, {.size = {2000, 2000}}};
  // Shadows and occlusion have just been turned on, so a few frames pass before the timing.
  for (int i = 0; i < 5; ++i) assembly.renderer->DrawFrame(eyes, targets);
  bench::Report("render.stereo", bench::BestOf(50, [&] { assembly.renderer->DrawFrame(eyes, targets); }));
}
