/*
 * Shows one panel of the hand-held menu at a time and keeps the menu at the hand. ShowPanel closes
 * the listed panels, opens the chosen one and records it in activePanel_; SetMenuActive shows or
 * hides the whole menu, falling back on the default panel if none was chosen yet. The two call
 * each other, so the order of their steps matters. While the menu is shown, AttachToHand places it
 * anew each frame, and at a desk FitIntoWindow then corrects that pose.
 */
#include "guides/author/menu/AuthorMenu.h"

#include "engine/app/DesktopView.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "guides/author/media/MediaPanel.h"
#include "guides/author/menu/HandheldMenuPanelButton.h"
#include "guides/author/menu/IHandheldMenuPanel.h"
#include "guides/hands/TooltipHandler.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/GuidesSettings.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayTooltip.h"
#include "input/pointer/GazeRayTooltipHandler.h"
#include "shell/ApplicationManager.h"
#include "ui/keyboard/InputFieldSelectBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(AuthorMenu, FIELD(positionOffset_), FIELD(rotationOffset_), FIELD(menuPanels_),
          FIELD(defaultPanel_).Required(), FIELD(defaultPanelButtonTone_), FIELD(selectedPanelButtonTone_),
          FIELD(menuHand_), FIELD(keyboardAnchor_).Required())

namespace {

// The left ray's tooltips would be drawn over the menu.
void SetLeftRayTooltipsEnabled(bool isEnabled) {
  const GazeRayTooltipHandler* tooltips = ApplicationManager::Instance().MenuTooltip();
  if (!tooltips) return;
  for (GazeRayTooltip* tooltip : {tooltips->CloseTooltip(), tooltips->FarTooltip()})
    if (tooltip) tooltip->SetTooltipBehaviourEnabled(isEnabled);
}

}  // namespace

void AuthorMenu::OnWake() {
  Instance = this;
  // Inactive objects are included, since fields on closed panels need the keyboard anchor too.
  for (auto* field : Owner().GetAllBelow<InputFieldSelectBehaviour>(Reach::InactiveToo))
    field->SetAnchorOverride(keyboardAnchor_);
}

void AuthorMenu::OnStart() {
  SetScale(GuidesSettings::Instance->UIScale());
  // On the first call this also picks the default panel, before the menu is hidden.
  SetMenuActive(false);
}

void AuthorMenu::SetScale(float scale) {
  // A setting of 1.5 gives a local scale of 0.0015 on the three axes.
  Owner().SetLocalScale(Vec3(scale / 1000));
}

void AuthorMenu::StartGuide() {
  MediaPanel::Instance->Initialise();
  SetMenuActive(GuidesManager::Instance->IsAuthorMode());
}

void AuthorMenu::OnEnable() {
  SetLeftRayTooltipsEnabled(false);
}

void AuthorMenu::OnDisable() {
  SetLeftRayTooltipsEnabled(true);
}

void AuthorMenu::SetMenuActive(bool active) {
  // Comes before SetActive, because ShowPanel may activate the menu itself; the line below then
  // has the last word. It also ensures that activePanel_ is set when it is used further down.
  if (!activePanel_) ShowPanel(*defaultPanel_);
  Owner().SetActive(active);
  if (!active) return;
  // The chosen panel may have been closed while the menu was off, as AuthorMenuManager does with
  // the media panel.
  if (!activePanel_->IsActive()) activePanel_->SetPanelActiveState(true);
  // The handle is tested so that showing a visible menu again doesn't start a second placement
  // loop.
  if (!placement_) placement_ = StartRoutine(AttachToHand());
}

void AuthorMenu::ShowPanel(IHandheldMenuPanel& menuPanel) {
  TooltipHandler::HideTooltip();
  // The chosen panel is closed here too if it is listed, and opened after the loop, so switching
  // leaves one open. Passing it to the buttons lets each colour itself as open or not.
  for (IHandheldMenuPanel* panel : menuPanels_) {
    panel->SetPanelActiveState(false);
    panel->HandheldMenuPanelButton()->PanelOpened(&menuPanel);
  }
  activePanel_ = &menuPanel;
  menuPanel.SetPanelActiveState(true);
  // activePanel_ is already set here, so SetMenuActive doesn't call back for the default panel.
  if (!Owner().IsActive()) SetMenuActive(true);
}

Routine AuthorMenu::AttachToHand() {
  if (!menuHand_) menuHand_ = &GestureManager::Instance->SecondaryControllerGestureHandler()->Owner();
  while (menuHand_) {
    const Quat rotation = menuHand_->Rotation() * FromAngles(rotationOffset_);
    // The offset is turned by the combined rotation, so it follows the menu's axes rather than the
    // world's.
    Owner().SetPose(menuHand_->Position() + rotation * positionOffset_, rotation);
    if (DesktopView::IsInUse()) FitIntoWindow();
    co_await NextFrame();
  }
}

void AuthorMenu::FitIntoWindow() {
  constexpr float kLeastDistance = 0.6f, kBesideHand = 0.14f;  // metres
  constexpr float kMostOfHeight = 0.95f;
  const RectTransform& board = RectOf(Owner().GetBelow<Canvas>(Reach::InactiveToo)->Owner());
  const SceneObject& eye = Camera::Main()->Owner();
  // Turns the menu so that the board, which may be rotated within it, ends up with exactly the
  // eye's rotation: the inverse cancels the board's present rotation.
  Owner().SetRotation(eye.Rotation() * glm::inverse(board.Owner().Rotation()) * Owner().Rotation());
  // Measured after the turn, which moves the corners.
  const auto corners = board.WorldCorners();
  const float height = glm::distance(corners[0], corners[1]);
  // The distance at which the board takes up 95% of the view's height, but at least 0.6. With
  // HalfSize().y at 0.5, a height of 0.76 gives 0.8, while 0.38 gives 0.4 and is raised to 0.6.
  const float distance = std::max(kLeastDistance, height / (2 * DesktopView::HalfSize().y * kMostOfHeight));
  // In the eye's axes. The board now faces the eye squarely, so the depth of one corner stands for
  // the whole board.
  const Vec3 move{-kBesideHand, 0, distance - eye.ToLocal(corners[0]).z};
  Owner().SetPosition(Owner().Position() + eye.Rotation() * move);
  DesktopView::KeepInside(Owner(), board);
}

}  // namespace brindlow
