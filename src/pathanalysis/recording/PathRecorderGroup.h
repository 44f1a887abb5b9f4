#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "layoutmodel/paths/PathAnalysisDefinition.h"
#include "shell/Property.h"

namespace brindlow {

class PathRecorder;

// One recording: recorders that share a start time. Made with std::make_shared.
class PathRecorderGroup : public std::enable_shared_from_this<PathRecorderGroup> {
 public:
  using Paths = std::vector<std::shared_ptr<Path>>;

  explicit PathRecorderGroup(std::string name);
  ~PathRecorderGroup();

  bool AddRecorderToGroup(std::shared_ptr<PathRecorder> recorder);  // true in the frame in which the group was made
  bool Contains(const PathRecorder& recorder) const;
  bool HasRecordersInProgress() const;
  void StopGroup(bool isCancellation);  // and notifies the recording manager
  void StopAllRecorders();
  bool IsStopping() const { return isStopping_; }

  double RealTimeSinceGroupStart() const;
  // The same, but always greater than the previous stamp. So paths can be merged even if a component is released and
  // grabbed again in one frame.
  double NextTimeStamp();
  double GetLatestElapsedTime() const;

  Paths RecordersAsPaths() const;
  // Joins the paths of each object that was moved several times. One that can't be joined stays a path of its own.
  void PerformPostprocessing();
  Paths GetPaths(bool usePostProcessing);
  std::shared_ptr<PathAnalysisDefinition> GetDefinition(bool performPostProcessing);

  PROPERTY(std::string, Name)

  // No caller yet.
  double GroupStartTime() const { return groupRecordingStartTime_; }  // on engine::Clock::RealNow

 private:
  double groupRecordingStartTime_ = 0;
  double lastTimeStamp_ = 0;
  uint64_t startFrameNumber_;
  std::optional<Paths> postProcessedPaths_;
  std::vector<std::shared_ptr<PathRecorder>> managedRecorders_;
  bool isStopping_ = false;
};

// Releases the paths. Paths without other owners are freed on a worker, because a long recording would take several
// frames.
void ReleasePaths(PathRecorderGroup::Paths paths);

}  // namespace brindlow
