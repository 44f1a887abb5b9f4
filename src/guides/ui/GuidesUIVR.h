#pragma once

#include "guides/ui/GuidesUI.h"
#include "ui/CanvasFade.h"

namespace brindlow {

// Keeps the guide's panels in front of the user: the left trigger summons them, and the overlay menu hides them.
class GuidesUIVR : public GuidesUI {
  RECORD(GuidesUIVR);

 public:
  void Initialise() override;
  void PlaceInFrontOfHead() override;
  void OnExitGuides() override {}
  engine::Vec3 PanelSpawnPosition() const override;

  void SummonPanel();  // fades the panels out, and in again in front of the head
  FadeState CurrentFadeState() const { return currentFadeState_; }

 private:
  void OnOverlayMenuActiveStateChanged(bool overlayMenuActive);
  void OnLeftTriggerPressed();
  engine::Routine Summon();
  engine::Routine Fade(engine::AnimationCurve curve, float seconds, float startProgress);
  void SetAlpha(float alpha);  // of every panel

  engine::Ref<engine::SceneObject> stepPanelTransform_;
  float menuDistanceFromCamera_ = 1;  // metres
  FadeState currentFadeState_ = FadeState::FullyHidden;
  float alpha_ = 1;
  engine::RoutineHandle summoning_;
};

}  // namespace brindlow
