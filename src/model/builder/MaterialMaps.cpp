/*
 * Turns the picture files of a material into textures in two stages that share one table of
 * picture types and shader properties. DecodeMaps reads the files and does the pixel work without
 * an engine material at hand, and ApplyMaps later moves the decoded images into textures. The
 * property pointers of the table travel along in each MaterialMap and are compared by address.
 */
#include "model/builder/MaterialMaps.h"

#include "engine/core/Log.h"
#include "model/file/ModelFormat.h"

namespace brindlow {
namespace {

using engine::Image;

struct MapKind {
  const char* type;
  const char* property;
  bool isColor;
};
constexpr const char* kMainMap = "Texture";
constexpr const char* kNormalMap = "_BumpMap";
// The rows hold kMainMap and kNormalMap themselves rather than equal literals, because the
// functions below compare these pointers and not their text.
constexpr MapKind kKinds[] = {
    {kMainMap, "_BaseMap", true},
    {"BumpMap", kNormalMap, false},
    {"HeightMap", "_ParallaxMap", false},
    {format::kEmissionMap, "_EmissionMap", true},
    {"MetallicMap", "_MetallicGlossMap", false},
    {"OcclusionMap", "_OcclusionMap", false},
    {"DetailTexture", "_DetailAlbedoMap", true},
    {"DetailBump", "_DetailNormalMap", false},
    {"DetailMask", "_DetailMask", false},
};

void AddOpacity(Image& image, const MaterialDefinition::MapFile& alphaMap) {
  const Image alpha = Image::Decode(alphaMap.bytes);
  if (alpha.IsEmpty()) return;
  if (alpha.Width() != image.Width() || alpha.Height() != image.Height()) {
    engine::Log::Warning("Albedo Texture and Alpha Texture are different dimensions - ignoring alpha");
    return;
  }
  // Equal dimensions, checked above, make index i the same pixel in both images.
  for (size_t i = 0; i < image.Pixels().size(); ++i) image.Pixels()[i].a = alpha.Pixels()[i].r;
}

}  // namespace

std::vector<MaterialMap> DecodeMaps(const MaterialDefinition& definition) {
  std::vector<MaterialMap> maps;
  for (const MapKind& kind : kKinds) {
    const MaterialDefinition::MapFile* file = definition.FindMapFile(kind.type);
    if (!file) continue;
    Image image = Image::Decode(file->bytes);
    if (image.IsEmpty()) continue;
    const auto* alphaMap = kind.type == kMainMap ? definition.FindMapFile(format::kAlphaMap) : nullptr;
    if (alphaMap) AddOpacity(image, *alphaMap);
    maps.push_back({kind.property, kind.isColor, file->filename, std::move(image)});
  }
  return maps;
}

void ApplyMaps(std::vector<MaterialMap> maps, engine::Material& material) {
  for (MaterialMap& map : maps) {
    if (!material.Has(map.property)) continue;
    const engine::TextureOptions options{.isColor = map.isColor};
    // File name and image are moved out of the list, which is why it is taken by value.
    material.SetTexture(map.property,
                        std::make_shared<engine::Texture>(std::move(map.filename), std::move(map.image), options));
    if (map.property == kNormalMap) material.EnableKeyword("_NORMALMAP");
  }
}

}  // namespace brindlow
