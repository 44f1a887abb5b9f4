#pragma once

#include <span>
#include <string>

#include "ControlPresser.h"

// Finds the way home, or to another model, from whatever state the program is in, by the buttons a person has.
// Throws engine::DriverFailure when there is none.
class Wayfinder {
 public:
  struct Destination {
    const char* view;  // of the model browser
    const char* tile;
    const char* experience = nullptr;  // on the tile's overlay
  };
  static constexpr Destination kGearDrive{"Models", "Gear drive GU 250", "Visualisation"};

  explicit Wayfinder(engine::Driver& driver) : driver_(driver), presser_(driver_) {}

  bool IsAtHome() const { return driver_.IsShown("Work on your own") || driver_.IsShown("JoinTab"); }

  void GoHome();

  // From the start screen, or from what is open: alone, or as the presenter of a session.
  void Open(const Destination& destination);

  // Waits for the control, and presses it.
  void Click(const std::string& target);

  void LetGo();

  // Opens or closes the menu, with the left ray on no panel.
  void ToggleMenu();

  // No job runs, nothing is being loaded or saved, and what followed from that has faded in.
  void WaitUntilLoaded();

 private:
  using Button = engine::Driver::Button;
  static constexpr float kPatience = 120;  // seconds
  static constexpr float kSecondsToFade = 0.7f;

  static ControlPresser::Control FirstOf(std::span<const char* const> targets);

  static ControlPresser::Control ExitCell();

  void Leave(std::string_view goal, const std::function<bool()>& hasArrived);

  // Gives what it has done.
  std::string PressTowardsHome();

  // Minimises or closes the panel or dialog that hides the object. Gives the path of the button pressed, if there is
  // one.
  std::string PutCoverAway(const engine::SceneObject& covered);

  // So that the menu opens away from the panels that cover it.
  void TurnAside();

  void Search(const Destination& destination);

  engine::Driver& driver_;
  ControlPresser presser_;
};
