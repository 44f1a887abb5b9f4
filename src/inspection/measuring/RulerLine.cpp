/*
 * Measures between the attachment points of a ruler's ends and draws the bars, marks and label for
 * it. The label handler's update event drives this: OnDraggableAnnotationUpdated reads the points
 * in double precision, rewrites the text if the reading has changed, then places the parts and
 * checks whether a model hides the label. Sharing is separate: NotifyPosition sends the ends to
 * the other users, and Remove sends empty points instead. The flag isRemoved_ links Remove and
 * OnDestroy, so that the tool is told just once that the ruler is gone.
 */
#include "inspection/measuring/RulerLine.h"

#include <fmt/format.h>

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/physics/SightRay.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderable.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "inspection/measuring/PrecisePoint.h"
#include "inspection/measuring/RulerDisplayManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/SessionState.h"
#include "ui/space/DraggableAnnotationHandler.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

// The end node, the bar, the floor mark and the offset axes aren't required, because not every
// kind of ruler has them. Code that uses them has to check first.
COMPONENT(RulerLine, FIELD(rulerType_), FIELD(rulerLine_), FIELD(rulerLineStartNode_).Required(),
          FIELD(rulerLineEndNode_), FIELD(floorMark_), FIELD(offsetAxis_), FIELD(rulerText_).Required(),
          FIELD(labelBackgroundImage_).Required(), FIELD(mainRulerLineRenderers_), FIELD(labelAnnotationLineRenderers_),
          FIELD(draggableAnnotationHandler_).Required(), METHOD(Remove))

namespace {

constexpr float kReadingDistance = 1.5f;  // metres; at this distance the templates have their original size
constexpr float kBodyWidth = 0.004f, kAxisWidth = 0.003f;
constexpr float kCanvasScale = 0.001f;
constexpr Vec3 kPositionLabelOffset{0, 0.15f, 0};

// Rulers have the same apparent size at any distance, so that they can be read across a hall and don't cover a screw.
float ApparentScale(Vec3 place) {
  const engine::Camera* camera = engine::Camera::Main();
  // At 3 m the scale is 2. At 0.15 m it would be 0.1 and is held at 0.25, and at 60 m it would be
  // 40 and is held at 30. Without a camera it is 1.
  return camera ? std::clamp(glm::distance(camera->Owner().Position(), place) / kReadingDistance, 0.25f, 30.0f) : 1;
}

void PlaceMark(SceneObject& mark, Vec3 place) {
  mark.SetPosition(place);
  mark.SetLocalScale(Vec3(ApparentScale(place)));
}

// The bar's own y axis is turned along the line, so its y scale is the length and x and z are the
// thickness.
void PlaceBar(SceneObject& bar, Vec3 from, Vec3 to, float width) {
  constexpr float kShortest = 1e-5f;  // a scale of 0 can't be inverted
  bar.SetPosition((from + to) / 2.0f);
  bar.SetUp(to - from);
  bar.SetLocalScale({width, std::max(glm::distance(from, to), kShortest), width});
}

double FloorLevel() {
  // Without a layout the floor is at world height 0.
  return BaseComponentManager::Instance ? BaseComponentManager::Instance->FloorLevel() : 0;
}

}  // namespace

void RulerLine::OnWake() {
  draggableAnnotationHandler_->DraggableAnnotationUpdated.Add(this, &RulerLine::OnDraggableAnnotationUpdated);
  draggableAnnotationHandler_->PopUpActivated.Add(this, &RulerLine::OnPopUpActivated);
  // The ruler follows table-top changes even while its object is inactive, or it couldn't show
  // itself again.
  ExperienceState::Instance().IsTableTopChanged.Add(this, &RulerLine::TabletopModeResponder);
  if (rulerType_ == RulerType::Position) draggableAnnotationHandler_->MoveOffset(kPositionLabelOffset, false);
}

void RulerLine::OnDestroy() {
  // A ruler that is destroyed with its scene is not removed for the other users.
  if (!std::exchange(isRemoved_, true) && MeasurementBehaviour::Instance)
    MeasurementBehaviour::Instance->RemoveRuler(*this);
}

