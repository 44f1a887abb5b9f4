// Swapping 100 components of one model at once, in the layout of 2,000.
#include "LargeLayout.h"
#include "layout/alignment/swap/SwapComponentManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "MeasuredProgram.h"

using namespace brindlow;
using namespace bench::large_layout;

FIGURES(Swap, {"swap.all", "ms", 14}) {
  constexpr size_t kSwapped = 100;
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.SignIn();
  const CADFiles models = CacheModels();
  Layout layout = Grid(models);
  // Gives the first model to exactly kSwapped components. With 2,000 components, 2000 / 100 = 20,
  // so numbers 0, 20, 40 and so on get it. Others that already had it are moved to model 10, or
  // the count would be too high.
  for (size_t i = 0; i < layout.Components.size(); ++i) {
    engine::Guid& model = layout.Components[i]->GUID;
    if (i % (kComponents / kSwapped) == 0)
      model = models[0]->Id;
    else if (model == models[0]->Id)
      model = models[10]->Id;
  }
  // The layout goes through its saved form, so the program opens it as it would a stored one.
  sample_layout::Replace(SaveLayout::SaveToZipBytes(layout, false, std::nullopt, nullptr));
  sample_layout::Find(program);
  sample_layout::Choose(program);
  sample_layout::WaitUntilOpen(program);

  ComponentInstance& taken = *FindComponent(1);
  // One alternative is enough: "Next" then goes back and forth between the original and models[1].
  taken.CADFile()->AddAlternateCADFile(models[1], true);
  // The script below finds the component by this name, both to point at it and to check the
  // panel's text.
  taken.Owner().SetName("Taken");
  taken.Owner().SetPosition(Vec3(4, 1.3f, 0));
  program.Play(
      "click \"AddComponentPanel > Minimise\"\ninclude layout-cell Arrange SwapComponents\ninclude close-menu\n"
      "click \"SwapPanel > Modes/Swap\"\nswitch on \"SwapPanel > SelectComponent\"\nlook at Taken\npoint at Taken\n"
      "expect text \"SwapPanel > ComponentName\" Taken\npress trigger\nswitch on \"SwappingPage > SwapAll\"\n"
      "wait 2\nwait until idle");

  // Loading the alternatives, going back to the originals, and showing the loaded ones again.
  double longest = 0;
  // The numbers are how many components should show an alternative after each press of "Next":
  // 100, then 0, then 100 again.
  for (const size_t expected : {kSwapped, size_t{0}, kSwapped}) {
    const double frame = program.LongestFrame([&] {
      program.Play("click \"SwappingPage > Next\"");
      program.Driver().WaitFor(
          "the swap", [] { return !LayoutState::Instance().IsLoading(); }, 300);
      program.Play("wait 1.5\nwait until idle");
    });
    // Checked after each step, since a swap that left components out would give a flattering time.
    if (SwapComponentManager::Instance->GetCurrentModelConfiguration().size() != expected)
      throw std::runtime_error("not all components were swapped");
    fmt::print(stderr, "to {} alternatives: {:.1f} ms\n", expected, frame);
    // The slowest of the three steps makes the figure; the line above shows which one it was.
    longest = std::max(longest, frame);
  }
  bench::Report("swap.all", longest);
}
