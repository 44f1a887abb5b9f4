#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/groups/ShownGroup.h"
#include "manipulation/LevelClick.h"

namespace brindlow {

// Highlights the component under the pointer and hands it over when the trigger is pressed. In a scenery the
// thumbstick climbs from a part to the assemblies around it, and back. It goes on walking until the first such click.
class HoverSelection : public engine::Object {
 public:
  struct Setup {
    std::shared_ptr<engine::Material> hierarchyMaterial, lockedMaterial, moveMaterial;
    std::function<bool(const ComponentInstance&)> isBoxed;
    std::function<void(ComponentInstance&)> pick;
  };

  explicit HoverSelection(Setup setup) : setup_(std::move(setup)) {}

  void Update();  // each frame in which the user may pick
  void Clear();   // removes the highlight and releases the buttons

 private:
  struct Level {
    engine::Ref<ComponentInstance> below;               // the candidate one level down
    std::vector<engine::Ref<ComponentInstance>> parts;  // whose boxes it has shown
  };

  void Focus(engine::SceneObject* hovered);
  void FindCandidate(engine::SceneObject& hovered);
  void Highlight();
  void SetTakesTrigger(bool takes);
  void SetTakesThumbstick(bool takes);
  void SetStopsWalking(bool stops);
  void SelectHierarchy(float upwards);
  void LevelUp();
  void LevelDown();
  std::vector<engine::Ref<ComponentInstance>> ShowPartsBelow(engine::SceneObject& node);

  Setup setup_;
  engine::Ref<engine::SceneObject> focusedObject_;
  engine::Ref<ComponentInstance> candidate_;
  engine::Ref<engine::SceneObject> root_;  // of the scenery or split component that the candidate is a part of
  std::vector<Level> levels_;
  ShownGroup shownGroup_;
  bool showsTooltip_ = false;
  bool takesTrigger_ = false;
  bool takesThumbstick_ = false;
  bool stopsWalking_ = false;
  LevelClick click_;
};

}  // namespace brindlow
