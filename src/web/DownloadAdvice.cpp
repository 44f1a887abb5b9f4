#include "web/DownloadAdvice.h"

#include <mutex>

#include <fmt/format.h>

namespace brindlow::DownloadAdvice {

namespace {
std::mutex mutex;
std::error_code storageError;
}  // namespace

std::string Text() {
  std::lock_guard lock(mutex);
  if (!storageError) return "Please try again later.";
  if (storageError == std::errc::no_space_on_device || storageError.value() == EDQUOT)
    return "There is not enough free space on this computer.";
  return fmt::format("Files can't be stored on this computer: {}.", storageError.message());
}

void SetStorageError(std::error_code error) {
  std::lock_guard lock(mutex);
  storageError = error;
}

}  // namespace brindlow::DownloadAdvice
