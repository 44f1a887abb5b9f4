#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Component.h"

namespace brindlow {

// A capture that takes time: a video or an audio clip.
class ContinuousMediaCaptureManagerBase : public engine::Component {
 public:
  struct State {
    double progress = 0;       // the part of the maximum time that has passed, 0 to 1
    bool isRecording = false;  // until the result or the error has been reported
    std::string errorMessage;  // for the user; empty without an error
  };

  double Progress() const { return state_->progress; }
  bool IsRecording() const { return state_->isRecording; }
  bool RecordingError() const { return !state_->errorMessage.empty(); }
  const std::string& RecordingErrorMessage() const { return state_->errorMessage; }
  // The same values, kept up to date and still readable after the manager has been destroyed.
  std::shared_ptr<const State> SharedState() const { return state_; }

 protected:
  // Raises the progress with game time until it is 1, or until the recorder stops by itself.
  engine::Task<> TrackProgress(double maximumTime, std::function<bool()> isRecording);

  const std::shared_ptr<State> state_ = std::make_shared<State>();
};

}  // namespace brindlow
