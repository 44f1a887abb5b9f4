/*
 * Turns the positions of map elements into icons over the rendered picture, and passes presses of
 * the controls on to the manager. Initialise comes first: it stores the manager that placing,
 * panning and zooming go through, and creates the texture for the picture. An icon's place is its
 * element's offset from the camera times iconScaling_, so UpdateIconPositionScaling has to follow
 * a change of zoom or of the area's size before icons are placed again. Icons are made from a
 * template on first need and found again by the element's key.
 */
#include "scenes/minimap/MinimapPanel.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/scene/Template.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiImage.h"
#include "scenes/minimap/MinimapElement.h"
#include "scenes/minimap/MinimapElementIndicator.h"
#include "scenes/minimap/MinimapManager.h"
#include "scenes/minimap/MinimapOutOfFrameIndicator.h"
#include "scenes/waypoints/WaypointsManager.h"
#include "scenes/waypoints/WaypointsPanel.h"
#include "shell/ApplicationManager.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/panels/PanelPlacement.h"
#include "ui/panels/PanelsManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(MinimapPanel, BASE(BasePanelBehaviour), FIELD(mapImage_).Required(), FIELD(mapElementsArea_).Required(),
          FIELD(iconParent_).Required(), FIELD(playerGroup_).Required(), FIELD(usersGroup_).Required(),
          FIELD(markersGroup_).Required(), FIELD(waypointsGroup_).Required(), FIELD(outOfFrameGroup_).Required(),
          FIELD(iconTemplate_).Required(), FIELD(edgeArrowTemplate_).Required(), FIELD(layersButton_).Required(),
          FIELD(mapControlButton_).Required(), FIELD(zoomInButton_).Required(), FIELD(zoomOutButton_).Required(),
          FIELD(layersInterface_).Required(), FIELD(mapControlInterface_).Required(),
          FIELD(otherUsersToggle_).Required(), FIELD(markersToggle_).Required(), FIELD(depthSlider_).Required(),
          METHOD(OnMapControlButtonPressed), METHOD(OnLayersButtonPressed), METHOD(OnPanHorizontalPressed),
          METHOD(OnPanVerticalPressed), METHOD(OnRecentreOnOriginPressed), METHOD(OnRecentreOnUserPressed),
          METHOD(OnZoomPressed), METHOD(OnZoomResetPressed), METHOD(OnRefreshPressed),
          METHOD(OnDepthSliderValueChanged), METHOD(OnDepthSliderPressed), METHOD(OnDepthSliderReleased))

namespace {

constexpr Int2 kTextureSize{512, 512};
constexpr float kFrameMargin = 15;  // an icon this far beyond the edge is still partly seen
// Multiplies the manager's pan step of an eighth of the width, so that one call moves the map by
// its full width.
constexpr float kStepsInAWholeMap = 8;
constexpr float kLowestCut = 0.01f;
constexpr int kFramesBeforeFirstRender = 3;

}  // namespace

void MinimapPanel::Initialise() {
  // A stored manager doubles as the mark that set-up has run. The instance must exist by now,
  // because it is used below without a check.
  if (manager_) return;
  manager_ = MinimapManager::Instance;
  InitialisePanel();
  SetSummonPanelAction([this] { FindPlace(); });
  renderTexture_ = Texture::Target("Minimap", kTextureSize);
  mapImage_->SetTexture(renderTexture_);
  manager_->LinkPanel(*this);
  SetMinimapAvailability(false);
  interfaceState_ = MinimapInterfaceState::MapControl;
  UpdateAllInterfaceElements();
}

// Beside the menu and the list of waypoints, since the user needs both together with the map.
void MinimapPanel::FindPlace() {
  StepAsideForMenu(*this);
  WaypointsPanel* list = WaypointsManager::Instance ? WaypointsManager::Instance->WaypointsPanel() : nullptr;
  // A list that is hidden or locked is left out, and then only the menu affects the place.
  if (list && list->IsShowing() && !list->IsLocked()) StepAsideFor(*list, *this);
}

void MinimapPanel::OnDisable() {
  SetPanelDisplayState(MinimapDisplayState::Minimised);
  // The manager is checked because the panel can be disabled before Initialise has stored it.
  if (manager_) manager_->SetClippingPlaneVisualActiveState(false);  // the slider may have been held
}

void MinimapPanel::OnDestroy() {
  if (manager_) manager_->UnlinkPanel();
  BasePanelBehaviour::OnDestroy();
}

// Making the map available links the panel but doesn't open it here, whereas withdrawing it also
// minimises a panel that is open.
void MinimapPanel::SetMinimapAvailability(bool isAvailable) {
  panelAvailable_ = isAvailable;
  PanelsManager* panels = PanelsManager::Instance;
  if (isAvailable) {
    if (panels) panels->LinkPanel(this);
  } else {
    if (panels) panels->UnlinkPanel(this);
    MinimisePanel();
  }
  // The mode is read at the time of this call, so the two toggles follow a later change of mode
  // only when availability is set again.
  const bool isInSession = ApplicationManager::Instance().OperationMode() == OperationMode::Collaborative;
  otherUsersToggle_->SetActive(isInSession);
  markersToggle_->SetActive(isInSession);
}

