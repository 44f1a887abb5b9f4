#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "layoutmodel/package/LayoutSaveInfo.h"
#include "shell/Property.h"

namespace brindlow {

enum class LayoutSourceType;

// What the pointer does in a layout; one at a time.
enum class InteractionMode {
  None,
  ComponentGrab,
  ComponentDelete,
  ComponentLock,
  SceneryPosition,
  Reorient,
  Ungroup,
  ManipulationBox,
  ToolEquipped,
  ComponentGrouping,
  CopyPaste,
  ChecklistPin,
  ChecklistPartNodeSelect,
  PoseChange,
  CMASelectPart,
  OrthogAnimSelectPart,
};

// The state of the open layout, for modules below layout editing. Layout editing writes it unless noted otherwise.
// Main thread.
class LayoutState {
 public:
  static LayoutState& Instance();
  void Reset();  // no layout is open

  std::optional<LayoutSaveInfo> LastLayoutSaveInfo;  // what a plain save overwrites
  // The platform's date of the copy that is open here: the user is asked before a newer one is overwritten.
  engine::DateTime StoredDate;
  LayoutSourceType Source{};  // set by BaseComponentManager::KeepStoredLayout
  bool IsAuthoring = false;   // no layout experience was chosen
  bool CanSplitComponents = false;
  float MoveIncrement = 0;  // metres; 0: no increments
  // While a guide runs: the parent of its root object, below which full paths begin. Set by the guide.
  engine::Ref<engine::SceneObject> GuidePathRoot;

  // Whether the user is offered to save it: whoever works alone or presents, signed in or not, as a save connects and
  // signs in itself.
  bool CanBeSaved() const;

  engine::Event<> Loaded;
  engine::Event<> Unloading;
  engine::Event<> Saving;               // raised by SaveExperienceManager, before it collects the layout
  engine::Event<> Saved;                // and after the platform has stored it
  engine::Event<int> ComponentPlaced;   // its instance id, after its model has been placed
  engine::Event<int> ComponentRemoved;  // raised by the registry while the object still exists
  engine::Event<int, bool> LockChanged;
  engine::Event<int, int> GroupChanged;  // instance id and group index or -1; raised by GroupingManager
  engine::Event<InteractionMode> InteractionChanged;

  InteractionMode Interaction() const { return interaction_; }
  void SetInteraction(InteractionMode mode);

  OBSERVED_PROPERTY(bool, IsLoaded)
  OBSERVED_PROPERTY(bool, IsLoading)  // from the request for a model until all are placed or have failed

 private:
  InteractionMode interaction_ = InteractionMode::None;
};

}  // namespace brindlow