MeasurementType RulerLine::Kind() const {
  switch (rulerType_) {
    case RulerType::PointToPoint:
      return MeasurementType::PointToPoint;
    case RulerType::PointToFloor:
      return MeasurementType::Floor;
    case RulerType::Position:
      return MeasurementType::Position;
    case RulerType::Offset:
      return MeasurementType::Offset;
  }
  return MeasurementType::None;
}

SceneObject* RulerLine::AttachmentPointEnd() const {
  return rulerLineEndNode_ ? rulerLineEndNode_->AttachmentPoint() : nullptr;
}

const std::string& RulerLine::LabelText() const {
  return rulerText_->Text();
}

// State -------------------------------------------------------------------------------------------

void RulerLine::SetIsClient(bool isClientRuler) {
  isClientRuler_ = isClientRuler;
  // The tool must exist here, because it owns the materials that the rulers share.
  const MeasurementBehaviour::Look& look = MeasurementBehaviour::Instance->RulerLook(isClientRuler);
  for (engine::Renderable* renderer : mainRulerLineRenderers_) renderer->SetSharedMaterial(look.body);
  for (engine::Renderable* renderer : labelAnnotationLineRenderers_) renderer->SetSharedMaterial(look.leaderLine);
  labelBackgroundImage_->SetColor(look.colour);
}

void RulerLine::SetSelectable(bool isSelectable) {
  rulerLineStartNode_->CanModify(isSelectable);
  if (rulerLineEndNode_) rulerLineEndNode_->CanModify(isSelectable);
}

void RulerLine::SetCollidable(bool isCollidable) {
  rulerLineStartNode_->SetCollidable(isCollidable);
  if (rulerLineEndNode_) rulerLineEndNode_->SetCollidable(isCollidable);
  if (auto* body = rulerLine_ ? rulerLine_->Get<engine::Collider>() : nullptr) body->SetEnabled(isCollidable);
  draggableAnnotationHandler_->BlockRaycasts(isCollidable);
}

bool RulerLine::ShouldMeasurementBeActive() const {
  const SceneObject *start = AttachmentPointStart(), *end = AttachmentPointEnd();
  // The attachment points lie below the measured parts, so hiding a part makes its point inactive
  // too. A ruler with one end depends on its start alone.
  return start && start->IsActiveInHierarchy() && (!end || end->IsActiveInHierarchy());
}

bool RulerLine::IsOnlyAttachedToModels() const {
  const MeasurementBehaviour* tool = MeasurementBehaviour::Instance;
  return tool && tool->IsRulerOnlyAttachedToModels(rulerLineStartNode_) &&
         (!rulerLineEndNode_ || tool->IsRulerOnlyAttachedToModels(rulerLineEndNode_));
}

bool RulerLine::IsRulerValidInTabletop() const {
  // A ruler to the floor is never valid on the table top. The other kinds are valid there if their
  // ends lie only on models.
  return rulerType_ != RulerType::PointToFloor && IsOnlyAttachedToModels();
}

void RulerLine::OnExitExplode() {
  // The ruler comes back only if its parts are visible and, on the table top, if it may be shown
  // there.
  if (ShouldMeasurementBeActive() && (!ExperienceState::Instance().IsTableTop() || IsRulerValidInTabletop()))
    Owner().SetActive(true);
}

void RulerLine::TabletopModeResponder(bool isTabletopMode) {
  // Valid rulers are left as they are, so one that is hidden for another reason doesn't reappear.
  if (!IsRulerValidInTabletop()) Owner().SetActive(!isTabletopMode);
}

void RulerLine::OnPopUpActivated() {
  // A follower can open the pop-up only on a client ruler; anyone else can open it on any ruler.
  if (isClientRuler_ || !SessionState::Instance().IsFollower()) draggableAnnotationHandler_->SetPopupVisibility(true);
}

// Sharing and removing ----------------------------------------------------------------------------

void RulerLine::NotifyPosition() const {
  // For a ruler with one end the second point is empty, and Send leaves it out for those kinds.
  Send(rulerLineStartNode_->SharedPoint(),
       rulerLineEndNode_ ? rulerLineEndNode_->SharedPoint() : StringVector3Struct());
}

