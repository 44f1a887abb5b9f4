#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "layoutmodel/ILayoutContent.h"
#include "layoutmodel/package/LayoutPackage.h"
#include "layoutmodel/paths/PathAnalysisDefinition.h"
#include "pathanalysis/PathAnalysisVideos.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "web/PlainFiles.h"

namespace brindlow {

class ComponentManipulationAnalysisManager;
class OrthogonalAnimationManager;
class PathAnalysisControllerTransformTracker;
class PathAnalysisPanel;
class PathAnalysisTransformTracker;
class PathDisplayManager;
class PathRecorderGroup;
class PathRecordingManager;
enum class CMAState;

// The hub of path analysis in a layout: it starts and stops recordings and their videos, and keeps the layout's
// recordings until the layout is saved. "Host" is the presenter of a session, or any user outside one.
class PathAnalysisManager : public engine::Component, public ILayoutContent {
  RECORD(PathAnalysisManager);

 public:
  using Requires = engine::Companions<PathAnalysisVideos>;
  static inline engine::Ref<PathAnalysisManager> Instance;
  using Definition = std::shared_ptr<PathAnalysisDefinition>;
  using Group = std::shared_ptr<PathRecorderGroup>;
  using PathVideoType = brindlow::PathVideoType;
  enum class ManipulationSelectionMode { LaserGrab, ProximityGrab, ManipulationBox };

  static constexpr std::string_view XML_FILENAME = LayoutPackage::XML_FILENAME_PATH_ANALYSIS;
  static constexpr const char* PREF_KEY_RECORDER_POLL_RATE = "PathAnalysisRecorderPollRate";
  static constexpr const char* PATH_VIDEO_FILE_SUFFIX = kPathVideoSuffix;
  static constexpr const char* DEFAULT_PATH_ANALYSIS_NAME = "Path";
  static constexpr const char* DEFAULT_PATH_VIDEO_HEAD_VIEW_NAME = "Head View";
  static constexpr const char* DEFAULT_PATH_VIDEO_EXTERNAL_VIEW_NAME = "External View";
  static constexpr engine::Color DEFAULT_PATH_COLOR{0.38f, 0.843f, 1, 1};
  static constexpr int MAXIMUM_PATH_VIDEO_RECORDING_TIME = 150;  // seconds, as the next two
  static constexpr int PATH_VIDEO_RECORDING_TIMEOUT_TIME = 30;
  static constexpr float PATH_RECORDING_VIDEO_DELAY = 0.175f;

  engine::Event<bool> HostStatusChanged;
  engine::Event<> LayoutSaveCompleted;

  void EnsureInstance() { Instance = this; }
  void Initialise();  // once; at its start, or earlier by whoever needs the panel
  void Deactivate();
  PathAnalysisPanel* Panel() const { return pathPanel_; }
  void DisplayPathAnalysisDefinitionOverview(Definition definition, bool postRecordingVideo);
  void DisplayMultiplePathAnalysisDefinitionsOverview(PathAnalysisDefinitionList definitions);

  bool IsHost() const { return isHost_; }
  void OnPresenterStateChanged(bool isHost);  // losing the role discards running and unsaved recordings

  // Recording -------------------------------------------------------------------------------------------
  static float RecorderPollRate();  // seconds between samples
  static void SetRecorderPollRate(float seconds);

  void StartNewUserTransformRecording();
  // `onTick` receives the remaining seconds in each frame. `onComplete` doesn't run after a cancel.
  void StartNewRecordingAfterDelay(float delay, std::function<void(float)> onTick, std::function<void()> onComplete);
  void StartNewRecordingAfterComponentManipulation();
  void CancelRecordAfterDelayCountdown();
  void CancelWaitForManipulation();
  void StopRecorderGroup(bool isCancellation);
  bool HasStartRecordingAfterDelayCountdown() const { return isCountingDown_; }
  bool IsWaitingForManipulationBeforeRecordingStart() const;
  bool IsRecordingInProgress() const;

  PathAnalysisTransformTracker* EnsureUserHeadTransformTracker();
  std::array<PathAnalysisControllerTransformTracker*, 2> EnsureUserControllerTransformTrackers();  // right, left
  void SetRecordingIsMonitoring(bool isMonitoring);  // blocks teleporting, undo and the table top
  bool RecordingIsMonitoring() const { return isMonitoring_; }
  static void SetUndoManagerAvailable(bool isAvailable);

