#pragma once

#include <random>
#include <string>
#include <vector>

#include "engine/driver/Driver.h"

// Somebody without a plan: presses whatever is in view, grabs things, and loses controllers.
class RandomWalker {
 public:
  RandomWalker(engine::Driver& driver, unsigned seed) : driver_(driver), random_(seed) {}

  void Step();  // prints what it does before it does it
  void LetGo();
  void LeaveOverlayMenu();

 private:
  using Button = engine::Driver::Button;

  int Below(size_t limit) { return static_cast<int>(random_() % limit); }
  float Between(float low, float high) { return std::uniform_real_distribution(low, high)(random_); }
  engine::Hand AnyHand() { return Below(4) == 0 ? engine::Hand::Left : engine::Hand::Right; }
  bool PointAtOneOf(const std::vector<engine::SceneObject*>& objects);

  void PressControl();
  void OpenMenuRow();
  void PressOnPart();
  void TakeHold();
  void MoveHand();
  void PressButton();
  void UseThumbstick();
  void LoseController();
  void LookAround();
  void Type();

  engine::Driver& driver_;
  std::mt19937 random_;
};
