/*
 * Drops a mark for each minimum step of the owner, forgets marks once they fade, and rebuilds the
 * line from the owner's place back to the oldest mark, but only when something has changed.
 */
#include "engine/render/TrailRenderer.h"

#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"

namespace engine {

COMPONENT(TrailRenderer, BASE(LineRenderer), FIELD(fadeTime_), FIELD(minimumPointDistance_))

void TrailRenderer::OnEnable() {
  LineRenderer::OnEnable();
  Clear();
}

void TrailRenderer::Clear() {
  marks_.clear();
  points_.clear();
  Changed();
}

void TrailRenderer::OnLateUpdate() {
  const Vec3 place = Owner().Position();
  const double now = Clock::Now();
  const size_t before = marks_.size();
  while (!marks_.empty() && now - marks_.front().time > fadeTime_) marks_.pop_front();
  // No marks counts as moved, so back() below has a mark to look at.
  const bool moved = marks_.empty() || glm::distance(marks_.back().position, place) >= minimumPointDistance_;
  if (marks_.size() == before && !moved && !points_.empty() && points_.front() == place) return;
  if (moved) marks_.push_back({place, now});
  points_.clear();
  // Without this test a mark set just now would give two equal points at the start.
  if (marks_.back().position != place) points_.push_back(place);
  for (auto mark = marks_.rbegin(); mark != marks_.rend(); ++mark) points_.push_back(mark->position);
  Changed();
}

}  // namespace engine
