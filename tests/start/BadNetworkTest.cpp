// Features behind a network that spoils replies: each says in words what is wrong, and works once the network does.
#include "../support/FaultyProxy.h"
#include "../support/WholeProgramTest.h"

namespace brindlow {
namespace {

using Fault = FaultyProxy::Fault;

// The program reaches the platform through proxy_, so a test can spoil the replies to one step and
// let the next through. proxy_ needs the base's program to exist, which holds because a base is
// built before the members.
class BadNetworkTest : public WholeProgramTest {
 protected:
  BadNetworkTest() { SetDefaultPlatform(proxy_.Address()); }

  // The lines end before the message is there.
  void Fail(Fault fault, const std::string& lines, const std::string& dialog, const std::string& message) {
    proxy_.SetFault(fault);
    program.Play(fmt::format("allow error \"\"\n{}\nwait for \"{}\" 60\nexpect \"{}\"", lines, dialog, message));
    // The fault is lifted before the dialog is closed, so that whatever the closing sets off meets
    // a working network and the next step starts clean.
    proxy_.SetFault(Fault::None);
    program.Play(fmt::format("click \"{} > Close\"\nwait until idle", dialog));
  }

  FaultyProxy proxy_{program.Platform().Address()};
};

// The download, the opening of the layout and its saving are each repeated once the fault is gone.
// The steps build on one another: the save at the end needs the layout opened just before it.
TEST_F(BadNetworkTest, EachFeatureSaysWhatIsWrongAndWorksAgain) {
  program.Play(R"(click "Work on your own"
                  wait for "ModelBrowser > Search" 30
                  wait until idle
                  switch off "By project")");
  Fail(Fault::LogInPage, "click \"Tiles/Bearing bracket/Cache\"", "Dialogs/Error",
       "*Bearing bracket* could not be downloaded.*Something else answered*log in first.");
  program.Play("click \"Tiles/Bearing bracket/Cache\"\nwait for \"Bearing bracket > Delete from this computer\" 60");

  program.Play("click \"Lead/View\"\nclick \"Views/Guides\"\nwait until idle");
  Fail(Fault::BadGateway, "click \"Tiles/Changing the oil\"", "Dialogs/Error",
       "Changing the oil is not available at this time.*Bad Gateway*. Please try again later.");

  program.Play("click \"Lead/View\"\nclick \"Views/Models\"");
  Fail(Fault::CutOff, "include choose-model \"Production hall\"\nclick \"ModelOverlay > Second assembly line\"",
       "Dialogs/Error", "Production hall is not available at this time.*can't be reached. Please check the network*");
  program.Play(
      "include choose-model \"Production hall\"\nclick \"ModelOverlay > Second assembly line\"\n"
      "include wait-for-layout\nwait until idle");
  // This failure shows in LayoutError and not in the common dialog. The same Save is then run
  // again with nothing reopened, so the layout must have survived the failed attempt.
  Fail(Fault::LostReply, "include layout-cell Manage Save", "LayoutError",
       "*can't be reached. Please check the network*");
  program.Play("include layout-cell Manage Save\nwait for \"Saved as Second assembly line\" 60");
}

}  // namespace
}  // namespace brindlow
