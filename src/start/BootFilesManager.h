#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "shell/ConfigurationFileURL.h"
#include "web/records/PlatformRecords.h"

namespace brindlow {

// "config.xml": web platform addresses to choose from, and settings that a site imposes. Empty texts mean
// that a setting is left alone.
struct ClientConfigurationFileData {
  RECORD(ClientConfigurationFileData, "ConfigParameters");
  std::string UseTransitioning, RenderDoubleSided, PreDefinedURLsTitle;
  int HighModelLoadQualityThreshold = -1, LowModelLoadQualityThreshold = -1;
  std::vector<ConfigurationFileURL> PreDefinedURLs;
  std::string EnableControllerTooltips, PointerSmoothing;

  bool HasConfigSettings() const;
};

// "*.drsession": a saved collaborative session to open, and its platform.
struct ShareLinkSessionData {
  RECORD(ShareLinkSessionData, "Session");
  std::string Server, Name, SavedModelName, SavedModelId, SavedExperienceName, DownloadModelUrl, DownloadExperienceUrl;

  SessionData GetSavedSessionDataFromShareLink() const;
};

// Reads the two optional files that steer a start, once a run, before the start screen wakes.
class BootFilesManager : public engine::Component {
  RECORD(BootFilesManager);

 public:
  static constexpr std::string_view SHARELINK_FOLDER_NAME = "ShareLink";
  static constexpr std::string_view CONFIG_FILENAME = "config.xml";
  static inline engine::Ref<BootFilesManager> Instance;

  // A session was read and has not been opened yet.
  bool StartAsShareLink() const { return session_.has_value() && !isShareLinkOpened_; }
  const std::optional<ShareLinkSessionData>& SessionData() const { return session_; }
  void OnShareLinkSuccessfullyOpened() { isShareLinkOpened_ = true; }

  bool ConfigFileFound() const { return isConfigFileFound_; }
  bool ConfigFileContainsSettingsOverrides() const { return configuration_.HasConfigSettings(); }
  const brindlow::ClientConfigurationFileData& ClientConfigurationFileData() const { return configuration_; }
  void SetPrefsWithClientConfigurationFile(const brindlow::ClientConfigurationFileData& data);

 protected:
  void OnWake() override;

 private:
  void FindShareLink();
  void ReadShareLinkFile(const std::filesystem::path& file);
  void ReadClientConfigurationFile(const std::filesystem::path& file);

  std::optional<ShareLinkSessionData> session_;
  bool isShareLinkOpened_ = false;
  bool isConfigFileFound_ = false;
  brindlow::ClientConfigurationFileData configuration_;
};

}  // namespace brindlow
