// A layout of 2,000 components of 50 models in the production hall, in the whole application.
#include "../support/SampleLayout.h"
#include "engine/core/Tasks.h"
#include "engine/math/Math.h"
#include "layout/editing/arrange/CopyPasteManager.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/tools/DrawMeshLineManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/package/PoseText.h"
#include "layoutmodel/package/SaveLayout.h"
#include "MeasuredProgram.h"
#include "web/ModelRecords.h"

namespace {

using namespace brindlow;
using engine::Vec3;

constexpr int kComponents = 2000, kModels = 50, kPerRow = 50;
constexpr float kSpacing = 4;

// Copies of the sample components under ids of their own, which the cache holds already.
CADFiles CacheModels() {
  constexpr const char* kSamples[] = {
      "workbench", "desk",         "switch-cabinet", "conveyor",      "pallet-rack",
      "Pump_Assy", "safety-fence", "tool-trolley",   "loaded-pallet", "machining-centre"};
  CADFiles models;
  for (int i = 0; i < kModels; ++i) {
    const auto model = models.emplace_back(std::make_shared<CADFile>());
    model->Id = engine::Guid::New();
    model->Name = fmt::format("Model {}", i);
    model->RendererRecommendations = {{std::string(LibraryManager::PROPERTY_LIB), "Copies"}};
    std::filesystem::copy_file(fmt::format("{}/{}.bin", SAMPLES_FOLDER, kSamples[i % std::size(kSamples)]),
                               *Managers::Get<FileCacheManager>()->FileInCache(model->Id.ToText()));
    ModelRecords::Instance().Capture(model);
  }
  return models;
}

Layout Grid(const CADFiles& models) {
  Layout layout;
  for (int i = 0; i < kComponents; ++i) {
    const auto record = layout.Components.emplace_back(std::make_shared<LayoutComponent>());
    record->InstanceID = i + 1;
    record->Type = LayoutComponent::ComponentType::Movable;
    record->Name = models[i % kModels]->Name;
    record->GUID = models[i % kModels]->Id;
    const Vec3 place(i % kPerRow - kPerRow / 2 + 0.5f, 0, i / kPerRow - kComponents / kPerRow / 2 + 0.5f);
    record->Position = PoseText::FromPosition(place * kSpacing + Vec3(0, 1.3f, 0));
    record->Orientation = PoseText::FromRotation(engine::FromAngles({0, i * 37.0f, 0}));
  }
  return layout;
}

void SweepRay(engine::Driver& driver) {
  for (int i = 0; i < 40; ++i)
    driver.PointAt(Vec3(4 * std::sin(i * 0.5f), 1 + std::cos(i * 1.5f), 5), engine::Hand::Right);
}

}  // namespace

FIGURES(Layout, {"layout.open", "ms", 14}, {"layout.frame", "ms", 2}, {"layout.save", "ms", 11}) {
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.SignIn();
  sample_layout::Replace(SaveLayout::SaveToZipBytes(Grid(CacheModels()), false, std::nullopt, nullptr));
  sample_layout::Find(program);

  const engine::Stopwatch opening;
  const double openedAt = engine::Clock::Now();
  bench::Report("layout.open", program.LongestFrame([&] {
    sample_layout::Choose(program);
    sample_layout::WaitUntilOpen(program);
  }));
  fmt::print(stderr, "the layout opened in {:.1f} s: {:.0f} frames\n", opening.Milliseconds() / 1000,
             (engine::Clock::Now() - openedAt) * 90);
  const std::vector<ComponentInstance*> components = BaseComponentManager::Instance->GetComponentInstances();
  if (components.size() != kComponents) throw std::runtime_error("components are missing");

  program.Play("wait 2\nwait until idle");
  SweepRay(program.Driver());  // the parts under the ray get their search trees
  program.LongestFrame([&] { SweepRay(program.Driver()); });
  bench::Report("layout.frame", program.Driver().Meter().Mean());

  for (ComponentInstance* component : components)  // so that every pose is written anew
    component->Owner().SetLocalPosition(component->Owner().LocalPosition() + Vec3(0.01f, 0, 0));
  program.Play("wait 1\nwait until idle");
  bench::Report("layout.save", program.LongestFrame("include layout-cell Manage Save\nwait for \"Saved as *\" 60"));
}

