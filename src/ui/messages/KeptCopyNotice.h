#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/DateTime.h"
#include "engine/data/Record.h"
#include "shell/IVisitTool.h"

namespace brindlow {

class MessagePanelViewModel;

// Says which files and lists are shown as this computer has kept them, because they could not be fetched anew.
class KeptCopyNotice : public engine::Component, public IVisitTool {
  RECORD(KeptCopyNotice);

 public:
  void EndVisit() override;  // the start screen would be behind it

 protected:
  void OnWake() override;

 private:
  void Tell(std::string name, engine::DateTime date);

  engine::Ref<MessagePanelViewModel> panel_;
  std::vector<std::string> copies_;  // on show
};

}  // namespace brindlow
