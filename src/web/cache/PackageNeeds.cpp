/*
 * Gathers what a package needs by handing each registered entry that the archive holds to its
 * reader. All readers append to one list, which is then freed of repeats in the order of first
 * mention.
 */
#include "web/cache/PackageNeeds.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Zip.h"

namespace brindlow {

FIELDS(PackageNeed, FIELD(Kind).Attr(), FIELD(Id).Attr(), FIELD(ModelId).Attr(), FIELD(Name).Attr())

namespace {

// Made at the first call, so that a PackageNeedsReader which is a static object in another source
// file can register before this file's own statics exist.
auto& Readers() {
  static std::vector<std::pair<std::string_view, PackageNeedsReader::Read>> readers;
  return readers;
}

}  // namespace

PackageNeedsReader::PackageNeedsReader(std::string_view entryName, Read read) {
  Readers().emplace_back(entryName, read);
}

PackageNeeds ReadPackageNeeds(const std::filesystem::path& package) {
  PackageNeeds needs, all;
  try {
    const engine::ZipReader zip(package);
    for (const auto& [entryName, read] : Readers())
      if (const std::optional<engine::Bytes> document = zip.Read(entryName)) read(*document, all);
  } catch (const std::exception& error) {
    engine::Log::Warning("[Cache] It can't be told what {} needs: {}", package.string(), error.what());
  }
  for (const PackageNeed& need : all)
    if (std::ranges::find(needs, need) == needs.end()) needs.push_back(need);
  return needs;
}

}  // namespace brindlow
