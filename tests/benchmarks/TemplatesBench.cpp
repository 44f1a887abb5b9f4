/*
 * Measures what it costs to make one small tree of objects from a template. A template of a row
 * with nine children is written to a temporary folder, which is set as the assets' folder before
 * the template is fetched by name. Rows are then made under one list, which keeps growing through
 * the runs.
 */
#include "../support/TempFolder.h"
#include "Bench.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/data/File.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Template.h"

namespace {

using namespace engine;

// As the parts of a row in a list: pictures, texts, a control.
class Part : public Component {
  RECORD(Part);
  Event<> Clicked;
  void Close() {}
  std::string text;
  Color color;
  Vec2 size{0};
  bool isOn = false;
  Ref<Part> label;
  std::vector<float> stops;
};
COMPONENT(Part, FIELD(text), FIELD(color), FIELD(size), FIELD(isOn), FIELD(label), FIELD(stops), FIELD(Clicked),
          METHOD(Close))

FIGURES(TemplatesMake, {"templates.make", "us", 20}) {
  const TempFolder folder;
  std::filesystem::create_directories(folder / "templates");
  // The row refers to Part0 and Part1, which only follow later in the text.
  std::string row = "<Template><Object name=\"Row\"><Part label=\"Part0\" Clicked=\"Part1.Close\"/>";
  for (int i = 0; i < 9; ++i)
    row += fmt::format(
        "<Object name=\"Part{}\" position=\"{} 0 0\"><Part text=\"A text of some length\" color=\"1 0 0\" size=\"3 "
        "4\"/></Object>",
        i, i);
  WriteFile(folder / "templates/Row.xml", row + "</Object></Template>");
  Assets::SetFolder(folder);
  World world;
  const auto made = Template::Get("Row");
  SceneObject* list = world.Create("List");
  // One row is made beforehand, so work done only the first time isn't timed.
  made->Make(list);
  constexpr int kRows = 10'000;
  const double taken = bench::BestOf(3, [&] {
    for (int i = 0; i < kRows; ++i) made->Make(list);
  });
  // From milliseconds for all rows to microseconds for one: 150 ms would give 15.
  bench::Report("templates.make", taken * 1000 / kRows);
}

}  // namespace
