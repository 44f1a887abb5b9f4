// The main thread's share of saving a layout of 2,000 components that have all been moved.
#include "Bench.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "layoutmodel/components/ComponentManager.h"
#include "layoutmodel/package/SaveLayout.h"

using namespace brindlow;

namespace {

// Each component gets its recorded state first and is moved afterwards, so its pose departs from
// the record. Names and file ids repeat every 50 components: id 53 becomes "Conveyor of the kind
// 3" with 4 as the last byte of its id, just as component 3 does.
void Fill(BaseComponentManager& registry) {
  registry.KeepStoredLayout({.ProductionLayout = Layout()});
  for (int id = 1; id <= 2000; ++id) {
    const auto file = std::make_shared<CADFile>();
    file->Name = fmt::format("Conveyor of the kind {}", id % 50);
    file->Id.bytes.back() = static_cast<uint8_t>(1 + id % 50);
    const auto record = std::make_shared<LayoutComponent>();
    record->Name = file->Name;
    record->GUID = file->Id;
    record->Type = LayoutComponent::ComponentType::Movable;
    registry.AddInitialComponentState(id, *record);
    engine::SceneObject* container = engine::World::Get().Create("Container");
    registry.Add(*container, file, record, id, false);
    // The pose grows with the id, so that no two components share one: number 100 stands at (37,
    // 1.1, -19).
    container->SetLocalPose(engine::Vec3(0.37f, 0.011f, -0.19f) * static_cast<float>(id),
                            engine::FromAngles({3, static_cast<float>(id), 7}));
  }
}

}  // namespace

FIGURES(LayoutModel, {"layout.collect", "ms", 11}, {"layout.write", "ms"}) {
  engine::World world;
  auto* registry = world.Create("Layout")->Add<ComponentManager>();
  Fill(*registry);

  // As a save does it: slices, then the rest in a frame of its own.
  engine::Stopwatch watch;
  // What runs within StartRoutine itself counts as the first candidate for the longest stretch;
  // the later slices run in the frames below.
  const engine::RoutineHandle preparing = engine::StartRoutine(registry->PreparePoseTexts(engine::TimeSlice(4)));
  double longest = watch.Milliseconds();
  while (preparing) longest = std::max(longest, bench::BestOf(1, [&] { world.RunFrame(1.0 / 90); }));
  watch.Restart();
  const LayoutPackage package = registry->GetUpdatedLayout();
  // The larger of the two and not their sum, because slices and collecting fall into different
  // frames.
  bench::Report("layout.collect", std::max(longest, watch.Milliseconds()));

  const auto write = [&] { bench::Use(SaveLayout::SaveToZipBytes(*package.ProductionLayout, false, {}, nullptr)); };
  bench::Report("layout.write", bench::BestOf(3, write));  // on a worker
}
