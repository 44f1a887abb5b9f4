/*
 * Works out where panels stand in relation to the menu, the model and each other, and moves them
 * there at once or when they open. No state is kept: each call reads the camera, menu and panels
 * afresh, and what is measured from the eyes moves nothing without a main camera. Only positions
 * are set, and the geometry counts on panels facing the eyes. The opening functions store an
 * action that PanelsManager::SummonPanel runs after its default placement, while StepBehindBrowser
 * just returns a distance for PanelTransformManager::FollowMenu to apply.
 */
#include "ui/panels/PanelPlacement.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/RectTransform.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelsManager.h"
#include "ui/panels/PanelTransformManager.h"

namespace brindlow {

namespace {

constexpr engine::Vec3 kBesideView(0.64f, -0.15f, 1.2f);  // metres from the eyes
constexpr engine::Vec3 kLeftEdge(-0.13f, 0, 0);           // metres from the menu's middle: beside its column
constexpr float kBehindRows = 0.03f;
constexpr float kStep = 0.01f;
constexpr float kFarthest = 2;
constexpr float kHidesMenuWithin = 0.4f;
constexpr float kArmsLength = 0.8f;  // a menu that is nearer rides on the hand, or the user has stepped up to it
constexpr float kGap = 0.02f;
constexpr float kStepBack = 1.5f;  // so that a third panel in a row is still in view

// The panel faces the eyes, so eyes, middle and left edge make a right-angled triangle.
void PlaceLeftEdge(BasePanelBehaviour& panel, const engine::Vec3& edge, const engine::Vec3& eyes,
                   const engine::Vec3& up) {
  const engine::Vec3 toEdge = edge - eyes;
  // Half the width is the side opposite the angle at the eyes. If a panel is 0.6 metres wide and
  // its edge 1 metre away, the sine is 0.3, so its middle goes 17.5 degrees to the right at 0.95
  // metres. The cap keeps asin within its range and the turn within 30 degrees; it takes effect
  // once the panel is wider than the edge is far.
  const float angle = std::asin(std::min(panel.Width() / 2 / glm::length(toEdge), 0.5f));
  const engine::Quat toTheRight = engine::AngleAxis(glm::degrees(angle), up);
  panel.Owner().SetPosition(eyes + toTheRight * toEdge * std::cos(angle));
}

bool IsBrowsing() {
  const InteractionMenuManager* menu = InteractionMenuManager::Instance;
  return menu && menu->InteractionMenuMode() == InteractionMenuMode::SelectModel;
}

// Such panels get their place from PanelTransformManager::FollowMenu, so SendPanelsBehindMenu must
// leave them alone.
bool HangsOnMenu(const BasePanelBehaviour& panel) {
  const PanelTransformManager* carrying = PanelTransformManager::Instance;
  return panel.IsLocked() || (carrying && panel.Owner().Parent() == &carrying->Owner());
}

// Takes the menu to be straight ahead at `menuDistance`. A panel 0.5 metres wide covers the column
// while its middle is between -0.545 and 0.075 metres to the right.
bool HidesMenuColumn(const BasePanelBehaviour& panel, engine::Vec3 fromEyes, float menuDistance) {
  constexpr float kColumnX = -0.235f, kColumnHalfWidth = 0.06f, kReach = 0.4f, kSameDepth = 0.01f;
  return fromEyes.z < menuDistance - kSameDepth && std::hypot(fromEyes.y, fromEyes.z - menuDistance) < kReach &&
         std::abs(fromEyes.x - kColumnX) < panel.Width() / 2 + kColumnHalfWidth;
}

// The panel faces the eyes. So beside the middle of the view, one of its edges is nearer than its middle.
float DepthOfNearestEdge(const BasePanelBehaviour& panel, engine::Vec3 fromEyes) {
  // A middle 0.6 metres to the right and 0.8 ahead is 1 metre away; with a width of 0.5 the
  // nearest edge is at 0.8 - 0.25 * 0.6 = 0.65.
  return fromEyes.z - panel.Width() / 2 * std::abs(fromEyes.x) / glm::length(fromEyes);
}

bool HidesBrowser(const BasePanelBehaviour& panel, engine::Vec3 fromEyes, float menuDistance) {
  constexpr engine::Vec2 kBrowserHalfSize(0.54f, 0.37f);
  if (fromEyes.z <= 0 || DepthOfNearestEdge(panel, fromEyes) > menuDistance) return false;
  // For a menu at 1 metre and a panel at 0.5 the factor is 2: a middle 0.3 metres to the side
  // appears at 0.6 and a half width of 0.2 as 0.4, so they overlap, as 0.6 < 0.54 + 0.4.
  const float toBrowser = menuDistance / fromEyes.z;  // as the eyes see them, one before the other
  const engine::Vec2 panelHalfSize = panel.FullPanelRectTransform()->Size() * panel.Owner().LocalScale().x / 2.0f;
  return glm::all(
      glm::lessThan(glm::abs(engine::Vec2(fromEyes)) * toBrowser, kBrowserHalfSize + panelHalfSize * toBrowser));
}

}  // namespace

void SendPanelsBehindMenu(float menuDistance) {
  constexpr float kDistanceBehind = 0.08f;
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera || !PanelsManager::Instance) return;
  const engine::SceneObject& eyes = camera->Owner();
  for (BasePanelBehaviour* panel : PanelsManager::Instance->AllAvailablePanels()) {
    if (!panel->IsShowing() || !panel->FullPanelRectTransform() || HangsOnMenu(*panel)) continue;
    const engine::Vec3 toPanel = panel->Owner().Position() - eyes.Position();
    const engine::Vec3 fromEyes = glm::inverse(eyes.Rotation()) * toPanel;
    if (IsBrowsing() ? !HidesBrowser(*panel, fromEyes, menuDistance) : !HidesMenuColumn(*panel, fromEyes, menuDistance))
      continue;
    // Moving along the line of sight keeps the angle, and so also how far the nearest edge comes
    // before the middle. Adding that amount puts the edge itself 0.08 metres behind the browser.
    const float edge = IsBrowsing() ? fromEyes.z - DepthOfNearestEdge(*panel, fromEyes) : 0;
    panel->Owner().SetPosition(eyes.Position() + toPanel * ((menuDistance + kDistanceBehind + edge) / fromEyes.z));
  }
}

