/*
 * Reads ungroup.xml from a package into a definition that the caller takes from the loader
 * afterwards.
 */
#include "layout/editing/ungroup/LoadUngroupFile.h"

#include "engine/data/Fields.h"
#include "shell/ZipUtilities.h"

namespace brindlow {

FIELDS(UngroupObject, FIELD(Name).Attr("name"), FIELD(File).Attr("file"))
FIELDS(UngroupDefinition, FIELD(UngroupObjects).Flat("Object"))

bool LoadUngroupFile::LoadFromZip(const std::filesystem::path& zipFile, std::string& error) {
  // The result is judged by whether a definition is present, so one left from an earlier load
  // would make a failure look like success.
  UngroupDefinition.reset();
  error.clear();
  try {
    const std::optional<engine::Bytes> xml = ZipUtilities::GetZipFile(zipFile, "ungroup.xml");
    if (!xml) throw engine::DataError("The package has no ungroup.xml.");
    // The qualified name is needed because the member of the same name hides the type.
    UngroupDefinition = engine::ReadXml<brindlow::UngroupDefinition>(engine::AsText(*xml), {.source = "ungroup.xml"});
  } catch (const std::exception& failure) {
    error = std::string("Failed to process the Layout Load Detail data:\n") + failure.what();
  }
  return UngroupDefinition.has_value();
}

}  // namespace brindlow
