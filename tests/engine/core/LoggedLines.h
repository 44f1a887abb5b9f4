#pragma once

#include <string>
#include <vector>

#include "engine/core/Log.h"

// Collects the lines that are logged during its lifetime, and keeps them from the console.
class LoggedLines {
 public:
  LoggedLines() {
    engine::Log::SetConsole(false);
    listener_ = engine::Log::AddListener([this](engine::LogLevel, std::string_view text) { lines.emplace_back(text); });
  }
  ~LoggedLines() {
    engine::Log::RemoveListener(listener_);
    engine::Log::SetConsole(true);
  }
  std::vector<std::string> lines;

 private:
  uint64_t listener_;
};
