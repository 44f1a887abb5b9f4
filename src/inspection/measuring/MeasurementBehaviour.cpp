/*
 * Lets the user make, drag and delete rulers with the hand pointer. Each choice of a tool ends in
 * BindTool, which ties the trigger to making or to deleting. A press starts a new ruler or takes
 * up an end of an existing one, OnUpdate moves that end with the pointer, and the release fixes it
 * or, off a permitted surface, removes the ruler. activeRuler_ and activeRulerNode_ describe the
 * drag and are set and cleared together, while activeNode_ is the end being pointed at.
 * PointerPick chooses the point and FollowPointer the object that carries it.
 */
#include "inspection/measuring/MeasurementBehaviour.h"

#include "engine/app/DesktopView.h"
#include "engine/data/Fields.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Template.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "inspection/measuring/MenuRowMeasure.h"
#include "inspection/measuring/RulerDisplayManager.h"
#include "inspection/measuring/RulerLine.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/swap/AlternativeComponentModel.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "manipulation/Pointer.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/ColorExtensions.h"
#include "shell/ExperienceState.h"
#include "shell/SessionState.h"
#include "ui/feedback/AudioFeedbackManager.h"
#include "ui/menu/OverlayMenuManager.h"
#include "ui/messages/QuestionDialogViewModel.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(MeasurementBehaviour, FIELD(pointToPointRuler_).Required(), FIELD(offsetRuler_).Required(),
          FIELD(floorRuler_).Required(), FIELD(positionRuler_).Required(), FIELD(axisIndicator_).Required(),
          FIELD(vertexSnapIndicator_).Required(), FIELD(measureCompatibleLayers_), FIELD(measurementLayer_),
          FIELD(sceneGeometryLayer_), FIELD(ignoreForVertexSnapLayer_), FIELD(cadModelLayer_),
          FIELD(mainRulerLineMaterialTemplate_).Required(), FIELD(labelOffsetLineMaterialTemplate_).Required(),
          FIELD(labelColorHost_), FIELD(labelColorPassive_), FIELD(labelOffsetMatAlpha_),
          FIELD(rulerCreateMultiPointTooltipMessage_), FIELD(rulerCreateSinglePointTooltipMessage_),
          FIELD(rulerDeleteTooltipMessage_))

namespace {

constexpr float kAxisIndicatorDistance = 0.14f;  // metres along the pointer's ray

// The corner of the hit triangle that is nearest to the hit, in mesh coordinates, so without rounding. None if the hit
// is not on a mesh.
std::optional<Vec3> NearestCorner(const engine::RayHit& hit) {
  const auto* collider = dynamic_cast<const engine::MeshCollider*>(hit.collider.Get());
  if (!collider || !collider->Mesh() || hit.triangle < 0) return {};
  const engine::Mesh& mesh = *collider->Mesh();
  // Three indices per triangle: triangle 5 has its corners at 15, 16 and 17.
  const size_t first = 3 * static_cast<size_t>(hit.triangle);
  if (first + 3 > mesh.Indices().size()) return {};
  const Vec3 point = hit.object->ToLocal(hit.point), scale = hit.object->WorldScale();
  // Scaled to world size before measuring, because an uneven scale can change which corner is
  // nearest. With a scale of (10, 1, 1), a corner 0.1 away in x is 1 m off and loses to one 0.5
  // away in y.
  const auto distance = [&](uint32_t index) { return glm::length((mesh.Vertices()[index].position - point) * scale); };
  return mesh.Vertices()[std::ranges::min(mesh.Indices().subspan(first, 3), {}, distance)].position;
}

// If the object belongs to a swap alternative, the top node of the original component. Otherwise none.
SceneObject* OriginalOf(const SceneObject& object) {
  const auto* alternative = object.GetInParents<AlternativeComponentModel>();
  const OriginalComponentModel* original = alternative ? alternative->OriginalComponentModel() : nullptr;
  const ComponentInstance* component = original ? original->ComponentInstance() : nullptr;
  return component && component->MeshNodeVM() ? &component->MeshNodeVM()->Owner() : nullptr;
}

std::shared_ptr<engine::Material> Tinted(const engine::Material& source, std::string name, engine::Color colour) {
  // Works on a copy, so that the template keeps its colour for the other role.
  auto material = engine::Material::Copy(source);
  material->SetName(std::move(name));
  material->SetMainColor(colour);
  return material;
}

}  // namespace

