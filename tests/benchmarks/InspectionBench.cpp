// Hiding, outlining and browsing very large models in the whole application.
#include "engine/render/MeshShapes.h"
#include "inspection/hiding/HideShowManager.h"
#include "inspection/structure/ProductStructureOverlay.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "model/outline/OutlinePasses.h"
#include "PlantViewer.h"

namespace {

using namespace brindlow;
using bench::PlantViewer;

// Looked up anew on each call, through the panel's current assembly, so it may be called only once
// a viewer has opened its model.
CADNode& TopNode() {
  return *ProductStructurePanel::Instance->Tree().CurrentAssembly()->TopNode();
}

// Does it inside a frame, and waits until it has reached every part.
void Apply(PlantViewer& viewer, std::function<void()> change) {
  engine::OnMainThread(std::move(change));
  // The change needs frames to start its switching. Without them the test below could find nothing
  // switching yet and end the wait at once.
  viewer.Driver().RunFrames(2);
  // Covers hiding and outlining alike, so both kinds of change can go through Apply.
  const auto isDone = [] { return !HideShowManager::Instance->IsSwitching() && !OutlinePasses::IsAnySwitching(); };
  viewer.Driver().WaitFor("all parts", isDone, 60);
  viewer.Play("wait until idle\nwait 0.5");
}

// As many parts as the plant, which has no node of that many children: four racks of 5,000 boxes.
samples::ModelDescription Racks() {
  const engine::MeshData box = engine::shapes::Box(engine::Vec3(0.1f));
  samples::MeshDescription mesh{"Box"};
  for (const engine::Vertex& vertex : box.vertices) mesh.positions.push_back(vertex.position);
  mesh.indices.assign(box.indices.begin(), box.indices.end());
  samples::ModelDescription model{"Store"};
  // The loops below use these by index: 0 is the store, 1 the rack, 2 the box. The boxes are
  // described once, within the one rack part, and the four rack instances turn 5,000 of them into
  // 20,000.
  model.parts = {{"Store"}, {"Rack"}, {"Box", {mesh}}};
  for (int i = 0; i < 4; ++i) {
    model.parts[0].children.push_back(fmt::format("Rack {}", i));
    // The instance takes the name just added to the children, which ties the two together. The
    // racks stand two by two, 20 apart; number 3 is at (20, 0, 20).
    model.instances.push_back({model.parts[0].children.back(), "Rack", engine::Vec3(i % 2, 0, i / 2) * 20.0f});
  }
  // 25 wide, 20 deep and 10 high, at a spacing of 0.2. Box 1234 has the cell (9, 2, 9), as 1234 /
  // 25 % 20 = 9, and so stands at (1.8, 0.4, 1.8).
  for (int i = 0; i < 5000; ++i) {
    model.parts[1].children.push_back(fmt::format("Box {}", i));
    model.instances.push_back(
        {model.parts[1].children.back(), "Box", engine::Vec3(i % 25, i / 500, i / 25 % 20) * 0.2f});
  }
  return model;
}

}  // namespace

FIGURES(WholePlant, {"hide.all", "ms", 11}, {"outline.all", "ms", 11}) {
  PlantViewer viewer;
  viewer.Open();
  const auto hideHalf = [] {
    const std::vector<CADNode*>& units = TopNode().Children();
    // Every second child of the top node, so hidden and shown units alternate.
    for (size_t i = 0; i < units.size(); i += 2) HideShowManager::Instance->Hide(*units[i]->Transform(), true);
  };
  // The three changes build on each other: the mode is switched while half is hidden, and ShowAll
  // then has something to bring back.
  bench::Report("hide.all", viewer.LongestFrame([&] {
    Apply(viewer, hideHalf);
    Apply(viewer, [] { HideShowManager::Instance->SetHideMode(true); });
    Apply(viewer, [] { HideShowManager::Instance->ShowAll(); });
  }));
  bench::Report("outline.all", viewer.LongestFrame([&] {
    for (const bool isOn : {true, false}) Apply(viewer, [isOn] { TopNode().SetOutlineEffectActive(isOn); });
  }));
}

FIGURES(Structure, {"structure.browse", "ms", 11}) {
  PlantViewer viewer;
  // Must come before Open, which loads the model.
  viewer.Substitute(Racks());
  viewer.Open();
  viewer.SummonMenu();
  // The expected names prove that each action took effect. No rack's name contains "box", so Rack
  // 3 goes once the search has filtered the list, and Rack 0 returns once it is cleared.
  bench::Report("structure.browse", viewer.LongestFrame(R"(
      include open-panel "Product structure"
      press trigger left
      click "Nodes > Rack 0/Expand"
      point at "Nodes > Box 3"
      scroll -30
      wait 1
      drag "Nodes/Bar/Track/Handle" to "ProductStructure > SeeThrough"
      expect "Nodes > Rack 3"
      fill "ProductStructure > Search" "box"
      key Enter
      wait until gone "Nodes > Rack 3"
      click "ProductStructure > Clear"
      expect "Nodes > Rack 0")"));
}
