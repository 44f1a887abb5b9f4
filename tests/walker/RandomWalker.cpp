/*
 * Uses the running program one random step at a time. A step seeds its own dice, draws a kind of
 * action by weight and carries it out with the driver's hands, head and buttons. For controls it
 * gathers what can be pressed and holds a weighted lottery over it, using tallies of what was seen
 * and tried; for other things the same lottery runs with simpler weights. Barred controls are left
 * out of the offer, and Press and Hold check the rays once more. A button may stay held from one
 * step to the next.
 */
#include "RandomWalker.h"

#include <cmath>

#include <fmt/format.h>

#include "engine/core/World.h"
#include "engine/driver/Wildcards.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/SlideControl.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiText.h"
#include "ui/menu/OverlayMenuManager.h"
#include "ui/menu/QuickSelectableHandler.h"
#include "ui/panels/PanelInterfaceListRow.h"

using namespace engine;

namespace {

// The start screen ends the program or signs out; damaged files log errors by design; the plant takes too long.
constexpr const char* kBarred[] = {"StartUp/*", "*/Test file*", "*/Process plant*"};
// These end a visit, and those what a press before has begun: rarely, so that the walk gets deep.
constexpr const char* kLeaving[] = {"*/Home", "*/ChooseModel", "*/Leave*", "*/Quit", "*/Open settings"};
// Held back less than those above: ChooseControl multiplies their weight by 0.3 instead of 0.03.
// What matches both lists counts as leaving.
constexpr const char* kClosing[] = {"*/Close", "*/Minimise", "*/Cancel", "*/Back", "*/Exit", "*/Slot/Toggle"};

bool IsOneOf(const std::string& path, std::span<const char* const> patterns) {
  return std::ranges::any_of(patterns, [&](const char* pattern) { return MatchesWildcards(path, pattern); });
}

bool IsBarred(const SceneObject& object) {
  return IsOneOf(View::PathOf(object), kBarred);
}

// Controls that differ only in a number count as one, as do the keys of the keyboard. Each row of the list of panels
// is a kind of its own, since it leads to other controls.
std::string KindOf(const SceneObject& control) {
  // Turns "Row 12/Open" into "Row /Open", and a path through "Keyboard/" into what leads up to it
  // and "Keyboard/Key". The tallies are kept under these names, so a change here changes what
  // counts as tried.
  std::string path = View::PathOf(control);
  if (const auto* panelRow = control.GetInParents<brindlow::PanelInterfaceListRow>())
    path += " of " + panelRow->Owner().GetBelow<UiText>()->Text();
  // The parameter is unsigned because isdigit is undefined for negative values, which bytes of
  // non-ASCII text can be. The text of a panel row loses its digits as well.
  std::erase_if(path, [](unsigned char c) { return std::isdigit(c); });
  const size_t keyboard = path.find("Keyboard/");
  return keyboard == path.npos ? path : path.substr(0, keyboard) + "Keyboard/Key";
}

// Judged by the centre of the control: one that is cut at the edge still counts as in view while
// its centre lies within the clip area. Without a clip area nothing is scrolled out.
bool IsScrolledOut(const SceneObject& control) {
  const auto* list = control.GetInParents<ClipArea>();
  return list && !list->Owner().Get<RectTransform>()->LocalRect().Contains(
                     Vec2(list->Owner().ToLocal(View::CentreOf(control))));
}

// Clipping and scrolling are looked up separately, so a control that is clipped but has no scroll
// view above it is left where it is.
void BringIntoView(const SceneObject& control) {
  if (auto* list = control.GetInParents<ScrollView>(); list && IsScrolledOut(control))
    list->BringIntoView(*control.Get<RectTransform>());
}

bool IsOverlayMenuOpen() {
  return brindlow::OverlayMenuManager::Instance->MenuActive();
}

// With the cells of menu rows that are folded. While the overlay menu is open, nothing else takes a press.
std::vector<SceneObject*> OfferedControls() {
  std::vector<SceneObject*> controls;
  for (const Selectable* control : World::Get().FindAll<Selectable>()) {
    SceneObject& object = control->Owner();
    if (!control->IsEnabled() || !control->IsInteractable() || !View::IsVisible(object)) continue;
    // Cells that belong to a slot are left to the loop below, which would otherwise list them a
    // second time.
    if (!ControlPresser::SlotOf(object)) controls.push_back(&object);
  }
  for (const auto* slot : World::Get().FindAll<brindlow::QuickSelectableHandler>()) {
    const SceneObject* cells = slot->Owner().Parent()->FindChild("Cells");
    // Visibility is asked of the slot and not of the cell, since the cells of a folded row do not
    // show yet. They are judged by their own state alone, so one may still turn out disabled when
    // Use gets to it.
    if (!cells || !View::IsVisible(slot->Owner())) continue;
    for (SceneObject* cell : cells->Children())
      if (cell->IsActive() && cell->Get<Selectable>() && cell->Get<Selectable>()->InteractableItself())
        controls.push_back(cell);
  }
  // Comes after both loops, so that it covers cells too.
  std::erase_if(controls, [](const SceneObject* control) { return IsBarred(*control); });
  if (IsOverlayMenuOpen())
    std::erase_if(controls,
                  [](const SceneObject* control) { return !IsOneOf(View::PathOf(*control), {{"*OverlayMenu/*"}}); });
  return controls;
}

// Parts, handles, pins, people: all that a ray can meet, beside panels.
std::vector<SceneObject*> ThingsNearBy(Vec3 head) {
  constexpr float kReach = 12;  // metres
  std::vector<SceneObject*> things;
  for (const Collider* collider : World::Get().FindAll<Collider>()) {
    const float distance = glm::distance(View::CentreOf(collider->Owner()), head);
    // The distance is taken to the centre of the object. What belongs to the player's own rig is
    // left out, or the ray would be aimed at the user's own hands and body.
    if (collider->IsEnabled() && distance < kReach && !View::PathOf(collider->Owner()).starts_with("PlayerRig/"))
      things.push_back(&collider->Owner());
  }
  return things;
}

std::string DescribeControls() {
  std::string text;
  for (const SceneObject* control : OfferedControls()) {
    // The conversion cuts off to whole centimetres, 1.239 becoming 123, so that a tiny tremor
    // seldom counts as movement in ComeToRest.
    const glm::ivec3 centimetres(View::CentreOf(*control) * 100.0f);
    text += fmt::format("{} {} {} {}\n", control->Name(), centimetres.x, centimetres.y, centimetres.z);
  }
  return text;
}

}  // namespace

