/*
 * Takes one program through a random walk: the constructor prepares it, Begin brings it to its
 * first place, Step makes one random move, and End checks the outcome. The role decides the way
 * in: a walker alone opens a place directly, a presenter enters the session first, and a guest
 * waits for the presenter's model. Step, when it finds itself at home, and the walker both use
 * GoElsewhere, which picks the next place from PlacesFor. Logged errors gather in errors_ on the
 * way and make End throw.
 */
#include "Walk.h"

#include <fmt/ranges.h>

#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "ui/menu/InteractionMenuManager.h"

using namespace engine;
using namespace brindlow;

// The members with defaults stand for extra steps in Enter; null or false leaves the step out.
struct Walk::Place {
  const char* name;
  Wayfinder::Destination destination;
  const char* guideMode = nullptr;
  const char* panel = nullptr;  // of the list of panels, which is long: to begin with
  bool isNewLayout = false;     // around the model, in a session
};

namespace {

// Holds for each wait on its own: a guest's Begin makes three in a row, so up to 360 seconds
// besides the loading.
constexpr float kSecondsToJoin = 120;
// Ordinary steps that are logged as errors.
constexpr const char* kHarmlessErrors[] = {"Waiting for * state segments", "Assembling state from chunks",
                                           "Total length of ", "AutoSavedSession Complete", "Attempting WebRTC on"};

const char* NameOf(Walk::Role role) {
  return role == Walk::Role::Alone ? "walker" : role == Walk::Role::Presenter ? "presenter" : "guest";
}

// Asked anew each time, because entering a session can change the answer.
bool MayChooseModel() {
  const InteractionMenuMode mode = InteractionMenuManager::Instance->InteractionMenuMode();
  return mode != InteractionMenuMode::MultiUserClient && mode != InteractionMenuMode::MultiUserConnecting;
}

}  // namespace

std::vector<Walk::Place> Walk::PlacesFor(Role role) {
  std::vector<Place> places{
      {"model", Wayfinder::kGearDrive},
      {"animation", {"Models", "Gear drive in motion", "Visualisation"}},
      {"pmi", {"Models", "Bearing bracket", "Visualisation"}},
      {"hall", {"Models", "Production hall", "Visualisation"}},
      {"snapshots", {"Models", "Gear drive GU 250", "Opening the gear unit"}},
      {"layout", {"Models", "Production hall", "Second assembly line"}},
      {"review", {"Models", "Production hall", "Safety review"}},
      {.name = "paths", .destination = {"Models", "Production hall", "Safety review"}, .panel = "Path analysis"}};
  // Eight places are common to all roles; a session adds two and a walker alone gets four others,
  // which makes 10 or 12.
  if (role != Role::Alone) {
    places.push_back(
        {.name = "checklists", .destination = {"Models", "Production hall", "Safety review"}, .panel = "Checklists"});
    places.push_back(
        {.name = "new-layout", .destination = {"Models", "Workshop corner", "Visualisation"}, .isNewLayout = true});
    return places;
  }
  places.insert(places.end(), {{"panorama", {"Panoramic", "Production hall"}},
                               {"guide", {"Guides", "Opening the gear unit"}, "Operator"},
                               {"training", {"Guides", "Daily check of the second line"}, "Operator"},
                               {"author", {"Guides", "Opening the gear unit"}, "Author"}});
  return places;
}

std::vector<std::string> Walk::Beginnings(Role role) {
  std::vector<std::string> names;
  for (const Place& place : PlacesFor(role)) names.push_back(place.name);
  return names;
}

// The walker's seed is doubled, plus one for a guest, so that two programs with the same plan seed
// walk differently: seed 7 gives the presenter 14 and the guest 15. The walker is declared last,
// so the members that it is built from are ready by then.
Walk::Walk(WholeProgram& program, Plan plan)
    : program_(program),
      driver_(program.Driver()),
      plan_(std::move(plan)),
      name_(NameOf(plan_.role)),
      walker_(driver_, name_, plan_.seed * 2 + (plan_.role == Role::Guest), [this](Dice& dice) { GoElsewhere(dice); }) {
  // The driver's watch lets every error pass; log_ collects them instead, except the harmless
  // ones.
  driver_.GetLog().AllowError("*");
  for (const char* error : kHarmlessErrors) log_.AllowError(error);
  if (plan_.role != Role::Alone) wayfinder_.GoHome();
}

void Walk::Begin() {
  if (plan_.role != Role::Alone) EnterSession(plan_.role == Role::Guest);
  if (plan_.role == Role::Guest) {
    driver_.WaitUntilShown("RemoteUser > Presenter", kSecondsToJoin);
    const auto hasModel = [] { return ApplicationManager::Instance().CurrentBaseCADFile() != nullptr; };
    return driver_.WaitFor("the presenter's model", hasModel, kSecondsToJoin);
  }
  const std::vector<Place> places = PlacesFor(plan_.role);
  // The beginning must be one that Beginnings gives for this role: "guide" exists for a walker
  // alone, but not for a presenter.
  Enter(*std::ranges::find(places, plan_.beginning, &Place::name));
}

