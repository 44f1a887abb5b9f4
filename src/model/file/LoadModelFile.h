#pragma once

#include <functional>
#include <memory>
#include <stop_token>
#include <string>

#include "engine/core/Routine.h"
#include "model/file/AssemblyDefinition.h"
#include "model/file/ObjectDetails.h"

namespace brindlow {

// All that a model file holds. Shared by every placement of the model.
class LoadModelFileResult {
 public:
  LoadModelFileResult() = default;
  LoadModelFileResult(std::shared_ptr<IObjectDetailManager> details,
                      std::shared_ptr<IAssemblyDefinitionInternal> assembly)
      : details_(std::move(details)), assembly_(std::move(assembly)) {}

  const std::shared_ptr<IObjectDetailManager>& Details() const { return details_; }
  const std::shared_ptr<IAssemblyDefinitionInternal>& Assembly() const { return assembly_; }
  void Clear();

 private:
  std::shared_ptr<IObjectDetailManager> details_;
  std::shared_ptr<IAssemblyDefinitionInternal> assembly_;
};

// Reads one model file once.
class LoadModelFile {
 public:
  enum class EProcessingState { Initialised, Processing, Cancelling, Cancelled, Failed, Completed };
  using ProgressHandler = std::function<void(int percent)>;

  // Throws std::invalid_argument when there is no such file.
  explicit LoadModelFile(std::string fileName);

  // Main thread; this object must outlive the task. Reads on a worker and reports progress on the main thread. Throws
  // what is wrong with the file, or "Cancelled". Stops reading when the routine is stopped.
  engine::Task<LoadModelFileResult> LoadModelAsync(bool isDoubleSided, std::stop_token cancel,
                                                   ProgressHandler progress);

  // Reads on the calling thread with the help of the workers. The progress rises from 0 to 100 and is reported on any
  // of these threads, one at a time. Never throws: the state tells how it ended.
  void Load(bool isDoubleSided, std::stop_token cancel, const ProgressHandler& progress);

  EProcessingState State() const { return outcome_.state; }
  const std::string& Error() const { return outcome_.error; }  // for the user; empty unless the state is Failed
  const LoadModelFileResult& Result() const { return outcome_.result; }  // empty unless it is Completed

 private:
  struct Outcome {
    EProcessingState state = EProcessingState::Initialised;
    std::string error;
    LoadModelFileResult result;
  };
  static Outcome Read(const std::string& fileName, bool isDoubleSided, const std::stop_token& cancel,
                      const ProgressHandler& progress);
  static Outcome ReadOrThrow(const std::string& fileName, bool isDoubleSided, const std::stop_token& cancel,
                             const ProgressHandler& progress);
  static Outcome Failure(std::string error) { return {EProcessingState::Failed, std::move(error), {}}; }

  std::string fileName_;
  Outcome outcome_;
};

}  // namespace brindlow
