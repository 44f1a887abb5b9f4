// The advice to users that follows a failed download. Any thread.
#pragma once

#include <string>
#include <system_error>

namespace brindlow::DownloadAdvice {

// To try again later; or, if this computer could not store the last download, the reason.
std::string Text();

// Called after each download, with no error when its file could be written; and when the cache's folder can't be made.
void SetStorageError(std::error_code error);

}  // namespace brindlow::DownloadAdvice
