/*
 * Moves the menu between two parents: the one it woke under, where it is pinned, and the secondary
 * controller. Pin and Unpin switch isPinned_ and the parent, and Unpin also starts a routine that
 * glides the menu to the controller's origin while its body shrinks. The handle returning_ lets
 * Pin and a new summons stop that flight.
 */
#include "ui/menu/MenuPinBehaviour.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/Toggle.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "ui/menu/InteractionMenuManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(MenuPinBehaviour, FIELD(pinToggle_), FIELD(body_).Required(), FIELD(carriedOffset_), FIELD(carriedScale_),
          METHOD(Pin), METHOD(Unpin), METHOD(OnPinToggleValueChanged))

void MenuPinBehaviour::OnWake() {
  if (Instance) return Owner().World().Destroy(this);
  Instance = this;
  worldParent_ = Owner().Parent();
  if (auto* menu = Owner().Get<InteractionMenuManager>()) {
    menu->Summoned.Add(this, &MenuPinBehaviour::OnSummoned);
    menu->MenuModeChanged.Add(this, &MenuPinBehaviour::OnMenuModeChanged);
  }
}

void MenuPinBehaviour::Pin() {
  // The exchange makes a repeated call do nothing, so a call that comes back through
  // OnPinToggleValueChanged ends here.
  if (std::exchange(isPinned_, true)) return;
  returning_.Stop();
  Owner().SetParent(worldParent_);
  if (pinToggle_) pinToggle_->SetOn(true);
}

void MenuPinBehaviour::Unpin() {
  // The manager is tested first, so that without one the flag stays pinned, in step with the
  // parent.
  if (!GestureManager::Instance || !std::exchange(isPinned_, false)) return;
  Owner().SetParent(&GestureManager::Instance->SecondaryControllerGestureHandler()->Owner());
  if (Owner().IsActiveInHierarchy()) returning_ = StartRoutine(ReturnToController());
  if (pinToggle_) pinToggle_->SetOn(false);
}

Routine MenuPinBehaviour::ReturnToController() {
  constexpr float kSmoothingSeconds = 0.2f;
  constexpr float kTurnSeconds = 0.5f;
  constexpr float kNearEnough = 0.01f;
  const Quat startRotation = Owner().LocalRotation();
  // Starts from the size the body has now: with a carried scale of 0.5 and a present scale of 0.75
  // this gives 0.5, halfway.
  const float startShrink = InverseLerp(1, carriedScale_, body_->LocalScale().x);
  Vec3 velocity(0), place = Owner().LocalPosition();
  for (float turn = 0; turn < 1 || place != Vec3(0);) {
    place = SmoothDamp(place, Vec3(0), velocity, kSmoothingSeconds, Clock::Step());
    // The damping only approaches zero, so the last stretch is snapped; the loop waits for an
    // exact zero as well as the full turn.
    if (glm::length(place) <= kNearEnough) place = Vec3(0);
    turn += Clock::Step() / kTurnSeconds;
    Owner().SetLocalPose(place, Lerp(startRotation, kNoRotation, turn));
    Shrink(Lerp(startShrink, 1.0f, turn));
    co_await NextFrame();
  }
}

// 0: as it is in the world, 1: as it is on the controller.
void MenuPinBehaviour::Shrink(float amount) {
  body_->SetLocalPosition(carriedOffset_ * amount);
  body_->SetLocalScale(Vec3(Lerp(1.0f, carriedScale_, amount)));
}

// A menu on the controller opens there, not in front of the user.
void MenuPinBehaviour::OnSummoned() {
  // A flight still running would overwrite the pose set here at its next step.
  returning_.Stop();
  Shrink(isPinned_ ? 0 : 1);
  if (!isPinned_) Owner().SetLocalPosition(Vec3(0));
}

// The model browser is too large for the controller, and has no pin.
void MenuPinBehaviour::OnMenuModeChanged(InteractionMenuMode mode) {
  if (mode == InteractionMenuMode::NoInteraction || mode == InteractionMenuMode::SelectModel) Pin();
}

}  // namespace brindlow
