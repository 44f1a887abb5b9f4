#include "shell/MessageLogDuplicator.h"

#include <fstream>

#include "engine/data/Fields.h"
#include "shell/DataFolders.h"

namespace brindlow {

COMPONENT(MessageLogDuplicator)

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

void MessageLogDuplicator::Log(engine::LogLevel, std::string_view message) {
  std::lock_guard lock(mutex_);
  std::ofstream(file_, std::ios::app) << message << "\n\n";
}

}  // namespace brindlow
