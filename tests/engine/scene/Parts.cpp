/*
 * Registers the types of Parts.h with the engine, so that files can name the assets, fields and
 * operations by text.
 */
#include "Parts.h"

#include "engine/data/Fields.h"

namespace parts {

ASSET(Picture, [](const std::string& name) {
  auto picture = std::make_shared<Picture>();
  picture->name = name;
  return picture;
});
// The second function returns the text of a fault, or an empty one if the name is fine.
ASSET(
    Tune, [](const std::string&) { return std::make_shared<Tune>(); },
    [](const std::string& name) { return name == "wrong" ? "is out of tune" : ""; }, "tunes");

// Files write title_ without its underscore, as title="...". Members that aren't listed, such as
// picked and closed, are the tests' own records.
FIELDS(Step, FIELD(text), FIELD(seconds), FIELD(place))
COMPONENT(Frame, FIELD(color))
COMPONENT(Panel, FIELD(title_), FIELD(size), FIELD(turn), FIELD(side), FIELD(stops), FIELD(steps), FIELD(target),
          FIELD(next), FIELD(shown), FIELD(all), FIELD(picture), FIELD(row), FIELD(Clicked), FIELD(Chosen),
          METHOD(Pick), METHOD(Rename), METHOD(Close), METHOD(Open))
COMPONENT(Screen, FIELD(panel).Required())

}  // namespace parts
