#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Tasks.h"
#include "engine/data/Record.h"
#include "guides/model/DifficultyManager.h"
#include "guides/model/package/UploadGuide.h"

namespace brindlow {

class Guide;
class GuideDataManager;
class GuidesSettings;
class ProgressTracker;
class StepTracker;

// The session of one open guide: loads it, starts it, switches its mode, saves it and leaves it. It wakes before all
// else in the guide scene and makes the StepTracker, the DifficultyManager and the GuidesSettings.
class GuidesManager : public engine::Component {
  RECORD(GuidesManager);

 public:
  static constexpr int kOrder = -100;
  static inline engine::Ref<GuidesManager> Instance;

  enum class Mode {
    Operator,    // a trainee takes the guide and is graded
    Author,      // the guide is edited
    AuthorTest,  // the author tries it as a trainee would
  };

  GuidesManager();
  ~GuidesManager() override;

  engine::Event<> OnGuideReadSuccessful;  // its models and media are loaded too
  engine::Event<> OnModeChange;           // between unloading the step and loading it in the new mode
  engine::Event<> OnReturnToTitle;
  engine::Event<> OnGuideSaved;         // a save has ended, well or badly
  engine::Event<> OnDeniedPermissions;  // raising it leaves the guide
  engine::Event<> OnGuideStarted;       // the first step is loaded
  engine::Event<> OnExiting;            // first thing in ExitGuides: whoever holds an object lets go

  // Loading and leaving -------------------------------------------------------------------------------
  void LoadGuide(std::shared_ptr<Guide> guide);  // ends at the start panel
  void ReturnToTitle();                          // drops all that the guide has placed, and loads it again
  void ExitGuides();

  // These two throw until a guide has been read.
  GuideDataManager& DataManager() const;
  brindlow::ProgressTracker& ProgressTracker() const;
  bool HasGuideData() const { return progressTracker_ != nullptr; }
  bool IsGuideLoaded() const { return isGuideLoaded_; }  // with all its objects
  void SetDataManager(std::shared_ptr<GuideDataManager> dataManager);

  // Running -------------------------------------------------------------------------------------------
  void StartGuide(Mode selectedMode, GuideDifficulty selectedLevel);  // as soon as everything is loaded
  void SetGuideLayoutModels();                                        // locks the models of the layout below the guide

  Mode CurrentMode() const { return currentMode_; }
  void SetCurrentMode(Mode mode, bool fromGuideStart);
  bool IsOperatorMode() const { return currentMode_ == Mode::Operator; }
  bool IsAuthorMode() const { return currentMode_ == Mode::Author; }

  // Saving --------------------------------------------------------------------------------------------
  // Uploads the guide as it is now, in the background. Ignored while a save runs.
  void SaveGuide(bool saveAsNew);
  // Comments that are sent by themselves, into the guide as it then is on the platform: those of a trainee, whatever
  // becomes of an author's changes.
  void AddUnsavedComment(engine::Guid commentId) { unsavedComments_.push_back(commentId); }
  bool HasUnsavedComments() const { return !UnsavedComments().empty(); }
  void SaveComments();
  bool SaveInProgress() const { return saveInProgress_; }
  bool LastSaveSucceeded() const { return lastSaveSucceeded_; }
  bool LastSaveWasAsNew() const { return lastSaveWasAsNew_; }
  // The name that the guide was stored under, or a text that begins with "Error". Empty when the user chose to go back
  // rather than to overwrite somebody else's version.
  const std::string& LastSaveResult() const { return lastSaveResult_; }
  void PublishFlagToggled(bool publish) { publish_ = publish; }

  // No caller yet.
  void LoadOfflineGuide(const std::string&) {}
  const std::string& AppVersion() const { return appVersion_; }
  bool LayoutLoadComplete() const { return layoutLoadComplete_; }
  bool IsOperatorTestMode() const { return currentMode_ == Mode::AuthorTest; }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  engine::Routine LoadGuideManager(std::shared_ptr<Guide> guide);
  engine::Task<std::shared_ptr<GuideDataManager>> ReadGuide(std::shared_ptr<Guide> guide);
  engine::Routine SuccessfulGuideRead(std::shared_ptr<GuideDataManager> dataManager);
  engine::Routine ReloadGuide();
  engine::Routine StartWhenLoaded(Mode mode, GuideDifficulty level);
  engine::Routine MonitorBackgroundSave(bool saveAsNew);
  engine::Routine MonitorCommentSave();
  engine::Task<GuideSaveResult> SendUnsavedComments();
  engine::Task<GuideSaveResult> Upload(GuideSaveOrder order);
  void TakeOver(const GuideSaveResult& saved);
  std::vector<engine::Guid> UnsavedComments() const;
  void SaveCompleted(const GuideSaveResult& result);

  std::vector<engine::Ref<engine::SceneObject>> objectsToKeep_;  // outlive scene loads, until the guide is left

  std::unique_ptr<StepTracker> stepTracker_;
  std::unique_ptr<DifficultyManager> difficultyManager_;
  std::unique_ptr<GuidesSettings> settings_;
  std::unique_ptr<brindlow::ProgressTracker> progressTracker_;
  std::shared_ptr<GuideDataManager> dataManager_;
  StoredGuide stored_;                         // what is open
  std::vector<engine::Guid> unsavedComments_;  // an author may have deleted some
  engine::RoutineHandle loading_, starting_;
  std::string appVersion_, lastSaveResult_;
  Mode currentMode_ = Mode::Operator;
  bool isGuideLoaded_ = false;
  bool layoutLoadComplete_ = false;
  bool isLeaving_ = false;
  bool saveInProgress_ = false;
  bool lastSaveSucceeded_ = false;
  bool lastSaveWasAsNew_ = false;
  bool guideHasBeenSaved_ = false;
  bool publish_ = false;
  bool showHiddenObjectsRememberer_ = false;  // the author's setting, while they test the guide
};
ENUM_NAMES(GuidesManager::Mode, Operator, Author, AuthorTest)

using Mode = GuidesManager::Mode;

}  // namespace brindlow