void MeasurementBehaviour::OnWake() {
  Instance = this;
  delayedMeasurements_.SetCondition([] { return ApplicationManager::Instance().IsEverythingLoaded(); });
  // Before this user's own edits: a ruler on a component that is deleted next would come back with it, for them alone.
  SessionState::Instance().PresenterChanged.Add(this, [this](bool isPresenter) {
    if (isPresenter) delayedMeasurements_.CatchUp();
  });
  if (OverlayMenuManager* menu = OverlayMenuManager::Instance)
    menu->OverlayMenuActiveStateChanged.Add(this, &MeasurementBehaviour::OnOverlayMenuActiveStateChanged);
  if (MenuRowMeasure::Instance) MenuRowMeasure::Instance->SetVertexSnapToggleState(true);
}

void MeasurementBehaviour::OnDestroy() {
  delayedMeasurements_.Clear();
  hint_.End();
}

bool MeasurementBehaviour::IsClient() {
  return SessionState::Instance().IsFollower();
}

// Choosing a tool ---------------------------------------------------------------------------------

void MeasurementBehaviour::ChangeMeasurementType(MeasurementType measurementType, bool isOn) {
  // Nothing to do if the tool is already in the wanted state. This also covers switching off a
  // tool that is not current: when Offset is switched off after PointToPoint was switched on,
  // PointToPoint stays.
  if (isOn == (measurementType == currentMeasurementType_)) return;
  currentMeasurementType_ = isOn ? measurementType : MeasurementType::None;
  BindTool();
}

void MeasurementBehaviour::MeasureDelete(bool isOn) {
  // Stores the new mode and compares it with the old one. currentMeasurementType_ is left alone,
  // so BindTool returns to the chosen tool when deleting ends.
  if (isOn == std::exchange(isDeleting_, isOn)) return;
  if (RulerDisplayManager::Instance) RulerDisplayManager::Instance->IsDeleteMode = isOn;
  BindTool();
}

void MeasurementBehaviour::BindTool() {
  // A drag belongs to the tool that began it, so it is ended before the trigger gets another
  // meaning. This happens even when there is no hand to bind.
  CancelDrag();
  hint_.End();
  GestureHandler* hand = Pointer::Hand();
  if (!hand) return;
  // Old handlers go first; otherwise each change of tool would add another set, and one press
  // would run several actions.
  hand->TriggerPressed.RemoveAll(this);
  hand->TriggerReleased.RemoveAll(this);
  const auto showHint = [this](const ControllerTooltipsManager::Message& message) {
    hint_.ShowHint(ControllerHandedness::Right, ControllerTooltipType::Trigger, message);
  };
  if (isDeleting_) {
    hand->TriggerPressed.Add(this, &MeasurementBehaviour::DeleteMeasurement);
    showHint(rulerDeleteTooltipMessage_);
  } else if (MeasurementCreationActive()) {
    hand->TriggerPressed.Add(this, &MeasurementBehaviour::StartMeasurementCreation);
    hand->TriggerReleased.Add(this, &MeasurementBehaviour::StopMeasurementCreation);
    showHint(HasTwoPoints(currentMeasurementType_) ? rulerCreateMultiPointTooltipMessage_
                                                   : rulerCreateSinglePointTooltipMessage_);
  }
}

void MeasurementBehaviour::MeasureUnits(bool isInches) {
  using enum ProductionLayoutConfiguration::UnitType;
  ProductionLayoutConfiguration::DimensionUnits = isInches ? Inches : Millimeters;
}

void MeasurementBehaviour::OnOverlayMenuActiveStateChanged(bool overlayMenuActive) {
  isOverlayMenuOpen_ = overlayMenuActive;
  if (overlayMenuActive) CancelDrag();
}

// Making and changing a ruler -----------------------------------------------------------------------

