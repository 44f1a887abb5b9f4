/*
 * Switches a guide between its start, step and end panels, and moves them together through the
 * canvas group that holds them. Pop-ups come in through PlacePopUp with a close function, so one
 * in the way can be closed without knowing its kind. SummonPanel starts a routine that fades the
 * panels out, moves the group in front of the head and fades it in again. alpha_ outlives the
 * routine, so a summon that interrupts another goes on from the alpha it finds.
 */
#include "guides/ui/GuidesUI.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "guides/author/media/MediaPanel.h"
#include "guides/author/menu/AuthorMenuManager.h"
#include "guides/author/settings/SettingsPanel.h"
#include "guides/hands/TooltipHandler.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/TetherSphere.h"
#include "guides/ui/AnimationCurves.h"
#include "guides/ui/comments/GuidesCommentsPanel.h"
#include "guides/ui/GuideEndPanel.h"
#include "guides/ui/GuidesAnimationInterfacePanel.h"
#include "guides/ui/GuideStartPanel.h"
#include "guides/ui/OutlinePanelViewModel.h"
#include "guides/ui/QuitGuidePanel.h"
#include "guides/ui/StepPanel.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/menu/OverlayMenuManager.h"
#include "ui/menu/TakeMenuTrigger.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesUI, FIELD(guidesCanvasGroup_).Required(), FIELD(stepPanel_).Required(),
          FIELD(outlinePanelVM_).Required(), FIELD(startPanel_).Required(), FIELD(endPanel_).Required(),
          FIELD(quitPanel_).Required(), FIELD(animationInterfacePanel_).Required(), FIELD(commentsPanel_),
          FIELD(labelsPanel_), FIELD(stepPanelTransform_).Required(), FIELD(menuDistanceFromCamera_))

namespace {

constexpr float kFadeSpeed = 1.5f;
constexpr float kFadeInSeconds = 1;
constexpr float kFadeOutSeconds = 0.25f;
constexpr float kPopUpAside = 1.2f;  // in widths of the step panel

}  // namespace

StepPanel* GuidesUI::StepPanel() {
  return Instance ? Instance->stepPanel_.Get() : nullptr;
}
OutlinePanelViewModel* GuidesUI::OutlinePanel() {
  return Instance ? Instance->outlinePanelVM_.Get() : nullptr;
}
GuideStartPanel* GuidesUI::GuideStartPanel() {
  return Instance ? Instance->startPanel_.Get() : nullptr;
}
GuideEndPanel* GuidesUI::GuideEndPanel() {
  return Instance ? Instance->endPanel_.Get() : nullptr;
}
QuitGuidePanel* GuidesUI::QuitPanel() {
  return Instance ? Instance->quitPanel_.Get() : nullptr;
}
GuidesAnimationInterfacePanel* GuidesUI::AnimInterfacePanel() {
  return Instance ? Instance->animationInterfacePanel_.Get() : nullptr;
}
// Comes from the panel's own Instance and not from a field here, so it doesn't depend on GuidesUI.
// The name is qualified because inside the class the bare one means this function.
MediaPanel* GuidesUI::MediaPanel() {
  return brindlow::MediaPanel::Instance;
}
GuidesCommentsPanel* GuidesUI::CommentsPanel() {
  return Instance ? Instance->commentsPanel_.Get() : nullptr;
}
GuidesBasePanel* GuidesUI::LabelsPanel() {
  return Instance ? Instance->labelsPanel_.Get() : nullptr;
}
SettingsPanel* GuidesUI::SettingsPanel() {
  return brindlow::SettingsPanel::Instance;
}

void GuidesUI::OnWake() {
  if (!Instance) Instance = this;
}

// This menu mode also hides the menu and the layout's panel for adding components.
void GuidesUI::OnStart() {
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance)
    menu->SetInteractionMenuMode(InteractionMenuMode::SingleUserGuides);
  // Initialise may already have run and shown the group, which must then stay visible.
  if (!hasInitialised_) guidesCanvasGroup_->Owner().SetActive(false);
}

