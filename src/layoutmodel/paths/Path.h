#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "layoutmodel/paths/PathNode.h"

namespace brindlow {

class ComponentInstance;
class PathDisplay;

enum class TrackedObjectType { User, Component, RightHand, LeftHand };
ENUM_NAMES(TrackedObjectType, User, Component, RightHand, LeftHand)

// The samples of one tracked object, in time order. A path without nodes, as a damaged file may hold, has times
// and a length of 0, and its look-ups give none.
class Path {
  RECORD(Path);
  using PathNodes = std::vector<std::shared_ptr<PathNode>>;

  brindlow::TrackedObjectType TrackedObjectType = brindlow::TrackedObjectType::User;
  std::string ObjectName;  // of a component: its instance id
  PathNodes Nodes;
  std::string Color;  // ColorExtensions::ToRGBAString; empty until it is shown

  engine::Ref<PathDisplay> CurrentPathDisplay;

  PathNode* StartNode() const;
  PathNode* LastNode() const;
  double StartTime() const;
  double EndTime() const;
  float TotalDistance() const;
  std::string DisplayName() const;
  ComponentInstance* LinkedComponentInstance() const;  // none, and a line in the log, when there is no such one

  void SetStartNode(const std::shared_ptr<PathNode>& node) { startNode_ = node; }
  void AddPathNode(std::shared_ptr<PathNode> node) { Nodes.push_back(std::move(node)); }
  void AddPathNodes(const PathNodes& nodes) { Nodes.insert(Nodes.end(), nodes.begin(), nodes.end()); }
  void SetObjectName(std::string name) { ObjectName = std::move(name); }
  void SetType(brindlow::TrackedObjectType type) { TrackedObjectType = type; }
  void InitialiseFromXML();  // links the nodes in their order

  // Appends a path that starts after this one has ended; else false, and nothing changes.
  bool AttemptMergePath(const Path& other);
  // The first node later than the time, else the last one. None for a negative time.
  PathNode* GetFirstNodeAfterTime(double seconds) const;
  PathNode* GetFirstNodeAfterProgress(float progress) const;

 private:
  std::shared_ptr<PathNode> startNode_;
};

}  // namespace brindlow
