#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/math/Types.h"

namespace brindlow {

class WebClientManager;

// The client preferences: an administrator switches features for all users of a site with them. The last ones are kept
// in the server's cache folder, and hold offline and after a failed fetch. A platform that was never reached has none:
// every property then gives its default. Refreshed on the main thread; values can be read on any.
class PreferenceManager {
 public:
  static PreferenceManager& Instance();

  // Fetches the list again, unless that is under way already. Until it has arrived the old one holds.
  void BeginRefresh();
  bool IsProcessing() const { return isProcessing_; }
  const std::string& LastError() const { return lastError_; }  // empty after a success
  engine::Event<> OnPreferencesChanged;                        // at the end of every refresh

  // By any name. A value that can't be read gives the default.
  bool BoolValue(std::string_view name, bool fallback) const;
  bool IsTrue(std::string_view name) const { return BoolValue(name, false); }
  float FloatValue(std::string_view name, float fallback) const;
  std::string StringValue(std::string_view name, const std::string& fallback) const;
  std::optional<engine::Color> ColorValue(std::string_view name, std::optional<engine::Color> fallback) const;
  std::optional<std::string> EntryValue(std::string_view name) const;

  bool IsVerboseDebug() const { return IsTrue("VerboseDebug"); }
  bool IsSingleUserDisabled() const { return IsTrue("DisableSingleUser"); }
  bool GuidesSupport() const { return IsTrue("GuidesSupport") || IsTrue("Guides_Support"); }
  bool IsFrameRateEnabled() const { return IsTrue("FrameRate"); }
  bool ShowFullLaserPointer() const { return BoolValue("ShowFullLaser", true); }
  bool PersistentMenuRowsEnabled() const { return IsTrue("MenuRowPersistence"); }
  bool SetLayoutGlobalPositions() const { return IsTrue("SetLayoutGlobalPositions"); }
  bool IsHideSceneryBounds() const { return IsTrue("HideSceneryBounds"); }
  bool EnableUngroupStructure() const { return IsTrue("EnableUngroupStructure"); }
  bool MaximiseCollaborationBounds() const { return IsTrue("MaximiseCollaborationBounds"); }
  bool ToolsEnabled() const { return IsTrue("Tools"); }
  bool ClientPointerEnabled() const { return BoolValue("ClientPointerDefault", true); }
  bool ShowManipulationBox() const { return BoolValue("ShowManipulationBox", true); }
  bool EnableChecklists() const { return IsTrue("EnableChecklists"); }
  bool EnablePresenterView() const { return IsTrue("EnablePresenterViewLegacy"); }
  bool EnableTextDictation() const { return IsTrue("EnableTextDictation"); }
  bool AllowWorldScenesInCollaboration() const { return IsTrue("AllowScenesInCollaboration"); }
  bool IgnoreMaterialSpecular() const { return IsTrue("AlternativeMaterialProcessing"); }
  bool EnableViewsMenu() const { return BoolValue("IncludeViewMenu", true); }
  bool EnablePositionDebug() const { return IsTrue("EnablePositionDebug"); }
  bool CommentsSaveLayout() const { return IsTrue("CommentsForceLayoutSaves"); }
  bool ShowDetailedProductStructure() const { return IsTrue("ShowDetailedProductStructure"); }
  bool UseLegacyAlignmentBehaviour() const { return IsTrue("UseLegacyAlignmentBehaviour"); }
  bool UnlockComponentQuestionPrompt() const { return IsTrue("UnlockComponentQuestionPrompt"); }
  bool UncapShapedLinesLength() const { return IsTrue("UncapShapedLinesLength"); }
  bool UsePagedModelListing() const;       // never while the web client is off
  int ModelListingTimeoutSeconds() const;  // 0: the client's own
  std::optional<engine::Color> DefaultHighlightColour() const { return ColorValue("DefaultHighlightColor", {}); }

  bool IsLayoutHandEnabled() const { return IsTrue("EnableLayoutHands"); }
  bool GuidesLabelsEnabled() const { return IsTrue("EnableGuideLabels"); }
  bool CintooSupportEnabled() const { return IsTrue("CintooSupport"); }
  std::string CintooURL() const { return StringValue("CintooURL", ""); }
  bool EnableSwapComponent() const { return IsTrue("EnableSwapComponent"); }
  bool EnableDynamicWalls() const { return IsTrue("EnableDynamicWalls"); }
  bool Show360ViewerListingByDefault() const { return BoolValue("Show360ViewerListingByDefault", true); }
  float CustomMaxBoundsValue() const { return FloatValue("CustomMaxBounds", 0); }
  bool PreventComponentSplit() const { return IsTrue("PreventComponentSplit"); }

  // No caller yet.
  bool HasEntry(std::string_view name) const { return EntryValue(name).has_value(); }
  bool HasWorldAxis() const { return BoolValue("WorldAxis", true); }
  bool SelectLayoutAsInitial() const { return IsTrue("LoadLayoutExpByDefault"); }
  bool IsDesktopMirroringEnabled() const { return IsTrue("EnableDesktopMirroring") || IsTrue("EnableDesktopMirror"); }
  bool IsApplicationMirroringEnabled() const {
    return IsTrue("EnableApplicationMirroring") || IsTrue("EnableUnRestrictedApplicationMirror");
  }
  std::string ClientPointerDamping() const { return StringValue("PointerDamping", ""); }
  bool CintooLayoutOffsetEnabled() const { return IsTrue("CintooLayoutOffset"); }
  bool CintooLoadAllWorkzonesEnabled() const { return BoolValue("CintooLoadAllWorkzones", true); }

 private:
  PreferenceManager() = default;
  engine::Routine Refresh();
  engine::Task<> Fetch();

  std::weak_ptr<WebClientManager> client_;  // that the entries are of
  using Entries = std::map<std::string, std::string, std::less<>>;
  void SetEntries(Entries entries);

  mutable std::mutex mutex_;  // of the entries
  Entries preferences_;
  bool isProcessing_ = false;
  std::string lastError_;
};

}  // namespace brindlow
