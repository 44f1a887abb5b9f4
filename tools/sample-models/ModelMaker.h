#pragma once

#include <map>

#include "ModelWriter.h"
#include "Solid.h"

namespace samples {

// Puts a model together from parts and placements. Parts are made where they are first named, and the
// materials of Materials.cpp are there without further ado.
class ModelMaker {
 public:
  ModelMaker(std::string root, float millimetresPerUnit) : root_(std::move(root)), units_(millimetresPerUnit) {
    Part(root_);
  }

  void AddMesh(const std::string& part, std::string mesh, const std::string& material, const Solid& solid,
               bool withTextures = false);
  void AddMesh(const std::string& part, MeshDescription mesh);
  // Keys are numbered where they repeat: "Bolt", "Bolt 2", ...
  void Place(const std::string& parent, const std::string& part, Vec3 position = Vec3(0),
             Quat rotation = engine::kNoRotation, std::string key = {}, Vec3 scale = Vec3(1));

  bool Has(const std::string& part) const { return partIndex_.contains(part); }
  const std::string& Root() const { return root_; }
  ModelDescription Finish();

 private:
  PartDescription& Part(const std::string& name);

  std::string root_;
  float units_;
  std::vector<PartDescription> parts_;
  std::map<std::string, size_t> partIndex_;
  std::vector<InstanceDescription> instances_;
  std::map<std::string, int> keyCounts_;
};

Quat About(Vec3 axis, float degrees);

}  // namespace samples