RandomWalker::RandomWalker(Driver& driver, std::string name, unsigned seed, std::function<void(Dice&)> goElsewhere)
    : driver_(driver), name_(std::move(name)), seed_(seed), goElsewhere_(std::move(goElsewhere)) {}

void RandomWalker::Step() {
  struct Kind {
    const char* name;
    int weight;
    void (RandomWalker::*take)();
  };
  using W = RandomWalker;
  // The weights add up to 374, so a little more than half of the steps press a control, and about
  // one in 187 goes elsewhere.
  static constexpr Kind kKinds[] = {
      {"control", 200, &W::PressControl}, {"menu", 6, &W::CallMenu},           {"press on", 50, &W::PressOnThing},
      {"drag", 30, &W::DragThing},        {"hold", 10, &W::TakeHold},          {"move", 10, &W::MoveHand},
      {"let go", 10, &W::LetGo},          {"button", 14, &W::PressButton},     {"stick", 22, &W::UseThumbstick},
      {"lose", 8, &W::LoseController},    {"take off", 2, &W::TakeHeadsetOff}, {"look", 5, &W::LookAround},
      {"scroll", 5, &W::Scroll},          {"elsewhere", 2, &W::GoElsewhere}};
  // New dice for each step, so that the number of throws in one step does not shift those of the
  // next. Seed 7 starts step 1 with 7,000,022; the large factor keeps the steps of neighbouring
  // seeds apart for a million steps.
  dice_ = Dice(seed_ * 1'000'003 + ++step_);
  const Kind& kind = dice_.ByWeight(kKinds);
  Say(fmt::format("{} {}", step_, kind.name));
  (this->*kind.take)();
  // Two times out of three just 2 frames pass, so the next step often falls into the middle of
  // what this one began.
  driver_.RunFrames(dice_.OneIn(3) ? 20 : 2);
  if (IsOverlayMenuOpen() && dice_.OneIn(5)) driver_.Press(Button::Menu, Hand::Left);  // else it takes up the walk
}

