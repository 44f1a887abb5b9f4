#pragma once

#include "OrderedRecords.h"
#include "protocol/ActionIds.h"
#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/records/NetworkedHideShowRequest.h"

namespace brindlow::server {

// The last request for each part since all were shown. Those to show stay too: they may be about a piece of a hidden
// assembly, or about the assembly around a hidden piece.
class HideShowKeeper : public BaseNetworkedBehaviour {
 public:
  void ClearState() override { requests_.Clear(); }
  std::optional<engine::Bytes> GetState() override {
    std::string text;
    for (const auto& request : requests_.InOrder()) text += request.ToString() + NetworkedHideShowRequest::kSeparator;
    StateWriter writer;
    if (!text.empty()) writer.WriteText(text);
    return writer.Take();
  }

  void PerformBoolStringAction(int, int actionId, bool isShown, const std::string& path) override {
    const HideShowAction action{actionId};
    if (action == HideShowAction::ShowAllInstances) requests_.Clear();
    // A name with the separator in it would be read as a request about another part.
    if (action == HideShowAction::SetInstanceVisibility && path.find(NetworkedHideShowRequest::kSeparator) == path.npos)
      requests_.Put(path, {isShown, path});
  }

 private:
  OrderedRecords<std::string, NetworkedHideShowRequest> requests_;
};

}  // namespace brindlow::server
