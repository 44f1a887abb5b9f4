#include "ui/space/BuriedCanvasHandler.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiImage.h"

using namespace engine;

namespace brindlow {

COMPONENT(BuriedCanvasHandler, FIELD(watched_), FIELD(followers_), FIELD(obstacleLayers_))

namespace {

constexpr double kCheckSeconds = 0.1;
constexpr size_t kSamplesPerCheck = 16;  // for each watched object

// Whether something stands before the middle of the surface, or cuts through it anywhere.
bool IsCovered(const UiImage& surface, Vec3 eyes, LayerMask obstacles) {
  constexpr float kHalfThickness = 0.002f;  // metres
  const std::array<Vec3, 4> corners = RectOf(surface.Owner()).WorldCorners();
  const Vec3 middle = (corners[0] + corners[2]) * 0.5f;
  const Vec3 toMiddle = middle - eyes;
  if (Physics::CastRay({eyes, Normalized(toMiddle)}, glm::length(toMiddle), obstacles)) return true;
  const Vec3 halfSize(glm::distance(corners[0], corners[3]) / 2, glm::distance(corners[0], corners[1]) / 2,
                      kHalfThickness);
  return !Physics::OverlapBox(middle, halfSize, surface.Owner().Rotation(), obstacles).empty();
}

}  // namespace

void BuriedCanvasHandler::OnLateUpdate() {
  if (!Camera::Main() || Clock::Now() < checkTime_) return;
  checkTime_ = Clock::Now() + kCheckSeconds;
  if (std::ranges::none_of(watched_, [this](const SceneObject* root) { return root && IsBuried(*root); }))
    return PutBack();
  for (const auto* roots : {&watched_, &followers_})
    for (const SceneObject* root : *roots)
      if (root) Lift(*root);
}

// Samples the surfaces that can be pointed at.
bool BuriedCanvasHandler::IsBuried(const SceneObject& root) const {
  std::vector<UiImage*> surfaces = root.GetAllBelow<UiImage>();
  std::erase_if(surfaces, [](const UiImage* image) { return !image->TakesPointer(); });
  const Vec3 eyes = Camera::Main()->Owner().Position();
  const size_t stride = (surfaces.size() + kSamplesPerCheck - 1) / kSamplesPerCheck;
  for (size_t i = 0; i < surfaces.size(); i += stride)
    if (IsCovered(*surfaces[i], eyes, obstacleLayers_)) return true;
  return false;
}

void BuriedCanvasHandler::Lift(const SceneObject& root) {
  for (Canvas* canvas : root.GetAllBelow<Canvas>()) {
    if (canvas->IsOnTop()) continue;
    canvas->SetOnTop(true);
    lifted_.emplace_back(canvas);
  }
}

void BuriedCanvasHandler::PutBack() {
  for (Canvas* canvas : std::exchange(lifted_, {}))
    if (canvas) canvas->SetOnTop(false);
}

}  // namespace brindlow
