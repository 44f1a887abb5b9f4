/*
 * Draws a straight wall from a fixed origin and keeps its mesh, line, trigger box and labels in
 * step with its size. StartDrawing() starts a routine that turns the pointer's position into a
 * length along x or z in each frame; after FinishDrawing(), typed centimetres replace the length
 * or height when an edit ends. Changes of size go through Reshape(), while
 * VisibilityStateChanged() sets colours, visibility and ray layers from the manager's state and
 * the list of intersecting objects. SetMaterials() has to precede StartDrawing(), which already
 * colours the materials.
 */
#include "layout/editing/walls/DynamicWallBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/math/Math.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/editing/walls/DynamicWallManager.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(DynamicWallBehaviour, FIELD(wallObjects_).Required(), FIELD(wallLengthDisplay_).Required(),
          FIELD(manualWallLengthDisplay_).Required(), FIELD(wallHeightDisplay_).Required(),
          FIELD(wallRenderer_).Required(), FIELD(lineRenderer_).Required(), FIELD(triggerVolume_).Required(),
          FIELD(wallLengthText_).Required(), FIELD(manualWallLengthInputField_).Required(),
          FIELD(manualWallHeightInputField_).Required(), FIELD(fullNoCollisionColor_), FIELD(fullWithCollisionColor_),
          FIELD(ghostNoCollisionColor_), FIELD(ghostWithCollisionColor_), FIELD(dynamicWallPlacementLayerMask_),
          METHOD(PreciseWallLengthInput), METHOD(OnManualWallLengthEditEnd), METHOD(ManualWallHeightChanged),
          METHOD(OnManualWallHeightEditEnd))

namespace {

constexpr int kWallLayer = engine::LayerNumber("DynamicWalls");
constexpr float kThickness = 0.01f;
constexpr float kLineWidth = 0.06f;       // also the line's height
constexpr float kLeastSize = 0.001f;      // a scale of 0 has no inverse
constexpr float kFloorClearance = 0.02f;  // keeps the trigger volume above floor markings
constexpr float kCentimetres = 100;

// "250" gives 2.5. Text that is no number gives 0, and so does a number too large for a float, so
// that no infinite size reaches the scales.
float TypedMetres(const std::string& centimetres) {
  const auto metres = static_cast<float>(engine::ParseUserNumber(centimetres).value_or(0) / kCentimetres);
  return std::isfinite(metres) ? metres : 0;
}

// Drops the sign, which only tells the direction along the axis: -2.35 m is shown as 235.
std::string CentimetreText(float metres) {
  return engine::PlainNumber(std::abs(metres) * kCentimetres, 2);
}

}  // namespace

DynamicWallBehaviour* DynamicWallBehaviour::UnderPointer() {
  const GazeRayHandler& ray = *GazeManager::Instance->PointerRay();
  return ray.HitLayer() == kWallLayer ? ray.Hit().object->GetInParents<DynamicWallBehaviour>() : nullptr;
}

Vec3 DynamicWallBehaviour::ClosestWallEnd(Vec3 point) const {
  // Both ends are at the same height, so the height of the point adds alike to both distances and
  // can't change the choice.
  return glm::distance(point, WallEnd()) < glm::distance(point, origin_) ? WallEnd() : origin_;
}

// Drawing ---------------------------------------------------------------------------------------------

void DynamicWallBehaviour::StartDrawing(const Start& start) {
  origin_ = start.origin;
  wallHeight_ = targetWallHeight_ = start.height;
  floorLevel_ = std::max(start.floorLevel, 0.0f);
  // Set before VisibilityStateChanged(), which then takes the wall out of the pointer's way before
  // DrawWall() looks for the floor.
  isDrawing_ = true;
  wallLengthDisplay_->SetActive(true);
  manualWallHeightInputField_->SetTextQuietly(CentimetreText(wallHeight_));
  VisibilityStateChanged();
  StartRoutine(DrawWall());
}

engine::Routine DynamicWallBehaviour::DrawWall() {
  const DynamicWallManager& manager = *DynamicWallManager::Instance;
  Vec3 floorPoint = origin_;
  // Ends by itself once the manager stops drawing or another wall becomes the current one.
  while (manager.IsDrawing() && manager.CurrentWall() == this) {
    floorPoint = FloorPoint(floorPoint);
    StretchTowards(floorPoint);
    co_await engine::NextFrame();
  }
}

