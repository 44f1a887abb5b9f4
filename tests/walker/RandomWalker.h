#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "../support/Dice.h"
#include "../support/Wayfinder.h"

// Somebody without a plan: presses what is shown, what is new first, grabs things, and loses controllers.
class RandomWalker {
 public:
  // `name` begins each line that it prints. `goElsewhere` is the step that changes models.
  RandomWalker(engine::Driver& driver, std::string name, unsigned seed, std::function<void(Dice&)> goElsewhere);

  void Step();  // prints what it does before it does it
  // Until nothing loads, and no control comes, goes or moves.
  void ComeToRest();
  void PrintReach() const;  // the controls that it has pressed, and those it has only seen

 private:
  using Button = engine::Driver::Button;
  using Objects = std::vector<engine::SceneObject*>;
  struct Tally {
    int tries = 0, presses = 0;
    int lastSeen = -2;  // the step
    int shownSince = 0;
  };

  engine::Hand AnyHand() { return dice_.OneIn(4) ? engine::Hand::Left : engine::Hand::Right; }
  void Say(std::string_view text) const;
  engine::SceneObject* Choose(const Objects& objects, const std::function<double(engine::SceneObject&)>& weightOf);
  engine::SceneObject* ChooseControl(const Objects& controls);
  bool PointAtThing();
  void Press(Button button, engine::Hand hand);
  void Hold(Button button, engine::Hand hand);
  void Use(const ControlPresser::Control& control);

  void PressControl();
  void CallMenu();
  void PressOnThing();
  void DragThing();
  void TakeHold();
  void MoveHand();
  void LetGo();
  void PressButton();
  void UseThumbstick();
  void LoseController();
  void TakeHeadsetOff();
  void LookAround();
  void Scroll();
  void Type();
  void GoElsewhere();

  engine::Driver& driver_;
  const std::string name_;
  const unsigned seed_;
  const std::function<void(Dice&)> goElsewhere_;
  ControlPresser presser_{driver_};
  Wayfinder wayfinder_{driver_};
  Dice dice_{0};  // seeded anew for each step
  int step_ = 0;
  int lastLook_ = 0;                      // the step in which it last chose a control
  std::map<std::string, Tally> tallies_;  // by the kind of control
};
