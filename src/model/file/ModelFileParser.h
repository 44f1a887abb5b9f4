#pragma once

#include <stop_token>

#include "model/file/ByteReader.h"
#include "model/file/LoadModelFile.h"
#include "model/file/MeshDecoder.h"

namespace brindlow {

// Reads the bytes of a model file into its two definitions: first all but the arrays of the meshes, then
// these on all cores.
// Throws for everything that is wrong with them, and engine::Cancelled.
class ModelFileParser {
 public:
  // `progress` gets twice the size of the source in total.
  ModelFileParser(const ByteSource& source, bool isDoubleSided, std::stop_token cancel, ReadProgress& progress)
      : source_(source),
        reader_(source),
        isDoubleSided_(isDoubleSided),
        cancel_(std::move(cancel)),
        progress_(progress) {}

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
  void Advance();  // reports the progress, and throws when cancelled

  const ByteSource& source_;
  ByteReader reader_;
  bool isDoubleSided_;
  std::stop_token cancel_;
  ReadProgress& progress_;
  uint64_t toldPosition_ = 0;
  uint8_t version_ = 0;
  int64_t mostMeshes_ = 0;          // of one model
  std::vector<MeshRecord> meshes_;  // of all models, in file order
};

}  // namespace brindlow