void MinimapPanel::SetPanelDisplayState(MinimapDisplayState state) {
  displayState_ = state;
  if (state == MinimapDisplayState::Maximised && manager_)
    manager_->UpdateMapRenderAfterFrames(kFramesBeforeFirstRender);
}

void MinimapPanel::SetInterfaceState(MinimapInterfaceState state) {
  interfaceState_ = state;
  UpdateInterface();
}

// Icons -----------------------------------------------------------------------------------------

void MinimapPanel::UpdateIconPositionScaling() {
  // The picture is square, so the camera's half height also serves as its half width. An area 400
  // units wide and a half height of 20 metres give 400 / 2 / 20 = 10 units per metre.
  iconScaling_ = mapElementsArea_->Size().x / 2 / manager_->MinimapCamera().HalfHeight();
}

MinimapElementIndicator* MinimapPanel::IndicatorOf(const MinimapElement& element) const {
  const auto found = trackedElements_.find(element.Key());
  return found == trackedElements_.end() ? nullptr : found->second.Get();
}

SceneObject* MinimapPanel::GroupOf(const MinimapElement& element) const {
  switch (element.Type()) {
    case MinimapElementType::Player:
      return playerGroup_;
    case MinimapElementType::CollaborationHost:
    case MinimapElementType::CollaborationUser:
      return usersGroup_;
    case MinimapElementType::Pin:
      return markersGroup_;
    case MinimapElementType::Waypoint:
      return waypointsGroup_;
    default:
      return iconParent_;
  }
}

// Returns the element's icon and makes it on the first call, in the group that fits the element's
// type. The group is chosen only then, so a later change of type doesn't move the icon.
MinimapElementIndicator& MinimapPanel::Track(MinimapElement& element) {
  if (MinimapElementIndicator* known = IndicatorOf(element)) return *known;
  auto* indicator = iconTemplate_->Make(GroupOf(element))->Get<MinimapElementIndicator>();
  indicator->Initialise(element);
  // Changes of state are ignored while an element has no icon, so a new one has to take over the
  // current state here.
  indicator->Owner().SetActive(element.IsActiveAndEnabled());
  trackedElements_[element.Key()] = indicator;
  return *indicator;
}

// Maps world x and z to the picture's x and y, relative to the camera. At 10 units per metre, an
// element 12 metres along x and -3 along z lands at (120, -30). The angle is negated because a
// turn about the vertical axis runs the other way in the picture.
void MinimapPanel::UpdateElementIndicatorPosition(MinimapElement& element) {
  MinimapElementIndicator& indicator = Track(element);
  const Vec3 offset = element.Owner().Position() - manager_->MinimapCamera().Owner().Position();
  const Vec2 place = Vec2(offset.x, offset.z) * iconScaling_;
  indicator.Place(place, element.MatchRotation() ? -element.Owner().Angles().y : 0);
  const Vec2 reach = mapElementsArea_->Size() / 2.0f + kFrameMargin;
  // Has to be set before the arrow is updated, since the arrow reads it to decide whether it
  // shows. In an area 400 units wide the limit is 200 + 15, so an icon at 210 still counts as
  // inside.
  indicator.SetIndicatorIsInFrame(std::abs(place.x) <= reach.x && std::abs(place.y) <= reach.y);
  if (element.TrackOutOfFrame()) UpdateEdgeArrow(indicator);
  // Runs last, with the place from before the pan, so this icon shows the effect of a pan only at
  // its next update.
  if (element.Type() == MinimapElementType::Player && !panOverridden_) KeepOnMap(place);
}

void MinimapPanel::UpdateEdgeArrow(MinimapElementIndicator& indicator) {
  // An arrow is made the first time its icon leaves the frame, so icons that stay inside never get
  // one. Once made it is updated inside the frame too, because that is how it hides itself again.
  if (!indicator.OutOfFrameIndicator() && !indicator.IsInFrame())
    edgeArrowTemplate_->Make(outOfFrameGroup_)
        ->Get<MinimapOutOfFrameIndicator>()
        ->SetTargetElementIndicator(indicator, *mapElementsArea_);
  if (MinimapOutOfFrameIndicator* arrow = indicator.OutOfFrameIndicator()) arrow->UpdatePosition();
}

