#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Routine.h"
#include "start/VersionNumberData.h"
#include "web/records/PlatformRecords.h"

namespace brindlow {

class WebClientManager;

enum class SoftwareType { Ostrel, Pelagon };

// Compares the versions of the web platform and the collaboration server with the application's. Main thread.
class SoftwareVersionManager {
 public:
  static SoftwareVersionManager& Instance();

  // Fetches the platform's list again, then runs the action. Until the new list has arrived the old one holds, unless
  // it is of another platform. While a refresh is running the call is ignored, with its action.
  void BeginRefresh(std::function<void()> completeAction);
  bool IsProcessing() const { return isProcessing_; }
  const std::string& Error() const { return error_; }

  const ServerSoftwareDataElement* GetSoftwareDataByType(SoftwareType type) const;  // none: unknown
  // The text to show when year or release differ, once for each refresh; none when they don't or the other is unknown.
  std::optional<std::string> TakeCompatibilityWarning(SoftwareType type);

  static std::string GetCompatibilityWarningText(SoftwareType software, VersionNumberData::DetailLevel detail,
                                                 const VersionNumberData& app,
                                                 const std::optional<VersionNumberData>& other);

 private:
  SoftwareVersionManager() = default;
  engine::Routine Refresh(std::function<void()> completeAction);
  engine::Task<> Fetch();

  std::weak_ptr<WebClientManager> client_;  // that the entries are of
  std::vector<ServerSoftwareDataElement> entries_;
  std::string error_;
  bool isProcessing_ = false;
  bool hasShown_[2] = {};
};

}  // namespace brindlow