// Compares names and places of the controls 0.2 apart and returns when two looks agree. After 8
// looks, 1.6 in all, it gives up without an error, so a caller cannot count on complete rest.
void RandomWalker::ComeToRest() {
  constexpr int kMostLooks = 8;  // a slider that plays never rests
  wayfinder_.WaitUntilLoaded();
  for (int look = 0; look < kMostLooks; ++look) {
    const std::string before = DescribeControls();
    driver_.Wait(0.2f);
    if (DescribeControls() == before) return;
  }
}

void RandomWalker::PrintReach() const {
  int pressed = 0;
  for (const auto& [kind, tally] : tallies_) {
    // The order of the questions matters: pressed at least once, else tried but not pressed, else
    // merely seen.
    Say(fmt::format("{} {}", tally.presses > 0 ? "pressed" : tally.tries > 0 ? "missed" : "saw", kind));
    pressed += tally.presses > 0;
  }
  Say(fmt::format("reached {} of the {} kinds of control that it saw, in {} steps", pressed, tallies_.size(), step_));
}

void RandomWalker::Say(std::string_view text) const {
  fmt::print(stderr, "{}: {}\n", name_, text);
}

// Choosing ------------------------------------------------------------------------------------------

// Each object draws a lot of its own from its path, so that one object more or less seldom changes the choice.
SceneObject* RandomWalker::Choose(const Objects& objects, const std::function<double(SceneObject&)>& weightOf) {
  // One salt for the whole choice: it makes the lots differ from one choice to the next, while
  // within a choice a lot depends on the object's path and not on its neighbours.
  const int salt = dice_.Below(1 << 30);
  std::map<std::string, int> namesakes;
  SceneObject* chosen = nullptr;
  double lowest = INFINITY;
  for (SceneObject* object : objects) {
    const std::string path = View::PathOf(*object);
    // The counter sets objects with the same path apart, which would otherwise draw equal lots.
    // The result of std::hash depends on the standard library, so a seed repeats a walk only with
    // the same one.
    const size_t hash = std::hash<std::string>()(fmt::format("{} {} {}", salt, path, namesakes[path]++));
    // The lowest lot wins, and an object wins with a chance in proportion to its weight. With the
    // fraction 0.5 and weight 6 the lot is 0.69 / 6 = 0.12; with 0.8 and weight 1 it is 0.22, so
    // the first wins. Adding 1 above and below the line keeps the fraction between 0 and 1, where
    // the logarithm is finite.
    const double lot = -std::log((hash % 1'000'000 + 1) / 1'000'001.0) / weightOf(*object);
    // A weight of zero makes the lot infinite, so such an object is not chosen. With no objects
    // the result is null, which callers have to check.
    if (lot >= lowest) continue;
    lowest = lot;
    chosen = object;
  }
  return chosen;
}

// Prefers what has just appeared, and what it has seldom tried.
SceneObject* RandomWalker::ChooseControl(const Objects& controls) {
  constexpr int kStepsOfNovelty = 8;
  std::map<std::string, int> alike;
  // Keeps the step of the previous look and notes this one.
  const int lookBefore = std::exchange(lastLook_, step_);
  for (const SceneObject* control : controls) {
    const std::string kind = KindOf(*control);
    Tally& tally = tallies_[kind];
    // A kind that was missing at the previous look counts as newly shown. With looks at steps 10
    // and 14, one last seen at 6 is new at 14, one seen at 10 is not.
    if (alike[kind]++ == 0 && tally.lastSeen < lookBefore) tally.shownSince = step_;
    tally.lastSeen = step_;
  }
  return Choose(controls, [&](const SceneObject& control) {
    const std::string kind = KindOf(control);
    const Tally& tally = tallies_[kind];
    const double novelty = step_ - tally.shownSince < kStepsOfNovelty ? 6 : 1;
    const double urge = IsOneOf(kind, kLeaving) ? 0.03 : IsOneOf(kind, kClosing) ? 0.3 : 1;
    // Dividing by the number alike gives a list of 40 rows the weight of a single control. Three
    // tries divide by 4 to the power of 1.5, which is 8. So an old kind with three tries weighs
    // 0.125, and a new leaving control, two alike and untried, 6 * 0.03 / 2 = 0.09 each.
    return novelty * urge / alike[kind] / std::pow(1 + tally.tries, 1.5);
  });
}

// Controls ------------------------------------------------------------------------------------------

