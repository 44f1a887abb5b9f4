/*
 * Passes relayed visibility edits to the hide and show handler, and replays the state as a list of
 * requests. Live edits go through Pass and may wait for the replay; requests from the state use
 * Call, because Pass would put them behind newer edits. StateLoaded then has the manager process
 * its requests.
 */
#include "collaboration/channels/NetworkedHideShowBehaviour.h"

#include "engine/data/Text.h"
#include "inspection/hiding/HideShowManager.h"
#include "protocol/ActionIds.h"
#include "protocol/records/NetworkedHideShowRequest.h"

namespace brindlow {

using Handler = IHideShowActionHandler;

void NetworkedHideShowBehaviour::OnWake() {
  Channel::OnWake();
  ApplicationManager::Instance().SetHideShowActionListener(this);
}

void NetworkedHideShowBehaviour::SetInstanceVisibility(int instanceId, bool visibility,
                                                       const std::string& instanceName) {
  Send(&Relay::BoolStringActionServerRpc, 0, instanceId, visibility, instanceName);
}

void NetworkedHideShowBehaviour::ShowAllInstances() {
  Send(&Relay::BoolStringActionServerRpc, 0, HideShowAction::ShowAllInstances, true, std::string());
}

// Receiving -------------------------------------------------------------------------------------------

void NetworkedHideShowBehaviour::PerformBoolStringAction(int, int actionId, bool isShown, const std::string& path) {
  const HideShowAction action{actionId};
  // Action ids other than these two are ignored. The handler is given 0 as instance, so the path
  // alone tells which part is meant.
  if (action == HideShowAction::SetInstanceVisibility) Pass(&Handler::SetInstanceVisibility, 0, isShown, path);
  if (action == HideShowAction::ShowAllInstances) Pass(&Handler::ShowAllInstances);
}

engine::Task<> NetworkedHideShowBehaviour::LoadState(StateReader& reader) {
  std::string requests;
  while (!reader.IsAtEnd()) {
    // All pieces are joined before splitting, so that a request cut in two by a piece's end is
    // still read whole.
    requests += reader.ReadText();
    co_await engine::NextFrame();
  }
  engine::TimeSlice slice(kSliceMilliseconds);
  for (const std::string_view text : engine::Split(requests, NetworkedHideShowRequest::kSeparator)) {
    // Text that doesn't parse as a request is skipped without ending the replay.
    if (const auto request = NetworkedHideShowRequest::GetRequestFromNetworkString(text))
      Call(&Handler::SetInstanceVisibility, 0, request->Show, request->PartName);
    co_await slice;
  }
}

void NetworkedHideShowBehaviour::StateLoaded() {
  // Comes after the held edits, so these are covered too. The manager may not exist at this point.
  if (HideShowManager::Instance) HideShowManager::Instance->ProcessRequests();
}

}  // namespace brindlow
