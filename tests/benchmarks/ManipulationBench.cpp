// Boxing, dragging and repainting the plant of 20,000 parts.
#include "manipulation/box/ManipulationManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "manipulation/sectioning/SectioningManager.h"
#include "model/tree/AssemblyManager.h"
#include "PlantViewer.h"

namespace {

using namespace brindlow;
using bench::PlantViewer;
using engine::Vec3;

// The extra frames let what the action sets off happen while LongestFrame still measures.
void InAFrame(PlantViewer& viewer, std::function<void()> action) {
  engine::OnMainThread(std::move(action));
  viewer.Driver().RunFrames(5);
}

// Comes back only when sectioning has reached the wanted state and is no longer busy, so a
// following call never toggles a box that is still on its way.
void SetBox(PlantViewer& viewer, bool isOpen) {
  InAFrame(viewer, [=] { ManipulationManager::Instance->ToggleManipulationVisibility(isOpen, false); });
  const auto* sectioning = ManipulationManager::Instance->Owner().Get<SectioningManager>();
  viewer.Driver().WaitFor(
      "the box", [=] { return sectioning->IsSectioningOn() == isOpen && !sectioning->IsBusy(); }, 60);
}

// The keys of one part for each of the commonest materials, until those have 5,000 parts: no single one has so many.
std::vector<std::string> PartsOfCommonestMaterials() {
  // Keyed by the address of the shared material: parts count together only if they use the same
  // object, not merely an equal one.
  std::map<const engine::Material*, std::vector<const engine::Renderable*>> users;
  for (const auto* renderer : AssemblyManager::Instance().Root()->GetAllBelow<engine::Renderable>())
    if (renderer->Owner().Layer() == engine::kCadModelLayer)
      users[renderer->SharedMaterial().get()].push_back(renderer);
  std::vector<std::string> keys;
  // Takes the material with the most users and removes it, until the sum is reached or none is
  // left. With 3,000, 1,500 and 800 users that gives three keys for 5,300 parts.
  for (size_t count = 0; count < 5000 && !users.empty();) {
    const auto most = std::ranges::max_element(users, {}, [](const auto& entry) { return entry.second.size(); });
    keys.push_back(SwapMaterialManager::GetRendererString(*most->second.front()));
    count += most->second.size();
    users.erase(most);
  }
  return keys;
}

}  // namespace

FIGURES(Box, {"box.open", "ms", 14}, {"box.drag", "ms", 5}) {
  PlantViewer viewer;
  viewer.Open();
  viewer.Play("include close-menu\nwait 1");
  bench::Report("box.open", viewer.LongestFrame([&] {
    SetBox(viewer, true);
    SetBox(viewer, false);
  }));

  // The measurement above left the box closed, and both drags need it open.
  SetBox(viewer, true);
  double longest = 0;
  for (const char* dragged : {"SectionBox", "ModelHolder"}) {
    // Compared as a string_view, since two plain character pointers would compare by address.
    const bool isCut = dragged == std::string_view("SectionBox");
    // Looked up anew in each pass, because the drag before has moved things. Where the pointer
    // aims beside this face decides what is grabbed: 0.35 to the side for the box, 2 for the
    // model.
    const Vec3 face = engine::World::Get().FindObject("CutFront")->Position();
    viewer.Driver().StandAt({face.x + 1, 0, face.z - 8});
    viewer.Play("wait 1\nwait until idle");
    viewer.Driver().PointAt(face + Vec3(isCut ? 0.35f : 2, 0, 0), engine::Hand::Right);
    // The expectation within the script makes a drag that grabbed nothing fail, where it would
    // otherwise give a pleasantly short frame.
    longest = std::max(longest, viewer.LongestFrame(fmt::format(
                                    "glide 1\nhold trigger\nremember {0}\nmove hand by 0 0 1\nexpect moved {0}\n"
                                    "release trigger\nwait 0.5\nglide 0",
                                    dragged)));
  }
  bench::Report("box.drag", longest);
}

FIGURES(Paint, {"paint.same", "ms", 11}) {
  PlantViewer viewer;
  viewer.Open();
  SwapMaterialManager& materials = *SwapMaterialManager::Instance;
  const std::vector<std::string> parts = PartsOfCommonestMaterials();
  size_t painted = 0, left = 0;
  bench::Report("paint.same", viewer.LongestFrame([&] {
    // All the swaps are in a single action, so their whole cost falls together instead of being
    // spread over frames.
    InAFrame(viewer, [&] {
      for (const std::string& part : parts) {
        materials.SelectComponent(part, MaterialSelectionMode::Default);
        materials.SwapMaterial(materials.InterpretMaterial("Red,1,0,0,1,0,0.5,"));
      }
    });
    InAFrame(viewer, [&] { painted = materials.GetChangedRenderers().size(); });
    InAFrame(viewer, [&] {
      // One step back for each swap made above; fewer would leave parts painted.
      for (size_t i = 0; i < parts.size(); ++i) materials.Undo();
    });
    InAFrame(viewer, [&] { left = materials.GetChangedRenderers().size(); });
  }));
  // Guards the figure: one key for each material must have repainted all its users, at least 5,000
  // in total, and undoing must have restored every one. The exception ends the benchmark's process
  // with a failure even though the figure is printed already.
  if (painted < 5000 || left > 0)
    throw std::runtime_error(fmt::format("{} parts were repainted, and {} of them kept that", painted, left));
}
