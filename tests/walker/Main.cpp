// random-walk model|layout|guide|author SEED STEPS
// Uses the whole application at random. Afterwards it must be possible to go home and open a model, and no error may
// stand in the log. Background work makes two walks from one seed differ now and then.
#include "../support/WholeProgram.h"
#include "engine/data/Text.h"
#include "RandomWalker.h"
#include "viewer/VRStart.h"

namespace {

const std::map<std::string, std::string, std::less<>> kBeginnings = {
    {"model", "include open-model \"Gear drive GU 250\""},
    {"layout", "include open-layout \"Second assembly line\""},
    {"guide", "click \"Work on your own\"\ninclude choose-guide \"Opening the gear unit\"\ninclude start-guide 1"},
    {"author",
     "click \"Work on your own\"\ninclude choose-guide \"Opening the gear unit\"\n"
     "click \"StartPanel > Author\"\nclick \"StartPanel > Start\"\nwait for StepPanel 60\nraise left"}};

void GoHomeAndOpenAModel(WholeProgram& program) {
  if (brindlow::VRStart::Instance) brindlow::VRStart::Instance->ExitViewer();
  program.Play("wait for \"Work on your own\" 60\nrest left\nrest right\nwait 2\nlook at \"Work on your own\"");
  program.Play(R"(click "Work on your own"
wait for "ModelBrowser > Search" 30
wait 2
click "Lead/View"
wait 0.5
click "Views/Models"
switch off "Cached only"
include choose-model "Gear drive GU 250"
click "ModelOverlay > Visualisation"
include place-model
include call-menu)");
}

int Walk(const std::string& beginning, unsigned seed, int steps) {
  WholeProgram program({.pictures = fmt::format(BINARY_FOLDER "/pictures/random-walk-{}", seed)});
  program.SignIn();
  program.Play(beginning);
  RandomWalker walker(program.Driver(), seed);
  size_t errors = 0;
  for (int step = 0; step < steps; ++step) {
    walker.Step();
    for (const std::string& error : program.Driver().GetLog().TakeUnannounced()) {
      fmt::print(stderr, "walker: logged: {}\n", error);
      ++errors;
    }
  }
  walker.LetGo();
  walker.LeaveOverlayMenu();
  GoHomeAndOpenAModel(program);
  return errors == 0 ? 0 : 1;
}

}  // namespace

int main(int count, char** arguments) {
  const auto beginning = count == 4 ? kBeginnings.find(arguments[1]) : kBeginnings.end();
  const auto seed = engine::ParseInt(count == 4 ? arguments[2] : "");
  const auto steps = engine::ParseInt(count == 4 ? arguments[3] : "");
  if (beginning == kBeginnings.end() || !seed || !steps) {
    fmt::print(stderr, "usage: random-walk model|layout|guide|author SEED STEPS\n");
    return 2;
  }
  try {
    return Walk(beginning->second, *seed, *steps);
  } catch (const std::exception& failure) {
    fmt::print(stderr, "walker: failed: {}\n", failure.what());
    return 1;
  }
}
