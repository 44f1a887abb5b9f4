/*
 * Sends each line to the console, to the file if one is open, and then to the listeners, all on
 * the calling thread. The sinks are made at first use and shared by all threads. The console sink
 * and the event lock for themselves, while the mutex covers the file pointer, which OpenFile may
 * replace while others write.
 */
#include "engine/core/Log.h"

#include <spdlog/pattern_formatter.h>
#include <spdlog/sinks/basic_file_sink.h>
#include <spdlog/sinks/stdout_color_sinks.h>

#include "engine/core/Event.h"

namespace engine {
namespace {

constexpr auto kPattern = "%Y-%m-%d %H:%M:%S.%e %L %v";

spdlog::level::level_enum ToSpdlog(LogLevel level) {
  switch (level) {
    case LogLevel::Information:
      return spdlog::level::info;
    case LogLevel::Warning:
      return spdlog::level::warn;
    case LogLevel::Error:
      return spdlog::level::err;
  }
  return spdlog::level::info;
}

struct Sinks {
  // Members are built before this body runs, so `console` exists although it is declared below.
  Sinks() { console->set_pattern(kPattern); }

  std::shared_ptr<spdlog::sinks::sink> console = std::make_shared<spdlog::sinks::stderr_color_sink_mt>();
  std::mutex mutex;  // of `file`
  std::shared_ptr<spdlog::sinks::sink> file;
  SharedEvent<LogLevel, std::string_view> written;
};

// Never destroyed: the last lines are written while the program ends.
Sinks& TheSinks() {
  static auto& sinks = *new Sinks;
  return sinks;
}

// A full disk costs the line, not the program.
void WriteTo(spdlog::sinks::sink& sink, const spdlog::details::log_msg& line) {
  try {
    if (!sink.should_log(line.level)) return;
    sink.log(line);
    // Without this a crash could lose lines that are still buffered.
    sink.flush();
  } catch (const spdlog::spdlog_ex&) {
  }
}

}  // namespace

void Log::Write(LogLevel level, std::string_view text) {
  Sinks& sinks = TheSinks();
  const spdlog::details::log_msg line(spdlog::string_view_t(), ToSpdlog(level),
                                      spdlog::string_view_t(text.data(), text.size()));
  WriteTo(*sinks.console, line);
  {
    std::lock_guard lock(sinks.mutex);
    if (sinks.file) WriteTo(*sinks.file, line);
  }
  // Lines that a listener writes reach the sinks alone.
  static thread_local bool isInListener = false;
  // The flag is per thread, so lines that other threads write meanwhile still reach the listeners.
  if (isInListener) return;
  isInListener = true;
  // A listener that throws is logged by the event, which leads back into Write; without the flag
  // this could go on without end. As the event catches what listeners throw, the flag is also
  // reset afterwards.
  sinks.written(level, text);
  isInListener = false;
}

void Log::Failure(std::string_view what) {
  try {
    // Throws the current exception again to learn its type. Outside a catch block this ends the
    // program.
    throw;
  } catch (const std::exception& error) {
    Error("{} failed: {}", what, error.what());
  } catch (...) {
    Error("{} failed", what);
  }
}

bool Log::OpenFile(const std::filesystem::path& file) {
  std::shared_ptr<spdlog::sinks::sink> sink;
  try {
    // `true` empties a file that exists. If opening fails, the earlier file stays in use.
    sink = std::make_shared<spdlog::sinks::basic_file_sink_mt>(file.string(), true);
  } catch (const spdlog::spdlog_ex&) {
    return false;
  }
  sink->set_pattern(kPattern);
  Sinks& sinks = TheSinks();
  std::lock_guard lock(sinks.mutex);
  sinks.file = std::move(sink);
  return true;
}

void Log::SetConsole(bool on) {
  // Affects the console alone; the file and the listeners still get each line.
  TheSinks().console->set_level(on ? spdlog::level::trace : spdlog::level::off);
}

uint64_t Log::AddListener(Listener listener) {
  return TheSinks().written.Add(std::move(listener));
}

void Log::RemoveListener(uint64_t listener) {
  TheSinks().written.Remove(listener);
}

}  // namespace engine
