#pragma once

#include <optional>
#include <string_view>

#include "scenes/waypoints/WaypointsDefinition.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

// Reads waypoints from their package, and converts them to and from the XML text that travels in a session. What it
// reads is not initialised yet.
class LoadWaypointsFile : public IExperienceFileLoader {
 public:
  static constexpr const char* kEntryName = "WaypointsDefinition.xml";

  bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) override;
  bool LoadFromZips(const std::vector<std::filesystem::path>& zipFiles, std::string& error) override;

  static std::string GetXMLStringFromDefinition(const brindlow::WaypointsDefinition* definition);        // none: empty
  static std::optional<brindlow::WaypointsDefinition> GetDefinitionFromXMLString(std::string_view xml);  // logs failure

  // What LoadFromZip and LoadFromZips have read; none after a failure.
  std::optional<brindlow::WaypointsDefinition> WaypointsDefinition;
  std::optional<std::vector<brindlow::WaypointsDefinition>> WaypointsDefinitions;
};

}  // namespace brindlow