void GuidesUI::Initialise() {
  // The exchange returns the old value, so this is true on the first call and false afterwards.
  // Each call shows the start panel and moves the group, but the handlers below are added once;
  // added twice, one trigger press would summon twice.
  const bool isFirstTime = !std::exchange(hasInitialised_, true);
  ShowGuideStartPanel();
  PlaceInFrontOfHead();
  if (!isFirstTime) return;
  if (OverlayMenuManager* overlay = OverlayMenuManager::Instance) {
    overlay->OverlayMenuActiveStateChanged.Add(this, &GuidesUI::OnOverlayMenuActiveStateChanged);
    // Covers an overlay menu that was open before the handler was added. It has to follow
    // ShowGuideStartPanel, which switches the group on.
    if (overlay->MenuActive()) OnOverlayMenuActiveStateChanged(true);
  }
  if (GestureManager* gestures = GestureManager::Instance)
    gestures->SecondaryControllerGestureHandler()->TriggerPressed.Add(this, &GuidesUI::OnLeftTriggerPressed);
}

// On a panel it is a click.
void GuidesUI::OnLeftTriggerPressed() {
  const GazeRayHandler* ray = GazeManager::Instance ? GazeManager::Instance->MenuRay() : nullptr;
  if (!ray || !ray->IsOnUI()) SummonPanel();
}

void GuidesUI::ShowGuideStartPanel() {
  StepTracker::Instance->Reset();
  TooltipHandler::HideTooltip();
  AuthorMenuManager::Instance->SetAuthorMenuActive(false);
  TetherSphere::Instance->SetTetherSphereActiveState(false);
  outlinePanelVM_->RefreshOutlinePanel();
  outlinePanelVM_->SetOutlinePanelActive(false);
  stepPanel_->SetStepPanelActive(false);
  endPanel_->SetGuideCompletePanelActive(false);
  startPanel_->SetStartPanelActive(true);
  startPanel_->HideProgressPanel();
  stepPanel_->SetNextStepButtonFunction([] { StepTracker::Instance->NextStep(); }, "Next Step", true);
  // OnStart may have switched the group off, and an active start panel inside an inactive group
  // wouldn't be seen.
  guidesCanvasGroup_->Owner().SetActive(true);
}

void GuidesUI::PlacePopUp(SceneObject& panel, std::function<void()> close) {
  constexpr float kRoom = 0.6f;  // metres between two panels side by side
  const Vec3 eyes = Camera::Main()->Owner().Position(), place = PanelSpawnPosition();
  // Forgets panels that are gone or were hidden by other means, since hiding doesn't remove an
  // entry. The panel's own entry goes too, so that it isn't closed below or listed twice.
  std::erase_if(popUps_, [&](const PopUp& known) {
    return !known.panel || !known.panel->IsActive() || known.panel.Get() == &panel;
  });
  // Goes through a copy, because a close function runs the panel's code, which could change
  // popUps_ during the loop.
  for (const PopUp& other : std::vector(popUps_)) {
    // Compares directions from the eyes, not positions, so a panel nearer or farther on the same
    // line still counts as in the way. The gap between the two unit vectors is scaled by the
    // distance of the new place: at 2 m, a gap of 0.25 makes 0.5 m and closes the other panel,
    // while 0.35 makes 0.7 m and leaves both open.
    const Vec3 aside = Normalized(other.panel->Position() - eyes) - Normalized(place - eyes);
    if (glm::length(aside) * glm::distance(place, eyes) < kRoom) other.close();
  }
  popUps_.push_back({&panel, std::move(close)});
  panel.SetPosition(place);
}

void GuidesUI::StartGuide() {
  outlinePanelVM_->SetOutlinePanelActive(false);
  startPanel_->SetStartPanelActive(false);
  endPanel_->SetGuideCompletePanelActive(false);
  stepPanel_->SetStepPanelActive(true);
  outlinePanelVM_->InitialiseOnGuideStart();
}

void GuidesUI::ShowGuideCompletePanel() {
  TooltipHandler::HideTooltip();
  StepTracker::Instance->OnUnloadStep();
  TetherSphere::Instance->SetTetherSphereActiveState(false);
  stepPanel_->SetStepPanelActive(false);
  startPanel_->SetStartPanelActive(false);
  // The exchange empties the member before the first close function runs, so nothing that they do
  // to popUps_ disturbs this loop.
  for (const PopUp& popUp : std::exchange(popUps_, {}))  // they would cover the result, and the outline beside it
    if (popUp.panel && popUp.panel->IsActive()) popUp.close();
  endPanel_->SetGuideCompletePanelActive(true);
}

