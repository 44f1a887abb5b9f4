#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/math/Types.h"
#include "shell/ConfigurationFileURL.h"
#include "shell/IUserConfiguration.h"

namespace brindlow {

// A setting that is on or off, stored as "True" or "False" under its key; anything unreadable there
// gives the default.
class StoredFlag {
 public:
  StoredFlag(std::string_view key, bool isOnByDefault);
  operator bool() const { return isOn_; }
  void Change(bool isOn);  // stores it only when it differs
  void Store(bool isOn);   // stores it in any case

 private:
  std::string_view key_;
  bool isOn_;
};

// The user's settings, kept in the preferences and read when the application starts. Main thread.
class UserSettings : public IUserConfiguration {
 public:
  bool IsDoubleSided() const { return isDoubleSided_; }
  void SetDoubleSided(bool isOn) { isDoubleSided_.Change(isOn); }
  bool IsGroupedByProject() const { return isGroupedByProject_; }
  void SetIsGroupedByProject(bool isOn) { isGroupedByProject_.Change(isOn); }
  bool IsShowingCommonFiles() const { return isShowingCommonFiles_; }
  void SetIsShowingCommonFiles(bool isOn) { isShowingCommonFiles_.Change(isOn); }
  bool IsShowingCachedFilesOnly() const { return isShowingCachedFilesOnly_; }
  void SetIsShowingCachedFilesOnly(bool isOn) { isShowingCachedFilesOnly_.Change(isOn); }
  bool IsTransitionMode() const { return isTransitionMode_; }
  void SetTransitionMode(bool isOn) { isTransitionMode_.Change(isOn); }
  bool IsLayoutsLoadAsComponentOnByDefault() const { return layoutsLoadAsComponent_; }
  void SetLayoutsLoadAsComponentOnByDefault(bool isOn) { layoutsLoadAsComponent_.Change(isOn); }
  bool IsLayoutsGroupByProjectOnByDefault() const { return layoutsGroupByProject_; }
  void SetLayoutsGroupByProjectOnByDefault(bool isOn) { layoutsGroupByProject_.Change(isOn); }
  bool IsShowingAvatars() const { return isShowingAvatars_; }
  void SetIsShowingAvatars(bool isOn) { isShowingAvatars_.Change(isOn); }
  bool ControllerTooltipsEnabled() const { return controllerTooltips_; }
  void SetControllerTooltipsEnabled(bool isOn);

  int PointerSmoothingSettingIndex() const { return pointerSmoothingSettingIndex_; }
  void SetPointerSmoothingSetting(int newPointerSmoothingSettingIndex);
  int ConvertPointerSmoothingEnumToInt(PointerSmoothingValue value) const override;

  engine::Color DefaultHighlightColor() const { return defaultHighlightColor_; }
  void SetDefaultHighlightColor(engine::Color colour, bool recordValue);
  void ClearDefaultHighlightColor(engine::Color colour);  // back to the platform's, which the caller gives

  // The web platform's address as the user chose it; empty for the built-in one.
  const std::string& CustomUrl() const { return customUrl_; }
  void UseCustomWebService(const std::string& url);
  void UseDefaultWebService();
  engine::Callback<> OnSettingsChanged;  // raised by these two when the address changes

  const std::vector<ConfigurationFileURL>& PreDefinedURLs() const override { return preDefinedURLs_; }
  void SetPreDefinedURLs(std::vector<ConfigurationFileURL> addresses) override {
    preDefinedURLs_ = std::move(addresses);
  }
  const std::string& PreDefinedURLsTitle() const override { return preDefinedURLsTitle_; }
  void SetPreDefinedURLsTitle(std::string title) override { preDefinedURLsTitle_ = std::move(title); }
  void UpdateSettingsProperty(std::string_view key, bool value) override;
  void UpdateSettingsProperty(std::string_view key, int value) override;

  // No caller yet.
  PointerSmoothingValue ConvertPointerSmoothingIntToEnum(int level) const;  // 0 to 3

 protected:
  UserSettings();

 private:
  StoredFlag isDoubleSided_{DoubleSided, true};
  StoredFlag isGroupedByProject_{"GroupByProject", true};
  StoredFlag isShowingCommonFiles_{"ShowCommon", true};
  StoredFlag isTransitionMode_{TransitionClip, true};
  StoredFlag isShowingCachedFilesOnly_{"ShowCachedFilesOnly", false};
  StoredFlag controllerTooltips_{EnableControllerTooltips, false};
  StoredFlag layoutsLoadAsComponent_{"LayoutsLoadAsComponentOnByDefault", false};
  StoredFlag layoutsGroupByProject_{"LayoutsGroupByProjectOnByDefault", false};
  StoredFlag isShowingAvatars_{"ShowAvatars", true};
  int pointerSmoothingSettingIndex_;
  engine::Color defaultHighlightColor_{0, 1, 1, 1};
  std::string customUrl_;
  std::vector<ConfigurationFileURL> preDefinedURLs_;
  std::string preDefinedURLsTitle_;
};

}  // namespace brindlow