bool MeasurementBehaviour::CanCreateRulerOnHit() const {
  const GazeRayHandler* pointer = Pointer::Ray();
  const SceneObject* object = pointer && !pointer->IsOnUI() ? pointer->Hit().object.Get() : nullptr;
  if (!object || object->Tag() == MEASUREMENT_INCOMPATIBLE_TAG) return false;
  // On the table top only the model itself can be measured; otherwise all layers in
  // measureCompatibleLayers_ can.
  return (ExperienceState::Instance().IsTableTop() ? cadModelLayer_ : measureCompatibleLayers_).Has(object->Layer());
}

bool MeasurementBehaviour::CanCreateRulerForCurrentTabletopState(MeasurementType measurementType) {
  return measurementType != MeasurementType::Floor || !ExperienceState::Instance().IsTableTop();
}

void MeasurementBehaviour::StartMeasurementCreation() {
  // A second press during a drag is ignored. The surface test also applies when an existing end is
  // taken up.
  if (activeRuler_ || !CanCreateRulerOnHit()) return;
  if (activeNode_)
    BeginDrag(*activeNode_);
  else if (cadModelLayer_.Has(Pointer::Ray()->HitLayer()) &&
           CanCreateRulerForCurrentTabletopState(currentMeasurementType_))
    BeginRuler();  // a ruler must begin on a model, but may end on the surroundings
}

void MeasurementBehaviour::BeginRuler() {
  RulerLine& ruler =
      CreateMeasurementRuler(currentMeasurementType_, IsClient() ? RulerLine::kNotShared : nextInstanceId_++);
  RulerEndNode& start = *ruler.RulerLineStartNode();
  // A ruler with a single point has no end node, so its start is dragged instead.
  RulerEndNode& dragged = ruler.RulerLineEndNode() ? *ruler.RulerLineEndNode() : start;
  const std::optional<Pick> pick = PointerPick();
  // Both ends start at the same pick, so a ruler with two points begins without length and is
  // drawn out by the drag.
  FollowPointer(start, pick);
  FollowPointer(dragged, pick);
  BeginDrag(dragged);
}

void MeasurementBehaviour::BeginDrag(RulerEndNode& end) {
  activeRulerNode_ = &end;
  activeRuler_ = end.Owner().GetInParents<RulerLine>();
  // The ruler under the pointer would otherwise get in the way of the surface that its end is to
  // be placed on.
  activeRuler_->SetSelectable(false);
  activeRuler_->SetCollidable(false);
  engine::DesktopView::TraceUntilRelease();
  activeNode_ = nullptr;
}

void MeasurementBehaviour::StopMeasurementCreation() {
  if (!activeRuler_) return;
  // Released where no ruler may end. This removes the whole ruler, also one that existed before
  // and had just one end moved.
  if (!CanCreateRulerOnHit()) return CancelDrag();
  // Takes the point at the moment of release, which may differ from that of the last OnUpdate.
  FollowPointer(*activeRulerNode_, PointerPick());
  // The drag state is cleared before NotifyPosition, so whatever that call sets off finds no drag
  // in progress.
  RulerLine& ruler = *std::exchange(activeRuler_, nullptr);
  activeRulerNode_ = nullptr;
  ruler.SetSelectable(true);
  ruler.SetCollidable(true);
  ruler.NotifyPosition();
}

void MeasurementBehaviour::CancelDrag() {
  // The pointers to the drag are not reset here; RemoveRuler does that.
  if (activeRuler_) activeRuler_->Remove();
}

RulerLine& MeasurementBehaviour::CreateMeasurementRuler(MeasurementType measurementType, int instance) {
  using enum MeasurementType;
  // Any type other than the three named gets the position ruler, so callers must not pass None if
  // they want no ruler.
  const auto& source = measurementType == PointToPoint ? pointToPointRuler_
                       : measurementType == Offset     ? offsetRuler_
                       : measurementType == Floor      ? floorRuler_
                                                       : positionRuler_;
  RulerLine& ruler = *source->Make(&Owner())->Get<RulerLine>();
  rulers_.emplace_back(&ruler);
  ruler.SetInstance(instance);
  ruler.SetIsClient(instance == RulerLine::kNotShared);
  return ruler;
}

// Following the pointer ---------------------------------------------------------------------------

