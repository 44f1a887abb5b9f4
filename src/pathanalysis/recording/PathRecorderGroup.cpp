/*
 * Holds the recorders of one recording on a common clock, stops them together and hands out their
 * paths. The paths are shared with the recorders, not copied, so joining the pieces of an object
 * changes what later calls return, with or without post-processing. Joining is done once and its
 * list is kept, so it belongs after the last recorder has joined.
 */
#include "pathanalysis/recording/PathRecorderGroup.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "input/player/DeviceManager.h"
#include "pathanalysis/recording/PathRecorder.h"
#include "pathanalysis/recording/PathRecordingManager.h"

namespace brindlow {

using engine::Clock;
using engine::Log;

PathRecorderGroup::PathRecorderGroup(std::string name) : startFrameNumber_(Clock::Frame()) {
  SetName(std::move(name));
}

PathRecorderGroup::~PathRecorderGroup() {
  Paths paths = RecordersAsPaths();
  // The recorders and the joined list go before the release, because ReleasePaths hands the worker
  // only paths that have no other owner.
  managedRecorders_.clear();
  postProcessedPaths_.reset();
  ReleasePaths(std::move(paths));
}

bool PathRecorderGroup::AddRecorderToGroup(std::shared_ptr<PathRecorder> recorder) {
  if (managedRecorders_.empty()) groupRecordingStartTime_ = Clock::RealNow();
  managedRecorders_.push_back(std::move(recorder));
  return Clock::Frame() == startFrameNumber_;
}

bool PathRecorderGroup::Contains(const PathRecorder& recorder) const {
  return recorder.Group() == this;
}

bool PathRecorderGroup::HasRecordersInProgress() const {
  return std::ranges::any_of(managedRecorders_, &PathRecorder::RecordingInProgress);
}

void PathRecorderGroup::StopGroup(bool isCancellation) {
  if (!HasRecordersInProgress()) return Log::Warning("Stop Group requested when no recorders in progress, returning");
  // A cancellation makes the manager drop its reference to the group during the notification
  // below.
  const auto self = shared_from_this();
  StopAllRecorders();
  PathRecordingManager::Instance->NotifyRecorderGroupStopped(self, isCancellation);
}

void PathRecorderGroup::StopAllRecorders() {
  // While this is set, the manager does not report the group as stopped when the last recorder
  // ends. StopGroup reports it afterwards with its own cancellation flag, and
  // ClearCurrentRecorderGroup reports nothing.
  isStopping_ = true;
  for (const auto recorders = managedRecorders_; const auto& recorder : recorders) recorder->StopRecording();
  isStopping_ = false;
}

double PathRecorderGroup::RealTimeSinceGroupStart() const {
  return Clock::RealNow() - groupRecordingStartTime_;
}

double PathRecorderGroup::NextTimeStamp() {
  constexpr double kLeastStep = 1e-9;
  // Two samples at 2.5 s get 2.5 and 2.500000001. The last stamp is shared by the group's
  // recorders, so samples of different objects are spaced in the same way.
  return lastTimeStamp_ = std::max(RealTimeSinceGroupStart(), lastTimeStamp_ + kLeastStep);
}

double PathRecorderGroup::GetLatestElapsedTime() const {
  double latest = 0;
  for (const auto& recorder : managedRecorders_) latest = std::max(latest, recorder->ElapsedTimeForThisRecorder());
  return latest;
}

PathRecorderGroup::Paths PathRecorderGroup::RecordersAsPaths() const {
  Paths paths;
  for (const auto& recorder : managedRecorders_)
    if (!recorder->Path()->Nodes.empty()) paths.push_back(recorder->Path());
  return paths;
}

void PathRecorderGroup::PerformPostprocessing() {
  if (postProcessedPaths_) return;
  Paths joined;
  std::map<std::string, Path*> firstOfObject;
  for (const std::shared_ptr<Path>& path : RecordersAsPaths()) {
    // For paths named 12, 7 and 12, the third is joined to the first and the list holds two. After
    // a failed merge, a later 12 is still tried against the first.
    const auto [first, isFirst] = firstOfObject.try_emplace(path->ObjectName, path.get());
    if (!isFirst && first->second->AttemptMergePath(*path)) {
      *path = Path();  // its nodes are the first path's now
      continue;
    }
    if (!isFirst) Log::Error("Failed merge, keeping the paths of {} apart", path->ObjectName);
    joined.push_back(path);
  }
  postProcessedPaths_ = std::move(joined);
}

PathRecorderGroup::Paths PathRecorderGroup::GetPaths(bool usePostProcessing) {
  if (!usePostProcessing) return RecordersAsPaths();
  PerformPostprocessing();
  return *postProcessedPaths_;
}

std::shared_ptr<PathAnalysisDefinition> PathRecorderGroup::GetDefinition(bool performPostProcessing) {
  auto definition = std::make_shared<PathAnalysisDefinition>();
  definition->Name = Name();
  definition->LastModifiedTimeUTC = engine::DateTime::UtcNow();
  // Each call makes a new definition with its own GUID, but the paths in it are the group's own
  // objects.
  definition->SetGUID(engine::Guid::New());
  if (DeviceManager::Instance) definition->RecordingPlatform = DeviceManager::Instance->CurrentDevicePlatform();
  definition->Paths = GetPaths(performPostProcessing);
  return definition;
}

void ReleasePaths(PathRecorderGroup::Paths paths) {
  // Skip paths whose nodes are shared with a running layout save: linked nodes must not be freed on two threads.
  std::erase_if(paths, [](const std::shared_ptr<Path>& path) {
    // The size test also keeps back() from being called on an empty list. A path dropped here
    // loses this owner on the calling thread.
    return path.use_count() > 1 || path->Nodes.size() < 2 || path->Nodes.back().use_count() > 1;
  });
  // The job's body is empty: the paths are freed when its capture is destroyed. If jobs are
  // ending, they are freed on the calling thread instead.
  if (!paths.empty() && !engine::AreJobsEnding()) engine::StartJob([paths = std::move(paths)] {});
}

}  // namespace brindlow
