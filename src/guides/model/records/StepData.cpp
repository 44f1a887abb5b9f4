/*
 * Fills the state of an object on one step from either side: the constructors read the various
 * position entries of a guide document, and the SaveStepData overloads take over what stands in
 * the scene. Each source sets just the fields it has, and the others keep their value. A position
 * of exactly zero counts as no place saved yet, which MoveOrigin and the overload for ghost
 * parents both test.
 */
#include "guides/model/records/StepData.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/math/Math.h"
#include "guides/model/GuideSteps.h"
#include "guides/objects/AnimatedModel.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/GuideShape.h"
#include "guides/objects/GuidesMediaItem.h"
#include "guides/objects/ToolActivator.h"

namespace brindlow::Data {

using engine::Log;

namespace {

// An id wins over a reference. With neither, the record gets an empty step id, which is what
// SkipEmptySteps looks for.
engine::Guid StepOf(const GuideXML::NodePosition& read, const GuideSteps& steps) {
  if (!read.StepId.IsEmpty()) return read.StepId;
  if (!read.StepRef.empty()) return steps.StepIdFromStepRef(read.StepRef);
  Log::Error("Empty Guid found in guide - ignoring.");
  return {};
}

}  // namespace

StepData::StepData(const GuideXML::Position& read)
    : stepId_(read.StepId),
      position_(read.StartPos.Value),
      rotation_(read.StartRot.Value),
      scale_(read.Scale.Value),
      visible_(read.Visible.Read()),
      locked_(read.IsLocked.Read()),
      selectionRequirement_(read.SelectionRequirement.Read()),
      ghosts_(read.GhostPositions.begin(), read.GhostPositions.end()) {}

// IsHidden is the reverse of visible_. The scale isn't read from the entry, so it is set to 1 in
// place of the declared zero.
StepData::StepData(const GuideXML::NodePosition& read, const GuideSteps& steps)
    : stepId_(StepOf(read, steps)),
      position_(read.Position.Value),
      rotation_(read.Rotation.Value),
      scale_(1),
      assembled_(read.IsAssembled),
      visible_(!read.IsHidden.Read()),
      selectionRequirement_(read.SelectionRequirement.Read()),
      linkAutomovers_(read.LinkAutomovers),
      ghosts_(read.GhostPositions.begin(), read.GhostPositions.end()) {}

StepData::StepData(const GuideXML::AnimatedModel::AMPosition& read)
    : stepId_(read.StepId),
      position_(read.Pos.Value),
      rotation_(read.Rot.Value),
      scale_(1),
      visible_(read.IsActive.Read()),
      hideScenery_(read.HideScenery.Read()) {}

StepData::StepData(const GuideXML::ToolPosition& read)
    : stepId_(read.StepId), position_(read.Position.Value), rotation_(read.Rotation.Value), scale_(1), visible_(true) {}

// The rotation isn't read and stays zero. isAlwaysVisible overrides an entry that is stored as
// hidden.
StepData::StepData(const GuideXML::MediaPosition& read, bool isAlwaysVisible)
    : stepId_(read.StepId),
      position_(read.Position.Value),
      scale_(read.Scale.Value),
      visible_(isAlwaysVisible || read.Visible.Read()) {}

// The origin is given in the object's own frame, so its offset is turned by the entry's rotation
// before it is added; the scale plays no part. For example, a record at (5, 0, 0) turned by 180
// degrees about y, with an origin at (2, 0, 0), moves to (3, 0, 0).
void StepData::MoveOrigin(const engine::Pose& origin) {
  const auto move = [&origin](auto& entry, auto set) {
    const engine::Quat rotation = engine::FromAngles(entry.Rotation());
    (entry.*set)(entry.Position() + rotation * origin.position, engine::ToAngles(rotation * origin.rotation));
  };
  // A record without a place must stay at zero, or it would seem to have one from now on. Its
  // ghosts are moved all the same.
  if (position_ != engine::Vec3(0)) move(*this, &StepData::UpdatePosition);
  for (GhostData& ghost : ghosts_) move(ghost, &GhostData::SavePosition);
}

// Flags that State lacks, such as assembled_, keep their value. What the caller leaves out of
// State is still written: no Ghosts clears the list, and no Scale stores zero.
void StepData::SaveStepData(const State& state) {
  UpdatePosition(state.Position, state.Rotation);
  visible_ = state.Visible;
  scale_ = state.Scale;
  locked_ = state.Locked;
  hideScenery_ = state.HideScenery;
  ghosts_.clear();
  for (GuidesGhost* ghost : state.Ghosts) ghosts_.emplace_back(*ghost);
}

void StepData::SaveStepData(GuidesObject& object, engine::Vec3 position, engine::Vec3 rotation) {
  // Refuses before anything is written, so the record stays as it was.
  if (!object.IsGhostParent()) return Log::Error("Failed. Are you using the right overload?");
  visible_ = object.IsCurrentlyActive();
  if (object.IsAssemblyNode()) assembled_ = object.AsAssemblyNode()->IsAssembled();
  if (object.IsGroup()) assembled_ = object.AsGroup()->IsAssembled();

  const GhostParent& parent = *object.AsGhostParent();
  selectionRequirement_ = parent.SelectionRequired();

  // An assembled part keeps its place outside the model, and its ghosts, for when it is taken out again.
  const bool hasPlace = position_ != engine::Vec3(0);
  // An assembled part gets a pose only while it has none. A loose one gets it when it has a place
  // already or no longer stands where it was left; so a loose part with position (0, 0, 0) that
  // hasn't moved stays without a place.
  if (assembled_ ? !hasPlace : hasPlace || !parent.StandsWhereItWasLeft()) UpdatePosition(position, rotation);
  if (assembled_) return;
  ghosts_.clear();
  for (GuidesGhost* ghost : parent.GhostsThisStep())
    if (ghost) ghosts_.emplace_back(*ghost);
}

void StepData::SaveStepData(AnimatedModel& model) {
  SavePoseAndVisibility(model);
}

void StepData::SaveStepData(GuideShape& shape) {
  SavePoseAndVisibility(shape);
  scale_ = shape.ActiveTransform()->LocalScale();
}

void StepData::SaveStepData(GuidesMediaItem& media) {
  position_ = media.ActiveTransform()->Position();
  scale_ = media.ActiveTransform()->LocalScale();
  visible_ = media.IsCurrentlyActive();
}

void StepData::SaveStepData(ToolActivator& activator) {
  SavePoseAndVisibility(activator);
}

// Leaves the scale alone: of the callers, only the overload for shapes takes that over as well.
void StepData::SavePoseAndVisibility(GuidesObject& object) {
  UpdatePosition(object.ActiveTransform()->Position(), object.ActiveTransform()->Angles());
  visible_ = object.IsCurrentlyActive();
}

}  // namespace brindlow::Data
