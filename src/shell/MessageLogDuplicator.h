#pragma once

#include <cstdint>

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Copies every line of the log into "VantorEventLog.txt" beside the application's data folder, where it grows across
// runs; errors with the calls that led there. Each line is on the disk when the call that logs it returns.
class MessageLogDuplicator : public engine::Component {
  RECORD(MessageLogDuplicator);

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  uint64_t listener_ = 0;
};

}  // namespace brindlow
