/*
 * Runs the request in a routine that shares ownership of the load, so the load survives the wait
 * even if its caller lets go of it.
 */
#include "inspection/metadata/LoadMetadata.h"

namespace brindlow {

void LoadMetadata::LoadInBackgroundAsync() {
  wasCancelled_ = false;
  engine::StartRoutine(GetDataAsync(shared_from_this()));
}

engine::Routine LoadMetadata::GetDataAsync(std::shared_ptr<LoadMetadata> load) {
  try {
    load->metadata_ = co_await load->requestData_();
    // An empty answer is an error, unless nobody wants it any more.
    if (!load->wasCancelled_ && !load->metadata_) load->error_ = "Failed to obtain data.";
  } catch (const std::exception& failure) {
    load->error_ = std::string("The metadata is not available at this time.\n") + failure.what();
  }
  load->isComplete_ = true;
}

}  // namespace brindlow
