/*
 * Looks up a hint by name in input/ControllerHints.xml and turns its title and body into a tooltip
 * message.
 */
#include "input/hints/ControllerTooltipMessage.h"

#include <vector>

#include "engine/data/Fields.h"
#include "engine/data/Xml.h"
#include "engine/scene/Assets.h"

namespace brindlow {
namespace {

struct HintRecord {
  RECORD(HintRecord, "Hint");
  std::string name;
  std::string title;
  std::string body;
};
FIELDS(HintRecord, FIELD(name).Attr(), FIELD(title).Attr(), FIELD(body).Attr())

struct HintFile {
  RECORD(HintFile, "Hints");
  std::vector<HintRecord> hints;
};
FIELDS(HintFile, FIELD(hints).Flat("Hint"))

std::shared_ptr<ControllerTooltipMessage> Load(const std::string& name) {
  // The file is read again on each call. If two hints share a name, the first one counts.
  const auto file = engine::ReadXmlFile<HintFile>(engine::Assets::Folder() / "input" / "ControllerHints.xml");
  const auto found = std::ranges::find(file.hints, name, &HintRecord::name);
  if (found == file.hints.end()) return nullptr;
  return std::make_shared<ControllerTooltipMessage>(found->title, found->body);
}

// The check runs the whole load: an empty string means that the name was found, other text is the
// error.
ASSET(ControllerTooltipMessage, Load, [](const std::string& name) {
  return Load(name) ? std::string() : fmt::format("there is no hint '{}' in input/ControllerHints.xml", name);
});

}  // namespace
}  // namespace brindlow
