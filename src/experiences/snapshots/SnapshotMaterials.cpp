/*
 * Turns the colour texts of an instance into a material and keeps the override for later
 * instances. A specular colour leads to a glossy, possibly transparent material, its absence to an
 * opaque block colour. The returned pointers belong to the two maps, which drop no entry before
 * this object ends.
 */
#include "experiences/snapshots/SnapshotMaterials.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/data/Text.h"
#include "engine/math/Math.h"
#include "model/ModelMaterials.h"

namespace brindlow {

using engine::Material;
using engine::Vec3;

namespace {

std::optional<Vec3> ParseColour(const std::string& text) {
  const std::vector<std::string_view> pieces = engine::Split(text, ' ');
  // Pieces after the third are ignored: "0.2 0.4 0.6 1" gives (0.2, 0.4, 0.6).
  if (pieces.size() < 3) return std::nullopt;
  Vec3 colour;
  for (int i = 0; i < 3; ++i) {
    const std::optional<float> value = engine::ParseFloat(pieces[i]);
    if (!value || !std::isfinite(*value)) return std::nullopt;
    colour[i] = *value;
  }
  return colour;
}

std::shared_ptr<Material> MakeMaterial(const std::string& name, Vec3 diffuse, float opacity) {
  constexpr int kSourceAlpha = 5;  // also fades the reflections: at opacity 0 nothing shows
  const ModelMaterials& looks = ModelMaterials::Current();
  // A copy, so that the changes below don't reach the model's shared looks. Opacity 1 takes the
  // opaque one, 0.99 already the transparent one.
  auto material = Material::Copy(opacity < 1 ? *looks.TransparentMaterial : *looks.OpaqueMaterial);
  material->SetName(name);
  material->SetMainColor({diffuse.r, diffuse.g, diffuse.b, opacity});
  if (opacity < 1) material->SetInt("_SrcBlend", kSourceAlpha);
  return material;
}

// The renderer has no specular colour: as in a model's own materials, its brightness makes the surface metallic.
void SetGloss(Material& material, const SnapshotInstance& instance, Vec3 specular) {
  constexpr Vec3 kLuminance(0.2126f, 0.7152f, 0.0722f);
  // The weights add up to 1, so a grey of 0.5 has brightness 0.5; with Ns 400 the surface becomes
  // 0.2 metallic.
  material.SetFloat("_Metallic", engine::Clamp01(glm::dot(specular, kLuminance) * instance.Ns / 1000));
  material.SetFloat("_Smoothness", engine::Clamp01(instance.Ps / 100));
}

}  // namespace

MaterialOverride* SnapshotMaterials::OverrideFor(const SnapshotInstance& instance) {
  // The caller must have checked that the instance names a material.
  const std::string& name = *instance.material;
  if (const auto known = named_.find(name); known != named_.end()) return known->second.get();
  const std::optional<Vec3> diffuse = ParseColour(instance.Kd), specular = ParseColour(instance.Ks);
  // An empty Ks is allowed and means a block colour; one with text that can't be read is refused.
  if (!diffuse || (!specular && !instance.Ks.empty())) {
    engine::Log::Warning("Incorrectly defined material found, ignoring this material override");
    return nullptr;
  }
  // A new key gets an empty entry, filled below through this reference. Block colours carry Kd in
  // the key, so one name can stand for several colours.
  std::unique_ptr<MaterialOverride>& made = specular ? named_[name] : blockColours_[name + '\n' + instance.Kd];
  if (made) return made.get();
  const auto material = MakeMaterial(name, *diffuse, specular ? engine::Clamp01(instance.d) : 1);
  if (specular)
    SetGloss(*material, instance, *specular);
  else
    engine::Log::Info("Assuming Block Colour ");
  made = std::make_unique<MaterialOverride>(MaterialOverride::Stage::Look, material);
  return made.get();
}

}  // namespace brindlow
