#include "RandomWalker.h"

#include "engine/core/World.h"
#include "engine/driver/View.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "ui/menu/OverlayMenuManager.h"

using namespace engine;

namespace {

template <class T>
std::vector<SceneObject*> InView(const std::function<bool(T&)>& counts) {
  std::vector<SceneObject*> objects;
  for (T* found : World::Get().FindAll<T>())
    if (counts(*found) && View::IsVisible(found->Owner()) && View::IsInView(found->Owner()))
      objects.push_back(&found->Owner());
  return objects;
}

std::vector<SceneObject*> PartsInView() {
  return InView<Collider>([](Collider& collider) { return collider.IsEnabled() && !collider.IsTrigger(); });
}

// These would end the walk.
bool LeadsOut(const SceneObject& control) {
  return control.Name() == "Home" || control.Name().starts_with("Exit");
}

}  // namespace

void RandomWalker::Step() {
  struct Kind {
    const char* name;
    int weight;
    void (RandomWalker::*take)();
  };
  using W = RandomWalker;
  static constexpr Kind kKinds[] = {{"control", 40, &W::PressControl},
                                    {"row", 12, &W::OpenMenuRow},
                                    {"part", 14, &W::PressOnPart},
                                    {"hold", 6, &W::TakeHold},
                                    {"move", 6, &W::MoveHand},
                                    {"let go", 8, &W::LetGo},
                                    {"button", 6, &W::PressButton},
                                    {"stick", 3, &W::UseThumbstick},
                                    {"lose", 1, &W::LoseController},
                                    {"look", 3, &W::LookAround},
                                    {"type", 1, &W::Type}};
  std::vector<Kind> lots;
  for (const Kind& kind : kKinds) lots.insert(lots.end(), kind.weight, kind);
  const Kind kind = lots[Below(lots.size())];
  fmt::print(stderr, "walker: {}\n", kind.name);
  try {
    (this->*kind.take)();
  } catch (const ProgramEnded&) {
    throw;
  } catch (const DriverFailure& failure) {  // such as typing without a field
    fmt::print(stderr, "walker: could not: {:.200}\n", failure.what());
  }
  driver_.RunFrames(Below(3) == 0 ? 30 : 2);
  if (Below(4) == 0) LeaveOverlayMenu();  // its many controls would take up the whole walk
}

void RandomWalker::LeaveOverlayMenu() {
  brindlow::OverlayMenuManager* menu = brindlow::OverlayMenuManager::Instance;
  if (!menu || !menu->MenuActive()) return;
  menu->OnOverlayMenuButtonPressed();
  if (SceneObject* discard = View::Find("OverlayMenu > Buttons/Discard")) discard->Get<engine::Button>()->Clicked();
  if (menu->MenuActive()) menu->Hide();
}

void RandomWalker::LetGo() {
  for (const Hand hand : {Hand::Left, Hand::Right}) {
    driver_.FindController(hand);
    driver_.PushThumbstick(Vec2(0), hand);
    for (const Button button : {Button::Trigger, Button::Grip}) driver_.Release(button, hand);
  }
}

bool RandomWalker::PointAtOneOf(const std::vector<SceneObject*>& objects) {
  if (objects.empty()) return false;
  const SceneObject& object = *objects[Below(objects.size())];
  fmt::print(stderr, "walker:   at {}\n", View::PathOf(object));
  driver_.PointAt(View::CentreOf(object));
  return true;
}

void RandomWalker::PressControl() {
  const auto isOffered = [](Selectable& control) { return control.IsInteractable() && !LeadsOut(control.Owner()); };
  if (PointAtOneOf(InView<Selectable>(isOffered)))
    driver_.Press(Button::Trigger);
  else
    driver_.Press(Button::Trigger, Hand::Left);  // calls the menu
}

void RandomWalker::OpenMenuRow() {
  if (!PointAtOneOf(View::FindAll("Slot"))) return driver_.Press(Button::Trigger, Hand::Left);
  driver_.Wait(0.4f);
  std::vector<SceneObject*> cells = View::FindAll("Cells/*");
  std::erase_if(cells, [](const SceneObject* cell) { return cell->Name() == "ChooseModel"; });
  if (PointAtOneOf(cells)) driver_.Press(Button::Trigger);
}

void RandomWalker::PressOnPart() {
  if (PointAtOneOf(PartsInView())) driver_.Press(Below(4) == 0 ? Button::Grip : Button::Trigger);
}

void RandomWalker::TakeHold() {
  if (PointAtOneOf(PartsInView())) driver_.Hold(Below(2) == 0 ? Button::Grip : Button::Trigger);
}

void RandomWalker::MoveHand() {
  const Hand hand = AnyHand();
  driver_.MoveHandBy({Between(-0.3f, 0.3f), Between(-0.2f, 0.2f), Between(-0.3f, 0.3f)}, hand);
  if (Below(2) == 0) driver_.Rest(hand);
}

void RandomWalker::PressButton() {
  constexpr Button kButtons[] = {Button::Trigger, Button::Grip, Button::Menu, Button::Rotate, Button::Thumbstick};
  driver_.Press(kButtons[Below(std::size(kButtons))], Below(2) == 0 ? Hand::Left : Hand::Right);
}

void RandomWalker::UseThumbstick() {
  constexpr Vec2 kSides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
  const Hand hand = AnyHand();
  driver_.PushThumbstick(kSides[Below(std::size(kSides))], hand);
  if (Below(2) == 0) driver_.Press(Button::Thumbstick, hand);
  driver_.Wait(0.2f);
  driver_.PushThumbstick(Vec2(0), hand);
}

void RandomWalker::LoseController() {
  const Hand hand = AnyHand();
  driver_.LoseController(hand);
  driver_.Wait(0.5f);
  driver_.FindController(hand);
}

void RandomWalker::LookAround() {
  const std::vector<SceneObject*> parts = PartsInView();
  const Vec3 head = Camera::Main()->Owner().Position();
  const Vec3 target =
      parts.empty() ? head + Vec3(Between(-1, 1), 0, Between(-1, 1)) : View::CentreOf(*parts[Below(parts.size())]);
  driver_.LookAt(Vec3(target.x, head.y - 0.2f, target.z));
}

void RandomWalker::Type() {
  constexpr const char* kTexts[] = {"0", "-1", "1e30", "0,5", "a b", "../x", "<b>", " "};
  driver_.Type(kTexts[Below(std::size(kTexts))]);
  driver_.PressKey("Enter");
}
