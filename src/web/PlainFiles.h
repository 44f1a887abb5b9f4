// The files that the platform keeps as they are, such as point clouds and the media of guides. On workers.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "web/records/CADFile.h"

namespace brindlow {

// Those of one type. The listing is first fetched into the cache, unless the platform can't be reached.
CADFiles FetchPlainFiles(const std::string& cachedListing, std::string_view type);

// The same from a listing in a file. One that is missing or, with a warning in the log, unreadable counts as empty.
CADFiles ReadPlainFiles(const std::filesystem::path& listing, std::string_view type);

}  // namespace brindlow
