#pragma once

#include <string_view>

#include "guides/objects/ActivatorType.h"
#include "guides/objects/GuidesObject.h"

namespace engine {
class LineRenderer;
}

namespace brindlow {

// The place where a hand tool must be used on one step. Linked to a ghost, using it moves the ghost's part there.
// Made by the Toolbox.
class ToolActivator : public GuidesObject {
  RECORD(ToolActivator);

 public:
  static constexpr std::string_view kTag = "ToolActivator";  // on its colliders

  void InitialiseFromData(ActivatorType type, int instanceIndex);
  void InitialiseAsNew(ActivatorType type);  // on the current step, in front of the user

  engine::Guid Id();
  ActivatorType Type() const { return activatorType_; }
  const std::shared_ptr<engine::Sprite>& ToolSprite() const { return thumbnail_; }
  void SetName(const std::string&) override {}  // it has its type's name

  bool CanBeActivatedBy(GuidesTool tool) const;
  bool IsItsTurn() const;  // false while the linked part has other ghosts to reach first
  void Activate(bool activateAutoMove);
  bool HasBeenActivated() const { return hasBeenActivated_; }  // on this visit of its step

  void LinkAutomover(GuidesGhost& ghost);
  GuidesGhost* LinkedGhost() const { return linkedGhost_; }
  void SetLineRendererActiveState(bool active);  // the line to the linked part, which only authors see

  void SetActiveState(bool active) override;
  void UpdateRequirement(engine::Guid stepId);  // shown and asked for while its part has the ghost to go to
  void SetToolObjectVisibility(bool visible);   // drawn for authors and at level 1; usable at every level
  void LoadAStep(engine::Guid stepId) override;
  void UnloadAStep(engine::Guid stepId) override;
  void SaveData(engine::Guid stepId) override { SavePose(stepId); }
  void Delete() override;

  // No caller yet.
  bool HasLinkedGhost() const { return LinkedGhost(); }

 private:
  static constexpr std::string_view kDirectionMaterial = "ShapeMat-Orange";  // of arrows, which keep their colour

  void Initialise(ActivatorType type);
  engine::Routine MonitorLineRenderer();

  engine::Ref<engine::SceneObject> toolObject_, toolTransform_;
  engine::Ref<engine::LineRenderer> autoMoverLine_;

  ActivatorType activatorType_{};
  bool hasBeenActivated_ = false;
  engine::Ref<GuidesGhost> linkedGhost_;
  engine::RoutineHandle lineMonitor_;
};

}  // namespace brindlow
