#pragma once

#include <stop_token>
#include <vector>

#include "model/file/ObjectDetails.h"
#include "model/file/ReadProgress.h"

namespace brindlow {

// A mesh record's arrays as they lie in the file's bytes, unaligned, and the mesh they are for.
struct MeshRecord {
  ModelObject* mesh = nullptr;
  uint32_t vertexCount = 0;
  uint32_t indexCount = 0;
  const std::byte* positions = nullptr;
  const std::byte* normals = nullptr;   // null when absent, as the following
  const std::byte* textures = nullptr;  // 2 floats each
  const std::byte* colours = nullptr;   // 4 floats each
  const std::byte* indices = nullptr;   // null for a set of points
};

// Turns the records' arrays into vertices and indices on all cores, in one block of memory. Positions
// are multiplied by `scale`. Normals and texture coordinates that are no finite numbers become zero:
// exporters write them for triangles without area. Throws for positions that are not finite and for
// indices out of range, naming the mesh.
void DecodeMeshes(std::vector<MeshRecord>& records, float scale, const std::stop_token& cancel, ReadProgress& progress);

}  // namespace brindlow
