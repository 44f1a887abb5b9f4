/*
 * Names video files after the running process and a fresh id, and later deletes them. The process
 * id in the name lets several running programs share one folder: cleaning up spares files whose
 * process still exists.
 */
#include "media/capture/TemporaryVideos.h"

#include <signal.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "engine/data/Guid.h"
#include "shell/ApplicationManager.h"

using namespace engine;
namespace fs = std::filesystem;

namespace brindlow {
namespace {

// Names begin with the id of the process that records them.
bool IsOfRunningProgram(const fs::path& file) {
  pid_t process = 0;
  // Signal 0 delivers nothing and only tests whether the process exists. From "Video-4211-….mp4"
  // it reads 4211; nine digits at most keep the number within an int.
  return std::sscanf(file.filename().c_str(), "Video-%9d-", &process) == 1 && process > 0 && kill(process, 0) == 0;
}

}  // namespace

fs::path TemporaryVideos::Folder() {
  return ApplicationManager::CommonXRFolderPath() / "Temporary";
}

fs::path TemporaryVideos::NewFile() {
  return files_.emplace_back(Folder() / fmt::format("Video-{}-{}.mp4", getpid(), Guid::New().ToText()));
}

void TemporaryVideos::DeleteAll() {
  // This object's own files come from its list, because the scan below skips them as belonging to
  // a running process.
  std::vector<fs::path> files = std::exchange(files_, {});
  std::error_code error;
  for (fs::directory_iterator entry(Folder(), error); !error && entry != fs::directory_iterator();
       entry.increment(error))
    if (entry->is_regular_file(error) && !IsOfRunningProgram(entry->path())) files.push_back(entry->path());
  for (const fs::path& file : files)
    if (!fs::remove(file, error) && error) Log::Error("Exception deleting temporary video file: {}", error.message());
}

}  // namespace brindlow
