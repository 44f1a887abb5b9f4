#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "review/comments/ICommentsSession.h"

namespace brindlow {

class NetworkClientMain;

// Connects the comments with the session: the user's rights, notices of changes, and the presenter's selection.
class CommentsSession : public engine::Component, public ICommentsSession {
  RECORD(CommentsSession);

 public:
  bool CanWriteComments() const override;
  bool CanEditComments() const override;
  bool IsLocalClient(engine::ClientId client) const override;
  void NotifyCommentsChanged(bool hasListingChanged) override;
  void SelectComponent(const std::string& instanceName) override;
  std::string SelectedComponent() const override;

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  void FollowSelection(const std::string& instanceName);

  engine::Ref<NetworkClientMain> client_;
};

}  // namespace brindlow