  // The layout's recordings (PathAnalysisManagerDefinitions.cpp) --------------------------------------------
  void SetInitialPathAnalysisDefinitions(PathAnalysisDefinitionList definitions);
  // Keeps it for the next layout save, with the captured video if there is one.
  void SavePathAnalysisDefinitionToLayout(Definition definition, const std::function<void()>& onComplete = nullptr);
  void DeletePathAnalysisDefinition(Definition definition);
  PathAnalysisDefinitionList GetDefinitionsToSaveToLayout() const;
  PathAnalysisDefinitionList GetInstanceDefinitionsToList() const { return GetDefinitionsToSaveToLayout(); }
  void NotifyLayoutSaveCompleted();  // changes made while the save ran stay unsaved
  bool CheckDefinitionIsSavedToLayout(const Definition& definition) const;
  bool CheckNewInstanceNameIsUnique(const std::string& name) const;
  void ClearUnsavedRecordings();
  int UnsavedPathRecordingsCount() const { return static_cast<int>(newPathAnalysisDefsToSave_.size()); }
  int UnsavedDeletionsCount() const { return static_cast<int>(layoutInitialPathAnalysisGuidsToDelete_.size()); }
  bool HasUnsavedChanges() const { return UnsavedPathRecordingsCount() + UnsavedDeletionsCount() > 0; }
  std::string GetUnsavedContentString() const;  // also of a recording that runs or is being reviewed

  std::string_view PackageEntry() const override { return XML_FILENAME; }
  void ReadFrom(const LayoutPackage& stored) override;
  engine::Task<> PrepareSave() override;  // fetches the recordings that others have saved, and waits for uploads
  void WriteTo(LayoutPackage& package) override;
  void KeepUnfinishedWork() override;

  // Motion analysis and animations (PathAnalysisManagerModes.cpp) -------------------------------------------
  void SetLinkedCMAManager(ComponentManipulationAnalysisManager* manager);
  void SetLinkedOrthogonalAnimationManager(OrthogonalAnimationManager* manager);
  bool CMAModeActive() const;
  bool IsCMAManipulationComplete() const;
  bool CurrentlyManagingCMARecording() const { return currentlyManagingCMARecording_; }
  void RequestCMAPathAnalysis();
  void BackFromCMAStartRecordingRequested();
  void BackFromCompletedCMARecording();
  void StartAnimations();  // of the linked manager, if any

  PathAnalysisVideos& Videos() const { return *videos_; }

  // No caller yet.
  void SetManagingCMARecordingState(bool isManaging) { currentlyManagingCMARecording_ = isManaging; }

 protected:
  void OnWake() override { EnsureInstance(); }
  void OnStart() override { Initialise(); }
  void OnDestroy() override { Deactivate(); }

 private:
  struct WrittenDefinitions {  // by the current layout save
    PathAnalysisDefinitionList all, added;
  };

  void OnMenuModeChanged(InteractionMenuMode mode);
  void OnRecorderGroupStarted(Group) { SetRecordingIsMonitoring(true); }
  void OnRecorderGroupStopped(Group, bool isCancelled);
  engine::Routine CountDown(float delay, std::function<void(float)> onTick, std::function<void()> onComplete);
  void RegisterUnsavedWork();
  void ForgetFinishedRecording();
  void AbandonRecording();

  bool HasAnotherUserSaved() const;
  static engine::Task<> FetchOthersRecordings(engine::Ref<PathAnalysisManager> manager);

  void OnCMAModeStatusChanged(bool isInMode);
  void OnCurrentCMAStateChanged(CMAState state);
  void OnOrthogonalAnimationModeStatusChanged(bool isInMode);
  void BeginCMAManipulation();  // when the recording is the analysis's, as the next two
  void CancelCMAManipulation();
  void EndCMARecording();
  void LeaveModes();
  void AllAnimationsToStart();
  void PutComponentsInPlaces();  // for a layout save; running animations go on

  // Set in the scene.
  engine::Ref<PathAnalysisPanel> pathPanel_;
  engine::Ref<PathRecordingManager> recordingManager_;
  engine::Ref<PathDisplayManager> displayManager_;
  std::shared_ptr<engine::Template> controllerTransformTrackerTemplate_;

  engine::Ref<ComponentManipulationAnalysisManager> cmaManager_;
  engine::Ref<OrthogonalAnimationManager> orthogAnimManager_;
  engine::Ref<PathAnalysisControllerTransformTracker> rightHandControllerTransformTracker_,
      leftHandControllerTransformTracker_;
  engine::RoutineHandle startRecordingAfterDelayRoutine_;
  bool isCountingDown_ = false;
  bool isMonitoring_ = false;
  bool isHost_ = true;
  bool currentlyManagingCMARecording_ = false;
  bool hasInitialised_ = false;

  PathAnalysisDefinitionList layoutInitialPathAnalysisDefs_, newPathAnalysisDefsToSave_;
  std::vector<engine::Guid> layoutInitialPathAnalysisGuidsToDelete_;
  std::optional<WrittenDefinitions> written_;
  engine::DateTime knownSaveTime_;  // the time of the session's save that these recordings come from
  bool hasFetchingFailed_ = false;

  engine::Ref<PathAnalysisVideos> videos_;
};

}  // namespace brindlow
