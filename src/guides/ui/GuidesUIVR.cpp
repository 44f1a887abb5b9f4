/*
 * Adds placement in front of the head and a summoning fade to the panel switching of its base.
 * Initialise lets the base show the start panel, then moves the group and, the first time,
 * subscribes to the overlay menu and the left trigger. A press that isn't on a panel starts the
 * routine that fades out, moves the group and fades in.
 */
#include "guides/ui/GuidesUIVR.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "guides/author/menu/AuthorMenuManager.h"
#include "guides/objects/TetherSphere.h"
#include "guides/ui/AnimationCurves.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "ui/menu/OverlayMenuManager.h"
#include "ui/menu/TakeMenuTrigger.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesUIVR, BASE(GuidesUI), FIELD(stepPanelTransform_).Required(), FIELD(menuDistanceFromCamera_))

namespace {

constexpr float kFadeSpeed = 1.5f;
constexpr float kFadeInSeconds = 1;
constexpr float kFadeOutSeconds = 0.25f;
constexpr float kPopUpAside = 1.2f;  // in widths of the step panel

}  // namespace

void GuidesUIVR::Initialise() {
  // Read before the base call, which sets the flag; read after it, the handlers would never be
  // added.
  const bool isFirstTime = !hasInitialised_;
  GuidesUI::Initialise();
  PlaceInFrontOfHead();
  if (!isFirstTime) return;
  if (OverlayMenuManager* overlay = OverlayMenuManager::Instance) {
    overlay->OverlayMenuActiveStateChanged.Add(this, &GuidesUIVR::OnOverlayMenuActiveStateChanged);
    // The base call has just switched the group on, so an overlay menu that is already open must
    // hide it again.
    if (overlay->MenuActive()) OnOverlayMenuActiveStateChanged(true);
  }
  if (GestureManager* gestures = GestureManager::Instance)
    gestures->SecondaryControllerGestureHandler()->TriggerPressed.Add(this, &GuidesUIVR::OnLeftTriggerPressed);
}

// On a panel it is a click.
void GuidesUIVR::OnLeftTriggerPressed() {
  // Without a gaze manager or a menu ray the press can't be told to be on a panel, so it summons.
  const GazeRayHandler* ray = GazeManager::Instance ? GazeManager::Instance->MenuRay() : nullptr;
  if (!ray || !ray->IsOnUI()) SummonPanel();
}

// To the left of the step panel and as far away, so that the step stays readable.
Vec3 GuidesUIVR::PanelSpawnPosition() const {
  const Vec3 head = Camera::Main()->Owner().Position();
  const Vec3 toStep = stepPanelTransform_->Position() - head;
  const auto corners = stepPanelTransform_->GetBelow<RectTransform>(Reach::InactiveToo)->WorldCorners();
  const Vec3 aside = (corners[0] - corners[3]) * kPopUpAside;
  // Keeps the direction of the sum but the distance of the step. With the step 2 m ahead and 1 m
  // wide, aside is 1.2 m, and the place ends up about 1.03 m to the side and 1.72 m ahead, again 2
  // m away.
  return head + Normalized(toStep + aside) * glm::length(toStep);
}

// The group also turns with the head, so that its panels keep their places in the view.
void GuidesUIVR::PlaceInFrontOfHead() {
  const SceneObject& head = Camera::Main()->Owner();
  guidesCanvasGroup_->Owner().SetPose(head.Position() + head.Forward() * menuDistanceFromCamera_,
                                      LookRotation(head.Forward()));
}

void GuidesUIVR::OnOverlayMenuActiveStateChanged(bool overlayMenuActive) {
  guidesCanvasGroup_->Owner().SetActive(!overlayMenuActive);
  AuthorMenuManager::Instance->SetSuspended(overlayMenuActive);
  TetherSphere::Instance->SetSuspended(overlayMenuActive);
}

// Summoning -------------------------------------------------------------------------------------------

void GuidesUIVR::SummonPanel() {
  if (!TakeMenuTrigger(guidesCanvasGroup_->Owner())) return;
  // A summon during a fade replaces the running routine, as both would set the alpha.
  summoning_.Stop();
  summoning_ = StartRoutine(Summon());
}

Routine GuidesUIVR::Summon() {
  const AnimationCurves& curves = *AnimationCurves::Instance;
  currentFadeState_ = FadeState::FadingOut;
  // Picks up a broken-off fade: at alpha 0.25 it starts at progress 0.75, and at 0 it ends at
  // once.
  co_await Fade(curves.ReverseExpCurve(), kFadeOutSeconds, 1 - alpha_);
  PlaceInFrontOfHead();
  currentFadeState_ = FadeState::FadingIn;
  co_await Fade(curves.Exp(), kFadeInSeconds, 0);
  SetAlpha(1);
  currentFadeState_ = FadeState::FullyVisible;
}

Routine GuidesUIVR::Fade(AnimationCurve curve, float seconds, float startProgress) {
  for (float elapsed = seconds * startProgress; elapsed < seconds;) {
    // At 1.5 times the clock, the fade-in of 1 second is over after about 0.67.
    elapsed += kFadeSpeed * Clock::Step();
    SetAlpha(Clamp01(curve.At(elapsed / seconds)));
    co_await NextFrame();
  }
}

// A canvas in the world takes its alpha from a group on its own object only.
void GuidesUIVR::SetAlpha(float alpha) {
  alpha_ = alpha;
  // Reaches inactive panels too, so that they have the right alpha when they are shown.
  for (Canvas* canvas : guidesCanvasGroup_->Owner().GetAllBelow<Canvas>(Reach::InactiveToo))
    if (canvas->IsRoot()) canvas->Owner().GetOrAdd<CanvasGroup>()->SetAlpha(alpha);
}

}  // namespace brindlow
