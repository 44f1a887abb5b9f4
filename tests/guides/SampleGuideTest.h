/*
 * Opens a sample guide through the program's own user interface and lets tests step through it and
 * compare what is drawn. Start comes first, since Guide() and the others use instances that exist
 * only in the running program. Pictures are compared as lists of bounding boxes, which DrawnMeshes
 * collects and AreSame matches.
 */
#pragma once

#include "../support/WholeProgramTest.h"
#include "engine/render/MeshRenderer.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideModelsManager.h"

namespace brindlow {

// The sample guide "Opening the gear unit" in the running program.
class SampleGuideTest : public WholeProgramTest {
 protected:
  // The guide has to be loaded before it can be started, and its first step before a test can use
  // it, hence two waits. The instance may not exist yet during the first one.
  void Start(Mode mode, GuideDifficulty level = GuideDifficulty::Level1) {
    program.Play(R"(
      click "Work on your own"
      include find-guide "Opening the gear unit"
      click "Tiles/Opening the gear unit")");
    WaitUntil([] { return GuidesManager::Instance && GuidesManager::Instance->IsGuideLoaded(); });
    GuidesManager::Instance->StartGuide(mode, level);
    WaitUntil([] { return StepTracker::Instance->IsStepLoaded(); });
  }
  void WaitUntil(const std::function<bool()>& holds) { driver.WaitFor("the guide", holds, 120); }
  // Counts from 1, so step 1 is index 0; 0 or a number past the end makes at() throw.
  void GoTo(int step) {
    StepTracker::Instance->GoToStep(Guide().Steps().at(step - 1));
    program.Play("wait 0.1");
  }

  static GuideDataManager& Guide() { return GuidesManager::Instance->DataManager(); }
  // The first object with both this name and this type. The type check is what allows the
  // static_cast.
  template <class T = GuideAssemblyNode>
  static T& Named(const std::string& name) {
    for (GuidesObject* object : Guide().AllObjects())
      if (object->Name() == name && object->IsType<T>()) return static_cast<T&>(*object);
    throw std::out_of_range("The guide has no " + name);
  }
  struct Mesh {
    std::string name;
    engine::Bounds box;
  };
  // All meshes of models and ghosts that are drawn.
  static std::vector<Mesh> DrawnMeshes() {
    std::vector<Mesh> meshes;
    for (auto* renderer :
         GuideModelsManager::Instance->Owner().FindChild("Models")->GetAllBelow<engine::MeshRenderer>())
      if (renderer->IsEnabled()) meshes.push_back({renderer->Owner().Name(), renderer->WorldBounds()});
    return meshes;
  }
  // Names those of the one list that aren't in the other.
  static std::string Missing(const std::vector<Mesh>& these, const std::vector<Mesh>& those) {
    std::string names;
    for (const auto& [name, box] : these)
      if (std::ranges::none_of(those, [&box](const Mesh& other) {
            // The distances of both corners are added: 0.0006 each make 0.0012, which is no match.
            // Names don't count, so an equal box under another name matches.
            return glm::distance(box.min, other.box.min) + glm::distance(box.max, other.box.max) < 0.001f;
          }))
        names += fmt::format("{} at {:.2f} {:.2f} {:.2f}, ", name, box.min.x, box.min.y, box.min.z);
    return names;
  }
  static bool AreSame(const std::vector<Mesh>& these, const std::vector<Mesh>& those) {
    return these.size() == those.size() && Missing(these, those).empty();
  }
};

}  // namespace brindlow
