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

  // Main thread: reads on a worker, with the progress told on the main thread. Throws what is wrong
  // with the file, or "Cancelled".
  engine::Task<LoadModelFileResult> LoadModelAsync(bool isDoubleSided, std::stop_token cancel,
                                                   ProgressHandler progress);

  // Reads on the calling thread, with the help of the workers, and tells the progress on it, rising
  // from 0 to 100. Never throws: the state tells how it ended.
  void Load(bool isDoubleSided, std::stop_token cancel, const ProgressHandler& progress);

  EProcessingState State() const { return processingState_; }
  const std::string& Error() const { return processingError_; }  // for people; empty unless the state is Failed
  LoadModelFileResult Result() const { return {objectDetailManager_, assemblyDefinition_}; }  // once Completed

 private:
  std::string fileName_;
  EProcessingState processingState_ = EProcessingState::Initialised;
  std::string processingError_;
  std::shared_ptr<AssemblyDefinition> assemblyDefinition_;
  std::shared_ptr<ObjectDetailManager> objectDetailManager_;
};

}  // namespace brindlow
