/*
 * Collects parts and their placements by name, then hands them over as one model. A part comes
 * into being on first mention, so meshes and placements may be added in any order. Finish moves
 * the parts and instances out, so it has to be the last call.
 */
#include "ModelMaker.h"

#include <set>

#include "Materials.h"

namespace samples {

Quat About(Vec3 axis, float degrees) {
  return glm::angleAxis(glm::radians(degrees), glm::normalize(axis));
}

// The index holds positions, not pointers, because parts_ may reallocate as it grows. For the same
// reason the returned reference lasts only until the next new part.
PartDescription& ModelMaker::Part(const std::string& name) {
  auto [found, isNew] = partIndex_.emplace(name, parts_.size());
  if (isNew) parts_.push_back({name});
  return parts_[found->second];
}

void ModelMaker::AddMesh(const std::string& part, std::string mesh, const std::string& material, const Solid& solid,
                         bool withTextures) {
  AddMesh(part, solid.ToMesh(std::move(mesh), material, withTextures));
}

void ModelMaker::AddMesh(const std::string& part, MeshDescription mesh) {
  Part(part).meshes.push_back(std::move(mesh));
}

void ModelMaker::Place(const std::string& parent, const std::string& part, Vec3 position, Quat rotation,
                       std::string key, Vec3 scale) {
  if (key.empty()) key = part;
  int count = ++keyCounts_[key];
  if (count > 1) key += fmt::format(" {}", count);
  Part(part);
  // The parent lists the instance's key, not the part's name, which keeps repeated placements
  // apart.
  Part(parent).children.push_back(key);
  instances_.push_back({std::move(key), part, position, rotation, scale});
}

ModelDescription ModelMaker::Finish() {
  ModelDescription model{root_, units_, std::move(parts_), std::move(instances_)};
  std::set<std::string> used;
  for (auto& part : model.parts) {
    for (auto& mesh : part.meshes) used.insert(mesh.material);
  }
  used.erase("");
  for (auto& name : used) model.materials.push_back(FindMaterial(name));
  return model;
}

}  // namespace samples
