// Meshes that scenes name: mesh="Box" for a ready shape, mesh="meshes/Arrow.obj" for a file.
#include "engine/render/MeshFile.h"

#include <map>

#include <tiny_obj_loader.h>

#include "engine/data/DataError.h"
#include "engine/data/File.h"
#include "engine/render/MeshShapes.h"
#include "engine/scene/Assets.h"

namespace engine {
namespace {

// Files have z towards the viewer, and corners counter-clockwise.
Vec3 ToEngine(const std::vector<float>& values, int index) {
  // Index 2 reads values 6, 7 and 8. Positions and normals both pass through here, so that they
  // flip together.
  return {values[index * 3], values[index * 3 + 1], -values[index * 3 + 2]};
}

class ObjFile {
 public:
  explicit ObjFile(const std::string& text) {
    tinyobj::ObjReaderConfig config;
    config.vertex_color = false;
    if (!reader_.ParseFromString(text, "", config)) throw DataError(reader_.Error());
  }

  // Each group of the file is a part with a material of its own.
  MeshData Read() {
    for (const tinyobj::shape_t& group : reader_.GetShapes()) {
      const auto first = static_cast<uint32_t>(indices_.size());
      const std::vector<tinyobj::index_t>& corners = group.mesh.indices;
      // Files list corners counter-clockwise and the engine wants them clockwise, so corners 0, 1,
      // 2 are stored as 0, 2, 1.
      for (size_t i = 0; i + 2 < corners.size(); i += 3)
        for (size_t corner : {i, i + 2, i + 1}) indices_.push_back(Find(corners[corner]));
      // A group without faces, such as one of lines alone, adds no part.
      if (indices_.size() > first) parts_.push_back({first, static_cast<uint32_t>(indices_.size()) - first});
    }
    if (parts_.empty()) throw DataError("there are no faces");
    return MeshData::Take(std::move(vertices_), std::move(indices_), std::move(parts_));
  }

 private:
  // A corner in the file has separate numbers for position, normal and uv, where the engine has
  // one per vertex. So each different triple becomes a vertex: a cube's 8 corners with 3 normals
  // each give 24. The new number is the vertex count before Add, which appends exactly one.
  uint32_t Find(const tinyobj::index_t& corner) {
    const auto [known, isNew] =
        numbers_.try_emplace({corner.vertex_index, corner.normal_index, corner.texcoord_index}, vertices_.size());
    if (isNew) Add(corner);
    return known->second;
  }

  void Add(const tinyobj::index_t& corner) {
    const tinyobj::attrib_t& lists = reader_.GetAttrib();
    const auto has = [](const std::vector<float>& values, int index, int size) {
      return index >= 0 && static_cast<size_t>(index + 1) * size <= values.size();
    };
    // Only the position is required; where the normal or uv is missing, the vertex keeps its
    // default.
    if (!has(lists.vertices, corner.vertex_index, 3)) throw DataError("a face has corners that are not there");
    Vertex& vertex = vertices_.emplace_back();
    vertex.position = ToEngine(lists.vertices, corner.vertex_index);
    if (has(lists.normals, corner.normal_index, 3)) {
      const Vec3 normal = ToEngine(lists.normals, corner.normal_index);
      // Normalising a direction of no length would divide by zero.
      if (glm::length(normal) > 1e-5f) vertex.normal = PackDirection(glm::normalize(normal));
    }
    if (has(lists.texcoords, corner.texcoord_index, 2))
      vertex.uv = {lists.texcoords[corner.texcoord_index * 2], lists.texcoords[corner.texcoord_index * 2 + 1]};
  }

  tinyobj::ObjReader reader_;
  std::map<std::array<int, 3>, uint32_t> numbers_;
  std::vector<Vertex> vertices_;
  std::vector<uint32_t> indices_;
  std::vector<MeshPart> parts_;
};

MeshData Read(const std::string& name) {
  // A ready shape's name wins over a file of the same name.
  if (std::optional<MeshData> shape = shapes::ByName(name)) return *std::move(shape);
  const std::filesystem::path file = Assets::Folder() / name;
  std::error_code error;
  if (!std::filesystem::is_regular_file(file, error)) throw DataError("there is no such shape or file");
  return ReadObj(ReadFile(file));
}

std::shared_ptr<Mesh> Load(const std::string& name) {
  MeshData data;
  try {
    data = Read(name);
  } catch (const std::exception& fault) {
    data.fault = fault.what();
    // Marked as checked so that the mesh keeps this fault. Otherwise Check would run on the empty
    // arrays, find nothing wrong and replace the message with an empty one.
    data.checked = true;
  }
  return std::make_shared<Mesh>(name, std::move(data));
}

// Does the same reading without making a Mesh, so nothing reaches the renderer. What Read throws
// goes on to the caller.
std::string FindFault(const std::string& name) {
  MeshData data = Read(name);
  data.Check();
  return data.fault;
}

ASSET(Mesh, Load, FindFault);

}  // namespace

MeshData ReadObj(const std::string& text) {
  return ObjFile(text).Read();
}

}  // namespace engine
