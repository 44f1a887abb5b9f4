#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"

// Paths and relative poses in the scene hierarchy.
namespace brindlow::Hierarchy {

constexpr char kPathSeparator = '|';

std::vector<std::string_view> SplitPath(std::string_view fullPath);
// Down one named child for each name, the last of several with that name. None when one is missing.
engine::SceneObject* Descend(engine::SceneObject* from, std::span<const std::string_view> names);
// The same by the whole path, where a name may itself contain the separator.
engine::SceneObject* Find(const engine::SceneObject& from, std::string_view path);

// The local pose that the object would have as a child of `frame`; without one, its world pose. Below `frame` it is
// composed from local poses, so that shrinking or moving what lies above does not round it.
engine::Pose PoseUnder(const engine::SceneObject& object, const engine::SceneObject* frame);

}  // namespace brindlow::Hierarchy
