/*
 * Turns a material's named properties into the two forms that drawing needs: a DrawKey, which says
 * what can share one draw command, and a MaterialData, which holds the numbers for the shaders.
 * Both are read afresh from the material at each call, and nothing but the property ids is kept,
 * so a changed material has to be converted again. Colours go from sRGB to linear light on the
 * way; alpha stays as it is.
 */
#include "engine/render/MaterialLook.h"

#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace engine {

// The sRGB curve: a straight piece near black and a power above it. A shown 0.5 becomes (0.555 /
// 1.055) ^ 2.4, about 0.214.
float ToLight(float shown) {
  if (shown <= 0) return 0;
  return shown <= 0.04045f ? shown / 12.92f : std::pow((shown + 0.055f) / 1.055f, 2.4f);
}

Vec3 ToLight(const Color& shown) {
  return {ToLight(shown.r), ToLight(shown.g), ToLight(shown.b)};
}

namespace {

Vec4 WithAlpha(const Color& color) {
  return Vec4(ToLight(color), color.a);
}

// Looked up once: this runs for every material that changes.
struct Ids {
  // In the order of MaterialTexture: the position here is also the index in DrawKey::textures and
  // the bit in MaterialData::maps.
  PropertyId textures[kMaterialTextures] = {"_BaseMap", "_BumpMap", "_MetallicGlossMap", "_OcclusionMap",
                                            "_EmissionMap"};
  PropertyId dstBlend = "_DstBlend", zWrite = "_ZWrite", zTest = "_ZTest", cull = "_Cull", alphaClip = "_AlphaClip";
  PropertyId cutoff = "_Cutoff", performSectioning = "_PerformSectioning", alphaTest = "_ALPHATEST_ON";
  PropertyId baseColor = "_BaseColor", baseMapPlace = "_BaseMap_ST", emissionColor = "_EmissionColor";
  PropertyId metallic = "_Metallic", smoothness = "_Smoothness", bumpScale = "_BumpScale";
  PropertyId occlusionStrength = "_OcclusionStrength", size = "_Size", pulseSpeed = "_PulseSpeed";
  PropertyId outlineColor = "_OutlineColor", outlineWidth = "_OutlineWidth", gridSize = "_GridSize";
  PropertyId lineWidth = "_LineWidth", fadeDistance = "_FadeDistance", backColor = "_BackColor";
  PropertyId clearRadius = "_ClearRadius", shading = "_Shading";
};

const Ids& Id() {
  static const Ids ids;
  return ids;
}

bool IsCutOut(const Material& material) {
  return material.GetFloat(Id().alphaClip) > 0.5f || material.IsKeywordEnabled(Id().alphaTest);
}

// A shader without _Cull needs the test up front: reading the missing value gives 0, which would
// mean drawing both sides.
gpu::Cull CullOf(const Material& material) {
  if (!material.Has(Id().cull)) return gpu::Cull::Back;
  const int value = material.GetInt(Id().cull);
  return value == 0 ? gpu::Cull::Nothing : value == 1 ? gpu::Cull::Front : gpu::Cull::Back;
}

// Outlines take two steps: the mask marks its pixels in the stencil without colour, and the fill
// paints only outside the marks. The clamp keeps the cast in range: a missing _ZTest, read as 0,
// counts as 1.
void SetOutlineState(DrawKey& key, const Material& material) {
  const int test = glm::clamp(material.GetInt(Id().zTest), 1, 8);
  key.state.depthTest = static_cast<gpu::Compare>(test);
  key.state.writesDepth = false;
  key.state.cull = gpu::Cull::Nothing;
  const bool isMask = key.shader == ShaderKind::OutlineMask;
  key.state.writesColor = !isMask;
  key.state.stencil = isMask ? gpu::Stencil::Mark : gpu::Stencil::OutsideMarks;
  key.state.blend = isMask ? gpu::Blend::Off : gpu::Blend::Premultiplied;
}

}  // namespace

DrawKey KeyOf(const Material& material) {
  DrawKey key;
  key.shader = static_cast<ShaderKind>(material.Shader().Id());
  key.order = material.RenderOrder();
  if (key.shader == ShaderKind::OutlineMask || key.shader == ShaderKind::OutlineFill) {
    SetOutlineState(key, material);
    return key;
  }
  key.state.cull = CullOf(material);
  key.state.writesDepth = material.GetFloat(Id().zWrite) > 0.5f;
  const int blend = material.GetInt(Id().dstBlend);
  key.state.blend = blend == 0 ? gpu::Blend::Off : blend == 1 ? gpu::Blend::Add : gpu::Blend::Premultiplied;
  if (key.shader == ShaderKind::Projection) {  // seen from inside too
    // Has to follow CullOf, whose choice it replaces. The box's far faces stay in view when the
    // camera stands inside it, and without a depth test the surfaces in front of those faces don't
    // hide them.
    key.state.cull = gpu::Cull::Front;
    key.state.depthTest = gpu::Compare::Always;
  }
  key.discards =
      IsCutOut(material) || material.GetFloat(Id().performSectioning) > 0.5f || material.GetFloat(Id().clearRadius) > 0;
  // Places without a texture keep UINT32_MAX, so that materials with the same textures compare
  // equal.
  for (int i = 0; i < kMaterialTextures; ++i)
    if (const auto texture = material.GetTexture(Id().textures[i])) key.textures[i] = texture->RenderSlot();
  return key;
}

MaterialData DataOf(const Material& material) {
  const Ids& id = Id();
  MaterialData data;
  data.color = WithAlpha(material.GetColor(id.baseColor));
  // Without cut-out the limit is -1, which no alpha from 0 to 1 falls below, so nothing is
  // discarded.
  data.emission =
      Vec4(ToLight(material.GetColor(id.emissionColor)), IsCutOut(material) ? material.GetFloat(id.cutoff) : -1);
  data.surface = {material.GetFloat(id.metallic), material.GetFloat(id.smoothness), material.GetFloat(id.bumpScale),
                  material.GetFloat(id.occlusionStrength)};
  if (material.Has(id.baseMapPlace)) data.mapTransform = material.GetVector(id.baseMapPlace);
  for (int i = 0; i < kMaterialTextures; ++i)
    if (material.GetTexture(id.textures[i])) data.maps |= 1u << i;
  data.isSectioned = material.GetFloat(id.performSectioning) > 0.5f;
  data.extra.y = material.GetFloat(id.clearRadius);
  // What extra means depends on the shader. Its y is the clear radius set above, except for the
  // grid, which replaces all four numbers.
  switch (static_cast<ShaderKind>(material.Shader().Id())) {
    case ShaderKind::PointCloud:
      data.extra.x = material.GetFloat(id.size);
      data.extra.z = material.GetFloat(id.shading);
      break;
    case ShaderKind::Ghost:
      data.extra.x = material.GetFloat(id.pulseSpeed);
      break;
    case ShaderKind::OutlineFill:
      data.color = WithAlpha(material.GetColor(id.outlineColor));
      data.extra.x = material.GetFloat(id.outlineWidth);
      break;
    case ShaderKind::Grid: {
      const Color back = material.GetColor(id.backColor);
      // The grid's back colour travels in the emission. There w keeps the cut-out limit, so the
      // colour's alpha goes to extra.w.
      data.emission = Vec4(ToLight(back), data.emission.w);
      data.extra = {material.GetFloat(id.gridSize), material.GetFloat(id.lineWidth), material.GetFloat(id.fadeDistance),
                    back.a};
      break;
    }
    default:
      break;
  }
  return data;
}

}  // namespace engine
