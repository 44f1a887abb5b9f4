/*
 * Answers questions about the recorded track of one object: its start, end and length, a readable
 * name, and the node that belongs to a time or progress. The links between nodes are not saved, so
 * InitialiseFromXML must rebuild them from the list after loading. Look-ups by time search the
 * list, while the end and the length also follow the links; a merge therefore extends both.
 */
#include "layoutmodel/paths/Path.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"

namespace brindlow {

using engine::Log;

FIELDS(Path, FIELD(TrackedObjectType), FIELD(ObjectName), FIELD(Nodes).Items("Node"), FIELD(Color))

PathNode* Path::StartNode() const {
  return startNode_ ? startNode_.get() : Nodes.empty() ? nullptr : Nodes.front().get();
}

PathNode* Path::LastNode() const {
  // Starts at the back of the list, or at the start node if the list is empty, so nodes that are
  // linked but not listed count too.
  PathNode* node = Nodes.empty() ? startNode_.get() : Nodes.back().get();
  while (node && node->Next()) node = node->Next();
  return node;
}

double Path::StartTime() const {
  return StartNode() ? StartNode()->TimeSinceStart : 0;
}

double Path::EndTime() const {
  return LastNode() ? LastNode()->TimeSinceStart : 0;
}

float Path::TotalDistance() const {
  return LastNode() ? LastNode()->TotalDistanceToThisNode() : 0;
}

std::string Path::DisplayName() const {
  if (TrackedObjectType == brindlow::TrackedObjectType::User) return "User Position";
  if (TrackedObjectType != brindlow::TrackedObjectType::Component) return ObjectName;
  const ComponentInstance* component = LinkedComponentInstance();
  return component ? component->Owner().Name() : "Unknown Component";
}

ComponentInstance* Path::LinkedComponentInstance() const {
  int id = 0;
  const char* end = ObjectName.data() + ObjectName.size();
  const auto read = std::from_chars(ObjectName.data(), end, id);
  // The whole name must be a number: "12" is accepted, "12a" and an empty name are not.
  if (read.ec != std::errc() || read.ptr != end) {
    Log::Error("Couldn't parse Path Name as InstanceID int");
    return nullptr;
  }
  ComponentInstance* component = FindComponent(id);
  if (!component) Log::Warning("Couldn't find component for InstanceID {}, returning null", id);
  return component;
}

void Path::InitialiseFromXML() {
  startNode_ = Nodes.empty() ? nullptr : Nodes.front();
  PathNode* previous = nullptr;
  for (const std::shared_ptr<PathNode>& node : Nodes) {
    node->InitialiseFromXML(previous);
    previous = node.get();
  }
}

bool Path::AttemptMergePath(const Path& other) {
  Log::Warning("Merging {}, original end time {}, with {}, start time {}", ObjectName, EndTime(), other.ObjectName,
               other.StartTime());
  // Equal times are refused as well: after an end at 5, a start at 5.1 fits but one at 5 does not.
  if (!LastNode() || !other.StartNode() || !(EndTime() < other.StartTime())) {
    Log::Error("Couldn't merge paths, as this end time was later than other start time");
    return false;
  }
  // Linking comes before appending. Afterwards LastNode would already be the other path's last
  // node, and the link would close a ring.
  LastNode()->SetNextPathNode(other.StartNode());
  AddPathNodes(other.Nodes);
  return true;
}

PathNode* Path::GetFirstNodeAfterTime(double seconds) const {
  if (seconds < 0) {
    Log::Error("Time was less than zero, returning null");
    return nullptr;
  }
  // The binary search relies on nodes sorted by time. With nodes at 0, 1 and 2, a time of 1 gives
  // the node at 2.
  const auto isNotLater = [=](const std::shared_ptr<PathNode>& node) { return node->TimeSinceStart <= seconds; };
  const auto later = std::partition_point(Nodes.begin(), Nodes.end(), isNotLater);
  return later == Nodes.end() ? LastNode() : later->get();
}

PathNode* Path::GetFirstNodeAfterProgress(float progress) const {
  return GetFirstNodeAfterTime(static_cast<float>(EndTime()) * progress);
}

}  // namespace brindlow
