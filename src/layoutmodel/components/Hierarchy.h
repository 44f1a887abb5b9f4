#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"

// Paths and relative poses in the scene hierarchy.
namespace brindlow::Hierarchy {

constexpr char kPathSeparator = '|';

std::vector<std::string_view> SplitPath(std::string_view fullPath);
// Follows the names from child to child. Of several children with one name it takes the last. None when a name is
// missing.
engine::SceneObject* Descend(engine::SceneObject* from, std::span<const std::string_view> names);
// The same for a whole path, in which names may contain the separator.
engine::SceneObject* Find(const engine::SceneObject& from, std::string_view path);

// The local pose that the object would have as a child of `frame`; without one, its world pose. Below `frame` it is
// composed from local poses, so that the pose and scale of `frame` itself cause no rounding.
engine::Pose PoseUnder(const engine::SceneObject& object, const engine::SceneObject* frame);

// What a hand takes of a model's node: the only mesh, or else the node itself.
const engine::SceneObject& BlockOf(const engine::SceneObject& node);

}  // namespace brindlow::Hierarchy