void RulerLine::Send(const StringVector3Struct& start, const StringVector3Struct& end) const {
  IMeasurementActionListener* peers = ApplicationManager::Instance().MeasurementActionListener();
  // A negative id marks a ruler without a shared number, which the other users couldn't match to
  // anything.
  if (!peers || instanceId_ < 0) return;
  const auto& [meshA, pointA] = start;
  const auto& [meshB, pointB] = end;
  switch (rulerType_) {
    case RulerType::PointToPoint:
      return peers->MeasurementPointToPoint(instanceId_, meshA, pointA, meshB, pointB);
    case RulerType::Offset:
      return peers->MeasurementOffset(instanceId_, meshA, pointA, meshB, pointB);
    case RulerType::PointToFloor:
      return peers->MeasurementPointToFloor(instanceId_, meshA, pointA);
    case RulerType::Position:
      return peers->MeasurementPosition(instanceId_, meshA, pointA);
  }
}

void RulerLine::Remove() {
  // The flag is set before anything else, so a second call made during the removal, for example
  // from an attachment point that is being destroyed, returns here.
  if (std::exchange(isRemoved_, true)) return;
  // Empty points tell the other users to remove their copy. A client ruler isn't announced, since
  // it isn't this user's to remove for others.
  if (SessionState::Instance().IsSharing() && !isClientRuler_) Send({}, {});
  if (MeasurementBehaviour::Instance) MeasurementBehaviour::Instance->RemoveRuler(*this);
  Owner().World().Destroy(&Owner());
}

// Measuring ---------------------------------------------------------------------------------------

RulerLine::Segment RulerLine::Points() const {
  // Without a start there is nothing to measure, and the segment is empty.
  if (!AttachmentPointStart()) return {};
  const glm::dvec3 start = PrecisePosition(*AttachmentPointStart());
  // The floor point lies straight below or above the start, so the length is the height difference
  // alone.
  if (rulerType_ == RulerType::PointToFloor) return {start, {start.x, FloorLevel(), start.z}};
  // A ruler without a second attachment point gets a segment of length 0.
  return {start, AttachmentPointEnd() ? PrecisePosition(*AttachmentPointEnd()) : start};
}

// The scale of the viewer's model, if both ends lie on it. A layout's scale is the display manager's global scale.
double RulerLine::Zoom() const {
  const SceneObject* model = ApplicationManager::Instance().ModelRoot();
  const SceneObject *start = AttachmentPointStart(), *end = AttachmentPointEnd();
  // With a layout the scale is already divided out in GetDistanceString; dividing here too would
  // count it twice.
  if (BaseComponentManager::Instance) return 1;
  if (!model || !end || !start->IsSelfOrBelow(model) || !end->IsSelfOrBelow(model)) return 1;
  double scale = 1;
  // The x scales are multiplied up to the root, which takes the scaling as uniform. A model at 0.5
  // below a parent at 0.2 gives 0.1, so a world span of 0.3 m is measured as 3 m.
  for (const SceneObject* object = model; object; object = object->Parent()) scale *= object->LocalScale().x;
  return scale > 0 ? scale : 1;
}

void RulerLine::UpdateLabelText(const Segment& points) {
  const auto text = [](double length) { return RulerDisplayManager::Instance->GetDistanceString(length); };
  if (rulerType_ == RulerType::Position) {
    const glm::dvec3 place = points.start - glm::dvec3(0, FloorLevel(), 0);  // the table top is raised
    // The engine's height is y, but the label calls the height Z. So y and z change places here
    // and in the offset text.
    rulerText_->SetText(fmt::format("Position:\nX = {}\nY = {}\nZ = {}", text(place.x), text(place.z), text(place.y)));
    return;
  }
  // Only lengths are shown, so the sign of each difference is dropped. Dividing by the zoom turns
  // the span into model size.
  const glm::dvec3 span = glm::abs(points.end - points.start) / Zoom();
  if (rulerType_ != RulerType::Offset) return rulerText_->SetText(text(glm::length(span)));
  rulerText_->SetText(
      fmt::format("Offset:\n<color=red>X</color> = {}\n<color=blue>Y</color> = {}\n<color=green>Z</color> = {}\n({})",
                  text(span.x), text(span.z), text(span.y), text(glm::length(span))));
}

