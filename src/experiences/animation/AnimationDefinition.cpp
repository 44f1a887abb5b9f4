/*
 * Turns the text frames of an animation file into poses, and moves a model's parts by them. Decode
 * comes first, then SetupAnimations, which finds the parts by name and notes how they stood; only
 * after both can PlayFrameset show a frame. A pose's index is its frame's number, counted from 0.
 * Each frameset remembers its last played frame, so that a switch back to it goes on from there.
 */
#include "experiences/animation/AnimationDefinition.h"

#include <array>
#include <cmath>
#include <unordered_map>

#include "engine/data/DataError.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/math/Math.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

using engine::DataError;
using engine::Pose;
using engine::Quat;
using engine::SceneObject;
using engine::Vec3;

FIELDS(AnimationFrame, FIELD(FrameNumber).Attr("num"), FIELD(Location).Attr("location"))
FIELDS(AnimatedNode, FIELD(NodeName).Attr("Name"), FIELD(AnimationFrames).Flat("Frame"))
FIELDS(AnimationFrameset, FIELD(Name).Attr("name"), FIELD(FrameCount).Attr("frame_count"),
       FIELD(InstancesCount).Attr("num_instances"), FIELD(AnimationNodes).Flat("Instance"))
FIELDS(AnimationDefinition, FIELD(FramesetCount).Attr("count"), FIELD(FramesetType).Attr("type"),
       FIELD(AnimationFrameset).Flat("Frameset"))

namespace {

constexpr float kMillimetre = 0.001f;
using Location = std::array<float, 12>;

// Reads the first twelve numbers and ignores what follows them.
std::optional<Location> ParseLocation(std::string_view text) {
  constexpr std::string_view kWhiteSpace = " \t\r\n";
  Location numbers;
  for (float& number : numbers) {
    // At the end of the text the search finds nothing, and min turns that into the length, since
    // remove_prefix must not go past the end.
    text.remove_prefix(std::min(text.find_first_not_of(kWhiteSpace), text.size()));
    const std::string_view word = text.substr(0, text.find_first_of(kWhiteSpace));
    const std::optional<double> value = engine::ParseDouble(word);
    // Written as a negated comparison so that it also refuses NaN, along with infinities and
    // numbers too large for a float.
    if (!value || !(std::abs(*value) <= std::numeric_limits<float>::max())) return std::nullopt;
    number = static_cast<float>(*value);
    text.remove_prefix(word.size());
  }
  return numbers;
}

// Relative frames have their x and y angles exchanged; existing files are written for that.
Pose ToPose(const Location& l, bool isAbsolute) {
  // The signs mirror the rotation along z. Absolute frames negate the x and y angles below, which
  // mirrors it back, and keep the position's z. Relative frames stay mirrored, so their position's
  // z is negated: 500 mm becomes 0.5 for the first kind and -0.5 for the second. The x axis,
  // numbers 0 to 2, isn't needed, as it follows from the other two.
  const Vec3 angles = engine::ToAngles(engine::LookRotation({-l[6], -l[7], l[8]}, {l[3], l[4], -l[5]}));
  if (isAbsolute) return {Vec3(l[9], l[10], l[11]) * kMillimetre, engine::FromAngles({-angles.x, -angles.y, angles.z})};
  return {Vec3(l[9], l[10], -l[11]) * kMillimetre, engine::FromAngles({angles.y, angles.x, angles.z})};
}

}  // namespace

// Nodes -----------------------------------------------------------------------------------------------

void AnimatedNode::Decode(bool isAbsolute) {
  for (const AnimationFrame& frame : std::exchange(AnimationFrames, {})) {
    const std::optional<Location> location = ParseLocation(frame.Location);
    // Skipping the bad frame would shift the later ones to wrong numbers. It isn't an error yet,
    // because a node without a part in the model never needs its poses.
    if (!location) break;
    poses_.push_back(ToPose(*location, isAbsolute));
  }
}

void AnimatedNode::EstablishAnimation(SceneObject& target, int frameCount) {
  // With 3 readable frames of 5, poses_ holds 0 to 2, so its size names the first one missing:
  // frame 3. Surplus poses do no harm.
  if (std::cmp_less(poses_.size(), frameCount))
    throw DataError(
        fmt::format("Frame {} of \"{}\" is missing, or its location is not twelve numbers.", poses_.size(), NodeName));
  node_ = &target;
  resetPose_ = {target.LocalPosition(), target.LocalRotation()};
  resetScale_ = target.LocalScale();
}

void AnimatedNode::ResetNode() const {
  if (!node_) return;
  node_->SetLocalPose(resetPose_.position, resetPose_.rotation);
  node_->SetLocalScale(resetScale_);
}

// Definitions -----------------------------------------------------------------------------------------

