#pragma once

#include <vector>

#include "guides/model/records/GhostData.h"

namespace brindlow {
class AnimatedModel;
class GuideShape;
class GuideSteps;
class GuidesMediaItem;
class GuidesObject;
class ToolActivator;
}  // namespace brindlow

namespace brindlow::Data {

// The state of one object on one step: world position, world Euler angles in degrees, local scale, flags and ghosts.
class StepData {
 public:
  StepData(engine::Guid stepId, bool visible) : stepId_(stepId), visible_(visible) {}  // all else zero
  explicit StepData(const GuideXML::Position& read);
  StepData(const GuideXML::NodePosition& read, const GuideSteps& steps);  // throws DataError for a bad step reference
  explicit StepData(const GuideXML::AnimatedModel::AMPosition& read);
  explicit StepData(const GuideXML::ToolPosition& read);
  StepData(const GuideXML::MediaPosition& read, bool isAlwaysVisible);

  engine::Guid StepId() const { return stepId_; }
  engine::Vec3 Position() const { return position_; }
  engine::Vec3 Rotation() const { return rotation_; }
  engine::Vec3 Scale() const { return scale_; }
  bool Assembled() const { return assembled_; }
  bool Visible() const { return visible_; }
  bool Locked() const { return locked_; }
  bool SelectionRequirement() const { return selectionRequirement_; }
  bool HideScenery() const { return hideScenery_; }
  bool LinkAutomovers() const { return linkAutomovers_; }
  const std::vector<GhostData>& Ghosts() const { return ghosts_; }

  void UpdatePosition(engine::Vec3 position, engine::Vec3 rotation) { position_ = position, rotation_ = rotation; }
  void UpdateVisibility(bool visible) { visible_ = visible; }
  void SetVisibilityState(bool visible) { visible_ = visible; }
  void SetLock(bool locked) { locked_ = locked; }
  void SetSelectionRequirement(bool required) { selectionRequirement_ = required; }
  void SetHideScenery(bool hide) { hideScenery_ = hide; }
  void SetLinkAutomoversState(bool link) { linkAutomovers_ = link; }
  void SetAssembledState(bool assembled) { assembled_ = assembled; }
  void ClearGhosts() { ghosts_.clear(); }
  void MoveOrigin(const engine::Pose& origin);  // the poses, ghosts' too, become those of this point of the object
  void AddGhostData(GhostData ghost) { ghosts_.push_back(std::move(ghost)); }

  // Taking over what is in the scene --------------------------------------------------------------------
  struct State {
    engine::Vec3 Position{0}, Rotation{0};
    bool Visible = false;
    engine::Vec3 Scale{0};
    bool Locked = false;
    std::vector<GuidesGhost*> Ghosts = {};
    bool HideScenery = false;
  };
  void SaveStepData(const State& state);
  void SaveStepData(GuidesObject& object, engine::Vec3 position, engine::Vec3 rotation);  // component, node or group
  void SaveStepData(AnimatedModel& model);
  void SaveStepData(GuideShape& shape);
  void SaveStepData(GuidesMediaItem& media);  // keeps the rotation
  void SaveStepData(ToolActivator& activator);

 private:
  void SavePoseAndVisibility(GuidesObject& object);

  engine::Guid stepId_;
  engine::Vec3 position_{0}, rotation_{0}, scale_{0};
  bool assembled_ = false, visible_ = false, locked_ = false;
  bool selectionRequirement_ = false, hideScenery_ = false, linkAutomovers_ = false;
  std::vector<GhostData> ghosts_;
};

}  // namespace brindlow::Data
