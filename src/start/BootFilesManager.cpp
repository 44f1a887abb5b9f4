/*
 * Looks on wake for two optional files: a share link session in the streaming assets and a client
 * configuration in the working directory. The session is kept for later use, while the
 * configuration is passed on to the ApplicationManager, partly through the preferences override.
 * Errors while reading or applying either file are logged and caught, so that the start goes on.
 */
#include "start/BootFilesManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "engine/data/Xml.h"
#include "shell/ApplicationManager.h"
#include "shell/DataFolders.h"

namespace brindlow {

namespace fs = std::filesystem;
using engine::Log;
using engine::Preferences;

FIELDS(ClientConfigurationFileData, FIELD(UseTransitioning), FIELD(RenderDoubleSided), FIELD(PreDefinedURLsTitle),
       FIELD(HighModelLoadQualityThreshold), FIELD(LowModelLoadQualityThreshold), FIELD(PreDefinedURLs),
       FIELD(EnableControllerTooltips), FIELD(PointerSmoothing))
FIELDS(ShareLinkSessionData, FIELD(Server), FIELD(Name), FIELD(SavedModelName), FIELD(SavedModelId),
       FIELD(SavedExperienceName), FIELD(DownloadModelUrl), FIELD(DownloadExperienceUrl))
COMPONENT(BootFilesManager)

bool ClientConfigurationFileData::HasConfigSettings() const {
  // An empty text or a threshold of -1 means that the file doesn't give the setting. The
  // predefined addresses and their title don't count here.
  return !UseTransitioning.empty() || !RenderDoubleSided.empty() || HighModelLoadQualityThreshold != -1 ||
         LowModelLoadQualityThreshold != -1 || !EnableControllerTooltips.empty() || !PointerSmoothing.empty();
}

SessionData ShareLinkSessionData::GetSavedSessionDataFromShareLink() const {
  brindlow::SessionData session;
  session.name = Name;
  session.creator = "ShareLink";
  session.savedModelId = SavedModelId;
  session.savedExperienceName = SavedExperienceName;
  return session;
}

void BootFilesManager::OnWake() {
  Instance = this;
  FindShareLink();
  const fs::path file = fs::current_path() / CONFIG_FILENAME;
  if (!fs::exists(file)) return;
  Log::Info("[BOOT] Using config file: {}", file.string());
  // Set before reading, so it tells that the file exists, not that it could be read.
  isConfigFileFound_ = true;
  ReadClientConfigurationFile(file);
}

void BootFilesManager::FindShareLink() {
  const fs::path folder = StreamingAssetsFolder() / SHARELINK_FOLDER_NAME;
  // In kiosk mode the panorama alone is shown.
  if (!fs::is_directory(folder) || ApplicationManager::Instance().IsInPanoramicKioskMode()) {
    Log::Info("ShareLink folder does not exist");
    return;
  }
  std::vector<fs::path> files;
  for (const fs::directory_entry& item : fs::directory_iterator(folder))
    if (item.is_regular_file() && item.path().extension() == ".drsession") files.push_back(item);
  if (files.empty()) return;
  // Directory iteration has no specified order; sorting makes the choice among several files the
  // same at every start.
  std::sort(files.begin(), files.end());
  if (files.size() > 1)
    Log::Warning("Multiple .drsession files located, using first file found: {}", files[0].filename().string());
  ReadShareLinkFile(files[0]);
}

void BootFilesManager::ReadShareLinkFile(const fs::path& file) {
  try {
    // If reading throws, the assignment doesn't take place and session_ keeps its earlier value.
    session_ = engine::ReadXmlFile<ShareLinkSessionData>(file);
  } catch (const std::exception& error) {
    Log::Error("Failed to process the ShareLink session data:\n{}", error.what());
  }
}

// While the user has not switched it off in the settings, the file's settings replace the user's at
// every start.
void BootFilesManager::ReadClientConfigurationFile(const fs::path& file) {
  constexpr std::string_view kOverride = IUserConfiguration::ConfigFileOverride;
  try {
    configuration_ = engine::ReadXmlFile<brindlow::ClientConfigurationFileData>(file);
    ApplicationManager& hub = ApplicationManager::Instance();
    // The addresses and their title are set ahead of the override check, so they apply even when
    // the user has switched the file's settings off.
    hub.SetPreDefinedURLs(configuration_.PreDefinedURLs);
    hub.SetPreDefinedURLsTitle(configuration_.PreDefinedURLsTitle);
    Preferences& preferences = Preferences::Instance();
    // With no entry yet, as on a first start, the file applies. Any stored text other than exactly
    // "true" keeps the user's settings.
    if (preferences.Has(kOverride) && preferences.GetText(kOverride) != "true") return;
    SetPrefsWithClientConfigurationFile(configuration_);
    // Reached when all settings went through; an exception on the way leaves the entry as it was.
    preferences.SetText(kOverride, "true");
  } catch (const std::exception& error) {
    Log::Error("Exception hit in BootFilesManafer ReadClientConfigurationFile, ex = {}", error.what());
  }
}

void BootFilesManager::SetPrefsWithClientConfigurationFile(const brindlow::ClientConfigurationFileData& data) {
  ApplicationManager& hub = ApplicationManager::Instance();
  const std::pair<std::string_view, const std::string*> flags[] = {
      {IUserConfiguration::TransitionClip, &data.UseTransitioning},
      {IUserConfiguration::DoubleSided, &data.RenderDoubleSided},
      {IUserConfiguration::EnableControllerTooltips, &data.EnableControllerTooltips}};
  // A text that is no boolean, such as an empty one, is passed over and leaves the user's setting
  // alone.
  for (const auto& [key, text] : flags)
    if (const std::optional<bool> value = engine::ParseBool(*text)) hub.UpdateSettingsProperty(key, *value);

  if (data.PointerSmoothing.empty()) return;
  // Lower-casing first lets the file write the name in any mix of capitals.
  const auto level = engine::ParseEnum<PointerSmoothingValue>(engine::ToLower(data.PointerSmoothing));
  // Caught and logged in ReadClientConfigurationFile. The flags above have been applied by then
  // and stay so.
  if (!level) throw std::runtime_error("\"" + data.PointerSmoothing + "\" is no pointer smoothing");
  hub.UpdateSettingsProperty(IUserConfiguration::PointerSmoothing, hub.ConvertPointerSmoothingEnumToInt(*level));
}

}  // namespace brindlow
