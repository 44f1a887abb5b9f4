#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "shell/IVisitTool.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

class MessagePanelViewModel;

// Says which files and lists are shown as this computer has kept them, because they could not be fetched anew.
class KeptCopyNotice : public engine::Component, public IVisitTool {
  RECORD(KeptCopyNotice);

 public:
  void EndVisit() override;  // the start screen would be behind it

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  void Tell(StaleCopy copy);
  void Withdraw(std::string name);
  void Show();

  engine::Ref<MessagePanelViewModel> panel_;
  std::vector<StaleCopy> copies_;  // on show
};

}  // namespace brindlow
