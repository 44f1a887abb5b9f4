// The whole application with the plant of 20,000 parts, drawn for two eyes.
#include <unistd.h>

#include <fstream>

#include "engine/core/Tasks.h"
#include "engine/render/MeshShapes.h"
#include "MeasuredProgram.h"
#include "ModelWriter.h"
#include "shell/Managers.h"
#include "viewer/VRStart.h"
#include "web/cache/FileCacheManager.h"

namespace {

using namespace brindlow;
using engine::Vec3;

class PlantViewer : public bench::MeasuredProgram {
 public:
  PlantViewer() : MeasuredProgram(Eyes::Two) {
    SignIn();
    Play("click \"Work on your own\"\nwait for Viewer 30\nwait until idle\nwait 2");
    Cache()->DownloadModels(false);
    const CADFiles files = Cache()->RequestModels().value_or(CADFiles());
    for (const auto& file : files)
      if (file->Name == "Process plant") plant_ = file;
    if (!plant_) throw std::runtime_error("the platform has no plant");
  }

  // The cache then gives this model for the plant.
  void Substitute(const samples::ModelDescription& model) {
    samples::SaveFile(*Cache()->RequestCADModel(plant_->Id, plant_->ModifiedDate, nullptr), samples::WriteModel(model));
  }

  // From the choice until the person stands in the middle of the model.
  void Open() {
    engine::OnMainThread([plant = plant_] { VRStart::Instance->LoadModel(plant, nullptr); });
    Driver().RunFrames(1);
    Driver().WaitFor(
        "the model", [] { return !VRStart::Instance->IsLoading(); }, 300);
    Play("include place-model");
    const Vec3 middle = engine::World::Get().FindObject("ModelHolder")->Position();
    Driver().StandAt({middle.x, 0, middle.z});
    Play("wait 1\nwait until idle");
  }

  void Leave() {
    engine::OnMainThread([] { VRStart::Instance->ShowModelSelection(); });
    Play("wait 1\nwait until idle");
  }

  void SummonMenu() { Play("press trigger left\nwait 1\npress trigger left\nwait for NavigationRow\nwait 1"); }

  // The mean, with the menu open and both rays sweeping over the model.
  double SteadyFrame() {
    SummonMenu();
    const auto sweep = [this] {
      const Vec3 eye = engine::Camera::Main()->Owner().Position();
      for (int i = 0; i < 20; ++i) {
        const float angle = static_cast<float>(i) * 0.5f;
        Driver().PointAt(eye + Vec3(4 * std::sin(angle), std::cos(3 * angle), 5), engine::Hand::Right);
        Driver().PointAt(eye + Vec3(-4 * std::cos(angle), std::sin(2 * angle), 5), engine::Hand::Left);
      }
    };
    sweep();  // the parts under the rays get their search trees
    LongestFrame(sweep);
    return Driver().Meter().Mean();
  }

 private:
  std::shared_ptr<FileCacheManager> Cache() const { return Managers::Get<FileCacheManager>(); }
  std::shared_ptr<CADFile> plant_;
};

// 200,000 small boxes of one mesh: 400 racks of 500, on a floor of 100 by 100 m.
samples::ModelDescription Warehouse() {
  const engine::MeshData box = engine::shapes::Box(Vec3(0.25f));
  samples::MeshDescription mesh{"Box"};
  for (const engine::Vertex& vertex : box.vertices) mesh.positions.push_back(vertex.position);
  mesh.indices.assign(box.indices.begin(), box.indices.end());
  samples::ModelDescription model{"Warehouse"};
  model.parts = {{"Warehouse"}, {"Rack"}, {"Box", {mesh}}};
  const auto place = [&](int parent, const std::string& part, int number, Vec3 position) {
    model.parts[parent].children.push_back(fmt::format("{} {}", part, number));
    model.instances.push_back({model.parts[parent].children.back(), part, position});
  };
  for (int i = 0; i < 400; ++i) place(0, "Rack", i, Vec3(i % 20, 0, i / 20) * 5.0f);
  for (int i = 0; i < 500; ++i) place(1, "Box", i, Vec3(i % 10, i / 50, i / 10 % 5) * 0.3f);
  return model;
}

double ResidentBytes() {
  double size = 0, pages = 0;
  std::ifstream("/proc/self/statm") >> size >> pages;
  return pages * static_cast<double>(sysconf(_SC_PAGESIZE));
}

}  // namespace

FIGURES(Viewer, {"viewer.open", "ms", 14}, {"viewer.frame", "ms", 2}, {"viewer.turn", "ms", 5}) {
  PlantViewer viewer;
  bench::Report("viewer.open", viewer.LongestFrame([&] { viewer.Open(); }));
  bench::Report("viewer.frame", viewer.SteadyFrame());
  double longest = 0;
  for (const char* gesture : {"Revolve", "Zoom"}) {
    viewer.Play(fmt::format("point at NavigationRow/Slot\nclick NavigationRow/Cells/{}\nwait 1", gesture));
    longest = std::max(longest, viewer.LongestFrame("push 0.3 -0.3\nwait 1\npush 0 0\nwait 0.5"));
  }
  bench::Report("viewer.turn", longest);
}

FIGURES(LargeModel, {"viewer.large", "ms", 8}) {
  PlantViewer viewer;
  viewer.Substitute(Warehouse());
  viewer.Open();
  bench::Report("viewer.large", viewer.SteadyFrame());
}

FIGURES(ViewerMemory, {"viewer.memory", "times", 1.1}) {
  PlantViewer viewer;
  double afterSecond = 0;
  for (int visit = 1; visit <= 20; ++visit) {
    viewer.Open();
    viewer.Leave();
    if (visit == 2) afterSecond = ResidentBytes();
  }
  bench::Report("viewer.memory", ResidentBytes() / afterSecond);
}
