// Uses the whole application at random, alone or as two programs in a session. See docs/driver.md.
#include <future>

#include <fmt/ranges.h>

#include "../support/Participant.h"
#include "engine/data/Text.h"
#include "Walk.h"

namespace {

struct Options {
  bool isTogether = false;
  bool isSteady = false;  // everything comes to rest after each step, so that a seed gives the same walk each time
  std::string beginning;
  unsigned seed = 0;
  int steps = 0;

  // Takes the flags out wherever they stand, then needs exactly three words. A misspelt flag stays
  // in the list, makes four and gives no options. With two programs the beginning must be one of
  // the presenter's.
  static std::optional<Options> Read(std::vector<std::string> words) {
    Options options{.isTogether = std::erase(words, "--together") > 0, .isSteady = std::erase(words, "--steady") > 0};
    if (words.size() != 3) return {};
    const auto seed = engine::ParseInt(words[1]), steps = engine::ParseInt(words[2]);
    const Walk::Role role = options.isTogether ? Walk::Role::Presenter : Walk::Role::Alone;
    if (!seed || !steps || !std::ranges::count(Walk::Beginnings(role), words[0])) return {};
    options.beginning = words[0];
    options.seed = *seed;
    options.steps = *steps;
    return options;
  }

  std::string Pictures() const { return fmt::format(BINARY_FOLDER "/pictures/random-walk-{}-{}", beginning, seed); }
  // A slow platform lets more steps fall into the middle of a load.
  const char* PlatformDelay() const { return !isSteady && seed % 4 == 0 ? "150" : "0"; }
};

void WalkAlone(const Options& options) {
  WholeProgram program({.pictures = options.Pictures()});
  program.SignIn();
  Walk walk(program, {Walk::Role::Alone, options.beginning, options.seed});
  walk.Begin();
  program.Driver().SetLockstep(options.isSteady);
  // Set after Begin, so that the way to the beginning is not slowed. Of the seeds 1 to 8, 4 and 8
  // get the delay, unless the walk is steady.
  program.Platform().SetSwitch("delay", options.PlatformDelay());
  for (int step = 0; step < options.steps; ++step) {
    if (options.isSteady) walk.ComeToRest();
    walk.Step();
  }
  walk.End();
}

// What one of the two programs does when it is asked to.
Participant::Answer PartOf(Walk::Role role, const Options& options) {
  // The walk is kept in the lambda from one request to the next, hence mutable. It comes into
  // being with "prepare", which must therefore be the first request; the others dereference it.
  return [role, options, walk = std::shared_ptr<Walk>()](WholeProgram& program, const std::string& request) mutable {
    if (request == "prepare") {
      program.Driver().SetPictures(options.Pictures() + (role == Walk::Role::Guest ? "-guest" : ""), {1280, 720});
      program.Driver().SetRealTime(false);
      walk = std::make_shared<Walk>(program, Walk::Plan{role, options.beginning, options.seed});
      program.Driver().SetRealTime(true);
    }
    if (request == "begin") walk->Begin();
    if (request == "rest") walk->ComeToRest();
    if (request == "step") walk->Step();
    if (request == "end") walk->End();
    return std::string();
  };
}

void WalkTogether(const Options& options) {
  // Declared before the participants, so that it is destroyed after them and outlives their use of
  // its address.
  const PlatformProcess platform = PlatformProcess::WithSamples();
  const Participant::Answer presenterPart = PartOf(Walk::Role::Presenter, options);
  const Participant::Answer guestPart = PartOf(Walk::Role::Guest, options);
  const Participant presenter(presenterPart, platform.Address()), guest(guestPart, platform.Address());
  // The guest is asked on a second thread while this one asks the presenter, so both work at once.
  // With several times, neither waits for the other between requests.
  const auto askBoth = [&](const char* request, int times = 1) {
    const auto ask = [&](const Participant* participant) {
      for (int i = 0; i < times; ++i) participant->Ask(request);
    };
    auto guestHasAnswered = std::async(std::launch::async, ask, &guest);
    ask(&presenter);
    // Waits for the guest and passes on an exception thrown while asking it, which would otherwise
    // be lost.
    guestHasAnswered.get();
  };
  askBoth("prepare");
  // One after the other: the presenter has answered before the guest begins.
  presenter.Ask("begin");
  guest.Ask("begin");
  platform.SetSwitch("delay", options.PlatformDelay());
  if (!options.isSteady) askBoth("step", options.steps);
  // In a steady walk the two take turns, and both rest before either steps, so no step overlaps
  // another. With 3 steps that makes six turns, the presenter first in each pair.
  for (int step = 0; options.isSteady && step < options.steps; ++step) {
    for (const Participant* participant : {&presenter, &guest}) {
      askBoth("rest");
      participant->Ask("step");
    }
  }
  // The loop rests before a step and not after it, so the guest's last step still has to settle.
  if (options.isSteady) askBoth("rest");
  // An odd seed lets the presenter end first, an even one the guest, so that both orders of
  // leaving occur.
  for (const Participant* participant :
       options.seed % 2 ? std::array{&presenter, &guest} : std::array{&guest, &presenter})
    participant->Ask("end");
}

}  // namespace

// Returns 0 for a walk that passed, 1 for one that ended in an exception and 2 for wrong
// arguments.
int main(int count, char** arguments) {
  const std::optional<Options> options = Options::Read({arguments + 1, arguments + count});
  if (!options) {
    fmt::print(stderr, "random-walk [--together] [--steady] BEGINNING SEED STEPS\n  alone: {}\n  together: {}\n",
               fmt::join(Walk::Beginnings(Walk::Role::Alone), ", "),
               fmt::join(Walk::Beginnings(Walk::Role::Presenter), ", "));
    return 2;
  }
  try {
    options->isTogether ? WalkTogether(*options) : WalkAlone(*options);
    fmt::print(stderr, "random-walk: passed\n");
    return 0;
  } catch (const std::exception& failure) {
    fmt::print(stderr, "random-walk: failed: {}\n", failure.what());
    return 1;
  }
}
