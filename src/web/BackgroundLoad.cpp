/*
 * Runs a derived class's Load on a worker and turns what it throws into an error text that callers
 * can poll for.
 */
#include "web/BackgroundLoad.h"

#include "engine/core/Tasks.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

void BackgroundLoad::LoadInBackground() {
  // The job holds its own shared pointer, so the object outlives an owner that lets go early.
  engine::StartJob([self = shared_from_this()] {
    try {
      self->Load();
    } catch (const std::exception& error) {
      self->Fail(self->FailurePrefix() + error.what());
    }
    self->isComplete_ = true;
    self->Finished();
  });
}

void BackgroundLoad::CancelLoad() {
  wasCancelled_ = true;
  isComplete_ = true;
}

void BackgroundLoad::Fail(std::string error) {
  if (isError_) return;
  error_ = std::move(error);
  isError_ = true;
}

float BackgroundLoad::Progress() {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  return cache ? cache->Progress() : 0;
}

}  // namespace brindlow
