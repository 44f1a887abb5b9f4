/*
 * Finds where a line first enters the box of an active model, among instances listed from
 * construction to destruction.
 */
#include "ui/space/ModelBackstop.h"

#include "engine/math/Math.h"

using namespace engine;

namespace brindlow {

namespace {
std::vector<const ModelBackstop*> backstops;
}  // namespace

ModelBackstop::ModelBackstop(const SceneObject& model, const Bounds& localBounds)
    : model_(&model), localBounds_(localBounds) {
  backstops.push_back(this);
}
ModelBackstop::~ModelBackstop() {
  std::erase(backstops, this);
}

float ModelBackstop::FirstBetween(Vec3 from, Vec3 to) {
  float first = 1;
  for (const ModelBackstop* backstop : backstops) {
    if (!backstop->model_ || !backstop->model_->IsActive()) continue;
    // In the model's space the box needs no turning.
    const Vec3 start = backstop->model_->ToLocal(from), end = backstop->model_->ToLocal(to);
    const std::optional<float> distance = Hit({start, Normalized(end - start)}, backstop->localBounds_);
    // Dividing by the local length gives a fraction that compares across models: 2 of 8 is 0.25.
    // Hits past the end exceed 1 and lose to the initial value.
    if (distance && *distance > 0) first = std::min(first, *distance / glm::distance(start, end));
  }
  return first;
}

}  // namespace brindlow