void Walk::Step() {
  if (wayfinder_.IsAtHome()) {
    // A seed of its own for each return: plan seed 7 gives 8 the first time and 9 the second, so
    // the choice can be repeated.
    Dice dice(plan_.seed + ++returns_);
    GoElsewhere(dice);
  }
  walker_.Step();
  NoteErrors();
}

// Errors are noted once more after the way home and the last model, so that those count too, and
// only then is the list judged.
void Walk::End() {
  walker_.PrintReach();
  wayfinder_.GoHome();
  driver_.SetRealTime(false);
  buttons_.ExpectBack();
  NoteErrors();
  if (!errors_.empty()) throw DriverFailure(fmt::format("errors were logged:\n  {}", fmt::join(errors_, "\n  ")));
}

void Walk::Enter(const Place& place) {
  fmt::print(stderr, "{}:   opens {}\n", name_, place.name);
  wayfinder_.Open(place.destination);
  if (place.guideMode) {
    wayfinder_.Click(fmt::format("StartPanel > {}", place.guideMode));
    // Not every guide offers levels. The plan's seed picks one of four, the same throughout the
    // walk: seed 7 gives Level4, seed 8 gives Level1.
    if (driver_.IsShown("StartPanel > Levels"))
      wayfinder_.Click(fmt::format("StartPanel > Level{}", 1 + plan_.seed % 4));
    wayfinder_.Click("StartPanel > Start");
    wayfinder_.WaitUntilLoaded();
  }
  if (driver_.IsShown("ModelHolder/BoundingBox")) driver_.Press(Driver::Button::Thumbstick);
  if (place.panel) OpenPanel(place.panel);
  if (place.isNewLayout) program_.Play("include layout-cell Miscellaneous NewLayout\ninclude wait-for-layout");
}

// ToggleMenu flips the menu, so it is called first only when no slot is shown; the call at the end
// closes the menu again.
void Walk::OpenPanel(const char* panel) {
  if (driver_.IsShown("AddComponentPanel > Minimise")) wayfinder_.Click("AddComponentPanel > Minimise");
  if (!driver_.IsShown("Miscellaneous/Slot")) wayfinder_.ToggleMenu();
  program_.Play(fmt::format("include open-last-panel \"{}\"", panel));
  wayfinder_.ToggleMenu();
}

// Whoever doesn't present leaves the session, and comes back.
void Walk::GoElsewhere(Dice& dice) {
  const Place place = dice.OneOf(PlacesFor(plan_.role));
  const bool viaHome = dice.OneIn(3);
  // Alone, the way home is left to chance. In a session it is taken only when needed: from the
  // start screen, or when somebody else chooses the model.
  if (plan_.role == Role::Alone ? viaHome : wayfinder_.IsAtHome() || !MayChooseModel()) {
    wayfinder_.GoHome();
    if (plan_.role != Role::Alone) EnterSession(false);
  }
  // Asked again, since EnterSession may have joined another's session, where this program can't
  // open a place.
  if (plan_.role == Role::Alone || MayChooseModel()) Enter(place);
}

// Joins the session, or creates one when none is running and none `isExpected`.
void Walk::EnterSession(bool isExpected) {
  fmt::print(stderr, "{}:   enters the session\n", name_);
  driver_.SetRealTime(true);
  wayfinder_.Click("Meet others");
  wayfinder_.Click("JoinTab");
  wayfinder_.WaitUntilLoaded();
  // With `isExpected` the list isn't consulted, so such a caller never creates a session of its
  // own.
  if (isExpected || driver_.IsShown("JoinView > Teamwork_*")) {
    wayfinder_.Click("JoinView > Teamwork_*");
  } else {
    wayfinder_.Click("CreateTab");
    program_.Play("switch off DefaultLayout");
    wayfinder_.Click("Create session");
  }
  // One of three signs is enough. The last serves a follower who has the others hidden and so
  // can't see the presenter.
  const auto isIn = [&] {
    // Remembered from the last session.
    const bool areOthersHidden = !ApplicationManager::Instance().IsShowingAvatars();
    return driver_.IsShown("RemoteUser > Presenter") || driver_.IsShown("ModelBrowser") ||
           (areOthersHidden && SessionState::Instance().IsFollower());
  };
  driver_.WaitFor("the session", isIn, kSecondsToJoin);
  wayfinder_.WaitUntilLoaded();
}

void Walk::NoteErrors() {
  for (std::string& error : log_.TakeUnannounced()) {
    // Printed at once, beside the step that caused it, and before the move takes the text away.
    fmt::print(stderr, "{}:   logged: {}\n", name_, error);
    errors_.push_back(std::move(error));
  }
}