// Place ----------------------------------------------------------------------------------------------

// To the left of the step panel and as far away, so that the step stays readable.
Vec3 GuidesUI::PanelSpawnPosition() const {
  const Vec3 head = Camera::Main()->Owner().Position();
  const Vec3 toStep = stepPanelTransform_->Position() - head;
  const auto corners = stepPanelTransform_->GetBelow<RectTransform>(Reach::InactiveToo)->WorldCorners();
  // Adding this to toStep alone would put the panel farther away than the step, so the sum is cut
  // back to the step's distance. With the step 1 m ahead and 0.5 m wide, aside is 0.6 m; the sum
  // is about 1.17 m long, and the result lies about 0.51 m to the side and 0.86 m ahead.
  const Vec3 aside = (corners[0] - corners[3]) * kPopUpAside;
  return head + Normalized(toStep + aside) * glm::length(toStep);
}

// The group also turns with the head, so that its panels keep their places in the view.
void GuidesUI::PlaceInFrontOfHead() {
  const SceneObject& head = Camera::Main()->Owner();
  guidesCanvasGroup_->Owner().SetPose(head.Position() + head.Forward() * menuDistanceFromCamera_,
                                      LookRotation(head.Forward()));
}

void GuidesUI::OnOverlayMenuActiveStateChanged(bool overlayMenuActive) {
  guidesCanvasGroup_->Owner().SetActive(!overlayMenuActive);
  AuthorMenuManager::Instance->SetSuspended(overlayMenuActive);
  TetherSphere::Instance->SetSuspended(overlayMenuActive);
}

// Summoning -------------------------------------------------------------------------------------------

void GuidesUI::SummonPanel() {
  // When the trigger isn't granted to this group, a fade that is already running goes on
  // undisturbed.
  if (!TakeMenuTrigger(guidesCanvasGroup_->Owner())) return;
  // Two routines at once would both write the alpha and the fade state.
  summoning_.Stop();
  summoning_ = StartRoutine(Summon());
}

Routine GuidesUI::Summon() {
  const AnimationCurves& curves = *AnimationCurves::Instance;
  currentFadeState_ = FadeState::FadingOut;
  // Starts as far into the fade as the panels are already faded. From alpha 1 it runs in full;
  // from 0.4 it starts at progress 0.6, which is 0.15 of the 0.25 seconds; from 0 the loop is
  // skipped. The group moves only after this, so the jump isn't seen.
  co_await Fade(curves.ReverseExpCurve(), kFadeOutSeconds, 1 - alpha_);
  PlaceInFrontOfHead();
  currentFadeState_ = FadeState::FadingIn;
  co_await Fade(curves.Exp(), kFadeInSeconds, 0);
  // The last value of the fade comes from the curve, so full alpha is set here whatever the curve
  // ends on.
  SetAlpha(1);
  currentFadeState_ = FadeState::FullyVisible;
}

Routine GuidesUI::Fade(AnimationCurve curve, float seconds, float startProgress) {
  // Time counts kFadeSpeed times as fast, so a fade takes two thirds of its nominal seconds. The
  // last step can pass the end, so the curve may be asked for a progress above 1; only its result
  // is clamped.
  for (float elapsed = seconds * startProgress; elapsed < seconds;) {
    elapsed += kFadeSpeed * Clock::Step();
    SetAlpha(Clamp01(curve.At(elapsed / seconds)));
    co_await NextFrame();
  }
}

// A canvas in the world takes its alpha from a group on its own object only.
void GuidesUI::SetAlpha(float alpha) {
  alpha_ = alpha;
  // Inactive panels are included, so that one opened later doesn't appear with an alpha left from
  // an earlier fade.
  for (Canvas* canvas : guidesCanvasGroup_->Owner().GetAllBelow<Canvas>(Reach::InactiveToo))
    if (canvas->IsRoot()) canvas->Owner().GetOrAdd<CanvasGroup>()->SetAlpha(alpha);
}

}  // namespace brindlow
