/*
 * Shows a label and a line of three points that runs from the label over an elbow to an origin
 * node. SetMessage fills in the text and activates the owner, and a default text can be kept for
 * RestoreDefaultMessage. OnLateUpdate lays out the line again and switches the owner off once a
 * set time has passed. validTooltip_ can block showing, and lineEnabled_ decides whether
 * ShowOriginNode has an effect.
 */
#include "input/hints/ControllerTooltip.h"

#include "engine/app/DesktopView.h"
#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiText.h"

namespace brindlow {

using engine::Vec2;
using engine::Vec3;

COMPONENT(ControllerTooltip, FIELD(orientation_), FIELD(line_).Required(), FIELD(elbowOffset_),
          FIELD(customElbowTransform_), FIELD(originNode_).Required(), FIELD(labelNode_).Required(),
          FIELD(labelRectTransform_).Required(), FIELD(titleText_).Required(), FIELD(bodyText_).Required())

namespace {

struct Side {
  Vec2 pivot;  // of the label: the edge that the line comes from
  Vec3 elbow;  // direction from the label to the bend of the line
};
// For Left, the pivot (1, 0.5) is the middle of the label's right edge, and the elbow lies from
// there along +x.
Side SideOf(ControllerTooltipOrientation orientation) {
  switch (orientation) {
    case ControllerTooltipOrientation::Above:
      return {{0.5f, 0}, {0, 0, -1}};
    case ControllerTooltipOrientation::Below:
      return {{0.5f, 1}, {0, 0, 1}};
    case ControllerTooltipOrientation::Left:
      return {{1, 0.5f}, {1, 0, 0}};
    case ControllerTooltipOrientation::Right:
      return {{0, 0.5f}, {-1, 0, 0}};
  }
  return {{0.5f, 0.5f}, Vec3(0)};
}

}  // namespace

void ControllerTooltip::Initialise() {
  if (std::exchange(hasInitialised_, true)) return;
  // The points are given as local positions, so the line must not take them for world ones.
  line_->SetUsesWorldSpace(false);
  line_->SetPointCount(3);
  originNode_->SetActive(false);
}

void ControllerTooltip::SetMessage(const ControllerTooltipMessage& message, bool isDefaultMessage) {
  SetMessage(message.Title(), message.Body(), isDefaultMessage);
}

void ControllerTooltip::SetMessage(const std::string& title, const std::string& body, bool isDefaultMessage) {
  titleText_->SetText(title);
  bodyText_->SetText(body);
  bodyText_->Owner().SetActive(!body.empty());
  // When validTooltip_ is false the new text is stored all the same, but nothing appears.
  SetTooltipActive(true);
  if (isDefaultMessage) SetDefault(title, body);
}

void ControllerTooltip::SetDefault(std::string title, std::string body) {
  defaultTitleText_ = std::move(title);
  defaultBodyText_ = std::move(body);
}

void ControllerTooltip::RestoreDefaultMessage() {
  // A title or a body alone still counts as a default; only when both are empty is the tooltip
  // hidden.
  if (defaultTitleText_.empty() && defaultBodyText_.empty()) return SetTooltipActive(false);
  SetMessage(defaultTitleText_, defaultBodyText_, false);
}

void ControllerTooltip::SetTooltipActive(bool isActive) {
  // Only showing is refused; hiding works for a tooltip that isn't valid too.
  if (isActive && !validTooltip_) return;
  Owner().SetActive(isActive);
  if (isActive) ShowOriginNode();
}

void ControllerTooltip::ShowOriginNode() {
  if (lineEnabled_) originNode_->SetActive(true);
}

void ControllerTooltip::SetLineActive(bool isActive) {
  lineEnabled_ = isActive;
  line_->Owner().SetActive(isActive);
  originNode_->SetActive(isActive);
}

void ControllerTooltip::EnsureNodeDisabled() {
  // lineEnabled_ stays as it is, so the next ShowOriginNode brings the node back.
  originNode_->SetActive(false);
}

void ControllerTooltip::DisableAfterElapsedTime(float seconds) {
  // A new call replaces the earlier deadline: at time 12, 1 second gives 13, even if 20 was set
  // before.
  timeToDisable_ = engine::Clock::Now() + seconds;
}

void ControllerTooltip::SetLabelCanvasOrientation(ControllerTooltipOrientation orientation) {
  orientation_ = orientation;
}

void ControllerTooltip::MatchControllerTooltipTransform(const ControllerTooltip& other) {
  orientation_ = other.orientation_;
  labelNode_->SetPose(other.labelNode_->Position(), other.labelNode_->Rotation());
  RecalculateLineRendererPositions();
}

Vec3 ControllerTooltip::GetElbowPosition() const {
  // A custom elbow overrides the orientation. Otherwise Left with an offset of 0.05 puts the bend
  // at the label's position plus (0.05, 0, 0).
  if (customElbowTransform_) return customElbowTransform_->LocalPosition();
  return labelNode_->LocalPosition() + SideOf(orientation_).elbow * elbowOffset_;
}

void ControllerTooltip::RecalculateLineRendererPositions() {
  // The node moves first, because the third point is read from it.
  if (linkedTo_) originNode_->SetPosition(linkedTo_->Position());
  const Vec3 points[] = {labelNode_->LocalPosition(), GetElbowPosition(), Owner().ToLocal(originNode_->Position())};
  const auto isInPlace = [](Vec3 a, Vec3 b) { return glm::distance(a, b) < 1e-4f; };
  // The line is touched only if the number of points differs or one has moved by at least 0.0001,
  // so a tooltip at rest costs only the comparison.
  if (!std::ranges::equal(points, line_->Points(), isInPlace)) line_->SetPoints(points);
}

void ControllerTooltip::OnLateUpdate() {
  const Vec2 pivot = SideOf(orientation_).pivot;
  if (labelRectTransform_->Pivot() != pivot) labelRectTransform_->SetPivot(pivot);
  RecalculateLineRendererPositions();
  // Zero or less means that no time is set, and the tooltip stays.
  if (timeToDisable_ <= 0) return;
  if (engine::DesktopView::IsInUse()) KeepInWindow();
  if (engine::Clock::Now() < timeToDisable_) return;
  // Cleared before hiding, or the old deadline would hide the tooltip again as soon as it is next
  // shown.
  timeToDisable_ = -1;
  Owner().SetActive(false);
}

// At a desk the hand itself stays out of the picture.
void ControllerTooltip::KeepInWindow() {
  labelNode_->SetRotation(engine::Camera::Main()->Owner().Rotation());
  engine::DesktopView::KeepInside(*labelNode_, *labelRectTransform_);
}

}  // namespace brindlow
