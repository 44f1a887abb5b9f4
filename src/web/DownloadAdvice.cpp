/*
 * Keeps one text about the last download's failure under a mutex, so that any thread can set or
 * read it.
 */
#include "web/DownloadAdvice.h"

#include <mutex>

#include <fmt/format.h>

namespace brindlow::DownloadAdvice {

namespace {
std::mutex mutex;
std::string failure;
}  // namespace

std::string Text() {
  std::lock_guard lock(mutex);
  return failure.empty() ? "Please try again later." : failure;
}

void SetFailure(std::string text) {
  std::lock_guard lock(mutex);
  failure = std::move(text);
}

void SetStorageError(std::error_code error) {
  // A used-up quota counts as a full disk; std::errc has no name for it, hence the raw number.
  const bool isFull = error == std::errc::no_space_on_device || error.value() == EDQUOT;
  SetFailure(isFull ? "There is not enough free space on this computer."
                    : fmt::format("Files can't be stored on this computer: {}.", error.message()));
}

}  // namespace brindlow::DownloadAdvice
