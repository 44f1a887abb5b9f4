// The whole application with the plant of 20,000 parts, drawn for two eyes.
#include <unistd.h>

#include <fstream>

#include "engine/render/MeshShapes.h"
#include "PlantViewer.h"

namespace {

using namespace brindlow;
using bench::PlantViewer;
using engine::Vec3;

// 200,000 small boxes of one mesh: 400 racks of 500, on a floor of 100 by 100 m.
samples::ModelDescription Warehouse() {
  // The box is described once, and the 200,000 visible ones come from instances of it, nested in
  // instances of the rack.
  const engine::MeshData box = engine::shapes::Box(Vec3(0.25f));
  samples::MeshDescription mesh{"Box"};
  for (const engine::Vertex& vertex : box.vertices) mesh.positions.push_back(vertex.position);
  mesh.indices.assign(box.indices.begin(), box.indices.end());
  samples::ModelDescription model{"Warehouse"};
  // The order matters: place() names its parent by index, 0 for the warehouse and 1 for the rack.
  model.parts = {{"Warehouse"}, {"Rack"}, {"Box", {mesh}}};
  // The same name, such as "Rack 7", goes into the parent's children and onto the instance, which
  // ties the two together.
  const auto place = [&](int parent, const std::string& part, int number, Vec3 position) {
    model.parts[parent].children.push_back(fmt::format("{} {}", part, number));
    model.instances.push_back({model.parts[parent].children.back(), part, position});
  };
  // Twenty racks to a row, 5 apart: rack 47 stands at (35, 0, 10).
  for (int i = 0; i < 400; ++i) place(0, "Rack", i, Vec3(i % 20, 0, i / 20) * 5.0f);
  // Ten boxes wide, five deep and ten high: box 137 lies at (2.1, 0.6, 0.9).
  for (int i = 0; i < 500; ++i) place(1, "Box", i, Vec3(i % 10, i / 50, i / 10 % 5) * 0.3f);
  return model;
}

// The second number in statm is the resident size in pages, so the first is read only to get past
// it.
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
    // The stick is let go within the measurement, so the frames just after the gesture count too.
    longest = std::max(longest, viewer.LongestFrame("push 0.3 -0.3\nwait 1\npush 0 0\nwait 0.5"));
  }
  bench::Report("viewer.turn", longest);
}

FIGURES(LargeModel, {"viewer.large", "ms", 8}) {
  PlantViewer viewer;
  // The warehouse has to take the plant's place before the model is opened.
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
    // Memory that the first two visits take and keep is part of the base, so the ratio shows
    // growth over the other eighteen.
    if (visit == 2) afterSecond = ResidentBytes();
  }
  bench::Report("viewer.memory", ResidentBytes() / afterSecond);
}
