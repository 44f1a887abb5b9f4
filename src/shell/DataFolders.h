#pragma once

#include <filesystem>
#include <string>

namespace brindlow {

// The application's own data: preferences, log. In the user's data folder, unless the environment
// variable BRINDLOW_XR_DATA names another.
std::filesystem::path PersistentDataFolder();

// Read-only files that come with the program, and those that a site adds to them ("ShareLink").
std::filesystem::path StreamingAssetsFolder();

// Why the program can't keep files there, in the system's words; empty if it can. Makes the folder if it is missing.
std::string FaultOfFolder(const std::filesystem::path& folder);

}  // namespace brindlow
