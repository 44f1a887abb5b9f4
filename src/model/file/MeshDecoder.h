#pragma once

#include <stop_token>
#include <vector>

#include "model/file/ByteReader.h"
#include "model/file/ObjectDetails.h"
#include "model/file/ReadProgress.h"

namespace brindlow {

// Where a mesh record's arrays lie in the file, and the mesh they are for.
struct MeshRecord {
  ModelObject* mesh = nullptr;
  uint32_t vertexCount = 0;
  uint32_t indexCount = 0;
  uint64_t positions = 0;
  uint64_t normals = 0;   // 0 when absent, as the following
  uint64_t textures = 0;  // 2 floats each
  uint64_t colours = 0;   // 4 floats each
  uint64_t indices = 0;   // absent for a set of points
};

// Turns the records' arrays into vertices and indices on all cores, in one block of memory. Positions
// are multiplied by `scale`. Normals and texture coordinates that are no finite numbers become zero:
// exporters write them for triangles without area. Throws for positions that are not finite and for
// indices out of range, naming the mesh.
void DecodeMeshes(const ByteSource& source, std::vector<MeshRecord>& records, float scale,
                  const std::stop_token& cancel, ReadProgress& progress);

}  // namespace brindlow