void MeasurementBehaviour::OnUpdate() {
  const bool isMeasuring = MeasurementCreationActive() && !isDeleting_;
  // Picked once per frame and used for both the dragged end and the indicators, so that they
  // agree. In delete mode there is no pick.
  const std::optional<Pick> pick = isMeasuring ? PointerPick() : std::nullopt;
  if (activeRuler_) FollowPointer(*activeRulerNode_, pick);
  // Without snapping, the point is marked only while a ruler is being dragged.
  ShowIndicators(IsVertexSnapping || activeRuler_ ? pick : std::nullopt);
}

std::optional<MeasurementBehaviour::Pick> MeasurementBehaviour::PointerPick() const {
  if (!CanCreateRulerOnHit()) return {};
  const engine::RayHit& hit = Pointer::Ray()->Hit();
  const int layer = hit.object->Layer();
  // A hit on a measurement itself gives no point, so a ruler cannot be attached to another ruler.
  if (measurementLayer_.Has(layer)) return {};
  const std::optional<Vec3> corner =
      IsVertexSnapping && !ignoreForVertexSnapLayer_.Has(layer) ? NearestCorner(hit) : std::nullopt;
  // Either way the point is in the coordinates of the hit object, which is what AttachTo expects
  // for that holder.
  return Pick{hit.object, corner.value_or(hit.object->ToLocal(hit.point))};
}

void MeasurementBehaviour::FollowPointer(RulerEndNode& end, const std::optional<Pick>& pick) {
  if (!pick) {
    // Without a surface the end floats at the pointer's position. It keeps its current holder
    // until there is a pick again.
    if (Pointer::Ray() && end.AttachmentPoint()) end.AttachmentPoint()->SetPosition(Pointer::Ray()->Position());
    return;
  }
  SceneObject* original = OriginalOf(*pick->object);
  end.AttachedToOriginalComponent = original != nullptr;
  // Chooses the holder: for scene geometry this tool's own object, for a swap alternative the
  // original component, otherwise the object that was hit. In the first two cases the point is
  // converted through world space; in the last it is passed on as it is, so a snapped corner stays
  // exact.
  if (SceneObject* holder = sceneGeometryLayer_.Has(pick->object->Layer()) ? &Owner() : original)
    end.AttachTo(*holder, holder->ToLocal(pick->object->ToWorld(pick->localPoint)));
  else
    end.AttachTo(*pick->object, pick->localPoint);
}

void MeasurementBehaviour::ShowIndicators(const std::optional<Pick>& pick) {
  const GazeRayHandler* pointer = Pointer::Ray();
  const bool isOn = (MeasurementCreationActive() || isDeleting_) && pointer && !isOverlayMenuOpen_;
  axisIndicator_->SetActive(isOn);
  vertexSnapIndicator_->SetActive(isOn && pick);
  // Must come before the lines below, which use the pointer without testing it.
  if (!isOn) return;
  axisIndicator_->SetPosition(pointer->Origin() + pointer->GazeDirection() * kAxisIndicatorDistance);
  if (!pick) return;
  // From the chosen point to the actual hit. Without a snapped corner the two coincide and the
  // line has no length.
  const Vec3 line[] = {pick->object->ToWorld(pick->localPoint), pointer->Hit().point};
  vertexSnapIndicator_->SetPosition(line[0]);
  // Grows with the distance, so that the mark looks equally large from near and far: scale 2 at a
  // distance of 2, scale 4 at 4.
  vertexSnapIndicator_->Child(0)->SetLocalScale(Vec3(pointer->Hit().distance));
  vertexSnapIndicator_->Get<engine::LineRenderer>()->SetPoints(line);
}

void MeasurementBehaviour::OnEndPointedAt(RulerEndNode& end, const IGazeRay* ray) {
  // Rays other than that of the hand pointer do not select an end to drag.
  if (ray == Pointer::Ray()) activeNode_ = &end;
}

void MeasurementBehaviour::OnEndLeft(const IGazeRay* ray) {
  if (ray == Pointer::Ray()) activeNode_ = nullptr;
}

// The rulers --------------------------------------------------------------------------------------

