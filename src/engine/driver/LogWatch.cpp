/*
 * Listens to the log and keeps two records under one mutex: the latest lines, for TakeLine, and
 * the errors that nobody announced. Note checks each error against the announcements as it
 * arrives, so an announcement must be made before its error.
 */
#include "engine/driver/LogWatch.h"

#include "engine/core/Log.h"
#include "engine/driver/Wildcards.h"

namespace engine {
namespace {

constexpr size_t kMostLines = 10'000;

bool Contains(std::string_view line, std::string_view part) {
  return MatchesWildcards(line, fmt::format("*{}*", part));
}

}  // namespace

LogWatch::LogWatch() {
  listener_ = Log::AddListener([this](LogLevel level, std::string_view line) { Note(line, level == LogLevel::Error); });
}

LogWatch::~LogWatch() {
  Log::RemoveListener(listener_);
}

void LogWatch::Note(std::string_view line, bool isError) {
  const std::lock_guard lock(mutex_);
  // The oldest line makes room here, while unannounced_ keeps its first errors and drops later
  // ones.
  if (lines_.size() == kMostLines) lines_.pop_front();
  lines_.emplace_back(line);
  if (!isError) return;
  bool isAnnounced = false;
  // One error can settle several announcements, so the search goes on after a match. They stay in
  // the list and excuse later errors too.
  for (Announcement& announcement : announcements_) {
    if (!Contains(line, announcement.part)) continue;
    isAnnounced = true;
    announcement.isDue = false;
  }
  if (!isAnnounced && unannounced_.size() < kMostLines) unannounced_.emplace_back(line);
}

void LogWatch::ExpectError(std::string part) {
  const std::lock_guard lock(mutex_);
  announcements_.push_back({std::move(part), true});
}

void LogWatch::AllowError(std::string part) {
  const std::lock_guard lock(mutex_);
  announcements_.push_back({std::move(part), false});
}

std::vector<std::string> LogWatch::TakeUnannounced() {
  const std::lock_guard lock(mutex_);
  return std::exchange(unannounced_, {});
}

std::vector<std::string> LogWatch::Missing() const {
  const std::lock_guard lock(mutex_);
  std::vector<std::string> missing;
  for (const Announcement& announcement : announcements_)
    if (announcement.isDue) missing.push_back(announcement.part);
  return missing;
}

bool LogWatch::TakeLine(std::string_view part) {
  const std::lock_guard lock(mutex_);
  const auto found = std::ranges::find_if(lines_, [&](const std::string& line) { return Contains(line, part); });
  if (found == lines_.end()) return false;
  // Erased, so asking again for the same part needs another such line.
  lines_.erase(found);
  return true;
}

}  // namespace engine
