/*
 * Draws a tapering double trail from a start object to an end object, once for each pulse of a
 * GhostVisuals. Initialise builds the trails and finds an anchor vertex on both objects, so it
 * must come before StartRun. MovePoint then waits for StartPulse, has DrawCurve lay out a fresh
 * random curve, and lets RunAlong move the head along it. The narrow trail is a child of the head,
 * so moving the head moves both.
 */
#include "ui/ghosts/GhostLineHandler.h"

#include <numbers>
#include <random>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/TrailRenderer.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/ghosts/GhostVisuals.h"
#include "ui/space/GlobalMaterialsManager.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(GhostLineHandler)

namespace {

constexpr int kCurvePoints = 50;
constexpr int kSampledVertices = 10;
// Run and fade together take 7π/8, about 2.75 s, which is less than the π seconds of one pulse.
// MovePoint is therefore waiting again before StartPulse next turns true for its single frame;
// longer times could miss it.
constexpr float kRunSeconds = std::numbers::pi_v<float> / 2;
constexpr float kFadeSeconds = 3 * std::numbers::pi_v<float> / 8;

engine::TrailRenderer* CreateTrail(const char* name, SceneObject& parent, float width,
                                   std::shared_ptr<engine::Material> material) {
  auto* trail = parent.World().Create(name, &parent)->Add<engine::TrailRenderer>();
  // Stays off until RunAlong has put the head at the start of a curve.
  trail->SetEnabled(false);
  trail->SetWidths(width, 0);
  trail->SetMinimumPointDistance(0.001f);
  trail->SetFadeTime(kFadeSeconds);
  if (material) trail->SetSharedMaterial(std::move(material));
  return trail;
}

}  // namespace

void GhostLineHandler::Initialise(GhostVisuals& visuals, SceneObject& start, SceneObject& end) {
  // Later calls keep the existing trails and search for the two ends anew.
  if (!head_) {
    visuals_ = &visuals;
    const GlobalMaterialsManager* materials = GlobalMaterialsManager::Instance;
    trails_[0] = CreateTrail("GhostTrail", Owner(), 0.003f, materials ? materials->GhostTrailMat() : nullptr);
    head_ = &trails_[0]->Owner();
    trails_[1] = CreateTrail("GhostTrail2", *head_, 0.0015f, materials ? materials->GhostTrailMat2() : nullptr);
  }
  // Each end is the vertex nearest to the other object, so the trail spans the gap between facing
  // sides.
  start_ = GetPointOnMesh(start, &end);
  end_ = GetPointOnMesh(end, &start);
}

GhostLineHandler::LinePoint GhostLineHandler::GetPointOnMesh(SceneObject& meshContainer, const SceneObject* closestTo) {
  // Vertex stays zero here, so when no mesh qualifies the point is the container's own origin.
  LinePoint best{&meshContainer};
  const auto renderers = meshContainer.GetAllBelow<engine::MeshRenderer>();
  if (renderers.empty()) {
    engine::Log::Warning("No mesh filter found on {}; using transform centre for ghost line.", meshContainer.Name());
    return best;
  }
  const Vec3 target = TransformExtensions::RendererBounds(closestTo ? closestTo : &meshContainer).Centre();
  float bestDistance = std::numeric_limits<float>::infinity();
  for (const engine::MeshRenderer* renderer : renderers) {
    SceneObject& object = renderer->Owner();
    if (object.Layer() != engine::kCadModelLayer || !renderer->Mesh()) continue;
    // Bringing the target into the mesh's frame once saves transforming each sampled vertex to
    // world space.
    const Vec3 localTarget = object.ToLocal(target);
    const auto vertices = renderer->Mesh()->Vertices();
    // 1000 vertices give a step of 100 and ten samples; 4 vertices round to 0, which max raises to
    // 1, as a step of 0 would never end the loop.
    const size_t step = std::max(1, engine::RoundToInt(static_cast<double>(vertices.size()) / kSampledVertices));
    for (size_t i = 0; i < vertices.size(); i += step) {
      const float distance = glm::distance(vertices[i].position, localTarget);
      if (distance >= bestDistance) continue;
      bestDistance = distance;
      best = {&object, vertices[i].position};
    }
  }
  return best;
}

