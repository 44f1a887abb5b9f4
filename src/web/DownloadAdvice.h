// What to tell people whose download has brought nothing. Any thread.
#pragma once

#include <string>
#include <system_error>

namespace brindlow::DownloadAdvice {

// To try again later, unless this computer could not store the last download: then why.
std::string Text();

// Called after each download, with no error when its file could be written; and when the cache's folder can't be made.
void SetStorageError(std::error_code error);

}  // namespace brindlow::DownloadAdvice
