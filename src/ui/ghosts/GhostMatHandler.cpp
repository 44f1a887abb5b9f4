/*
 * Replaces the materials on a ghost's model layer with copies and animates them each frame.
 * Initialise takes the pulse curve from GlobalMaterialsManager and makes the copies; OnUpdate
 * samples the curve and writes opacity, and glow if asked for, into them. The phase comes from
 * that curve and not from GhostVisuals::SinTime.
 */
#include "ui/ghosts/GhostMatHandler.h"

#include <map>

#include "engine/core/Layers.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Renderable.h"
#include "ui/ghosts/GhostVisuals.h"
#include "ui/space/GlobalMaterialsManager.h"

namespace brindlow {

using engine::Color;
using engine::Material;

COMPONENT(GhostMatHandler)

namespace {

constexpr float kPulseSpeed = 0.2f;  // of the curve's time, in a second
constexpr float kAlphaMin = 0.01f, kAlphaMax = 0.15f;
constexpr float kEmissionAtRest = 1, kEmissionAtPeak = 0.3f;
constexpr float kGlow = 1.5f;

}  // namespace

void GhostMatHandler::Initialise(GhostVisuals& visuals, bool useGlowPulse) {
  visuals_ = &visuals;
  useGlowPulse_ = useGlowPulse;
  if (const GlobalMaterialsManager* global = GlobalMaterialsManager::Instance) pulseCurve_ = global->PulseCurve;
  PrepareRenderers();
}

// Renderers that shared a material share its copy, so that a pulse costs the same for a bolt and a whole machine.
void GhostMatHandler::PrepareRenderers() {
  std::map<std::shared_ptr<Material>, std::shared_ptr<Material>> copies;
  materials_.clear();
  for (auto* renderer : Owner().GetAllBelow<engine::Renderable>(engine::Reach::InactiveToo)) {
    if (renderer->Owner().Layer() != engine::kCadModelLayer) continue;
    auto materials = renderer->SharedMaterials();
    for (auto& material : materials) {
      if (!material) continue;
      // A reference into the map: null for a material met for the first time, and filled by the
      // next line for later renderers.
      auto& copy = copies[material];
      if (!copy) copy = materials_.emplace_back(MakeGhostMaterial(*material));
      material = copy;
    }
    // Puts the changed list back; the source materials themselves are not altered, so other
    // objects that use them keep their look.
    renderer->SetSharedMaterials(std::move(materials));
  }
}

std::shared_ptr<Material> GhostMatHandler::MakeGhostMaterial(const Material& source) const {
  constexpr int kTransparent = 3, kSourceAlpha = 5, kOneMinusSourceAlpha = 10, kAfterOpaque = 3000;
  auto ghost = Material::Copy(source);
  ghost->SetFloat("_PulseSpeed", 0);  // the shader's own pulse would interfere with this one
  // Without glow the copy keeps the blending of its source, and OnUpdate changes just its alpha.
  if (!useGlowPulse_) return ghost;
  ghost->SetInt("_Mode", kTransparent);
  ghost->SetInt("_SrcBlend", kSourceAlpha);
  ghost->SetInt("_DstBlend", kOneMinusSourceAlpha);
  // Drawn after opaque objects, so that those behind the ghost show through it.
  ghost->SetRenderOrder(kAfterOpaque);
  const Color colour = ghost->MainColor();
  ghost->SetMainColor({colour.r * kGlow, colour.g * kGlow, colour.b * kGlow, colour.a * kGlow});
  ghost->EnableKeyword("_EMISSION");
  return ghost;
}

void GhostMatHandler::OnUpdate() {
  // The curve's end time is needed to wrap around. With fewer than two keys pulse_ stays 0, which
  // means an alpha of 0.01.
  if (pulseCurve_.keys.size() > 1) {
    // Time moves on even while the visuals are disabled. At a speed of 0.2, a curve that ends at 1
    // repeats every 5 seconds.
    updateTime_ = engine::Repeat(updateTime_ + engine::Clock::Step() * kPulseSpeed, pulseCurve_.keys.back().time);
    pulse_ = pulseCurve_.At(updateTime_);
  }
  if (!visuals_ || !visuals_->VisualsEnabled) return;
  const float glow = GetEmissionValueForPulse();
  for (const auto& material : materials_) {
    Color colour = material->MainColor();
    colour.a = GetAlphaValueForPulse();
    material->SetMainColor(colour);
    // Green and blue go from 1.5 at pulse 0 to 0.45 at pulse 1, while alpha rises from 0.01 to
    // 0.15.
    if (useGlowPulse_) material->SetColor("_EmissionColor", {0, kGlow * glow, kGlow * glow, glow});
  }
}

float GhostMatHandler::GetAlphaValueForPulse() const {
  return engine::Lerp(kAlphaMin, kAlphaMax, pulse_);
}

float GhostMatHandler::GetEmissionValueForPulse() const {
  return engine::Lerp(kEmissionAtRest, kEmissionAtPeak, pulse_);
}

}  // namespace brindlow
