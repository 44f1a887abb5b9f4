// The binary model file: what its reader and its writers agree on. Little-endian, no padding.
//
//   version u8 | assembly: flags, root name, units, instances, objects | details: flags, models, materials
//
// Flags are bits that say which of a record's fields follow. Files older than version 3 leave the
// 32-bit ones out; a record then has the default of its version.
#pragma once

#include <cstdint>

namespace brindlow::format {

inline constexpr uint8_t kNewestVersion = 3;

// Every byte of every text is combined with it by exclusive-or.
inline constexpr uint8_t kTextKey = 0x5A;

inline constexpr float kMillimetresPerMetre = 1000;
inline constexpr float kSpecularLevelUnit = 1000;  // the level is stored in thousandths

namespace AssemblyDefProps {
enum : uint32_t { None = 0, HasInstances = 1, HasObjects = 2 };
inline constexpr uint32_t kBeforeVersion3 = HasInstances | HasObjects;
}  // namespace AssemblyDefProps

namespace InstanceProps {  // always stored, as one byte
enum : uint8_t { None = 0, HasPosition = 1, HasScale = 2, HasTransform = 4, HasScales = 8 };
}

namespace ObjectDefProps {
enum : uint32_t { None = 0, HasChildren = 1 };
inline constexpr uint32_t kBeforeVersion3 = HasChildren;
}  // namespace ObjectDefProps

namespace ObjectDetProps {
enum : uint32_t { None = 0, HasModels = 1, HasMaterials = 2 };
inline constexpr uint32_t kBeforeVersion3 = HasModels | HasMaterials;
}  // namespace ObjectDetProps

namespace ModelDataProps {
enum : uint32_t { None = 0, HasModels = 1 };
inline constexpr uint32_t kBeforeVersion3 = HasModels;
}  // namespace ModelDataProps

namespace VertProps {
enum : uint32_t { None = 0, HasCoords = 1, HasNorms = 2, HasUVs = 4, HasRGBA = 8, HasFaces = 16 };
inline constexpr uint32_t kBeforeVersion2 = HasCoords | HasNorms | HasFaces;
inline constexpr uint32_t kVersion2 = HasCoords | HasNorms | HasUVs | HasFaces;
}  // namespace VertProps

namespace MaterialProps {  // always stored, as one byte
enum : uint8_t {
  None = 0,
  HasDiffuse = 1,
  HasAlpha = 2,
  HasSpecular = 4,
  HasEmission = 8,
  HasAmbient = 16,
  HasShininess = 32,
  HasMapFiles = 64  // before version 2 the bit means nothing: no maps are stored
};
}

// The map types that the reader itself looks at; the others only matter to who builds materials.
inline constexpr const char* kAlphaMap = "TextureAlpha";
inline constexpr const char* kEmissionMap = "TextureSpecularExponent";

}  // namespace brindlow::format
