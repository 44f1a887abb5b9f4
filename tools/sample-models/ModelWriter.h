#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/Types.h"

namespace samples {

using engine::Color;
using engine::Quat;
using engine::Vec2;
using engine::Vec3;

// What a model file holds, in metres, in the order of the file. Absent arrays are left out of it.
struct MeshDescription {
  std::string name;
  std::string material;
  std::vector<Vec3> positions;
  std::vector<Vec3> normals;
  std::vector<Vec2> textures;
  std::vector<Color> colours;
  std::vector<uint32_t> indices;  // none: a set of points
};

struct PartDescription {
  std::string name;
  std::vector<MeshDescription> meshes;  // none: the part only holds others
  std::vector<std::string> children;    // instance keys
};

struct InstanceDescription {
  std::string key;
  std::string part;
  Vec3 position{0};
  Quat rotation = engine::kNoRotation;
  Vec3 scale{1};
};

struct MapDescription {
  std::string type;
  std::string filename;
  std::vector<uint8_t> bytes;
};

struct MaterialDescription {
  std::string name;
  Vec3 diffuse{1};
  std::optional<float> alpha;
  std::optional<Vec3> specular;
  std::optional<Vec3> emission;
  std::optional<float> shininess;
  std::vector<MapDescription> maps;
};

struct ModelDescription {
  std::string root;
  float units = 1;  // the file's length unit in millimetres
  std::vector<PartDescription> parts;
  std::vector<InstanceDescription> instances;
  std::vector<MaterialDescription> materials;
};

// The file's bytes. Older versions can't hold everything: version 1 has neither texture coordinates nor
// maps, version 2 no vertex colours.
std::vector<uint8_t> WriteModel(const ModelDescription& model, uint8_t version = 3);

// Throws when the file can't be written.
void SaveFile(const std::filesystem::path& file, const std::vector<uint8_t>& bytes);

}  // namespace samples
