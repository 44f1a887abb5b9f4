// A panorama is shown from a folder beside its package, named like it without the ending. Any thread.
#pragma once

#include <filesystem>
#include <optional>

namespace brindlow {

// Throws DataError when the package's name leaves none for a folder of its own, as ".exp" does.
std::filesystem::path PanoramaFolderOf(const std::filesystem::path& package);

// Unpacks into a temporary folder that then replaces the old one, so the folder is never incomplete. Gives the point
// list, the first "*.csv" at any depth by path, or none with an error in the log. Throws when the package can't be
// unpacked.
std::optional<std::filesystem::path> ExtractPanorama(const std::filesystem::path& package);

}  // namespace brindlow
