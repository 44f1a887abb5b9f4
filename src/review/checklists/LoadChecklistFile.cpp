/*
 * Reads one XML entry, chosen by IsInstanceLoad, out of a package and turns it into a Checklist.
 * Standard exceptions on the way, the one for a missing entry included, end up as an error text,
 * so a caller checks the result and needs no handler of its own for them.
 */
#include "review/checklists/LoadChecklistFile.h"

#include <fmt/format.h>

#include "engine/data/Xml.h"
#include "shell/ZipUtilities.h"

using namespace engine;

namespace brindlow {

bool LoadChecklistFile::LoadFromZip(const std::filesystem::path& zipFile, std::string& error) {
  error.clear();
  // Cleared before the attempt, because the return value is derived from it: an earlier checklist
  // left here would make a failed load look successful.
  ChecklistDefinition = nullptr;
  const char* entryName = IsInstanceLoad ? kInstanceEntry : kTemplateEntry;
  try {
    const std::optional<Bytes> entry = ZipUtilities::GetZipFile(zipFile, entryName);
    if (!entry) throw std::runtime_error(fmt::format("The package has no {}.", entryName));
    ChecklistDefinition = std::make_shared<Checklist>(ReadXml<Checklist>(AsText(*entry), {.source = entryName}));
  } catch (const std::exception& failure) {
    error = fmt::format("Failed to process the checklist data:\n{}", failure.what());
  }
  return ChecklistDefinition != nullptr;
}

bool LoadChecklistFile::LoadFromZips(const std::vector<std::filesystem::path>&, std::string& error) {
  error.clear();
  return false;
}

}  // namespace brindlow
