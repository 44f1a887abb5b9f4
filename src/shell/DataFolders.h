#pragma once

#include <filesystem>

namespace brindlow {

// The application's own data: preferences, log. In the user's data folder, unless the environment
// variable BRINDLOW_XR_DATA names another.
std::filesystem::path PersistentDataFolder();

// Read-only files that come with the program, and those that a site adds to them ("ShareLink").
std::filesystem::path StreamingAssetsFolder();

}  // namespace brindlow