void AnimationDefinition::Decode() {
  if (!FramesetType) throw DataError("The framesets have no type.");
  // A count of 3 with 2 framesets throws; a count of 2 with 3 drops the last one below, before it
  // is decoded. At least one remains, so Selected() is valid from the start.
  if (FramesetCount < 1 || std::cmp_greater(FramesetCount, AnimationFrameset.size()))
    throw DataError(
        fmt::format("The file counts {} framesets, and holds {}.", FramesetCount, AnimationFrameset.size()));
  AnimationFrameset.resize(FramesetCount);
  // Anything but "absolute" counts as relative.
  isAbsolute_ = engine::EqualIgnoringCase(*FramesetType, "absolute");
  for (brindlow::AnimationFrameset& frameset : AnimationFrameset) {
    if (frameset.FrameCount < 1) throw DataError(fmt::format("The frameset \"{}\" has no frames.", frameset.Name));
    for (AnimatedNode& node : frameset.AnimationNodes) node.Decode(isAbsolute_);
  }
}

void AnimationDefinition::SetupAnimations(SceneObject& root, float unitScale) {
  if (isPrepared_) return;
  if (!(unitScale > 0)) throw DataError("The model has no unit of length.");
  // Divides the positions in PlayAbsolute. A unitScale of 0.001 gives 1, and 500 mm land at 0.5 in
  // the root's space; a unitScale of 1 gives 0.001, and they land at 500.
  modelScale_ = kMillimetre / unitScale;

  // Maps each wanted name to its part, or to null until one is found, so a single pass over the
  // model serves all framesets. The first part with a name wins, and "NULL" stays the root. The
  // keys point into the nodes' own strings, which don't change here.
  std::unordered_map<std::string_view, SceneObject*> targets{{"NULL", &root}};
  for (const brindlow::AnimationFrameset& frameset : AnimationFrameset)
    for (const AnimatedNode& node : frameset.AnimationNodes) targets.try_emplace(node.NodeName);
  for (const auto* part : root.GetAllBelow<MeshNodeViewModel>())
    if (const auto wanted = targets.find(part->Owner().Name()); wanted != targets.end() && !wanted->second)
      wanted->second = &part->Owner();

  for (brindlow::AnimationFrameset& frameset : AnimationFrameset)
    for (AnimatedNode& node : frameset.AnimationNodes)
      if (SceneObject* target = targets[node.NodeName]) node.EstablishAnimation(*target, frameset.FrameCount);
  // Set last, so that a setup that threw is done again by the next call.
  isPrepared_ = true;
}

std::vector<std::string> AnimationDefinition::GetFramsetNames() const {
  std::vector<std::string> names;
  for (const brindlow::AnimationFrameset& frameset : AnimationFrameset) names.push_back(frameset.Name);
  return names;
}

// The frame must lie within the selected frameset. With 10 frames, frame 9 returns true.
bool AnimationDefinition::PlayFrameset(SceneObject& root, int frame) {
  assert(frame >= 0 && frame < Selected().FrameCount);
  if (isAbsolute_) {
    PlayAbsolute(root, frame);
  } else {
    for (const AnimatedNode& node : Selected().AnimationNodes)
      if (SceneObject* part = node.Node(); part && part != &root)
        part->SetLocalPose(node.PoseAt(frame).position, node.PoseAt(frame).rotation);
  }
  AnimationFrameset[selectedFrameset_].LastPlayedFrame = frame;
  return frame >= Selected().FrameCount - 1;
}

// The frames' space has the root at its origin, until a node for the root says otherwise: the parts after that one
// are placed relative to where it puts the root.
void AnimationDefinition::PlayAbsolute(const SceneObject& root, int frame) const {
  const engine::Mat4 rootToWorld = root.LocalToWorld();
  const Quat rootRotation = root.Rotation();
  Vec3 origin(0);
  Quat toRoot = engine::kNoRotation;
  for (const AnimatedNode& node : Selected().AnimationNodes) {
    SceneObject* part = node.Node();
    if (!part) continue;
    const Pose& pose = node.PoseAt(frame);
    if (part == &root) {
      origin = pose.position;
      toRoot = glm::inverse(pose.rotation);
    } else {
      // With modelScale_ 1, a root node at (1, 0, 0) without rotation and a part at (1.5, 0, 0),
      // the part lands at (0.5, 0, 0) from the root. The next line carries that to where the root
      // really stands in the world.
      const Vec3 inRoot = toRoot * (pose.position - origin) / modelScale_;
      part->SetPose(Vec3(rootToWorld * engine::Vec4(inRoot, 1)), rootRotation * toRoot * pose.rotation);
    }
  }
}

void AnimationDefinition::ResetFramesetAnimation(SceneObject& root, int selectedFrameset) {
  // Must come before the selection changes: it puts back the parts of the frameset selected so
  // far, and sets the selection to 0.
  ResetAnimation(root);
  selectedFrameset_ = selectedFrameset;
  PlayFrameset(root, Selected().LastPlayedFrame);
}

void AnimationDefinition::ResetAnimation(const SceneObject& root) {
  for (const AnimatedNode& node : Selected().AnimationNodes)
    if (node.Node() != &root) node.ResetNode();
  selectedFrameset_ = 0;
}

}  // namespace brindlow