void MinimapPanel::KeepOnMap(Vec2 place) {
  // A whole map's pan from exactly one edge ends on the other: without slack, rounding could pan back and forth.
  const Vec2 half = mapElementsArea_->Size() / 2.0f + 0.01f;
  // In an area 400 units wide, a player at x = 203 makes the map pan right by 400 units, which
  // brings the icon to -197, just inside the left edge. One call pans along one axis at most:
  // beyond a corner, the vertical pan waits for a later update.
  if (std::abs(place.x) > half.x)
    manager_->PanCamera(place.x > 0 ? MinimapPanType::Right : MinimapPanType::Left, kStepsInAWholeMap);
  else if (std::abs(place.y) > half.y)
    manager_->PanCamera(place.y > 0 ? MinimapPanType::Up : MinimapPanType::Down, kStepsInAWholeMap);
}

void MinimapPanel::UpdateElementIndicatorGraphics(MinimapElement& element) {
  Track(element).RefreshGraphics();
}

// Unlike a position or graphics update, this doesn't make a missing icon.
void MinimapPanel::SetElementIndicatorActiveState(const MinimapElement& element, bool isActive) {
  if (MinimapElementIndicator* indicator = IndicatorOf(element)) indicator->Owner().SetActive(isActive);
}

void MinimapPanel::RemoveElement(const MinimapElement& element) {
  // The icon is destroyed before its entry is erased, since the entry is the way to find it. An
  // element that never got an icon passes through without effect.
  if (MinimapElementIndicator* indicator = IndicatorOf(element)) indicator->Destroy();
  trackedElements_.erase(element.Key());
}

// Controls --------------------------------------------------------------------------------------

void MinimapPanel::UpdateCameraDepthSliderValues() {
  // The camera's own height is the upper limit. It is read anew on each call, and set before the
  // value so that the value meets the current range.
  depthSlider_->SetLimits(kLowestCut, manager_->MinimapCamera().Owner().Position().y);
  depthSlider_->SetValue(manager_->CameraClippingPlaneHeightAboveZero());
}

void MinimapPanel::UpdateInterface() {
  using enum MinimapInterfaceState;
  // The button of the open page can't be pressed. In MapOnly both buttons can be, and both pages
  // are hidden.
  mapControlButton_->SetInteractable(interfaceState_ != MapControl);
  layersButton_->SetInteractable(interfaceState_ != Layers);
  mapControlInterface_->SetActive(interfaceState_ == MapControl);
  layersInterface_->SetActive(interfaceState_ == Layers);
}

void MinimapPanel::UpdateZoomCameraInterface() {
  // Each button is disabled at its own limit: with a minimum of 5, zooming in stops being offered
  // once the size is down to 5.
  zoomInButton_->SetInteractable(manager_->CameraOrthoSize() > manager_->MinimumOrthoCamSize());
  zoomOutButton_->SetInteractable(manager_->CameraOrthoSize() < manager_->MaximumOrthoCamSize());
}

void MinimapPanel::UpdateAllInterfaceElements() {
  UpdateInterface();
  UpdateZoomCameraInterface();
}

void MinimapPanel::OnPanHorizontalPressed(int direction) {
  // Without this the player's next update could pan the map straight back through KeepOnMap.
  // Recentring on the origin sets it for the same reason.
  panOverridden_ = true;
  manager_->PanCamera(direction > 0 ? MinimapPanType::Right : MinimapPanType::Left);
}

void MinimapPanel::OnPanVerticalPressed(int direction) {
  panOverridden_ = true;
  manager_->PanCamera(direction > 0 ? MinimapPanType::Up : MinimapPanType::Down);
}

void MinimapPanel::OnRecentreOnOriginPressed() {
  panOverridden_ = true;
  manager_->PanCamera(MinimapPanType::ResetToOrigin);
}

void MinimapPanel::OnRecentreOnUserPressed() {
  // Lets KeepOnMap follow the player again from the next update on.
  panOverridden_ = false;
  manager_->PanCamera(MinimapPanType::ResetToPlayer);
}

void MinimapPanel::OnZoomPressed(int direction) {
  manager_->ZoomCamera(direction > 0 ? MinimapZoomType::In : MinimapZoomType::Out);
  // The manager changes the size, so the buttons' limits are compared only after the call.
  UpdateZoomCameraInterface();
}

void MinimapPanel::OnZoomResetPressed() {
  manager_->ResetCameraZoom();
  UpdateZoomCameraInterface();
}

void MinimapPanel::OnRefreshPressed() {
  manager_->UpdateCamera();
}

void MinimapPanel::OnDepthSliderValueChanged(float height) {
  manager_->SetClippingPlaneHeightAboveZero(height, true);
}

void MinimapPanel::OnDepthSliderPressed() {
  manager_->SetClippingPlaneVisualActiveState(true);
}

void MinimapPanel::OnDepthSliderReleased() {
  manager_->SetClippingPlaneVisualActiveState(false);
  // Asks for a new picture once the slider is let go, with the height last passed on by
  // OnDepthSliderValueChanged.
  manager_->UpdateCamera();
}

}  // namespace brindlow