void RandomWalker::PressControl() {
  // One time in five a button held since an earlier step stays down during the press.
  if (!dice_.OneIn(5)) wayfinder_.LetGo();
  const ControlPresser::Control control(ChooseControl(OfferedControls()));
  const bool wantsMenu = dice_.OneIn(4);
  // Nothing on offer leads to the menu, and so does one throw in four while neither of the two is
  // found.
  if (!control || (wantsMenu && !View::Find("Miscellaneous") && !View::Find("ModelBrowser"))) return CallMenu();
  Use(control);
}

void RandomWalker::Use(const ControlPresser::Control& control) {
  Tally& tally = tallies_[KindOf(*control)];
  // Counted before pointing, so that a control out of reach also loses weight and does not hold up
  // the walk.
  ++tally.tries;
  Say("  at " + KindOf(*control));
  BringIntoView(*control);
  if (!presser_.PointAt(control)) return Say("  out of reach");

  // The options that show above a cell while the ray is on it.
  Objects options = OfferedControls();
  // Keeps what lies below the control in the hierarchy but not the control itself. The call below
  // therefore goes strictly downwards and comes to an end.
  std::erase_if(options,
                [&](SceneObject* option) { return option == control.Get() || !option->IsSelfOrBelow(control); });
  if (!options.empty() && dice_.OneIn(2)) return Use(ControlPresser::Control(ChooseControl(options)));

  // Asked again here, because cells are offered by their own state alone and pointing takes time
  // in which a control can change.
  if (!control->Get<Selectable>()->IsInteractable()) return Say("  disabled");
  ++tally.presses;
  if (control->Get<SlideControl>()) {
    // Reaches a fifth beyond both ends, so that the slider is also pulled to its limits and past
    // them.
    const Vec3 end = View::PointOn(*control, {dice_.Between(-0.2f, 1.2f), dice_.Between(0, 1)});
    Hold(Button::Trigger, Hand::Right);
    driver_.PointAt(end);
    return driver_.Release(Button::Trigger);
  }
  Press(Button::Trigger, Hand::Right);
  if (dice_.OneIn(12)) Press(Button::Trigger, Hand::Right);  // a double click
  // One time in four the field is left waiting for text, and the walk goes on with the keyboard
  // open.
  if (UiInput::Get().WantsText() && !dice_.OneIn(4)) Type();
}

void RandomWalker::CallMenu() {
  wayfinder_.ToggleMenu();
  if (View::Find("HandMenu")) driver_.Raise(Hand::Left);
}

void RandomWalker::Scroll() {
  Objects lists;
  for (const ScrollView* list : World::Get().FindAll<ScrollView>())
    if (View::IsVisible(list->Owner())) lists.push_back(&list->Owner());
  // Without a visible list the ray stays where it is, and the scrolling goes to whatever it points
  // at.
  if (const SceneObject* list = Choose(lists, [](auto&) { return 1; })) driver_.PointAt(View::CentreOf(*list));
  driver_.Scroll({0, dice_.Between(-12, 8)});
}

void RandomWalker::Type() {
  // Input that number fields, file names and markup may stumble over: a huge number, a decimal
  // comma, a path, a tag, quotes, letters beyond ASCII and 300 characters in a row.
  const std::string text = dice_.OneOf<std::string>({"0", "-1", "2", "1e30", "0,5", "nan", "a b", "Name", "../x", "<b>",
                                                     " ", "\"&%{}", "Ärger 軸受", std::string(300, 'w')});
  Say("  types " + text.substr(0, 20));
  // Half of the time Ctrl+A selects what is there, so that the text replaces it.
  if (dice_.OneIn(2)) UiInput::Get().Press({.key = Key::A, .control = true});
  driver_.Type(text);
  driver_.PressKey(dice_.OneIn(5) ? "Escape" : "Enter");
}

// Things --------------------------------------------------------------------------------------------

// A group of handles counts for about as much as an assembly of hundreds of parts.
bool RandomWalker::PointAtThing() {
  const Vec3 head = driver_.Require("@head").Position();
  const Objects things = ThingsNearBy(head);
  const auto isPart = [](const SceneObject* thing) { return thing->Name().starts_with("MESH_"); };
  // Counted as double so that the weights below are not cut to zero. The parts together weigh 2
  // and the rest 1: with 300 parts and 6 others, a part gets 2/300 and another thing 1/6.
  const double parts = std::ranges::count_if(things, isPart), others = things.size() - parts;
  const Ref thing(Choose(things, [&](const SceneObject& thing) { return isPart(&thing) ? 2 / parts : 1 / others; }));
  if (!thing) return false;
  Say("  at " + View::PathOf(*thing));
  if (!View::IsInView(*thing)) driver_.LookAt(View::CentreOf(*thing));
  // Checked again, since the thing may have gone while the head turned.
  if (thing) driver_.PointAt(View::SpotOn(*thing, head));
  return true;
}

