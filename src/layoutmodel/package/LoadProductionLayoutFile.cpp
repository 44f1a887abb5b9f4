/*
 * Reads a layout package into the loader's own LayoutPackage base. LoadFromZip checks that the
 * file exists, then ReadEntries opens the zip once and reads the definition, the path analysis and
 * the tool lines in turn. An absent entry sets a message, while an exception from a damaged one
 * discards everything read so far. Success depends on the definition alone, so `error` may hold a
 * text although the load returned true.
 */
#include "layoutmodel/package/LoadProductionLayoutFile.h"

#include "engine/core/Log.h"
#include "engine/data/Xml.h"
#include "engine/data/Zip.h"
#include "shell/CheckPackageExists.h"

namespace brindlow {

using engine::Log;

namespace {

constexpr const char* kNoDefinition = "The experience definition data could not be found!";

// A DataError on opening becomes none and goes no further. ReadEntry then warns about each entry,
// and the load ends with kNoDefinition.
std::optional<engine::ZipReader> Open(const std::filesystem::path& zipFile) {
  try {
    return engine::ZipReader(zipFile);
  } catch (const engine::DataError& failure) {
    Log::Error("{}", failure.what());
    return std::nullopt;
  }
}

// None for an entry that is absent or empty. Throws when it is damaged.
template <class T>
std::optional<T> ReadEntry(const std::optional<engine::ZipReader>& zip, const std::filesystem::path& zipFile,
                           std::string_view entry) {
  const std::optional<engine::Bytes> bytes = zip ? zip->Read(entry) : std::nullopt;
  if (bytes && !bytes->empty()) return engine::ReadXml<T>(engine::AsText(*bytes), {.source = entry});
  Log::Warning("Failed to find or process {} in {}", entry, zipFile.string());
  return std::nullopt;
}

// Removes items marked as "nil", which are read as null.
void DropNilItems(PathAnalysisDefinitionList& definitions) {
  // Null definitions and null paths must go before the loops below them, which dereference what is
  // left.
  std::erase(definitions, nullptr);
  for (const std::shared_ptr<PathAnalysisDefinition>& definition : definitions) {
    std::erase(definition->Paths, nullptr);
    for (const std::shared_ptr<Path>& path : definition->Paths) std::erase(path->Nodes, nullptr);
    if (definition->PathVideos) std::erase(*definition->PathVideos, nullptr);
  }
}

}  // namespace

// With no current experience, or one of any other type, the factory layout entry is read.
LoadProductionLayoutFile::LoadProductionLayoutFile()
    : isDesignReview_(ExperienceData::Experience && ExperienceData::Experience->Type == "DesignReview") {}

bool LoadProductionLayoutFile::LoadFromZip(const std::filesystem::path& zipFile, std::string& error) {
  error.clear();
  if (!CheckPackageExists(zipFile, error)) return false;
  try {
    ReadEntries(zipFile, error);
  } catch (const std::exception& failure) {
    Log::Failure("Reading a layout package");
    // Resets the package base but keeps isDesignReview_, which the message below needs. Without
    // this, a definition read before a later entry failed would still make the load succeed.
    static_cast<LayoutPackage&>(*this) = {};
    error = fmt::format("Failed to process the {} data:\n{}", isDesignReview_ ? "Design Review" : "Factory Layouts",
                        failure.what());
  }
  return ProductionLayout.has_value();
}

bool LoadProductionLayoutFile::LoadFromZips(const std::vector<std::filesystem::path>&, std::string& error) {
  // A list of zips is refused whatever it holds, with no message.
  error.clear();
  return false;
}

void LoadProductionLayoutFile::ReadEntries(const std::filesystem::path& zipFile, std::string& error) {
  const std::optional<engine::ZipReader> zip = Open(zipFile);

  ProductionLayout = ReadEntry<Layout>(zip, zipFile, DefinitionEntry(isDesignReview_));
  if (ProductionLayout) std::erase(ProductionLayout->Components, nullptr);

  PathAnalysisDefinitions = ReadEntry<PathAnalysisDefinitionList>(zip, zipFile, XML_FILENAME_PATH_ANALYSIS);
  if (PathAnalysisDefinitions)
    DropNilItems(*PathAnalysisDefinitions);
  else
    error = "The path analysis definition data could not be found!";

  if (std::optional<ToolLines> lines = ReadEntry<ToolLines>(zip, zipFile, XML_FILENAME_TOOL_LINES))
    ToolMeshLines = std::make_shared<const ToolLines>(std::move(*lines));
  else
    error = "The tool lines data could not be found!";

  // Comes last so that the missing definition, the only one of the three that fails the load,
  // replaces the messages about the other entries.
  if (!ProductionLayout) error = kNoDefinition;
}

}  // namespace brindlow
