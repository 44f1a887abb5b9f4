/*
 * Shows a text on a pointer ray after a delay and takes it away again. ShowTooltip sets the text
 * and files a request with the timer; OnUpdate asks the timer and does the actual showing and
 * hiding. While the text is up, OnLateUpdate places it, scales it and decides whether panels may
 * cover it. The component enables itself on a request and disables itself on hiding.
 */
#include "input/pointer/GazeRayTooltip.h"

#include "engine/app/DesktopView.h"
#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiText.h"
#include "input/pointer/GazeRayHandler.h"

namespace brindlow {

using engine::Clock;

COMPONENT(GazeRayTooltip, FIELD(offsetPercent_), FIELD(tooltipDelayTime_), FIELD(tooltipShowTime_),
          FIELD(toolTipRoot_).Required(), FIELD(lookAtCamera_), FIELD(toolTipText_).Required())

namespace {

constexpr float kNearest = 0.2f;  // metres
constexpr int kBeforePanels = 50, kBehindPanels = -1;

// True if a ray from the eyes through at least one corner of the card meets a panel.
bool LiesOverPanel(engine::Canvas& card, const engine::Vec3& eyes) {
  return std::ranges::any_of(engine::RectOf(card.Owner()).WorldCorners(), [&](const engine::Vec3& corner) {
    return bool(engine::UiInput::Get().Cast({.ray = {eyes, engine::Normalized(corner - eyes)}}));
  });
}

}  // namespace

void GazeRayTooltip::OnWake() {
  HideTooltip();
}

// A request while the text still waits starts the delay afresh: asked at 10.0 s and 10.5 s with a
// delay of 1 s, it appears at 11.5 s. With the behaviour switched off, the request is dropped
// before its frame is noted.
void GazeRayTooltip::ShowTooltip(const std::string& tip, bool isFollowingUser) {
  if (!tooltipBehaviourEnabled_) return;
  toolTipText_->SetText(tip);
  askedInFrame_ = Clock::Frame();
  if (lookAtCamera_) lookAtCamera_->SetEnabled(isFollowingUser);
  if (!isFollowingUser && gazeRayHandler_) toolTipRoot_->SetForward(gazeRayHandler_->Normal());
  timer_.Request(toolTipRoot_->IsActive(), tooltipDelayTime_, tooltipShowTime_);
  SetEnabled(true);
}

void GazeRayTooltip::HideTooltip() {
  // Also drops a request whose delay is still running.
  timer_.Cancel();
  toolTipRoot_->SetActive(false);
  SetEnabled(false);
}

bool GazeRayTooltip::WasAskedForInThisFrame() const {
  return askedInFrame_ == Clock::Frame();
}

void GazeRayTooltip::SetTooltipBehaviourEnabled(bool isEnabled) {
  tooltipBehaviourEnabled_ = isEnabled;
  HideTooltip();
}

void GazeRayTooltip::OnUpdate() {
  if (timer_.MustShow(tooltipShowTime_)) Show();
  if (timer_.MustHide()) HideTooltip();
}

// Keeps its apparent size at any distance. At a desk, where the hand is out of view, it follows the mouse.
void GazeRayTooltip::OnLateUpdate() {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera || !toolTipRoot_->IsActive()) return;
  const bool isAtMouse = gazeRayHandler_ && engine::DesktopView::IsInUse();
  if (isAtMouse)
    toolTipRoot_->SetPose(gazeRayHandler_->Position(), camera->Owner().Rotation());
  else if (wasAtMouse_)
    toolTipRoot_->SetLocalPosition(engine::Vec3(0));
  if (lookAtCamera_ && (isAtMouse || wasAtMouse_)) lookAtCamera_->SetEnabled(!isAtMouse);
  wasAtMouse_ = isAtMouse;
  const float distance = glm::distance(camera->Owner().Position(), toolTipRoot_->Position());
  // The scale is the distance in metres: 2 at 2 m. Nearer than kNearest it stays at 0.2, so the
  // text never shrinks to nothing.
  toolTipRoot_->SetLocalScale(engine::Vec3(std::max(distance, kNearest)));
  auto* card = toolTipRoot_->GetBelow<engine::Canvas>();
  if (!card) return;
  if (isAtMouse) engine::DesktopView::KeepInside(*toolTipRoot_, engine::RectOf(card->Owner()));

  // What the name of a part would cover is the panel that the user reads.
  const bool isOnPanel = gazeRayHandler_ && gazeRayHandler_->IsOnUI();
  const bool givesWay = !isAtMouse && !isOnPanel && LiesOverPanel(*card, camera->Owner().Position());
  card->SetOrder(givesWay ? kBehindPanels : kBeforePanels);
  card->SetOnTop(!givesWay);
}

void GazeRayTooltip::Show() {
  if (offsetPercent_ > 0 && gazeRayHandler_) {
    engine::Vec3 place = Owner().LocalPosition();
    // With a ray of 4 m and a fraction of 0.5, z becomes 2.
    place.z = gazeRayHandler_->Distance() * offsetPercent_;
    Owner().SetLocalPosition(place);
  }
  toolTipRoot_->SetActive(true);
}

}  // namespace brindlow