GhostLineHandler::LinePoint GhostLineHandler::GetLinePointAtRendererCentre(SceneObject& rendererParent) {
  return {&rendererParent, rendererParent.ToLocal(TransformExtensions::RendererBounds(&rendererParent).Centre())};
}

Vec3 GhostLineHandler::DetermineCurveOffset(Vec3 start, Vec3 end) {
  constexpr float kStraightBelow = 0.2f;  // metres
  const float distance = glm::distance(start, end);
  if (distance < kStraightBelow) return Vec3(0);
  static std::minstd_rand random(std::random_device{}());
  // The bend grows with the square of the distance, within limits: 0.5 m gives 0.25, while 1 m or
  // more gives 1.
  const float reach = std::clamp(distance * distance, 0.1f, 1.0f);
  std::uniform_real_distribution<float> share(0, reach / 2);
  const float a = share(random), b = share(random);
  // Since a and b stay within reach / 2 and reach is at most 1, the third part is at least reach /
  // 2, so the curve always bends visibly. The shuffle picks the axis that gets it.
  std::array offset{a, b, reach - a * a - b * b};
  std::shuffle(offset.begin(), offset.end(), random);
  return {offset[0], offset[1], offset[2]};
}

Vec3 GhostLineHandler::CubicCurve(Vec3 start, Vec3 control1, Vec3 control2, Vec3 end, float t) {
  const float s = 1 - t;
  return s * s * s * start + 3 * s * s * t * control1 + 3 * s * t * t * control2 + t * t * t * end;
}

std::vector<Vec3> GhostLineHandler::DrawCurve() const {
  const Vec3 start = start_.GlobalPos(), end = end_.GlobalPos();
  // Both control points are the same, so with a zero offset the path is start + t³ · (end -
  // start): halfway through the run the head has covered an eighth of the way, and it speeds up
  // towards the end.
  const Vec3 control = start + DetermineCurveOffset(start, end);
  std::vector<Vec3> curve;
  for (int i = 0; i < kCurvePoints; ++i)
    curve.push_back(CubicCurve(start, control, control, end, static_cast<float>(i) / kCurvePoints));
  return curve;
}

engine::Routine GhostLineHandler::MovePoint() {
  // Also true once the visuals are gone, as the wait would otherwise never end.
  const auto pulseBegins = [this] { return !visuals_ || visuals_->StartPulse; };
  do {
    co_await engine::Until(pulseBegins);
    if (!head_ || !start_.MeshTransform || !end_.MeshTransform) break;
    co_await RunAlong(DrawCurve());
    // Lets the tail fade out before the trails are hidden.
    co_await engine::Seconds(kFadeSeconds);
    ShowTrails(false);
  } while (visuals_ && visuals_->VisualsEnabled);
}

// Each segment between two points takes the same time.
engine::Task<> GhostLineHandler::RunAlong(std::vector<Vec3> curve) {
  // Move first, then clear, then show: otherwise a streak would join the end of the last run to
  // the new start.
  head_->SetPosition(curve.front());
  PauseTrail();
  ShowTrails(true);
  const auto last = static_cast<float>(curve.size() - 1);
  for (float place = 0; place < last;) {
    co_await engine::NextFrame();
    // The head can be destroyed while the routine waits for a frame.
    if (!head_) break;
    place = std::min(last, place + engine::Clock::Step() / kRunSeconds * kCurvePoints);
    // At the last place, 49, this gives segment 48 with a fraction of 1, which is the final point,
    // and never reads past the end.
    const size_t stretch = std::min(static_cast<size_t>(place), curve.size() - 2);
    head_->SetPosition(engine::Lerp(curve[stretch], curve[stretch + 1], place - static_cast<float>(stretch)));
  }
}

void GhostLineHandler::ShowTrails(bool areShown) {
  for (const auto& trail : trails_)
    if (trail) trail->SetEnabled(areShown);
}

void GhostLineHandler::PauseTrail() {
  for (const auto& trail : trails_)
    if (trail) trail->Clear();
  ShowTrails(false);
}

}  // namespace brindlow
