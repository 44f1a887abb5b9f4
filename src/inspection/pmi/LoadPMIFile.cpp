/*
 * Loads the PMI definition of one package or of several, the latter by repeating the single load.
 */
#include "inspection/pmi/LoadPMIFile.h"

#include "inspection/ReadPackageEntry.h"

namespace brindlow {

bool LoadPMIFile::LoadFromZip(const std::filesystem::path& zipFile, std::string& error) {
  // A failed read also replaces the definition of an earlier load, leaving null.
  definition_ = ReadPackageEntry<brindlow::PMIDefinition>(zipFile, "pmi.xml", error);
  return definition_ != nullptr;
}

bool LoadPMIFile::LoadFromZips(const std::vector<std::filesystem::path>& zipFiles, std::string& error) {
  error.clear();
  definitions_.clear();
  for (const std::filesystem::path& zipFile : zipFiles) {
    if (!LoadFromZip(zipFile, error)) return false;
    // After a full success, definition_ is also the last entry here.
    definitions_.push_back(definition_);
  }
  return true;
}

}  // namespace brindlow
