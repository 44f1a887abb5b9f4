#pragma once

#include <memory>
#include <stop_token>
#include <string>
#include <unordered_map>

#include "engine/core/Routine.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "model/builder/MainThreadTaskProcessor.h"
#include "model/file/ObjectDetails.h"
#include "model/ModelMaterials.h"

namespace brindlow {

// The meshes and materials of one model file, shared by all of its placements.
class BuildModelResult {
 public:
  static constexpr const char* FALLBACK_MATERIAL = "<default_material>";

  // Of a mesh of the file's details; none for one without vertices.
  std::shared_ptr<engine::Mesh> GetMesh(const ModelObject& object) const;
  // The fallback for the empty name, and where the file has no materials at all.
  const std::shared_ptr<engine::Material>& GetMaterial(const std::string& name) const;
  int64_t Triangles() const { return triangleCount_; }  // each mesh counted once

 private:
  friend class ModelBuilder;
  std::unordered_map<const ModelObject*, std::shared_ptr<engine::Mesh>> meshes_;
  std::unordered_map<std::string, std::shared_ptr<engine::Material>> materials_;
  std::shared_ptr<engine::Material> fallbackMaterial_;
  int64_t triangleCount_ = 0;
};

// Makes the meshes and materials of a model file: workers check the records and decode the pictures, the
// main thread makes the objects in slices.
class ModelBuilder {
 public:
  using Progress = MainThreadTaskProcessor::Progress;
  explicit ModelBuilder(ModelMaterials templates) : templates_(std::move(templates)) {}

  // Throws what is wrong with the file, or engine::Cancelled. This object must outlive the task.
  engine::Task<std::shared_ptr<const BuildModelResult>> BuildModelAsync(std::shared_ptr<IObjectDetailManager> details,
                                                                        bool ignoreSpecular, std::stop_token cancel,
                                                                        Progress progress);

 private:
  std::shared_ptr<engine::Material> CreateMaterial(const std::string& name, const MaterialDefinition& definition) const;

  ModelMaterials templates_;
};

}  // namespace brindlow