FIGURES(Grab, {"grab.frame", "ms", 5}, {"grab.paste", "ms", 14}) {
  constexpr int kGrouped = 100;
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.SignIn();
  sample_layout::Replace(SaveLayout::SaveToZipBytes(Grid(CacheModels()), false, std::nullopt, nullptr));
  sample_layout::Find(program);
  sample_layout::Choose(program);
  sample_layout::WaitUntilOpen(program);

  // The group is the components nearest to the user.
  std::vector<ComponentInstance*> components = BaseComponentManager::Instance->GetComponentInstances();
  std::ranges::sort(components, {}, [](ComponentInstance* one) { return glm::length(one->Owner().Position()); });
  components.resize(kGrouped);
  for (const ComponentInstance* member : components)
    GroupingManager::Instance->GroupingComponent(member->InstanceId(), 0);
  ComponentInstance& taken = *components.front();
  taken.Owner().SetName("Taken");
  const Vec3 start = taken.Owner().Position();
  program.Play("click \"AddComponentPanel > Minimise\"\ninclude layout-cell Manipulate Grab\npress trigger left");
  program.Play("look at Taken\npoint at Taken\nwait 2\nwait until idle");

  bench::Report("grab.frame", program.LongestFrame("glide 0.5\nhold trigger\nmove hand by 0.5 0.7 0.3\n"
                                                   "move hand by 0.5 -0.5 0\nrelease trigger\nwait 0.5\nglide 0"));
  if (glm::distance(taken.Owner().Position(), start) < 0.9f) throw std::runtime_error("the group has not moved");

  LayoutBehaviour::Instance->CopyPasteMode(true);
  CopyPasteManager::Instance->Copy(taken);
  program.Play("wait 1\nwait until idle");
  const engine::Stopwatch pasting;
  bench::Report("grab.paste", program.LongestFrame([&] {
    program.Play("press grip");
    program.Driver().WaitFor(
        "the paste", [] { return !CopyPasteManager::Instance->IsPasting(); }, 300);
  }));
  fmt::print(stderr, "pasted in {:.1f} s\n", pasting.Milliseconds() / 1000);
  if (GroupingManager::Instance->GetGroupedCollectionCount(1) != kGrouped)
    throw std::runtime_error("copies are missing");
}

FIGURES(Draw, {"draw.frame", "ms", 5}) {
  constexpr size_t kPoints = 5000;
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.SignIn();
  sample_layout::Replace(SaveLayout::SaveToZipBytes(Grid(CacheModels()), false, std::nullopt, nullptr));
  sample_layout::Find(program);
  sample_layout::Choose(program);
  sample_layout::WaitUntilOpen(program);
  program.Play(
      "click \"AddComponentPanel > Minimise\"\ninclude layout-cell Manipulate DrawingMode\npress trigger left\n"
      "click \"ToolPanel > Pen\"\nclick \"ToolPanel > Circle\"\nclick \"ToolPanel > Minimise\"\n"
      "point at 0 1.5 10\nwait 2\nwait until idle");

  const auto storedPoints = [] {
    const auto lines = DrawMeshLineManager::Instance->SaveToolLinesToLayout();
    return lines ? lines->Lines.size() * LineSegment::kMostPoints : 0;
  };
  bench::Report("draw.frame", program.LongestFrame([&] {
    program.Play("glide 0.5\nhold trigger");
    for (int stroke = 0; storedPoints() < kPoints; ++stroke) {
      if (stroke == kPoints) throw std::runtime_error("the line does not grow");
      program.Driver().MoveHandBy(Vec3(stroke % 2 == 0 ? 1 : -1, 0.005f, 0));
    }
    program.Play("release trigger\nwait until idle\nwait 0.5\nglide 0");
  }));
}
