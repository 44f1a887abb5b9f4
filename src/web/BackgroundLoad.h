#pragma once

#include <atomic>
#include <memory>
#include <string>

namespace brindlow {

// A piece of background work for one use: construct, start once, look at it every frame. Once
// IsComplete, the error and the result can be read.
class BackgroundLoad : public std::enable_shared_from_this<BackgroundLoad> {
 public:
  virtual ~BackgroundLoad() = default;

  void LoadInBackground();
  void CancelLoad();  // the work goes on to its end, but its outcome is to be ignored

  bool IsComplete() const { return isComplete_; }
  bool WasCancelled() const { return wasCancelled_; }
  bool IsProcessing() const { return isProcessing_; }  // the download is over, the content is being read
  bool IsError() const { return isError_; }
  std::string Error() const { return isError_ ? error_ : std::string(); }  // the first one; also after CancelLoad
  static float Progress();                                                 // of what the file cache reads just now

 protected:
  // On a worker. What it throws becomes the error, behind the text of FailurePrefix.
  virtual void Load() = 0;
  virtual std::string FailurePrefix() const = 0;
  virtual void Finished() {}  // still on the worker, after IsComplete
  void SetProcessing() { isProcessing_ = true; }
  void Fail(std::string error);

 private:
  std::atomic<bool> isComplete_ = false, wasCancelled_ = false, isProcessing_ = false;
  std::atomic<bool> isError_ = false;
  std::string error_;  // written once, before isError_ is set
};

}  // namespace brindlow
