// Panels of the application, with a person before them.
#include "../support/StartProgram.h"
#include "Bench.h"
#include "engine/core/World.h"
#include "engine/driver/Driver.h"
#include "engine/scene/Template.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiText.h"
#include "ui/lists/ScrollViewContentVisibilityHandler.h"
#include "ui/panels/BasePanelBehaviour.h"

using namespace brindlow;
using namespace engine;

namespace {

constexpr int kFrames = 60;

// GALLIUM_NOOP makes Mesa drop the drawing, and GALLIUM_THREAD=0 keeps its work on the calling
// thread. Both are set before StartProgram, because the driver reads them while it starts. The
// sixty frames at the end keep the start-up work of the two templates out of the figures.
std::unique_ptr<Application> StartWithPanels() {
  setenv("GALLIUM_NOOP", "1", 1);
  setenv("GALLIUM_THREAD", "0", 1);
  auto application = StartProgram({.fixedStep = 1.0 / 90});
  Template::Get("PlayerPlace")->Make();
  Template::Get("PanelInterface")->Make();
  for (int i = 0; i < 60; ++i) application->RunFrame();
  return application;
}

// What a frame takes beside its picture.
double FrameTime(Application& application, const std::function<void(int)>& change) {
  // The lowest of five means counts, so that a run disturbed by other work on the machine does not
  // raise the figure.
  double best = std::numeric_limits<double>::max();
  for (int run = 0; run < 5; ++run) {
    double sum = 0;
    for (int i = 0; i < kFrames; ++i) {
      // This watch is read before RunFrame and covers only the change. The frame's own share is
      // added from the phase times up to and including BeforeRender.
      const Stopwatch watch;
      change(i);
      sum += watch.Milliseconds();
      application.RunFrame();
      for (int phase = 0; phase <= static_cast<int>(Phase::BeforeRender); ++phase)
        sum += application.GetWorld().PhaseTimes()[phase];
    }
    best = std::min(best, sum / kFrames);
  }
  return best;
}

}  // namespace

FIGURES(FloatingPanels, {"panels.open", "ms", 8}, {"panels.idle", "ms", 1}) {
  const auto application = StartWithPanels();
  std::vector<BasePanelBehaviour*> panels;
  const auto open = [&] {
    SceneObject* panel = Template::Get("FloatingPanel")->Make();
    for (const char* name : {"LabelledField", "LabelledSlider", "PagedList", "EditableText"})
      Template::Get(name)->Make(panel->FindChild("Content"));
    panels.push_back(panel->Add<BasePanelBehaviour>());
    panels.back()->InitialisePanel();
    application->RunFrame();
  };
  // The first panel is opened untimed, so that what happens only once is not measured. With the 19
  // timed ones it makes the 20 panels of the idle figure.
  open();
  bench::Report("panels.open", bench::BestOf(19, open));
  bench::Report("panels.idle", FrameTime(*application, [](int) {}));  // with 20 panels open
}

FIGURES(LongList, {"panels.rows", "ms", 400}, {"panels.scroll", "ms", 4}) {
  const auto application = StartWithPanels();
  SceneObject* panel = Template::Get("FloatingPanel")->Make();
  panel->SetPosition({0, 1.6f, 1});
  SceneObject* list = Template::Get("LongList")->Make(panel->FindChild("Content"));
  // Started after the list itself is made, so that only the rows, their handover and the first
  // frame with them are timed.
  const Stopwatch building;
  ScrollViewContentVisibilityHandler::Rows rows;
  for (int i = 0; i < 5000; ++i) {
    SceneObject* row = Template::Get("LongListRow")->Make(list->FindChild("Window/Content"));
    row->FindChild("Shown/Text")->Get<UiText>()->SetText(fmt::format("Part {}", i));
    rows.emplace_back(row->Get<ScrollViewElementActiveStateHandler>());
  }
  list->Get<ScrollViewContentVisibilityHandler>()->SetViewContent(rows);
  application->RunFrame();
  bench::Report("panels.rows", building.Milliseconds());
  for (int i = 0; i < 20; ++i) application->RunFrame();
  auto* view = list->Get<ScrollView>();
  bench::Report("panels.scroll", FrameTime(*application, [&](int i) {
                  // Over the 60 frames the position falls from 1 to 0.941. Each step is a
                  // thousandth of 5000 rows, and every run begins with a jump back to the top.
                  view->SetVerticalPosition(1 - static_cast<float>(i) / 1000);  // about five rows a frame
                }));
}
