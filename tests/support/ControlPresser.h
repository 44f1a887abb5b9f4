#pragma once

#include <string_view>

#include "engine/driver/Driver.h"
#include "engine/driver/View.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiInput.h"

// Gets the right hand's ray onto a control wherever it is, as a person would: unfolds its menu row, turns to it, and
// reaches past what is in the way. Unlike the driver's Click it neither waits for the control nor fails.
class ControlPresser {
 public:
  using Control = engine::Ref<engine::SceneObject>;

  explicit ControlPresser(engine::Driver& driver) : driver_(driver) {}

  // The quick slot that unfolds the row of a menu cell; none for other controls.
  static engine::SceneObject* SlotOf(const engine::SceneObject& control) {
    const engine::SceneObject* cells = control.Parent();
    return cells && cells->Name() == "Cells" && cells->Parent() ? cells->Parent()->FindChild("Slot") : nullptr;
  }

  bool PointAt(const Control& control) {
    if (std::exchange(isReaching_, false)) driver_.Rest(engine::Hand::Right);
    if (!control) return false;
    if (engine::View::PathOf(*control).find("/LeftHand/") != std::string::npos)
      driver_.Raise(engine::Hand::Left);
    else if (!engine::View::IsInView(Shown(*control)))
      driver_.LookAt(engine::View::CentreOf(Shown(*control)));
    if (UnfoldAndAim(control)) return true;
    if (!control || !engine::View::IsVisible(Shown(*control))) return false;

    constexpr float kCloseUp = 0.15f;  // metres
    const engine::SceneObject& near = engine::View::IsVisible(*control) ? *control : Shown(*control);
    isReaching_ = true;
    driver_.MoveHandTo(engine::View::CentreOf(near) - near.Rotation() * engine::Vec3(0, 0, kCloseUp));
    return UnfoldAndAim(control);
  }

  bool Press(const Control& control) {
    if (!PointAt(control)) return false;
    driver_.Press(engine::Driver::Button::Trigger);
    return true;
  }

  // The enabled control that a target names, if one is shown.
  static Control Find(std::string_view target) {
    const engine::SceneObject* shown = engine::View::Find(target);
    const auto* control = shown ? engine::View::ControlOf<engine::Selectable>(*shown) : nullptr;
    return Control(control && control->IsInteractable() ? &control->Owner() : nullptr);
  }

  static bool IsAnyRayOn(const std::function<bool(const engine::SceneObject&)>& counts) {
    constexpr int kMostRays = 63;
    for (int ray = 0; ray < kMostRays; ++ray)
      if (const engine::SceneObject* hit = engine::UiInput::Get().Hit(ray).object; hit && counts(*hit)) return true;
    return false;
  }

 private:
  static constexpr float kSecondsToUnfold = 0.3f;

  static const engine::SceneObject& Shown(const engine::SceneObject& control) {
    return SlotOf(control) ? *SlotOf(control) : control;
  }

  bool UnfoldAndAim(const Control& control) {
    if (control && SlotOf(*control)) {
      if (!Aim(SlotOf(*control))) return false;
      driver_.Wait(kSecondsToUnfold);
    }
    return Aim(control);
  }

  // A second time for a smoothed pointer, and for a panel that has moved meanwhile.
  bool Aim(const Control& control) {
    for (int attempt = 0; attempt < 2 && control && engine::View::IsVisible(*control); ++attempt) {
      driver_.PointAt(engine::View::CentreOf(*control));
      if (control && IsAnyRayOn([&](const engine::SceneObject& hit) { return hit.IsSelfOrBelow(control); }))
        return true;
    }
    return false;
  }

  engine::Driver& driver_;
  bool isReaching_ = false;
};