const MeasurementBehaviour::Look& MeasurementBehaviour::RulerLook(bool isClientRuler) {
  Look& look = isClientRuler ? passiveLook_ : hostLook_;
  // The materials are made on first use and then shared by all rulers of the same role; a set body
  // marks the look as finished.
  if (look.body) return look;
  const std::string role = isClientRuler ? "Passive" : "Host";
  look.colour = isClientRuler ? labelColorPassive_ : labelColorHost_;
  look.body = Tinted(*mainRulerLineMaterialTemplate_, role + "-MainRulerLineMaterial", look.colour);
  look.leaderLine = Tinted(*labelOffsetLineMaterialTemplate_, role + "-LabelOffsetLineMaterial",
                           ColorExtensions::ModifyAlpha(look.colour, labelOffsetMatAlpha_));
  return look;
}

bool MeasurementBehaviour::IsRulerOnlyAttachedToModels(const RulerEndNode* end) const {
  const SceneObject* holder = end ? end->AttachmentPointParent() : nullptr;
  // False for a missing end or one without a holder. A part counts as a model whatever its layer,
  // as does anything on the model layer.
  return holder && (cadModelLayer_.Has(holder->Layer()) || holder->Get<MeshNodeViewModel>());
}

void MeasurementBehaviour::SetMeasureMode(bool isEnabled) {
  for (RulerLine* ruler : rulers_) ruler->SetSelectable(isEnabled);
}

void MeasurementBehaviour::OnExplodeModeToggled(bool explodeMode) {
  for (RulerLine* ruler : rulers_) explodeMode ? ruler->OnExplode() : ruler->OnExitExplode();
}

void MeasurementBehaviour::DeleteMeasurement() {
  const SceneObject* focused = Pointer::Ray() ? Pointer::Ray()->FocusedObject() : nullptr;
  RulerLine* ruler = focused ? focused->GetInParents<RulerLine>() : nullptr;
  if (!ruler) return;
  // A follower may delete its own local rulers but not the shared ones; anyone else may delete
  // both. A refusal is answered by the failure sound.
  const bool mayDelete = ruler->IsClientRuler() || !IsClient();
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance())
    mayDelete ? sounds->Tap(Pointer::Ray()->Position()) : sounds->Fail(Pointer::Ray()->Position());
  if (mayDelete) ruler->Remove();
}

void MeasurementBehaviour::MeasureDeleteAll() {
  // The answer comes later, when this tool may have been destroyed. The reference then tests false
  // and nothing is removed.
  const auto removeAll = [tool = engine::Ref(this)] {
    if (tool) tool->RemoveAll();
  };
  InteractionMenuManager::Instance->QuestionDlg()->Show("Do you want to Delete all Measurements?",
                                                        QuestionDialogViewModel::Buttons::YesNo, removeAll);
}

void MeasurementBehaviour::RemoveAll() {
  // Goes through a copy, newest first, because RemoveRuler erases from rulers_. Shared rulers are
  // left in place for a follower.
  for (RulerLine* ruler : std::vector(rulers_.rbegin(), rulers_.rend()))
    if (ruler->IsClientRuler() || !IsClient()) ruler->Remove();
}

void MeasurementBehaviour::ForceClearAllRulers() {
  // Takes no account of who owns a ruler, unlike RemoveAll. Received rulers that are still waiting
  // are dropped too, or they would appear after the clearing.
  for (RulerLine* ruler : std::vector(rulers_)) ruler->Remove();
  delayedMeasurements_.Clear();
  if (MenuRowMeasure::Instance) MenuRowMeasure::Instance->SetVertexSnapToggleState(true);
}

void MeasurementBehaviour::RemoveRuler(const RulerLine& ruler) {
  const auto isGone = [&](const RulerLine* other) { return !other || other == &ruler; };
  std::erase_if(rulers_, isGone);
  // Also true if the dragged ruler is already null or destroyed, so its end is never kept without
  // it.
  if (isGone(activeRuler_)) activeRuler_ = nullptr, activeRulerNode_ = nullptr;
  // The end pointed at lies below its ruler's object and goes with it. If it stayed, the next
  // press would begin a drag on a removed ruler.
  if (activeNode_ && activeNode_->Owner().IsSelfOrBelow(&ruler.Owner())) activeNode_ = nullptr;
}

}  // namespace brindlow
