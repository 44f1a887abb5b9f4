#pragma once

#include <optional>
#include <string_view>

#include "layout/alignment/swap/SwapComponentConfiguration.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

// Reads swap configurations from their packages, and converts them to and from the text that travels in a session.
class LoadSwapComponentConfigurationFile : public IExperienceFileLoader {
 public:
  static constexpr const char* kEntryName = "configuration.xml";

  bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) override;
  // Leaves out those that can't be read, and logs why. Always succeeds.
  bool LoadFromZips(const std::vector<std::filesystem::path>& zipFiles, std::string& error) override;

  // Empty for none.
  static std::string GetXMLStringFromDefinition(const brindlow::SwapComponentConfiguration* configuration);
  // Logs a failure.
  static std::optional<brindlow::SwapComponentConfiguration> GetDefinitionFromXMLString(std::string_view xml);

  std::optional<brindlow::SwapComponentConfiguration> SwapComponentConfiguration;  // the last; none after a failure
  std::vector<brindlow::SwapComponentConfiguration> SwapComponentConfigurations;   // of LoadFromZips
};

}  // namespace brindlow