void RandomWalker::PressOnThing() {
  if (!PointAtThing()) return PressControl();
  Press(dice_.OneIn(5) ? Button::Grip : Button::Trigger, Hand::Right);
}

void RandomWalker::TakeHold() {
  // Nothing here releases the button, so it stays down for later steps until something lets go.
  if (PointAtThing()) Hold(dice_.OneIn(3) ? Button::Grip : Button::Trigger, Hand::Right);
}

void RandomWalker::DragThing() {
  TakeHold();
  // The cast gives both branches the type void, which the conditional operator needs. Pointing at
  // a second thing drags the first one towards it.
  dice_.OneIn(2) ? MoveHand() : static_cast<void>(PointAtThing());
  if (dice_.OneIn(4)) UseThumbstick();
  if (dice_.OneIn(8)) LoseController();
  LetGo();
}

// Hands and head ------------------------------------------------------------------------------------

void RandomWalker::Press(Button button, Hand hand) {
  // Looks at where the rays are at this moment, since the ray may have come to rest on a barred
  // control although another one was chosen. The press is then dropped without a word.
  if (!ControlPresser::IsAnyRayOn(IsBarred)) driver_.Press(button, hand);
}

void RandomWalker::Hold(Button button, Hand hand) {
  if (!ControlPresser::IsAnyRayOn(IsBarred)) driver_.Hold(button, hand);
}

void RandomWalker::LetGo() {
  wayfinder_.LetGo();
  if (dice_.OneIn(2)) driver_.Rest(Hand::Right);
}

void RandomWalker::MoveHand() {
  const Hand hand = AnyHand();
  if (dice_.OneIn(4))
    return driver_.Twist({dice_.Between(-60, 60), dice_.Between(-60, 60), dice_.Between(-90, 90)}, hand);
  driver_.MoveHandBy({dice_.Between(-0.4f, 0.4f), dice_.Between(-0.3f, 0.5f), dice_.Between(-0.4f, 0.4f)}, hand);
}

void RandomWalker::PressButton() {
  // Both grips stay held after this step; a later LetGo ends it.
  if (dice_.OneIn(8)) return driver_.HoldBoth(Button::Grip);
  const auto button =
      dice_.OneOf<Button>({Button::Trigger, Button::Grip, Button::Menu, Button::Rotate, Button::Thumbstick});
  Press(button, dice_.OneIn(2) ? Hand::Left : Hand::Right);
}

// On the left one that is hiding and showing, or undo and redo.
void RandomWalker::UseThumbstick() {
  const Hand hand = dice_.OneIn(2) ? Hand::Left : Hand::Right;
  // Forward stands twice in the list, so it comes up two times in five.
  driver_.PushThumbstick(dice_.OneOf<Vec2>({{1, 0}, {-1, 0}, {0, 1}, {0, 1}, {0, -1}}), hand);
  if (hand == Hand::Left || dice_.OneIn(2)) Press(Button::Thumbstick, hand);
  // The push needs some time to take effect before the stick goes back to the centre.
  driver_.Wait(0.2f);
  driver_.PushThumbstick(Vec2(0), hand);
}

void RandomWalker::LoseController() {
  const Hand hand = AnyHand();
  driver_.LoseController(hand);
  driver_.Wait(0.5f);
  if (!dice_.OneIn(4)) driver_.FindController(hand);  // else not before it next lets go
}

void RandomWalker::TakeHeadsetOff() {
  driver_.TakeOff();
  driver_.Wait(0.5f);
  driver_.PutOn();
}

void RandomWalker::LookAround() {
  const Vec3 head = driver_.Require("@head").Position();
  // Looks at a point 5 away from the head, anywhere around but only a little up or down, so that
  // the view stays near the height of panels and models.
  driver_.LookAt(head + FromAngles({dice_.Between(-10, 30), dice_.Between(0, 360), 0}) * Vec3(0, 0, 5));
}

void RandomWalker::GoElsewhere() {
  // Hands over the dice of this step, so that what happens there follows from the seed as well.
  goElsewhere_(dice_);
}
