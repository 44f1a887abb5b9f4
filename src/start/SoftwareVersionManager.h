#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Routine.h"
#include "start/VersionNumberData.h"
#include "web/records/PlatformRecords.h"

namespace brindlow {

enum class SoftwareType { Ostrel, Pelagon };

// Compares the versions of the web platform and the collaboration server with the application's. Main thread.
class SoftwareVersionManager {
 public:
  static SoftwareVersionManager& Instance();

  // Fetches the platform's list again, then runs the action. While a refresh is running the call is ignored, with its
  // action.
  void BeginRefresh(std::function<void()> completeAction);
  bool IsProcessing() const { return isProcessing_; }
  const std::string& Error() const { return error_; }

  const ServerSoftwareDataElement* GetSoftwareDataByType(SoftwareType type) const;  // none: unknown
  // The text to show when year or release differ, once for each refresh; none when there is nothing to say.
  std::optional<std::string> TakeCompatibilityWarning(SoftwareType type);

  static std::string GetCompatibilityWarningText(SoftwareType software, VersionNumberData::DetailLevel detail,
                                                 const VersionNumberData& app,
                                                 const std::optional<VersionNumberData>& other);

 private:
  SoftwareVersionManager() = default;
  engine::Routine Refresh(std::function<void()> completeAction);
  engine::Task<> Fetch();

  std::vector<ServerSoftwareDataElement> entries_;
  std::string error_;
  bool isProcessing_ = false;
  bool hasShown_[2] = {};
};

}  // namespace brindlow