Vec3 DynamicWallBehaviour::FloorPoint(Vec3 previous) const {
  const GazeRayHandler& ray = *GazeManager::Instance->PointerRay();
  // The placement layers come first; only off them does a wall under the pointer offer its nearer
  // end to join to. With neither, the last point is kept.
  if (ray.IsHit() && dynamicWallPlacementLayerMask_.Has(ray.HitLayer())) return ray.Hit().point;
  const DynamicWallBehaviour* other = UnderPointer();
  return other ? other->ClosestWallEnd(ray.Hit().point) : previous;
}

void DynamicWallBehaviour::StretchTowards(Vec3 floorPoint) {
  const Vec3 way = floorPoint - origin_;
  // The longer direction wins and the other is dropped: a way of (2.347, 0, -0.4) gives a wall
  // along x with a length of 2.347. No movement at all counts as x.
  wallAlongX_ = std::abs(way.x) > std::abs(way.z) || way.x == way.z;
  wallLength_ = wallAlongX_ ? way.x : way.z;
  // Rounds to whole centimetres for the box and the label: 2.347 becomes 235, then 2.35. WallEnd()
  // still uses the unrounded length, so the two differ by about half a centimetre at most.
  boxLength_ = static_cast<float>(engine::RoundToInt(wallLength_ * kCentimetres)) / kCentimetres;
  wallLengthText_->SetText(CentimetreText(boxLength_) + "cm");
  Reshape();
}

void DynamicWallBehaviour::FinishDrawing() {
  isDrawing_ = false;
  isPositive_ = wallLength_ > 0;
  targetWallLength_ = wallLength_;
  manualWallLengthInputField_->SetTextQuietly(CentimetreText(boxLength_));
  wallLengthDisplay_->SetActive(false);
  VisibilityStateChanged();
  // This also takes walls that round to 0, such as one of 0.004 m. It comes last because it
  // destroys this wall.
  if (boxLength_ == 0) DynamicWallManager::Instance->WallSelfDestruct(*this);  // no hand is quite still in a click
}

void DynamicWallBehaviour::Reshape() {
  const float length = std::max(std::abs(boxLength_), kLeastSize);
  const float height = std::max(wallHeight_, kLeastSize);
  const Vec3 footprint = wallAlongX_ ? Vec3(length, 1, kThickness) : Vec3(kThickness, 1, length);
  Owner().SetLocalPosition((origin_ + WallEnd()) / 2.0f);
  wallObjects_->SetLocalScale(footprint);
  wallRenderer_->Owner().SetLocalScale({1, height, 1});
  wallRenderer_->Owner().SetLocalPosition({0, height / 2, 0});
  // Undoes the footprint's thickness: 0.01 times 6 gives the line its 0.06 across.
  constexpr float kAcross = kLineWidth / kThickness;
  lineRenderer_->Owner().SetLocalScale(wallAlongX_ ? Vec3(1, kLineWidth, kAcross) : Vec3(kAcross, kLineWidth, 1));
  lineRenderer_->Owner().SetLocalPosition({0, floorLevel_, 0});

  const float bottom = floorLevel_ + kFloorClearance;
  // With floor level 0 and height 3 the box reaches from 0.02 to 3: centre 1.51, size 2.98. A wall
  // lower than the clearance still gets a box 0.001 high instead of a negative size.
  const float top = std::max(height, bottom + kLeastSize);
  triggerVolume_->SetCentre({0, (bottom + top) / 2, 0});
  triggerVolume_->SetSize({footprint.x, top - bottom, footprint.z});

  const Vec3 halfHeight(0, height / 2, 0);
  wallLengthDisplay_->SetPosition(WallEnd() + halfHeight);
  wallHeightDisplay_->SetPosition(WallEnd() + halfHeight);
  manualWallLengthDisplay_->SetLocalPosition(halfHeight);
}

// Typed sizes -----------------------------------------------------------------------------------------

void DynamicWallBehaviour::PreciseWallLengthInput(const std::string& text) {
  // Typed lengths take the direction in which the wall was drawn: 300 becomes -3 on a wall towards
  // negative x. During drawing the pointer sets the length, so text is ignored.
  if (!isDrawing_) targetWallLength_ = isPositive_ ? TypedMetres(text) : -TypedMetres(text);
}

