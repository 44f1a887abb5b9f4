// What to tell people whose download has brought nothing. Any thread.
#pragma once

#include <string>
#include <system_error>

namespace brindlow::DownloadAdvice {

// To try again later, unless this computer could not store the last download: then why.
std::string Text();

// After each download, or when there is no folder for any: no error when its file could be written.
void SetStorageError(std::error_code error);

}  // namespace brindlow::DownloadAdvice
