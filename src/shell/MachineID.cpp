#include "shell/MachineID.h"

#include "engine/data/Guid.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "engine/data/Xml.h"

namespace brindlow {

const std::string& MachineID::GetID() {
  static const std::string id = [] {
    try {
      if (std::string known(engine::Trim(engine::ReadFile("/etc/machine-id"))); !known.empty()) return known;
    } catch (const std::exception&) {
      // Not every system has one: then the program keeps its own.
    }
    engine::Preferences& preferences = engine::Preferences::Instance();
    if (!preferences.Has("MachineID")) preferences.SetText("MachineID", engine::Guid::New().ToText());
    return preferences.GetText("MachineID");
  }();
  return id;
}

}  // namespace brindlow
