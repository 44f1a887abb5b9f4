#include "shell/MessageLogDuplicator.h"

#include <execinfo.h>

#include <cstdlib>
#include <fstream>
#include <memory>

#include "engine/data/Fields.h"
#include "shell/DataFolders.h"

namespace brindlow {

COMPONENT(MessageLogDuplicator)

namespace {

// One call a line, innermost first, in the form that addr2line reads.
std::string StackTrace() {
  void* calls[48];
  const int count = backtrace(calls, std::size(calls));
  const std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(calls, count), &std::free);
  std::string text;
  for (int i = 0; names && i < count; ++i) text.append(names.get()[i]) += '\n';
  return text;
}

}  // namespace

void MessageLogDuplicator::OnWake() {
  file_ = PersistentDataFolder().parent_path() / "VantorEventLog.txt";
  std::error_code ignored;
  std::filesystem::create_directories(file_.parent_path(), ignored);
  listener_ = engine::Log::AddListener([this](engine::LogLevel level, std::string_view text) { Log(level, text); });
  Log(engine::LogLevel::Information, "Logging started");
}

void MessageLogDuplicator::OnDestroy() {
  engine::Log::RemoveListener(listener_);
}

void MessageLogDuplicator::Log(engine::LogLevel level, std::string_view message) {
  const std::string calls = level == engine::LogLevel::Error ? StackTrace() + "\n" : "";
  std::lock_guard lock(mutex_);
  std::ofstream(file_, std::ios::app) << message << "\n\n" << calls;
}

}  // namespace brindlow
