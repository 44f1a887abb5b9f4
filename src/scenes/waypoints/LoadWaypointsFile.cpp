/*
 * Takes the kEntryName entry out of zip packages and parses it as XML. ReadPackage serves both
 * loaders and turns exceptions into an error text, while the results stay in the loader's public
 * members. The static converters work on strings in memory, and there a failed parse is logged.
 */
#include "scenes/waypoints/LoadWaypointsFile.h"

#include "engine/core/Log.h"
#include "shell/ZipUtilities.h"

using namespace engine;

namespace brindlow {

namespace {

std::string FailureText(const std::exception& failure) {
  return fmt::format("Failed to process the Waypoints data:\n{}", failure.what());
}

std::optional<WaypointsDefinition> ReadPackage(const std::filesystem::path& zipFile, std::string& error) {
  try {
    const std::optional<Bytes> entry = ZipUtilities::GetZipFile(zipFile, LoadWaypointsFile::kEntryName);
    // Thrown so that a missing entry ends like a failed parse, with the error text set and no
    // definition.
    if (!entry) throw std::runtime_error(fmt::format("The package has no {}.", LoadWaypointsFile::kEntryName));
    return ReadXml<WaypointsDefinition>(AsText(*entry), {.source = LoadWaypointsFile::kEntryName});
  } catch (const std::exception& failure) {
    error = FailureText(failure);
    return std::nullopt;
  }
}

}  // namespace

bool LoadWaypointsFile::LoadFromZip(const std::filesystem::path& zipFile, std::string& error) {
  error.clear();
  // Assigned even on failure, which clears a definition left from an earlier load.
  WaypointsDefinition = ReadPackage(zipFile, error);
  return WaypointsDefinition.has_value();
}

bool LoadWaypointsFile::LoadFromZips(const std::vector<std::filesystem::path>& zipFiles, std::string& error) {
  error.clear();
  WaypointsDefinition.emplace();
  WaypointsDefinitions.reset();
  // Collected here and moved to the member after the last package, so a failure in the third of
  // three does not leave two behind. The type is qualified because the member of the same name
  // hides it.
  std::vector<brindlow::WaypointsDefinition> definitions;
  for (const std::filesystem::path& zipFile : zipFiles) {
    auto definition = ReadPackage(zipFile, error);
    if (!definition) return false;
    definitions.push_back(std::move(*definition));
  }
  WaypointsDefinitions = std::move(definitions);
  return true;
}

std::string LoadWaypointsFile::GetXMLStringFromDefinition(const brindlow::WaypointsDefinition* definition) {
  return definition ? WriteXml(*definition) : std::string();
}

std::optional<WaypointsDefinition> LoadWaypointsFile::GetDefinitionFromXMLString(std::string_view xml) {
  try {
    return ReadXml<brindlow::WaypointsDefinition>(xml);
  } catch (const std::exception& failure) {
    Log::Error("{}", FailureText(failure));
    return std::nullopt;
  }
}

}  // namespace brindlow
