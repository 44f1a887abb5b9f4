/*
 * Keeps a sample's pose as text, converts it on request, and maintains a doubly linked chain of
 * samples. Both link setters end in SetNextPathNode, the one place that writes the pointers, so
 * the two directions agree. Distances and time steps are derived from the chain at each call.
 */
#include "layoutmodel/paths/PathNode.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "layoutmodel/package/PoseText.h"

namespace brindlow {

using engine::Quat;
using engine::Vec3;

FIELDS(PathNode, FIELD(PositionString).Attr("Position"), FIELD(GlobalPositionString).Attr("GlobalPosition"),
       FIELD(RotationString).Attr("Rotation"), FIELD(TimeSinceStart).Attr("ElapsedTime"))

PathNode::~PathNode() {
  // Neighbours hold plain pointers, so both links must be cut before the node goes. The chain is
  // then split at this place.
  SetNextPathNode(nullptr);
  SetPreviousPathNode(nullptr);
}

void PathNode::Initialise(Vec3 position, Quat facing, double timeSinceStart, PathNode* previous) {
  SetPosition(position);
  SetRotation(facing);
  TimeSinceStart = timeSinceStart;
  SetPreviousPathNode(previous);
}

void PathNode::InitialiseAsFirstInPath(Vec3 position, Quat facing, double timeSinceStart) {
  Initialise(position, facing, timeSinceStart, nullptr);
}

Vec3 PathNode::Position() const {
  return PoseText::ToPosition(PositionString);
}

Vec3 PathNode::GlobalPosition() const {
  return PoseText::ToPosition(GlobalPositionString);
}

Quat PathNode::Rotation() const {
  return engine::FromAngles(PoseText::ToPosition(RotationString));
}

void PathNode::SetPosition(Vec3 position) {
  PositionString = PoseText::FromPosition(position);
}

void PathNode::SetGlobalPosition(Vec3 position) {
  GlobalPositionString = PoseText::FromPosition(position);
}

void PathNode::SetRotation(Quat rotation) {
  RotationString = PoseText::FromPosition(engine::ToAngles(rotation));
}

void PathNode::SetNextPathNode(PathNode* next) {
  // Old partners are released before the new link is made. With chains 1-2 and 3-4, making 4 the
  // next of 1 leaves 2 without a previous and 3 without a next.
  if (next_) next_->previous_ = nullptr;
  if (next && next->previous_) next->previous_->next_ = nullptr;
  next_ = next;
  if (next) next->previous_ = this;
}

void PathNode::SetPreviousPathNode(PathNode* previous) {
  if (previous)
    previous->SetNextPathNode(this);
  else if (previous_)
    previous_->SetNextPathNode(nullptr);
}

float PathNode::DistanceToPrevious() const {
  return previous_ ? glm::distance(Position(), previous_->Position()) : 0;
}

double PathNode::TimeSincePrevious() const {
  return previous_ ? TimeSinceStart - previous_->TimeSinceStart : 0;
}

float PathNode::TotalDistanceToThisNode() const {
  double total = 0;
  // Walks back to the start of the chain and parses positions at each step, so the cost grows with
  // the node's place. The sum is a double to keep rounding small over many short steps.
  for (const PathNode* node = this; node; node = node->previous_) total += node->DistanceToPrevious();
  return static_cast<float>(total);
}

}  // namespace brindlow