float StepBehindBrowser(const engine::SceneObject& carrying) {
  constexpr float kDistanceBehind = 0.04f;
  float step = 0;
  if (!IsBrowsing()) return step;
  // Corners are measured in the carrying object's own space, so a step applied in an earlier frame
  // doesn't alter the result. A corner at z = -0.1 asks for 0.14 metres, one at 0.04 or more for
  // none.
  for (const BasePanelBehaviour* panel : carrying.GetAllBelow<BasePanelBehaviour>())
    if (const engine::RectTransform* whole = panel->FullPanelRectTransform())
      for (const engine::Vec3& corner : whole->WorldCorners())  // it may hang at any angle
        step = std::max(step, kDistanceBehind - carrying.ToLocal(corner).z);
  return step;
}

void StepAsideForMenu(BasePanelBehaviour& panel) {
  const engine::Camera* camera = engine::Camera::Main();
  const InteractionMenuManager* manager = InteractionMenuManager::Instance;
  if (!camera || !manager || !manager->InteractionMenuActive() || !panel.FullPanelRectTransform()) return;
  if (manager->CurrentFadeState() == FadeState::FadingOut) return;
  const engine::Vec3 eyes = camera->Owner().Position();
  const engine::SceneObject& menu = manager->Owner();
  if (glm::distance(menu.Position(), eyes) < kArmsLength ||
      glm::distance(menu.Position(), panel.Owner().Position()) > kHidesMenuWithin)
    return;

  // It moves back until its right edge, too, lies behind the rows that unfold.
  const engine::Vec3 toMenu = menu.Position() - eyes;
  const engine::Vec3 toEdge = toMenu + menu.Rotation() * kLeftEdge;
  // The left edge recedes on one line of sight, so to the eyes it stays beside the column while
  // the panel's turn shrinks. If no try succeeds, the panel keeps the last one, just under 2
  // metres away; if the edge starts beyond that, the panel isn't moved.
  for (float distance = glm::length(toEdge); distance < kFarthest; distance += kStep) {
    const engine::Vec3 toLeftEdge = glm::normalize(toEdge) * distance;
    PlaceLeftEdge(panel, eyes + toLeftEdge, eyes, menu.Rotation() * engine::kUp);
    const engine::Vec3 toRightEdge = 2.0f * (panel.Owner().Position() - eyes) - toLeftEdge;
    if (glm::dot(toRightEdge - toMenu, menu.Forward()) > kBehindRows) return;
  }
}

