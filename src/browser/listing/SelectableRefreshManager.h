#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "web/SelectionLoaders.h"

namespace brindlow {

class ListingManager;

// Fetches the whole listings from the platform, shows that on the application's progress indicator, and stores them
// in the ListingManager. One refresh runs at a time, also while no browser is shown; further requests are ignored.
class SelectableRefreshManager : public engine::Object {
 public:
  static SelectableRefreshManager& Instance();  // that of ListingManager::Instance
  explicit SelectableRefreshManager(ListingManager& listingManager) : listingManager_(listingManager) {}

  engine::Event<> OnRefreshCompleteAction;
  engine::Event<const std::string&, const std::string&> OnRefreshErrorAction;  // title and message

  bool IsRefreshing() const { return refresh_.IsRunning(); }
  // Each fetches the project folders first.
  void RefreshModels(bool forceRefresh);
  void RefreshGuides(bool forceRefresh);
  void RefreshPanoramics(bool forceRefresh);
  void RefreshProjectsOnly(bool forceRefresh);
  bool Cancel();  // stores and reports nothing; false when no refresh was running

 private:
  struct RefreshError {
    std::string title, message;
  };
  using Outcome = engine::Task<std::optional<RefreshError>>;
  using Acquire = Outcome (SelectableRefreshManager::*)(bool forceRefresh);

  void Start(std::string kind, Acquire acquireItems, bool forceRefresh);
  engine::Routine MonitorRefresh(std::string kind, Acquire acquireItems, bool forceRefresh);
  engine::Routine MonitorLoad(std::shared_ptr<BackgroundLoad> load, std::string kind);
  engine::Routine AcquireProjectList(bool forceRefresh);
  Outcome AcquireModelList(bool forceRefresh);
  Outcome AcquireGuideList(bool forceRefresh);
  Outcome AcquirePanoramicList(bool forceRefresh);

  ListingManager& listingManager_;
  engine::RoutineHandle refresh_;
};

// Older platforms give no folder types, and begin names with "(User) " or "(Project) " instead.
void CorrectLegacyFolderNames(const ProjectFolders& folders);

}  // namespace brindlow
