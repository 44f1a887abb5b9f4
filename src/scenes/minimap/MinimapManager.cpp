/*
 * Renders a plan of the scene from above with a camera of its own, and keeps the lists of elements
 * whose icons the panel places on it. Zooming and panning change the camera and then ask for a new
 * render. Icons of the player, users and pins are placed on each update while the map is
 * maximised, but waypoints only after a render or a request. Sizes and cut heights are passed
 * around in unscaled layout units and multiplied by mapScale_ at the camera.
 */
#include "scenes/minimap/MinimapManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "model/tree/MeshNodeViewModel.h"
#include "scenes/minimap/MinimapElement.h"
#include "scenes/minimap/MinimapPanel.h"
#include "scenes/transition/AllPartsNear.h"
#include "shell/ExperienceState.h"
#include "shell/TableTop.h"
#include "ui/panels/PanelsManager.h"
#include "web/ExperienceLoading.h"

using namespace engine;

namespace brindlow {

COMPONENT(MinimapManager, FIELD(minimapCamera_).Required(), FIELD(clippingPlaneVisualiser_).Required(),
          FIELD(layersShown_), FIELD(initialOrthoSize_), FIELD(minOrthoSize_), FIELD(maxOrthoSize_), FIELD(zoomStep_),
          FIELD(OnBeforeMinimapRender), FIELD(OnAfterMinimapRender))

namespace {

constexpr float kInitialCutHeight = 5;
constexpr float kSceneryMargin = 2;
constexpr float kVisualiserGap = 0.01f;

// Geometry above the clipping plane would still cast shadows on the plan.
void RenderWithoutShadows(Camera& camera) {
  Renderer* renderer = Renderer::Get();
  if (!renderer) return;
  const QualitySettings usual = renderer->Quality();
  QualitySettings plain = usual;
  plain.shadowDistance = 0;
  renderer->SetQuality(plain);
  camera.Render();
  // The quality settings belong to the whole renderer, so the usual ones return as soon as the
  // plan is rendered.
  renderer->SetQuality(usual);
}

}  // namespace

void MinimapManager::OnWake() {
  Instance = this;
  minimapCamera_->SetLayerMask(layersShown_);
  defaultOrthoSize_ = initialOrthoSize_;
  SetClippingPlaneVisualActiveState(false);
  ExperienceState::Instance().IsTableTopChanged.Add(this, &MinimapManager::OnTableTopChanged);
}

void MinimapManager::OnUpdate() {
  if (!panel_) return;
  // The request is used up even if the map isn't maximised; the waypoints are then placed by the
  // next render.
  const bool placesWaypoints = std::exchange(staticUpdateRequested_, false);
  if (!IsMaximised()) return;
  if (playerElement_) panel_->UpdateElementIndicatorPosition(*playerElement_);
  PlaceIcons(userElements_);
  PlaceIcons(pinElements_);
  if (placesWaypoints) PlaceIcons(waypointElements_);
}

void MinimapManager::PlaceIcons(const Elements& elements) {
  for (MinimapElement* element : elements)
    if (element) panel_->UpdateElementIndicatorPosition(*element);
}

// The panel -------------------------------------------------------------------------------------

void MinimapManager::LinkPanel(brindlow::MinimapPanel& panel) {
  panel_ = &panel;
  minimapCamera_->SetTarget(panel.TargetRenderTexture());
  // This already asks for a render, so the camera needs its target first.
  SetCameraOrthoSize(initialOrthoSize_);
  SetClippingPlaneHeightAboveZero(kInitialCutHeight);
  if (PanelsManager* panels = PanelsManager::Instance) panels->LinkPanel(&panel);
}

bool MinimapManager::IsAvailable() const {
  return panel_ && panel_->PanelAvailable();
}

bool MinimapManager::IsMaximised() const {
  return panel_ && panel_->CurrentDisplayState() == MinimapDisplayState::Maximised;
}

void MinimapManager::SetMinimapAvailability(bool isAvailable) {
  if (panel_ && panel_->PanelAvailable() != isAvailable) panel_->SetMinimapAvailability(isAvailable);
}

// Rendering -------------------------------------------------------------------------------------

void MinimapManager::UpdateMapRender() {
  if (IsAvailable()) RenderCamera();
}

void MinimapManager::UpdateMapRenderAfterFrames(int frames) {
  // Availability is tested when the request is made; after the wait, RenderCamera checks only that
  // the map is maximised.
  if (IsAvailable()) StartRoutine(RenderAfterFrames(frames));
}

void MinimapManager::UpdateMapRenderAfterTime(float seconds) {
  if (IsAvailable()) CallAfter(seconds, [this] { RenderCamera(); });
}

Routine MinimapManager::RenderAfterFrames(int frames) {
  for (int i = 0; i < frames; ++i) co_await EndOfFrame();
  RenderCamera();
}

void MinimapManager::RenderCamera() {
  if (!IsMaximised()) return;
  OnBeforeMinimapRender();
  // This needs a name: a temporary would end on this line, whereas the object has to last through
  // the render.
  const AllPartsNear wholeModel;
  RenderWithoutShadows(*minimapCamera_);
  OnAfterMinimapRender();
  PlaceIcons(waypointElements_);
}

void MinimapManager::UpdateCamera() {
  if (panel_) panel_->UpdateIconPositionScaling();
  UpdateMapRender();
}

// The camera ------------------------------------------------------------------------------------

float MinimapManager::CameraOrthoSize() const {
  // Takes the map's scale out again: at a scale of 0.1, a half height of 2 reads as 20.
  return minimapCamera_->HalfHeight() / mapScale_;
}

void MinimapManager::SetCameraOrthoSize(float halfSize) {
  // The limits apply to the unscaled size. std::clamp needs the minimum to be no greater than the
  // maximum.
  halfSize = std::clamp(halfSize, MinimumOrthoCamSize(), MaximumOrthoCamSize());
  minimapCamera_->SetHalfHeight(halfSize * mapScale_);
  clippingPlaneVisualiser_->SetLocalScale({2 * halfSize * mapScale_, 2 * halfSize * mapScale_, 1});
  UpdateCamera();
}

void MinimapManager::ZoomCamera(MinimapZoomType type) {
  switch (type) {
    case MinimapZoomType::In:
      // A smaller half size shows less ground and so enlarges the plan; the clamping stops the
      // zoom at its limits.
      return SetCameraOrthoSize(CameraOrthoSize() - zoomStep_);
    case MinimapZoomType::Out:
      return SetCameraOrthoSize(CameraOrthoSize() + zoomStep_);
    case MinimapZoomType::Reset:
      return SetCameraOrthoSize(defaultOrthoSize_);
  }
  Log::Warning("Unhandled type");
}

void MinimapManager::PanCamera(MinimapPanType type, float stepMultiplier) {
  SceneObject& camera = minimapCamera_->Owner();
  // A step is an eighth of the view's height: a half height of 10 with a multiplier of 1 moves 2.5
  // out of 20. The half height already includes mapScale_, so the step shrinks with the table top.
  const float step = minimapCamera_->HalfHeight() / 4 * stepMultiplier;
  Vec3 place = camera.Position();
  switch (type) {
    case MinimapPanType::Up:
      place.z += step;
      break;
    case MinimapPanType::Down:
      place.z -= step;
      break;
    case MinimapPanType::Left:
      place.x -= step;
      break;
    case MinimapPanType::Right:
      place.x += step;
      break;
    case MinimapPanType::ResetToOrigin:
      place = Vec3(0);
      break;
    case MinimapPanType::ResetToPlayer:
      if (const Camera* head = Camera::Main()) place = head->Owner().Position();
      break;
    default:
      Log::Warning("Unhandled type");
  }
  // Only x and z move. The near distance was worked out from the camera's height, so a change of y
  // would shift the cut.
  camera.SetPosition({place.x, camera.Position().y, place.z});
  UpdateCamera();
}

// Changes the camera without rendering, so the caller has to ask for a render. Passing true for
// isFromInterface leaves the panel's sliders as they are.
void MinimapManager::SetClippingPlaneHeightAboveZero(float height, bool isFromInterface) {
  const float ground = mapScale_ == 1 ? 0 : TableTop::kHeight + groundHeight_ * mapScale_;
  // The near plane does the cutting: with the camera at 100, the ground at 0, a height of 5 and a
  // scale of 1, it lies 95 away and everything above 5 is clipped.
  const float nearDistance = minimapCamera_->Owner().Position().y - ground - height * mapScale_;
  minimapCamera_->SetDistances(nearDistance, minimapCamera_->FarDistance());
  // A little beyond the near distance, so that the near plane doesn't clip the visualiser itself.
  clippingPlaneVisualiser_->SetLocalPosition({0, 0, nearDistance + kVisualiserGap});
  cutHeight_ = height;
  if (!isFromInterface && panel_) panel_->UpdateCameraDepthSliderValues();
}

void MinimapManager::SetClippingPlaneVisualActiveState(bool isActive) {
  clippingPlaneVisualiser_->SetActive(isActive);
}

// The map goes on showing the same part of the layout.
void MinimapManager::OnTableTopChanged(bool isTableTop) {
  // The size is read before mapScale_ changes, because CameraOrthoSize divides by it.
  const float halfSize = CameraOrthoSize(), scale = isTableTop ? TableTop::kScale : 1;
  // The ratio of the new scale to the old: going from 1 to 0.1 gives 0.1, which takes a camera at
  // x = 20 to x = 2, and going back gives 10.
  const float change = scale / std::exchange(mapScale_, scale);
  SceneObject& camera = minimapCamera_->Owner();
  camera.SetPosition(camera.Position() * Vec3(change, 1, change));
  SetClippingPlaneHeightAboveZero(cutHeight_, true);
  // This asks for the render, so it follows the new position and cut height.
  SetCameraOrthoSize(halfSize);
}

void MinimapManager::SetLayoutsSceneryRootSize(const MeshNodeViewModel& sceneryRoot, Vec3 sceneryOffset) {
  groundHeight_ = ExperienceData::HonourHeightOffset ? sceneryOffset.y : 0;
  const Vec3 extents = sceneryRoot.RendererBounds().Extents();
  // Half the layout's longer horizontal side: extents of 30 and 12 at a root scale of 1 give 30.
  // The 0 keeps negative extents from giving a negative size.
  defaultOrthoSize_ = std::max({extents.x, extents.z, 0.0f}) * sceneryRoot.Owner().LocalScale().x;
  SetCameraOrthoSize(defaultOrthoSize_ + kSceneryMargin);
  PanCamera(MinimapPanType::ResetToOrigin);
  if (panel_) panel_->UpdateAllInterfaceElements();
}

// Elements --------------------------------------------------------------------------------------

MinimapManager::Elements* MinimapManager::ListOf(const MinimapElement& element) {
  switch (element.Type()) {
    case MinimapElementType::CollaborationHost:
    case MinimapElementType::CollaborationUser:
      return &userElements_;
    case MinimapElementType::Pin:
      return &pinElements_;
    case MinimapElementType::Waypoint:
      return &waypointElements_;
    // The player is held in playerElement_ instead, and undefined elements are in no list.
    default:
      return nullptr;
  }
}

void MinimapManager::AddNewElement(MinimapElement& element) {
  if (element.Type() == MinimapElementType::Player) playerElement_ = &element;
  Elements* list = ListOf(element);
  // Adding an element twice leaves one entry.
  if (list && std::ranges::find(*list, element.Key(), &Ref<MinimapElement>::Key) == list->end())
    list->push_back(&element);
  staticUpdateRequested_ = true;
}

void MinimapManager::RemoveElement(MinimapElement& element) {
  const auto isIt = [&](const Ref<MinimapElement>& listed) { return listed.Key() == element.Key(); };
  if (isIt(playerElement_)) playerElement_ = nullptr;
  // The list is chosen by the element's present type, so that type must still lead to the list it
  // was added to.
  if (Elements* list = ListOf(element)) std::erase_if(*list, isIt);
  if (panel_)
    panel_->RemoveElement(element);
  else
    Log::Warning("Minimap Panel reference is missing");
  staticUpdateRequested_ = true;
}

void MinimapManager::SetElementActiveState(MinimapElement& element, bool isActive) {
  if (panel_) panel_->SetElementIndicatorActiveState(element, isActive);
  staticUpdateRequested_ = true;
}

void MinimapManager::UpdateElementIndicator(MinimapElement& element) {
  if (panel_) panel_->UpdateElementIndicatorGraphics(element);
  staticUpdateRequested_ = true;
}

}  // namespace brindlow