void StepAsideFor(BasePanelBehaviour& panel, const BasePanelBehaviour& neighbour) {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera || !panel.FullPanelRectTransform() || !neighbour.FullPanelRectTransform()) return;
  const engine::SceneObject& other = neighbour.Owner();
  const float reach = neighbour.Width() / 2 + kGap;
  if (!neighbour.IsShowing() || glm::distance(other.Position(), panel.Owner().Position()) > reach + panel.Width() / 2)
    return;
  const engine::Vec3 eyes = camera->Owner().Position();
  // It turns to the eyes only at the end of the frame in which it was moved.
  const engine::Quat facing = engine::LookRotation(other.Position() - eyes, engine::kUp);
  const engine::Vec3 edge = other.Position() + facing * engine::kRight * reach;
  // Scaling from the eyes keeps the edge on its line of sight, so the panel still seems to begin
  // kGap beside the neighbour although it stands farther back.
  PlaceLeftEdge(panel, eyes + (edge - eyes) * kStepBack, eyes, engine::kUp);
}

void StepAsideFor(BasePanelBehaviour& panel, const engine::Bounds& thing) {
  constexpr float kWidest = 50;  // degrees to the right; beyond that the panel would be out of view
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera || thing.IsEmpty()) return;
  const engine::Vec3 eyes = camera->Owner().Position(), toPanel = panel.Owner().Position() - eyes;
  const float distance = glm::length(toPanel);
  const engine::Vec3 toThing = thing.Centre() - eyes;
  if (thing.Contains(eyes) || glm::distance(engine::Closest(thing, eyes), eyes) > distance) return;

  const engine::Quat facing = engine::LookRotation({toThing.x, 0, toThing.z}, engine::kUp);
  const auto angleOf = [&](engine::Vec3 way) {
    const engine::Vec3 local = glm::inverse(facing) * way;
    return glm::degrees(std::atan2(local.x, local.z));
  };
  // Angles are degrees to the right of the thing's centre, seen from above. The farthest right of
  // its four upright edges sets the limit, which is then used for the left side too.
  float edge = 0;
  for (const float x : {thing.min.x, thing.max.x})
    for (const float z : {thing.min.z, thing.max.z}) edge = std::max(edge, angleOf(engine::Vec3(x, eyes.y, z) - eyes));
  const float halfWidth = glm::degrees(std::asin(std::min(panel.Width() / 2 / distance, 1.0f)));
  const float middle = angleOf(toPanel);
  // With `edge` at 20, a panel with its middle at 30 and a half width of 15 spans 15 to 45 and
  // moves; with its middle at 40 it spans 25 to 55 and stays.
  if (middle - halfWidth > edge || middle + halfWidth < -edge || edge > kWidest) return;
  const engine::Vec3 toEdge = facing * engine::AngleAxis(edge, engine::kUp) * engine::kForward * distance;
  PlaceLeftEdge(panel, eyes + toEdge + engine::kUp * toPanel.y, eyes, engine::kUp);
}

void PlaceFromEyes(BasePanelBehaviour& panel, engine::Vec3 fromEyes) {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  const engine::SceneObject& eyes = camera->Owner();
  // Only the turn about the vertical counts, so looking up or down doesn't tilt the offset.
  panel.Owner().SetPosition(eyes.Position() + engine::FromAngles({0, eyes.Angles().y, 0}) * fromEyes);
}

void SetOpeningPlace(BasePanelBehaviour& panel, engine::Vec3 fromEyes) {
  panel.SetSummonPanelAction([&panel, fromEyes] { PlaceFromEyes(panel, fromEyes); });
}

void OpenBesideMenu(BasePanelBehaviour& panel) {
  // StepAsideForMenu judges the place that SummonPanel has just given the panel, so it relies on
  // running after that.
  panel.SetSummonPanelAction([&panel] { StepAsideForMenu(panel); });
}

void OpenBesideView(BasePanelBehaviour& panel) {
  panel.SetSummonPanelAction([&panel] {
    PlaceFromEyes(panel, kBesideView);
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || !PanelsManager::Instance) return;
    const engine::SceneObject& eyes = camera->Owner();
    const engine::Vec3 wanted = panel.Owner().Position();
    for (const BasePanelBehaviour* other : PanelsManager::Instance->AllAvailablePanels()) {
      if (other == &panel || !other->IsShowing() || !other->FullPanelRectTransform()) continue;
      engine::Vec3 place = other->Owner().Position();
      if (glm::distance(place, wanted) >= other->Width() / 2) continue;
      // One that is farther away has stepped aside already, and stays there.
      if (glm::distance(place, eyes.Position()) > glm::distance(wanted, eyes.Position()))
        place -= eyes.Rotation() * PanelsManager::kStepAside;
      // Only the first panel found gives up its place. If it was no farther away than the wanted
      // place, both now coincide, and MakeRoomFor, which SummonPanel calls next, moves the other
      // one aside.
      return panel.Owner().SetPosition(place);
    }
  });
}

}  // namespace brindlow
