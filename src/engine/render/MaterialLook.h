#pragma once

#include <cstdint>
#include <cstring>

#include "engine/math/Types.h"
#include "engine/render/gl/Device.h"

namespace engine {

class Material;

// The shaders' numbers, as Shader::Id gives them.
enum class ShaderKind : uint8_t {
  Lit,
  Unlit,
  VertexColors,
  PointCloud,
  Line,
  Particle,
  Ghost,
  Grid,
  OutlineMask,
  OutlineFill,
  Projection,
  SkyPanorama,
  SkyGradient,
  Fault,
  Count,
};

inline constexpr int kMaterialTextures = 5;
enum MaterialTexture { kBaseMap, kNormalMap, kSurfaceMap, kOcclusionMap, kEmissionMap };

// What parts must share to be drawn by one command.
struct DrawKey {
  ShaderKind shader = ShaderKind::Lit;
  gpu::Topology topology = gpu::Topology::Triangles;
  bool discards = false;    // has holes: cut out by alpha or by the section volumes
  bool isMirrored = false;  // a negative scale reverses the triangles' winding
  int32_t order = 2000;
  gpu::DrawState state;
  uint32_t textures[kMaterialTextures];  // slots, UINT32_MAX for none

  DrawKey() { std::fill(std::begin(textures), std::end(textures), UINT32_MAX); }
  bool HasTextures() const {
    return std::any_of(std::begin(textures), std::end(textures), [](uint32_t slot) { return slot != UINT32_MAX; });
  }
  bool IsSeeThrough() const { return order > 2500; }
  friend bool operator==(const DrawKey&, const DrawKey&) = default;
};

// A material's values in the layout that the shaders read.
struct MaterialData {
  Vec4 color{1};               // linear light, and alpha
  Vec4 emission{0};            // linear light; w: alpha below which pixels are discarded
  Vec4 surface{0, 0.5, 1, 1};  // metallic, smoothness, bump strength, occlusion strength
  Vec4 mapTransform{1, 1, 0, 0};
  Vec4 extra{0};      // by shader
  uint32_t maps = 0;  // a bit for each texture that there is
  uint32_t isSectioned = 0;
  uint32_t padding[2] = {};
};
static_assert(sizeof(MaterialData) == 96);

DrawKey KeyOf(const Material& material);  // for triangles
MaterialData DataOf(const Material& material);

// Converts an sRGB value to linear light; also above 1.
float ToLight(float shown);
Vec3 ToLight(const Color& shown);

}  // namespace engine
