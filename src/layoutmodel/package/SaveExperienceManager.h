#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/core/Tasks.h"
#include "engine/data/Record.h"
#include "web/ExperienceLoading.h"
#include "web/records/PlatformRecords.h"

namespace brindlow {

// Saves the open layout or design review: collects it from the registry, then writes and uploads it on a worker.
// Saves run one after another. A plain one overwrites LayoutState::LastLayoutSaveInfo.
class SaveExperienceManager : public engine::Component {
  RECORD(SaveExperienceManager);
  static inline engine::Ref<SaveExperienceManager> Instance;

  // After a failed save the response has no files, and an error text if the cause is known. With `newerCopy` set the
  // user must be asked: somebody has saved since the layout was opened.
  using SaveCompleteHandler = std::function<void(const SaveExperienceResponse&)>;

  // Only layouts, factory layouts and design reviews can be saved.
  void SetLoadedExperienceProperties(ExperienceType experienceType);
  ExperienceType CurrentExperienceType() const { return currentExperienceType_; }

  // Both return at once. `saveCompleteHandler` receives the result. `onComplete`, which may be empty, runs afterwards,
  // whether the save succeeded or not.
  void SaveCurrentExperience(std::function<void()> onComplete, SaveCompleteHandler saveCompleteHandler, bool showUI);
  void SaveAsNewExperience(std::function<void()> onComplete, std::string saveNameOverride,
                           SaveCompleteHandler saveCompleteHandler, bool showUI);
  bool IsSaving() const { return runningSaves_ > 0; }

 protected:
  void OnWake() override { Instance = this; }

 private:
  struct Order {
    std::optional<std::string> newName;  // none: a plain save
    bool showUI;
    SaveCompleteHandler saveCompleteHandler;
    std::function<void()> onComplete;
  };
  bool CanSave() const;
  std::string ProgressText(const Order& order) const;
  engine::Routine MonitorBackgroundSaveAsync(Order order);
  engine::Task<SaveExperienceResponse> LayoutBackgroundSaveAsync(std::optional<std::string> newName);

  ExperienceType currentExperienceType_ = ExperienceType::None;
  engine::Semaphore turn_{1};
  int runningSaves_ = 0;
};

}  // namespace brindlow
