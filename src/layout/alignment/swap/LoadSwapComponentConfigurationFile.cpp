/*
 * Turns the XML entry of a package, or bare XML text, into a configuration, and a configuration
 * back into text. The batch load runs the single load for each package, so afterwards the single
 * result is that of the last package. Standard exceptions thrown while reading stop here and
 * become an error text, a log line or an empty result.
 */
#include "layout/alignment/swap/LoadSwapComponentConfigurationFile.h"

#include "engine/core/Log.h"
#include "shell/ZipUtilities.h"

namespace brindlow {

using Configuration = SwapComponentConfiguration;

bool LoadSwapComponentConfigurationFile::LoadFromZip(const std::filesystem::path& zipFile, std::string& error) {
  error.clear();
  // Cleared first, because the return value only asks whether a configuration is there; one left
  // from an earlier load would pass for success.
  SwapComponentConfiguration.reset();
  try {
    const std::optional<engine::Bytes> entry = ZipUtilities::GetZipFile(zipFile, kEntryName);
    if (!entry) throw std::runtime_error(fmt::format("The package has no {}.", kEntryName));
    SwapComponentConfiguration = engine::ReadXml<Configuration>(engine::AsText(*entry), {.source = kEntryName});
  } catch (const std::exception& failure) {
    error = fmt::format("Failed to process the swap configuration data:\n{}", failure.what());
  }
  return SwapComponentConfiguration.has_value();
}

bool LoadSwapComponentConfigurationFile::LoadFromZips(const std::vector<std::filesystem::path>& zipFiles,
                                                      std::string& error) {
  SwapComponentConfigurations.clear();
  for (const std::filesystem::path& zipFile : zipFiles) {
    if (LoadFromZip(zipFile, error))
      SwapComponentConfigurations.push_back(*SwapComponentConfiguration);
    else
      engine::Log::Warning("The swap configuration {} is left out: {}", zipFile.filename().string(), error);
  }
  // The failures are logged by now. Without this, the error of a last, unreadable package would go
  // out together with a result of true.
  error.clear();
  return true;
}

// Other users' programs write "UTF-16" into the declaration of the text form, and ignore it when reading.
std::string LoadSwapComponentConfigurationFile::GetXMLStringFromDefinition(const Configuration* configuration) {
  if (!configuration) return {};
  // The writer's own declaration is off, since XML allows just one, at the very start.
  return "<?xml version=\"1.0\" encoding=\"utf-16\"?>\n" +
         engine::WriteXml(*configuration, {.declaration = false, .namespaces = true});
}

std::optional<Configuration> LoadSwapComponentConfigurationFile::GetDefinitionFromXMLString(std::string_view xml) {
  try {
    return engine::ReadXml<Configuration>(xml);
  } catch (const std::exception& failure) {
    engine::Log::Error("Failed to process the SwapConfiguration data:\n{}", failure.what());
    return std::nullopt;
  }
}

}  // namespace brindlow
