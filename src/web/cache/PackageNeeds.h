#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Bytes.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"

namespace brindlow {

enum class PackageNeedKind {
  Model,
  Output,    // of a model
  Addition,  // an experience that opens with a placed model, as its animation
  Layout,    // that a guide runs in, with all that it needs itself
  Scan,
  Media
};
ENUM_NAMES(PackageNeedKind, Model, Output, Addition, Layout, Scan, Media)

// A file that a layout's or guide's package names: without it the package is not whole on this computer.
struct PackageNeed {
  RECORD(PackageNeed);
  PackageNeedKind Kind = PackageNeedKind::Model;
  engine::Guid Id;
  engine::Guid ModelId;  // that an output, an addition or a layout belongs to
  std::string Name;      // of a scan or medium: its file is named after it

  bool operator==(const PackageNeed&) const = default;
};
using PackageNeeds = std::vector<PackageNeed>;

// Registers, for the whole run, how to read the needs of one kind of package: by the name of its entry. The modules
// that know the formats stand above the file cache.
struct PackageNeedsReader {
  using Read = void (*)(const engine::Bytes& document, PackageNeeds& needs);
  PackageNeedsReader(std::string_view entryName, Read read);
};

// Each once. Empty for packages of other kinds and for one that can't be read, which its user is told when it is
// opened.
PackageNeeds ReadPackageNeeds(const std::filesystem::path& package);

}  // namespace brindlow
