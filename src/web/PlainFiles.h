// The files that the platform keeps as they are, such as point clouds and the media of guides. On workers.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "web/records/CADFile.h"

namespace brindlow {

inline constexpr const char* kScanListing = "ptsFiles.dat";
inline constexpr const char* kMediaListing = "mediaFiles.dat";  // of what guides show
inline constexpr std::string_view kGuideMediaType = "GuideMedia";
inline constexpr std::string_view kPathVideoType = "PathAnalysisVideo";
inline constexpr const char* kPathVideoSuffix = "PA-Video.mp4";  // of its file in the cache, after its id

// Fetches their listing into the cache. False if the one there may be older than the platform's.
bool FetchPlainListing(const std::string& cachedListing);

// Those of one type, by the newest listing that can be had.
CADFiles FetchPlainFiles(const std::string& cachedListing, std::string_view type);

// The same from a listing in a file. One that is missing or, with a warning in the log, unreadable counts as empty.
CADFiles ReadPlainFiles(const std::filesystem::path& listing, std::string_view type);

}  // namespace brindlow
