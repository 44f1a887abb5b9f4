#pragma once

#include <list>
#include <optional>
#include <vector>

#include "layout/editing/grab/GrabHighlight.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/groups/ShownGroup.h"
#include "manipulation/LevelClick.h"
#include "ui/ToolScope.h"

namespace brindlow {

class GrabBehaviour;
class SceneryAssembly;

// Finds and marks the component that one hand would grab. Over a scenery, or a component that may be split, that is a
// single part, and a click of the thumbstick climbs to the assemblies around it or adds it to the multi-selection.
class GrabHover {
 public:
  explicit GrabHover(GrabBehaviour& hand) : hand_(hand) {}

  void Update();                       // each frame in which the hand is free to grab
  void Clear();                        // forgets the candidate and gives the thumbstick back; the multi-selection stays
  void Refresh() { isStale_ = true; }  // looks again, even if the pointer has not moved
  void HideMarks();
  void ShowMarks();

  ComponentInstance* Candidate() const { return candidate_; }
  // What the trigger takes: the candidate, or the component that it is a part of. None in a scenery.
  ComponentInstance* WholeCandidate() const;
  bool UsesThumbstick() const { return !levels_.empty(); }  // from the first click on the part on

  // While on, the candidate is the one from SetCandidate, and nothing is split into parts.
  void SetOverride(bool isOn) { grabOverride_ = isOn; }
  void SetMultiSelect(bool isOn);
  std::vector<ComponentInstance*> SelectedInstances() const;

  // No caller yet.
  void SetCandidate(ComponentInstance* candidate) { candidate_ = candidate; }

 private:
  struct Level {
    engine::Ref<ComponentInstance> below;               // the candidate one level down
    std::vector<engine::Ref<ComponentInstance>> parts;  // highlighted with it
  };

  void Focus(engine::SceneObject* focused);
  void FindCandidate(engine::SceneObject& focused);
  void Mark(std::list<GrabHighlight>& marks, ComponentInstance& component,
            const std::shared_ptr<engine::Material>& material) const;
  void ShowLockTooltip(const ComponentInstance& locked);
  void BindThumbstick(bool isBound);
  void ShowThumbstickState(bool canGoUp) const;
  void Select(std::optional<float> upwards);
  void SelectHierarchy(float upwards);
  bool LevelUp();
  void SelectMulti(float upwards);

  GrabBehaviour& hand_;
  engine::Ref<engine::SceneObject> focusedObject_;
  engine::Ref<ComponentInstance> candidate_;
  engine::Ref<engine::SceneObject> root_;  // of the scenery or split component that the candidate is a part of
  std::vector<Level> levels_;
  std::list<GrabHighlight> marks_, selection_;
  LevelClick click_;
  ToolScope thumbstick_;  // its overlay and hint
  bool isBound_ = false;
  ShownGroup shownGroup_;
  bool showsTooltip_ = false;
  bool canGrip_ = false;
  bool isStale_ = false;
  bool grabOverride_ = false;
  bool isMultiSelect_ = false;
};

}  // namespace brindlow
