/*
 * Registers a listener that appends each log message to a file, with a stack trace behind errors.
 * The component keeps only the listener's number, by which it unregisters at its end; the file's
 * writer belongs to the listener.
 */
#include "shell/MessageLogDuplicator.h"

#include <execinfo.h>

#include <cstdlib>
#include <fstream>
#include <memory>
#include <mutex>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "shell/DataFolders.h"

namespace brindlow {

COMPONENT(MessageLogDuplicator)

namespace {

// One call a line, innermost first, in the form that addr2line reads.
std::string StackTrace() {
  void* calls[48];
  const int count = backtrace(calls, std::size(calls));
  // The names come as one allocated block, so a single free releases them all. It is null when
  // memory runs out, and the trace is then empty.
  const std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(calls, count), &std::free);
  std::string text;
  for (int i = 0; names && i < count; ++i) text.append(names.get()[i]) += '\n';
  return text;
}

class EventLog {
 public:
  explicit EventLog(std::filesystem::path file) : file_(std::move(file)) {}
  void Write(engine::LogLevel level, std::string_view message) {
    // Taken on the thread that logs, before the lock, so that others don't wait for it.
    const std::string calls = level == engine::LogLevel::Error ? StackTrace() + "\n" : "";
    std::lock_guard lock(mutex_);
    // The temporary stream opens, appends and closes within this statement, still under the lock,
    // so entries of several threads don't mix.
    std::ofstream(file_, std::ios::app) << message << "\n\n" << calls;
  }

 private:
  std::mutex mutex_;
  const std::filesystem::path file_;
};

}  // namespace

void MessageLogDuplicator::OnWake() {
  const std::filesystem::path file = PersistentDataFolder().parent_path() / "VantorEventLog.txt";
  std::error_code ignored;
  std::filesystem::create_directories(file.parent_path(), ignored);
  // The listener's own: workers may be logging a line while the component ends.
  const auto log = std::make_shared<EventLog>(file);
  log->Write(engine::LogLevel::Information, "Logging started");
  listener_ =
      engine::Log::AddListener([log](engine::LogLevel level, std::string_view text) { log->Write(level, text); });
}

void MessageLogDuplicator::OnDestroy() {
  engine::Log::RemoveListener(listener_);
}

}  // namespace brindlow