// Showing -----------------------------------------------------------------------------------------

void RulerLine::OnDraggableAnnotationUpdated() {
  // The handler can still report updates after the ruler was removed or its start was lost, and
  // the label can't be written without the display manager.
  if (isRemoved_ || !AttachmentPointStart() || !RulerDisplayManager::Instance) return;
  const Reading reading{Points(), RulerDisplayManager::Instance->GlobalScale(),
                        ProductionLayoutConfiguration::DimensionUnits};
  // Building the text is skipped while points, scale and unit are unchanged. The exchange stores
  // the new reading in the same step, so the next update compares with it.
  if (reading != std::exchange(shown_, reading)) UpdateLabelText(reading.points);
  // Floats are precise enough for drawing. The text has already been made from the double values.
  UpdateRulerLine(Vec3(reading.points.start), Vec3(reading.points.end));
  KeepLabelLegible();
}

void RulerLine::UpdateRulerLine(Vec3 start, Vec3 end) {
  const Vec3 middle = (start + end) / 2.0f;
  const float scale = ApparentScale(middle);
  // The leader line of the label starts at the middle of the ruler.
  draggableAnnotationHandler_->AnnotationLineStart()->SetPosition(middle);
  PlaceMark(rulerLineStartNode_->Owner(), start);
  if (rulerLineEndNode_) PlaceMark(rulerLineEndNode_->Owner(), end);
  if (floorMark_) PlaceMark(*floorMark_, end);
  // The width grows with the distance of the middle from the viewer, so the bar keeps its apparent
  // thickness.
  if (rulerLine_) PlaceBar(*rulerLine_, start, end, kBodyWidth * scale);
  Vec3 corner = start;
  // The bars run along one axis after another. From (0, 0, 0) to (3, 2, 1) they end at (3, 0, 0),
  // (3, 2, 0) and (3, 2, 1). The limit of 3 keeps the index within the vector.
  for (int axis = 0; axis < std::min<int>(static_cast<int>(offsetAxis_.size()), 3); ++axis) {
    const Vec3 from = corner;
    corner[axis] = end[axis];
    PlaceBar(*offsetAxis_[axis], from, corner, kAxisWidth * scale);
  }
}

// The middle of a ruler may lie inside a model, for example across a housing. The label is then drawn over the model,
// but not over a menu or panel before it.
void RulerLine::KeepLabelLegible() {
  SceneObject& label = *draggableAnnotationHandler_->TextCanvas();
  // The size is set before the corners are tested, because they move with it.
  label.SetLocalScale(Vec3(kCanvasScale * ApparentScale(label.Position())));
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  const Vec3 eye = camera->Owner().Position();
  const auto isCovered = [eye](Vec3 corner) {
    const float distance = glm::distance(eye, corner);
    // The ray ends at the tested point, so parts behind the label don't count. At distance 0 there
    // is no direction, and the division would fail.
    return distance > 0 && engine::CastSightRay({eye, (corner - eye) / distance}, distance,
                                                engine::LayerMask::Of(engine::kCadModelLayer));
  };
  const auto hasCoveredCorner = [&isCovered](SceneObject& object) {
    return std::ranges::any_of(RectOf(object).WorldCorners(), isCovered);
  };
  SceneObject& popUp = *draggableAnnotationHandler_->PopUp();
  // One covered point is enough: the centre, a corner of the label, or a corner of the pop-up
  // while it is open. The centre is tested first, which often saves the rays to the corners.
  const bool isOnTop =
      isCovered(label.Position()) || hasCoveredCorner(label) || (popUp.IsActive() && hasCoveredCorner(popUp));
  auto* canvas = label.Get<engine::Canvas>();
  canvas->SetOnTop(isOnTop);
  // The order goes back to 0 as soon as nothing covers the label, so it is sorted normally again.
  canvas->SetOrder(isOnTop ? -1 : 0);
}

}  // namespace brindlow
