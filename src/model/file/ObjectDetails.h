// The geometry and materials of a model file, as its reader hands them to the builders.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"
#include "engine/render/Mesh.h"
#include "model/file/NamedTable.h"

namespace brindlow {

// A mesh of triangles or, when its record has no indices, a set of points.
struct ModelObject {
  std::string name;      // unique within the model, if the file is sound
  std::string material;  // empty for none
  // Checked, in metres, and ready for engine::Mesh: the arrays of all meshes lie in one block, which
  // data.owner keeps. Points have an index and, where the file has one for each, a colour.
  engine::MeshData data;
  bool hasTextures = false;  // texture coordinates; else they are zero, as missing normals are

  bool HasFaces() const { return !data.parts.empty() && data.parts[0].topology == engine::Topology::Triangles; }
  bool IsEmpty() const { return data.vertices.empty(); }
};

struct ModelData {
  std::vector<ModelObject> objects;
};

struct MaterialDefinition {
  // An embedded image file.
  struct MapFile {
    std::string type;  // such as "Texture" or "BumpMap"
    std::string filename;
    std::vector<uint8_t> bytes;
  };

  uint8_t properties = 0;             // format::MaterialProps
  engine::Color diffuse{1, 1, 1, 1};  // its alpha is the opacity
  engine::Color ambient{0, 0, 0, 0};
  engine::Color emissive{0, 0, 0, 0};
  engine::Color specular{0, 0, 0, 0};  // the level is multiplied in, and is the alpha
  float shininess = 0;
  std::vector<MapFile> mapFiles;

  bool HasAlpha() const;     // by its own opacity or by a map
  bool HasEmissive() const;  // by its own colour or by a map
  bool HasAmbient() const;
  bool HasSpecular() const;
  bool HasShininess() const;
  bool HasMapFiles() const { return !mapFiles.empty(); }
  bool HasMapFileType(std::string_view type) const { return FindMapFile(type) != nullptr; }
  const MapFile* FindMapFile(std::string_view type) const;  // the first of that type, or none
};

class IObjectDetailManager {
 public:
  virtual ~IObjectDetailManager() = default;
  virtual int TotalMeshes() const = 0;  // of all models, each counted once
  virtual int TotalMaterials() const = 0;
  virtual const std::vector<std::string_view>& ModelNames() const = 0;
  virtual bool HasModel(std::string_view name) const = 0;
  virtual const ModelData& GetModel(std::string_view name) const = 0;                        // throws when absent
  virtual const MaterialDefinition& GetMaterialDefinition(std::string_view name) const = 0;  // throws when absent

  // Asked for by who reads the file: every triangle counts twice, the second time with its winding
  // turned. The arrays hold each once: materials get _Cull 0 and colliders SetTwoSided.
  virtual bool IsDoubleSided() const = 0;

  // The arrays of meshes live on where a copy of their owner is held.
  virtual void Clear() = 0;

  // No caller yet.
  virtual int TotalModels() const = 0;
  virtual const std::vector<std::string_view>& MaterialNames() const = 0;  // in file order
};

class ObjectDetailManager final : public IObjectDetailManager {
 public:
  ObjectDetailManager(NamedTable<ModelData> models, NamedTable<MaterialDefinition> materials, bool isDoubleSided);

  int TotalMeshes() const override { return totalMeshes_; }
  int TotalMaterials() const override { return static_cast<int>(materials_.Size()); }
  int TotalModels() const override { return static_cast<int>(models_.Size()); }
  const std::vector<std::string_view>& MaterialNames() const override { return materialNames_; }
  const std::vector<std::string_view>& ModelNames() const override { return modelNames_; }
  bool HasModel(std::string_view name) const override { return models_.Find(name) != nullptr; }
  const ModelData& GetModel(std::string_view name) const override;
  const MaterialDefinition& GetMaterialDefinition(std::string_view name) const override;
  bool IsDoubleSided() const override { return isDoubleSided_; }
  void Clear() override;

 private:
  NamedTable<ModelData> models_;
  NamedTable<MaterialDefinition> materials_;
  std::vector<std::string_view> modelNames_, materialNames_;
  int totalMeshes_ = 0;
  bool isDoubleSided_;
};

}  // namespace brindlow
