// What went wrong with the last download, and what to do about it. Any thread.
#pragma once

#include <string>
#include <system_error>

namespace brindlow::DownloadAdvice {

std::string Text();  // for people; to try again later when nothing is known

// Called after each download; empty when it has arrived.
void SetFailure(std::string text);
// This computer could not store the file, or the cache's folder can't be made.
void SetStorageError(std::error_code error);

}  // namespace brindlow::DownloadAdvice