void DynamicWallBehaviour::OnManualWallLengthEditEnd() {
  if (targetWallLength_ == 0) {  // no length was typed
    targetWallLength_ = boxLength_;
    manualWallLengthInputField_->SetTextQuietly(CentimetreText(boxLength_));
  }
  // Both lengths get the same value, so WallEnd() and the box agree exactly; the origin stays and
  // the far end moves.
  wallLength_ = boxLength_ = targetWallLength_;
  Reshape();
}

void DynamicWallBehaviour::ManualWallHeightChanged(const std::string& text) {
  if (!isDrawing_) targetWallHeight_ = TypedMetres(text);
}

void DynamicWallBehaviour::OnManualWallHeightEditEnd() {
  wallHeight_ = targetWallHeight_;
  Reshape();
}

// Appearance ------------------------------------------------------------------------------------------

void DynamicWallBehaviour::SetMaterials(std::shared_ptr<engine::Material> opaque,
                                        std::shared_ptr<engine::Material> transparent) {
  wallOpaqueMaterialInstance_ = std::move(opaque);
  wallTransparentMaterialInstance_ = std::move(transparent);
  // The line shares the opaque copy, so it changes colour together with it in
  // VisibilityStateChanged().
  lineRenderer_->SetSharedMaterial(wallOpaqueMaterialInstance_);
}

void DynamicWallBehaviour::VisibilityStateChanged() {
  using enum DynamicWallManager::WallVisibilityState;
  const auto state = DynamicWallManager::Instance->CurrentState();
  wallOpaqueMaterialInstance_->SetMainColor(IsColliding() ? fullWithCollisionColor_ : fullNoCollisionColor_);
  wallTransparentMaterialInstance_->SetMainColor(IsColliding() ? ghostWithCollisionColor_ : ghostNoCollisionColor_);
  wallRenderer_->SetSharedMaterial(state == Full ? wallOpaqueMaterialInstance_ : wallTransparentMaterialInstance_);
  // In the line state an intersected wall appears too, in the transparent material, so that the
  // collision can be seen.
  wallRenderer_->SetEnabled(state != Line || IsColliding());
  lineRenderer_->SetEnabled(state == Line);
  for (SceneObject* board : {manualWallLengthDisplay_, wallHeightDisplay_})
    board->SetActive(!isDrawing_ && DynamicWallManager::Instance->DrawsWalls());
  // The pointer must reach the floor through a wall that is being drawn.
  wallRenderer_->Owner().SetLayer(isDrawing_ || state == Line ? engine::kIgnoreRaycastLayer : kWallLayer);
  // At most one of mesh and line can be pointed at: the line in the line state, otherwise the
  // mesh, and neither during drawing.
  lineRenderer_->Owner().SetLayer(isDrawing_ || state != Line ? engine::kIgnoreRaycastLayer : kWallLayer);
}

// Intersections ---------------------------------------------------------------------------------------

void DynamicWallBehaviour::OnTriggerEnter(engine::Collider& other) {
  SceneObject& object = other.Owner();
  if (!triggerVolume_->TriggerLayers().Has(object.Layer())) return;  // the other collider's trigger event
  if (object.Tag() == "CenterOfVision" || object.Tag() == "Waypoint") return;
  // The list holds objects, not colliders, so one that enters with several colliders is listed
  // once.
  if (std::find(intersectingColliders_.begin(), intersectingColliders_.end(), &object) == intersectingColliders_.end())
    intersectingColliders_.emplace_back(&object);
  VisibilityStateChanged();
}

void DynamicWallBehaviour::OnTriggerExit(engine::Collider& other) {
  if (std::erase(intersectingColliders_, &other.Owner()) > 0 && !IsColliding()) VisibilityStateChanged();
}

// Removes colliders that were destroyed or switched off, for which there is no exit event.
void DynamicWallBehaviour::OnUpdate() {
  const auto isGone = [](const engine::Ref<SceneObject>& object) { return !object || !object->IsActiveInHierarchy(); };
  // The colour depends only on whether the list is empty, so it is updated just when the last
  // object goes.
  if (std::erase_if(intersectingColliders_, isGone) > 0 && !IsColliding()) VisibilityStateChanged();
}

}  // namespace brindlow
