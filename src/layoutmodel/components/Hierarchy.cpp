/*
 * Finds objects in the scene tree by name or path and expresses their poses relative to another
 * object. SplitPath and Descend work together for names without a separator, while Find matches
 * the unsplit path against the tree itself.
 */
#include "layoutmodel/components/Hierarchy.h"

#include <algorithm>
#include <ranges>

#include "model/builder/AssemblyBuilder.h"

namespace brindlow::Hierarchy {

using engine::SceneObject;

std::vector<std::string_view> SplitPath(std::string_view fullPath) {
  std::vector<std::string_view> names;
  // The <= lets an empty last name through: "a|" gives "a" and "", and an empty path gives one
  // empty name. The views point into fullPath, whose text must outlive them.
  for (size_t start = 0; start <= fullPath.size();) {
    const size_t end = std::min(fullPath.find(kPathSeparator, start), fullPath.size());
    names.push_back(fullPath.substr(start, end - start));
    start = end + 1;
  }
  return names;
}

SceneObject* Descend(SceneObject* from, std::span<const std::string_view> names) {
  for (const std::string_view name : names) {
    if (!from) break;
    const auto children = from->Children();
    const auto found =
        std::find_if(children.rbegin(), children.rend(), [=](SceneObject* child) { return child->Name() == name; });
    from = found == children.rend() ? nullptr : *found;
  }
  return from;
}

SceneObject* Find(const SceneObject& from, std::string_view path) {
  for (SceneObject* child : std::views::reverse(from.Children())) {
    if (!path.starts_with(child->Name())) continue;
    // A child "a|b" takes that much of "a|b|c" and leaves "|c". A child "a" is tried too, and if
    // its branch fails the loop goes on to the next sibling.
    const std::string_view rest = path.substr(child->Name().size());
    if (rest.empty()) return child;
    if (rest.front() != kPathSeparator) continue;
    if (SceneObject* found = Find(*child, rest.substr(1))) return found;
  }
  return nullptr;
}

engine::Pose PoseUnder(const SceneObject& object, const SceneObject* frame) {
  if (!frame) return {object.Position(), object.Rotation()};
  // This test also guarantees that the loop below meets frame before it runs out of parents.
  if (!object.Parent() || !object.Parent()->IsSelfOrBelow(frame))
    return {frame->ToLocal(object.Position()), glm::inverse(frame->Rotation()) * object.Rotation()};
  engine::Pose pose{object.LocalPosition(), object.LocalRotation()};
  // Each step applies one parent's scale, rotation and position: 1 under a parent at 2 with scale
  // 3, unrotated, becomes 2 + 3 * 1 = 5.
  for (const SceneObject* above = object.Parent(); above != frame; above = above->Parent())
    pose = {above->LocalPosition() + above->LocalRotation() * (above->LocalScale() * pose.position),
            above->LocalRotation() * pose.rotation};
  return pose;
}

const SceneObject& BlockOf(const SceneObject& node) {
  const auto isMesh = [](const SceneObject* child) { return child->Name().starts_with(AssemblyBuilder::kMeshPrefix); };
  const std::span<SceneObject* const> children = node.Children();
  return std::ranges::count_if(children, isMesh) == 1 ? **std::ranges::find_if(children, isMesh) : node;
}

}  // namespace brindlow::Hierarchy
