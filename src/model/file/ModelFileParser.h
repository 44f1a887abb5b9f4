#pragma once

#include <span>
#include <stop_token>

#include "model/file/ByteReader.h"
#include "model/file/LoadModelFile.h"
#include "model/file/MeshDecoder.h"

namespace brindlow {

// Reads the bytes of a model file into its two definitions, which share nothing with the bytes.
// Throws for everything that is wrong with them, and engine::Cancelled.
class ModelFileParser {
 public:
  ModelFileParser(std::span<const std::byte> bytes, bool isDoubleSided, std::stop_token cancel, ReadProgress& progress)
      : reader_(bytes), isDoubleSided_(isDoubleSided), cancel_(std::move(cancel)), progress_(progress) {}

  LoadModelFileResult Parse();

 private:
  std::shared_ptr<AssemblyDefinition> ReadAssembly();
  InstanceDefinition ReadInstance(float scale);
  ObjectDefinition ReadObject();
  std::shared_ptr<ObjectDetailManager> ReadDetails(float scale);
  ModelData ReadModel();
  ModelObject ReadMesh();
  MaterialDefinition ReadMaterial();
  MaterialDefinition::MapFile ReadMapFile();
  uint32_t ReadFlags(uint32_t beforeVersion3) { return version_ < 3 ? beforeVersion3 : reader_.Read<uint32_t>(); }
  void CheckCancelled() const;

  ByteReader reader_;
  bool isDoubleSided_;
  std::stop_token cancel_;
  ReadProgress& progress_;
  uint8_t version_ = 0;
  std::vector<MeshRecord> meshes_;  // of all models, in file order
};

}  // namespace brindlow
