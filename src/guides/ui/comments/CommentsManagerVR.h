#pragma once

#include "guides/ui/comments/GuidesCommentsManager.h"
#include "ui/ToolScope.h"

namespace brindlow {

// Takes a comment's picture on the right trigger, which does nothing else meanwhile.
class CommentsManagerVR : public GuidesCommentsManager {
  RECORD(CommentsManagerVR);

 public:
  void DiscardComment() override;

 protected:
  engine::Routine WaitForMouse() override;
  void OnDisable() override { trigger_.End(); }

 private:
  void TriggerHandler();

  ToolScope trigger_;
};

}  // namespace brindlow
