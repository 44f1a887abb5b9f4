/*
 * Reads a model file front to back: the version, the assembly, then the models and materials. The
 * version comes first because it decides which flags are stored and which are assumed. Mesh arrays
 * are only located and skipped on the way, each mesh leaving a record in meshes_; when the tables
 * are complete, the records are tied to their meshes and decoded together. The fields must be read
 * in exactly the order they are stored, since one wrong step shifts everything after it.
 */
#include "model/file/ModelFileParser.h"

#include "engine/core/Tasks.h"
#include "engine/math/Math.h"
#include "model/file/ModelFormat.h"

namespace brindlow {
namespace {

using engine::Vec3;

// The least that an entry of each table takes: what a stored count is checked against.
constexpr size_t kText = 4;
// A key, an object name and the flag byte: 9 bytes. With 90 bytes left, no more than 10 instances
// can follow.
constexpr size_t kInstanceEntry = 2 * kText + 1;
constexpr size_t kObjectEntry = kText;
constexpr size_t kModelEntry = kText;
constexpr size_t kMeshEntry = 2 * kText;
constexpr size_t kMaterialEntry = kText + 1;

// No rotation when the two are zero or parallel.
engine::Quat Rotation(Vec3 up, Vec3 forward) {
  // Of unit length, the two give a cross product that is zero only when they are parallel. Up (0,
  // 1, 0) and forward (0, 0, 5) give (1, 0, 0), so they span a plane and the rotation is used.
  up = engine::Normalized(up);
  forward = engine::Normalized(forward);
  bool isPlane = engine::Normalized(glm::cross(up, forward)) != Vec3(0);
  return isPlane ? engine::LookRotation(forward, up) : engine::kNoRotation;
}

}  // namespace

LoadModelFileResult ModelFileParser::Parse() {
  version_ = reader_.Read<uint8_t>();
  auto assembly = ReadAssembly();
  Advance();
  // The unit is in millimetres and positions become metres: a file in inches has 25.4, which gives
  // a scale of 0.0254.
  auto details = ReadDetails(assembly->Units() / format::kMillimetresPerMetre);
  // Every placement of a part makes an object for each of its meshes. Mostly the largest part settles it.
  if (mostMeshes_ * assembly->InstanceCount() > AssemblyDefinition::kMaxPlaced) {
    assembly->SumOverPlacements([&](const std::string* name) {
      // GetModel throws for an unknown name, so it is looked up first; such placements count as no
      // meshes.
      return name && details->HasModel(*name) ? details->GetModel(*name).objects.size() : 0;
    });
  }
  return {details, assembly};
}

void ModelFileParser::Advance() {
  // Only what was read since the last call is added: at position 900 after 500, that is 400.
  // Skipped mesh arrays count here as well.
  progress_.Add(reader_.Position() - toldPosition_);
  toldPosition_ = reader_.Position();
  if (cancel_.stop_requested()) throw engine::Cancelled();
}

std::shared_ptr<AssemblyDefinition> ModelFileParser::ReadAssembly() {
  uint32_t flags = ReadFlags(format::AssemblyDefProps::kBeforeVersion3);
  std::string rootName = reader_.ReadText();
  float units = reader_.ReadFinite();
  // A unit of zero would collapse all lengths to nothing, and a negative one would mirror them.
  if (units <= 0) throw std::runtime_error(fmt::format("The model file's length unit is {} millimetres", units));

  NamedTable<InstanceDefinition> instances;
  if (flags & format::AssemblyDefProps::HasInstances) {
    uint32_t left = reader_.ReadCount(kInstanceEntry);
    for (instances.Expect(left); left > 0; left--) {
      std::string key = reader_.ReadText();
      InstanceDefinition instance = ReadInstance(units / format::kMillimetresPerMetre);
      // Checked once the instance is complete, so it covers the single scale and the one by axis
      // alike.
      if (instance.scale.x == 0 || instance.scale.y == 0 || instance.scale.z == 0) {
        throw std::runtime_error("The part '" + key + "' has a scale of zero");
      }
      instances.Add(std::move(key), std::move(instance));
    }
  }
  NamedTable<ObjectDefinition> objects;
  if (flags & format::AssemblyDefProps::HasObjects) {
    uint32_t left = reader_.ReadCount(kObjectEntry);
    for (objects.Expect(left); left > 0; left--) {
      // Read in a statement of its own: the order in which a call's arguments are evaluated is not
      // fixed, and the name must leave the reader before the object does.
      std::string name = reader_.ReadText();
      objects.Add(std::move(name), ReadObject());
    }
  }
  return std::make_shared<AssemblyDefinition>(std::move(rootName), units, std::move(instances), std::move(objects));
}

// The fields follow in the order transform, position, scale, which is not the order of their bits.
// What has no bit keeps the default of InstanceDefinition.
InstanceDefinition ModelFileParser::ReadInstance(float scale) {
  InstanceDefinition instance;
  instance.objectName = reader_.ReadText();
  auto flags = reader_.Read<uint8_t>();
  if (flags & format::InstanceProps::HasTransform) {
    // A separate statement for the same reason as the names: up is stored before forward.
    Vec3 up = reader_.ReadVector();
    instance.transform = Rotation(up, reader_.ReadVector());
  }
  if (flags & format::InstanceProps::HasPosition) instance.position = reader_.ReadVector() * scale;
  // Finite coordinates can still have a squared length that overflows a float: 1e20 metres along
  // one axis gives 1e40, which is infinity.
  if (!std::isfinite(glm::dot(instance.position, instance.position))) {
    throw std::runtime_error("The part '" + instance.objectName + "' lies too far away");
  }
  if (flags & format::InstanceProps::HasScale) instance.scale = Vec3(reader_.ReadFinite());
  // If both bits are set, both fields are read, and this one replaces the single scale.
  if (flags & format::InstanceProps::HasScales) instance.scale = reader_.ReadVector();
  return instance;
}

ObjectDefinition ModelFileParser::ReadObject() {
  ObjectDefinition object;
  if (!(ReadFlags(format::ObjectDefProps::kBeforeVersion3) & format::ObjectDefProps::HasChildren)) return object;
  for (uint32_t left = reader_.ReadCount(kText); left > 0; left--) object.children.push_back(reader_.ReadText());
  return object;
}

std::shared_ptr<ObjectDetailManager> ModelFileParser::ReadDetails(float scale) {
  uint32_t flags = ReadFlags(format::ObjectDetProps::kBeforeVersion3);
  NamedTable<ModelData> models;
  if (flags & format::ObjectDetProps::HasModels) {
    uint32_t left = reader_.ReadCount(kModelEntry);
    for (models.Expect(left); left > 0; left--) {
      std::string name = reader_.ReadText();
      models.Add(std::move(name), ReadModel());
      Advance();
    }
  }
  NamedTable<MaterialDefinition> materials;
  if (flags & format::ObjectDetProps::HasMaterials) {
    for (uint32_t left = reader_.ReadCount(kMaterialEntry); left > 0; left--) {
      std::string name = reader_.ReadText();
      materials.Add(std::move(name), ReadMaterial());
      Advance();
    }
  }
  // The meshes were moved while their vectors and the table were filled, so pointers to them can
  // be taken only now. The models are walked in file order, the order in which ReadMesh added the
  // records, so the two run in step. A duplicate model name has thrown by then and cannot leave a
  // record without its mesh.
  auto next = meshes_.begin();
  for (auto& model : models) {
    for (ModelObject& mesh : model.value.objects) next++->mesh = &mesh;
  }
  DecodeMeshes(source_, meshes_, scale, cancel_, progress_);
  return std::make_shared<ObjectDetailManager>(std::move(models), std::move(materials), isDoubleSided_);
}

ModelData ModelFileParser::ReadModel() {
  ModelData model;
  if (!(ReadFlags(format::ModelDataProps::kBeforeVersion3) & format::ModelDataProps::HasModels)) {
    throw std::runtime_error("The model file holds a model without meshes");
  }
  for (uint32_t left = reader_.ReadCount(kMeshEntry); left > 0; left--) model.objects.push_back(ReadMesh());
  // Parse uses this as an upper bound for the meshes of one placement.
  mostMeshes_ = std::max(mostMeshes_, static_cast<int64_t>(model.objects.size()));
  return model;
}

ModelObject ModelFileParser::ReadMesh() {
  using namespace format::VertProps;
  // The argument matters only below version 3: version 2 assumes texture coordinates, older ones
  // do not.
  uint32_t flags = ReadFlags(version_ == 2 ? kVersion2 : kBeforeVersion2);
  // Braces evaluate from left to right, so the name is read before the material.
  ModelObject mesh{reader_.ReadText(), reader_.ReadText()};
  MeshRecord record;
  // Notes where the array starts and moves past it: 100 normals skip 1,200 bytes. Without the bit
  // nothing is read and the offset stays 0, which means absent; no array can start there, as the
  // version byte does.
  auto readArray = [&](uint32_t bit, size_t entrySize, uint64_t& array) -> uint32_t {
    if (!(flags & bit)) return 0;
    uint32_t count = reader_.ReadCount(entrySize);
    array = reader_.Skip(count * entrySize);
    return count;
  };
  record.vertexCount = readArray(HasCoords, 12, record.positions);
  uint32_t normalCount = readArray(HasNorms, 12, record.normals);
  uint32_t textureCount = readArray(HasUVs, 8, record.textures);
  uint32_t colourCount = readArray(HasRGBA, 16, record.colours);
  record.indexCount = readArray(HasFaces, 4, record.indices);

  auto fail = [&](std::string_view fault) {
    throw std::runtime_error(fmt::format("The mesh '{}' has {}", mesh.name, fault));
  };
  // An array that is stored but empty has an offset and passes: that is a mesh without vertices.
  if (!record.positions) fail("no positions");
  if (record.indexCount % 3) fail("an index count that is no multiple of 3");
  // Without indices the mesh is a set of points, which has neither normals nor texture
  // coordinates. Dropping them before the counts are compared keeps a mismatch there from failing
  // the file.
  if (record.indexCount == 0) record.indices = record.normals = record.textures = 0;
  if (normalCount == 0) record.normals = 0;
  if (textureCount == 0) record.textures = 0;
  if (record.normals && normalCount != record.vertexCount) fail("another number of normals than of vertices");
  if (record.textures && textureCount != record.vertexCount)
    fail("another number of texture coordinates than of vertices");
  // Colours of another count are dropped rather than refused, unlike normals and texture
  // coordinates.
  if (record.indices || colourCount != record.vertexCount) record.colours = 0;  // only points have colours
  mesh.hasTextures = record.textures;
  meshes_.push_back(record);
  return mesh;
}

MaterialDefinition ModelFileParser::ReadMaterial() {
  using namespace format::MaterialProps;
  MaterialDefinition material;
  auto readColour = [&] {
    Vec3 colour = reader_.ReadVector();
    return engine::Color{colour.r, colour.g, colour.b, 1};
  };
  uint8_t properties = material.properties = reader_.Read<uint8_t>();
  if (properties & HasDiffuse) material.diffuse = readColour();
  // Must follow the diffuse colour, which sets the alpha to 1. A stored 0 becomes 0.1, so no
  // material is fully invisible by this value.
  if (properties & HasAlpha) material.diffuse.a = std::max(reader_.ReadFinite(), 0.1f);
  if (properties & HasSpecular) {
    engine::Color colour = readColour();
    // A stored 500 is a level of 0.5, which turns the colour (1, 0.8, 0.6) into (0.5, 0.4, 0.3)
    // with alpha 0.5.
    float level = reader_.Read<int16_t>() / format::kSpecularLevelUnit;
    material.specular = {colour.r * level, colour.g * level, colour.b * level, level};
  }
  if (properties & HasEmission) material.emissive = readColour();
  if (properties & HasAmbient) material.ambient = readColour();
  if (properties & HasShininess) material.shininess = reader_.ReadFinite();
  if (version_ >= 2 && properties & HasMapFiles) {
    for (uint8_t left = reader_.Read<uint8_t>(); left > 0; left--) material.mapFiles.push_back(ReadMapFile());
  }
  // Needs the map files to be read already. White replaces an emission colour that the file may
  // have given.
  if (material.HasMapFileType(format::kEmissionMap)) material.emissive = {1, 1, 1, 1};
  return material;
}

MaterialDefinition::MapFile ModelFileParser::ReadMapFile() {
  MaterialDefinition::MapFile map{reader_.ReadText(), reader_.ReadText()};
  auto size = reader_.Read<int64_t>();
  if (size < 0) throw std::runtime_error("The model file holds a negative length");
  // Compared before the memory is claimed, so a damaged length cannot ask for more than the file
  // still holds. The sign is checked first because the cast would turn -1 into a huge number.
  if (static_cast<uint64_t>(size) > reader_.Left()) throw std::runtime_error("The model file ends too early");
  map.bytes.resize(static_cast<size_t>(size));
  reader_.Read(std::as_writable_bytes(std::span(map.bytes)));
  return map;
}

}  // namespace brindlow
