/*
 * Turns a model description into the bytes of a model file and saves bytes to disk. The writer
 * appends to one buffer in a single pass: the version, then the assembly with its instances and
 * parts, then the meshes and materials. Nothing is patched afterwards, so each count and flag must
 * agree with what is written after it. The version decides whether flag words appear and which
 * mesh arrays and maps follow.
 */
#include "ModelWriter.h"

#include <fstream>

#include "model/file/ModelFormat.h"

namespace samples {
namespace {

namespace format = brindlow::format;

class Writer {
 public:
  // Model units are millimetres per file unit, so positions in metres are multiplied by 1000 /
  // units: a model in millimetres has units 1 and a factor of 1000, one in metres has units 1000
  // and a factor of 1.
  Writer(const ModelDescription& model, uint8_t version)
      : model_(model), version_(version), scale_(format::kMillimetresPerMetre / model.units) {}

  // Works once per writer, since the buffer is moved out at the end.
  std::vector<uint8_t> Write() {
    Put(version_);
    WriteAssembly();
    WriteDetails();
    return std::move(bytes_);
  }

 private:
  void WriteAssembly() {
    PutFlags(format::AssemblyDefProps::HasInstances | format::AssemblyDefProps::HasObjects);
    PutText(model_.root);
    Put(model_.units);
    PutCount(model_.instances.size());
    for (auto& instance : model_.instances) WriteInstance(instance);
    PutCount(model_.parts.size());
    for (auto& part : model_.parts) {
      PutText(part.name);
      PutFlags(format::ObjectDefProps::HasChildren);
      PutCount(part.children.size());
      for (auto& child : part.children) PutText(child);
    }
  }

  void WriteInstance(const InstanceDescription& instance) {
    using namespace format::InstanceProps;
    // A scale of (2, 2, 2) is stored as one float, (1, 2, 1) as three, and (1, 1, 1) not at all.
    bool isUniform = instance.scale.x == instance.scale.y && instance.scale.x == instance.scale.z;
    int flags = HasPosition;
    if (instance.rotation != engine::kNoRotation) flags |= HasTransform;
    if (instance.scale != Vec3(1)) flags |= isUniform ? HasScale : HasScales;
    PutText(instance.key);
    PutText(instance.part);
    Put(static_cast<uint8_t>(flags));
    if (flags & HasTransform) {
      // The rotation is stored as the turned up and forward directions; the third axis follows
      // from these two.
      Put(instance.rotation * engine::kUp);
      Put(instance.rotation * engine::kForward);
    }
    Put(instance.position * scale_);
    if (flags & HasScale) Put(instance.scale.x);
    if (flags & HasScales) Put(instance.scale);
  }

  void WriteDetails() {
    PutFlags(format::ObjectDetProps::HasModels | format::ObjectDetProps::HasMaterials);
    // Parts without meshes are left out here although the assembly lists them, so the count must
    // use the same test as the loop below.
    PutCount(std::count_if(model_.parts.begin(), model_.parts.end(), [](auto& part) { return !part.meshes.empty(); }));
    for (auto& part : model_.parts) {
      if (part.meshes.empty()) continue;
      PutText(part.name);
      PutFlags(format::ModelDataProps::HasModels);
      PutCount(part.meshes.size());
      for (auto& mesh : part.meshes) WriteMesh(mesh);
    }
    PutCount(model_.materials.size());
    for (auto& material : model_.materials) WriteMaterial(material);
  }

  // Before version 3 the set of arrays is fixed by the version and the flags are not written, but
  // they still steer WriteMesh, which then writes a count of zero for an empty array. From version
  // 3 on, empty arrays are skipped and their bits stay clear.
  uint32_t MeshFlags(const MeshDescription& mesh) const {
    using namespace format::VertProps;
    if (version_ < 2) return kBeforeVersion2;
    if (version_ == 2) return kVersion2;
    return HasCoords | (mesh.normals.empty() ? 0 : HasNorms) | (mesh.textures.empty() ? 0 : HasUVs) |
           (mesh.colours.empty() ? 0 : HasRGBA) | (mesh.indices.empty() ? 0 : HasFaces);
  }

  void WriteMesh(const MeshDescription& mesh) {
    using namespace format::VertProps;
    uint32_t flags = MeshFlags(mesh);
    PutFlags(flags);
    PutText(mesh.name);
    PutText(mesh.material);
    PutCount(mesh.positions.size());
    for (Vec3 position : mesh.positions) Put(position * scale_);
    if (flags & HasNorms) PutArray(mesh.normals);
    if (flags & HasUVs) PutArray(mesh.textures);
    if (flags & HasRGBA) PutArray(mesh.colours);
    if (flags & HasFaces) PutArray(mesh.indices);
  }

  void WriteMaterial(const MaterialDescription& material) {
    using namespace format::MaterialProps;
    PutText(material.name);
    // These tests ask whether a value is present, not whether it is nonzero, so an alpha of 0 is
    // still written. This byte goes out in every version, unlike the words from PutFlags.
    Put(static_cast<uint8_t>(HasDiffuse | (material.alpha ? HasAlpha : 0) | (material.specular ? HasSpecular : 0) |
                             (material.emission ? HasEmission : 0) | (material.shininess ? HasShininess : 0) |
                             (material.maps.empty() ? 0 : HasMapFiles)));
    Put(material.diffuse);
    if (material.alpha) Put(*material.alpha);
    if (material.specular) {
      Put(*material.specular);
      Put(static_cast<int16_t>(format::kSpecularLevelUnit));
    }
    if (material.emission) Put(*material.emission);
    if (material.shininess) Put(*material.shininess);
    if (material.maps.empty() || version_ < 2) return;
    Put(static_cast<uint8_t>(material.maps.size()));
    for (auto& map : material.maps) {
      PutText(map.type);
      PutText(map.filename);
      Put(static_cast<int64_t>(map.bytes.size()));
      bytes_.insert(bytes_.end(), map.bytes.begin(), map.bytes.end());
    }
  }

  void PutFlags(uint32_t flags) {
    if (version_ >= 3) Put(flags);
  }

  // The length is counted in bytes and stored as it is; only the text bytes are XORed with the
  // key.
  void PutText(const std::string& text) {
    PutCount(text.size());
    for (char c : text) Put(static_cast<uint8_t>(static_cast<uint8_t>(c) ^ format::kTextKey));
  }

  void PutCount(size_t count) { Put(static_cast<int32_t>(count)); }

  template <class T>
  void Put(const T& value) {
    auto* bytes = reinterpret_cast<const uint8_t*>(&value);
    bytes_.insert(bytes_.end(), bytes, bytes + sizeof(T));
  }

  template <class T>
  void PutArray(const std::vector<T>& values) {
    PutCount(values.size());
    auto* bytes = reinterpret_cast<const uint8_t*>(values.data());
    bytes_.insert(bytes_.end(), bytes, bytes + values.size() * sizeof(T));
  }

  const ModelDescription& model_;
  uint8_t version_;
  float scale_;  // from metres to the file's units
  std::vector<uint8_t> bytes_;
};

}  // namespace

std::vector<uint8_t> WriteModel(const ModelDescription& model, uint8_t version) {
  return Writer(model, version).Write();
}

void SaveFile(const std::filesystem::path& file, const std::vector<uint8_t>& bytes) {
  std::ofstream stream(file, std::ios::binary);
  stream.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  // A failed open or write leaves the stream in a failed state, so this one check after flushing
  // covers them all.
  if (!stream.flush()) throw std::runtime_error("Could not write " + file.string());
}

}  // namespace samples
