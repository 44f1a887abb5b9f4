/*
 * Holds a text label at an offset from a point on an object and draws a line between the two. The
 * point is stored in the object's own space, so each update turns it back into a world position,
 * moves the label and then renews the line. A subclass sets the text and points first; until then,
 * or while it reports its object as not shown, canvas and line are off. A pointer press lets a ray
 * steer the offset until release or disabling.
 */
#include "guides/objects/labels/BaseLabel.h"

#include <random>

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiText.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"

using namespace engine;

namespace brindlow {

FIELDS(BaseLabel, FIELD(canvas_).Required(), FIELD(labelText_).Required(), FIELD(line_).Required())

namespace {

constexpr float kRaycasterDelay = 1.5f;  // seconds: a new label mustn't catch the ray that has selected its part
constexpr float kSpreadDistance = 0.25f;
constexpr float kJitter = 0.1f;

// So that the labels of neighbouring parts don't coincide.
Vec3 Jitter() {
  static std::minstd_rand random;
  std::uniform_real_distribution<float> offset(-kJitter, kJitter);
  return {offset(random), offset(random), offset(random)};
}

}  // namespace

void BaseLabel::SetText(const std::string& text) {
  Owner().SetName(text);
  labelText_->SetText(text);
}

void BaseLabel::SetLabelPoints(Vec3 linePoint, SceneObject& relativeTransform, const Bounds& boundsOfObject) {
  objectsTransform_ = &relativeTransform;
  localLinePoint_ = relativeTransform.ToLocal(linePoint);
  // The length of the extents is the clearance: (0.3, 0.4, 0) gives 0.5. With the user 0.8 away,
  // the label goes only 0.4 out, before jitter.
  const float clearance = boundsOfObject.IsEmpty() ? 0 : glm::length(boundsOfObject.Extents());
  const Vec3 toUser = Camera::Main()->Owner().Position() - linePoint;
  // At most halfway to the user, or the label of a large part would end up behind them.
  labelOffset_ = Normalized(toUser) * std::min(clearance, glm::length(toUser) / 2) + Jitter();
  Owner().SetPosition(linePoint + labelOffset_);
}

Vec3 BaseLabel::LinePoint() const {
  return objectsTransform_ ? objectsTransform_->ToWorld(localLinePoint_) : Owner().Position();
}

void BaseLabel::SetLabelActiveState(bool isActive) {
  Owner().SetActive(isActive);
  // Once the group takes the pointer or a delay has been started, showing the label again
  // schedules nothing.
  CanvasGroup* group = canvas_->Get<CanvasGroup>();
  if (isActive && !group->TakesPointer() && !raycasterDelay_)
    raycasterDelay_ = CallAfter(kRaycasterDelay, [group] { group->SetTakesPointer(true); });
}

void BaseLabel::IncreaseDistance(Vec3 centre) {
  labelOffset_ += Normalized(Owner().Position() - centre) * kSpreadDistance;
}

void BaseLabel::DestroyLabel() {
  World::Get().DestroyNow(&Owner());
}

void BaseLabel::OnUpdate() {
  const bool isShown = objectsTransform_ && IsObjectShown();
  canvas_->SetActive(isShown);
  line_->Owner().SetActive(isShown);
  if (!isShown) return;
  const Vec3 linePoint = LinePoint();
  Move(linePoint);
  // Setting the points rebuilds the line, and most labels don't move.
  const Vec3 ends[] = {Owner().Position(), linePoint};
  if (!std::ranges::equal(line_->Points(), ends)) line_->SetPoints(ends);
}

void BaseLabel::Move(Vec3 linePoint) {
  // A dragged label takes its offset from the ray. If the line point moves from x = 1 to 3 with an
  // offset of 0.5, a following label goes from 1.5 to 3.5; one that doesn't follow stays at 1.5
  // and its offset becomes -1.5.
  if (draggingRay_)
    labelOffset_ = draggingRay_->Origin() + draggingRay_->GazeDirection() * pointerDistance_ + grabOffset_ - linePoint;
  else if (!FollowsObject())
    labelOffset_ = Owner().Position() - linePoint;
  if (!AreEqual(Owner().Position(), linePoint + labelOffset_)) Owner().SetPosition(linePoint + labelOffset_);
}

void BaseLabel::OnPointerDown(const PointerEvent& event) {
  draggingRay_ = GazeManager::Instance->GetGazeRayForPointerEventData(event);
  pointerDistance_ = glm::distance(draggingRay_->Origin(), event.Point());
  // Without this the label's origin would jump to the ray when grabbed.
  grabOffset_ = Owner().Position() - event.Point();
}

void BaseLabel::OnPointerUp(const PointerEvent&) {
  draggingRay_ = nullptr;
}

}  // namespace brindlow
