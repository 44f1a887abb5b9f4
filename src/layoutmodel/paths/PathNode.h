#pragma once

#include <string>

#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace brindlow {

// One sample of a recorded path, linked to its neighbours. The path owns the nodes.
class PathNode {
  RECORD(PathNode);
  PathNode() = default;
  PathNode(const PathNode&) = delete;
  PathNode& operator=(const PathNode&) = delete;
  ~PathNode();

  std::string PositionString;
  std::string GlobalPositionString;  // in the base model's units; empty until the layout is saved
  std::string RotationString;        // Euler angles in degrees
  double TimeSinceStart = 0;         // seconds

  void Initialise(engine::Vec3 position, engine::Quat facing, double timeSinceStart, PathNode* previous);
  void InitialiseAsFirstInPath(engine::Vec3 position, engine::Quat facing, double timeSinceStart);
  void InitialiseFromXML(PathNode* previous) { SetPreviousPathNode(previous); }

  // These parse and format the texts at every call.
  engine::Vec3 Position() const;
  engine::Vec3 GlobalPosition() const;
  engine::Quat Rotation() const;
  void SetPosition(engine::Vec3 position);
  void SetGlobalPosition(engine::Vec3 position);
  void SetRotation(engine::Quat rotation);

  PathNode* Previous() const { return previous_; }
  PathNode* Next() const { return next_; }
  void SetNextPathNode(PathNode* next);  // each links both ways
  void SetPreviousPathNode(PathNode* previous);

  float DistanceToPrevious() const;
  double TimeSincePrevious() const;
  float TotalDistanceToThisNode() const;

 private:
  PathNode* previous_ = nullptr;
  PathNode* next_ = nullptr;
};

}  // namespace brindlow
