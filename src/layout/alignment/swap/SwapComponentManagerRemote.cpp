// Swaps in a session. The presenter's requests wait, in order, until the layout is open and nothing is loading.
#include "engine/core/Log.h"
#include "layout/alignment/swap/panels/SwapComponentPanel.h"
#include "layout/alignment/swap/SwapComponentConfigurationManager.h"
#include "layout/alignment/swap/SwapComponentManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "web/ModelRecords.h"

namespace brindlow {

namespace {

// The pause between two looks at whether the layout is ready. A request can therefore wait up to
// this much longer than needed.
constexpr double kRetrySeconds = 0.5;
// How long queued requests may be worked on before the routine gives way, so that a long queue
// doesn't hold up a frame.
constexpr double kSliceMilliseconds = 2;
// TakeInstanceId subtracts one from a received id, which would overflow at the lowest int. With
// this bound about a billion ids remain below any that is accepted.
constexpr int kLowestInstanceId = std::numeric_limits<int>::min() / 2;  // leaves room for new ids

// While the layout itself is being replayed, components that a request names may still be missing,
// so that counts as busy too.
bool IsLayoutIdle() {
  const LayoutState& layout = LayoutState::Instance();
  return layout.IsLoaded() && !layout.IsLoading() &&
         !SessionState::Instance().IsReplaying(SessionState::Replay::Layout);
}

}  // namespace

void SwapComponentManager::SetActiveState(bool isActive) {
  // A repeated role is ignored, but the first call always passes: an empty isHost_ equals neither
  // true nor false. That matters for a follower, who could move components until then.
  if (std::exchange(isHost_, isActive) == isActive) return;
  if (!actionListener_) actionListener_ = ApplicationManager::Instance().SwapComponentActionListener();
  UpdateReplayState();
  if (!swapComponentPanel_) return;  // the scene is being closed
  if (!isActive) ClearCurrentSelection();
  swapComponentPanel_->SetPanelHostDisplayState(isActive);
  // Alternatives are told at loading whether this user moves components, so those already there
  // must hear of a change of role.
  for (const auto& [id, swaps] : originalComponents_)
    if (swaps.original) swaps.original->ChangeActiveParentConstraint(isActive);
}

// Sending ---------------------------------------------------------------------------------------------

ISwapComponentActionListener* SwapComponentManager::Listener() const {
  // The condition covers both parts of the "or". An empty isHost_ is not equal to true, so outside
  // a session only sharing gives a listener.
  return isHost_ == true || SessionState::Instance().IsSharing() ? actionListener_.Get() : nullptr;
}

void SwapComponentManager::PublishChoice(int componentId, const Swaps& swaps) const {
  ISwapComponentActionListener* listener = Listener();
  if (!listener) return;
  // The id goes along so that others load the model under the same one. The lookup throws for a
  // model without an entry, so a choice needs its entry in alternatives before it is published.
  if (swaps.chosen)
    listener->LoadAlternativeModel(componentId, swaps.alternatives.at(*swaps.chosen).instanceId,
                                   swaps.chosen->ToText());
  else
    listener->ResetToOriginal(componentId);
}

void SwapComponentManager::NetworkSwapComponentConfigurationSave(const std::string& configurationText) {
  ISwapComponentActionListener* listener = Listener();
  if (!listener) return;
  const std::vector<std::string> segments = ConfigurationSegments::Split(configurationText);
  const auto count = static_cast<int>(segments.size());
  // Each segment carries the total and its own index, counted from 0, so the receiver can place
  // it.
  for (int i = 0; i < count; ++i) listener->SetConfigurationXMLString(count, i, segments[i]);
}

// Receiving -------------------------------------------------------------------------------------------

void SwapComponentManager::LoadAlternativeModel(int instanceID, int alternativeIndex, engine::Guid alternativeGUID,
                                                bool alternativeModelActive) {
  // Alternatives have negative ids. A zero must not get through, because Apply would take it for a
  // reset.
  if (alternativeIndex >= 0 || alternativeIndex < kLowestInstanceId) return;
  // Reserved on arrival and not when the request is applied, so a swap made here while it waits
  // can't take the same id.
  TakeInstanceId(alternativeIndex);
  Receive({instanceID, alternativeIndex, alternativeGUID, alternativeModelActive});
}

void SwapComponentManager::ResetToOriginal(int instanceID) {
  // The alternative id keeps its default of 0, which marks the request as a reset.
  Receive({.instanceId = instanceID});
}

void SwapComponentManager::Receive(RemoteRequest request) {
  if (request.instanceId < 0) return;  // an alternative has no alternatives
  delayedSwapCommands_.push_back(request);
  // One routine works off the queue. Requests that arrive while it runs are just appended, which
  // keeps their order.
  if (!processing_) processing_ = StartRoutine(ProcessRequests());
  UpdateReplayState();
}

engine::Routine SwapComponentManager::ProcessRequests() {
  while (!IsLayoutIdle()) co_await engine::Seconds(kRetrySeconds);
  for (engine::TimeSlice slice(kSliceMilliseconds); !delayedSwapCommands_.empty(); co_await slice) {
    // The request stays at the front until it has been applied, since an empty queue counts as a
    // finished replay. The wait below ends when the component appears or the layout is idle, so a
    // request for a component that doesn't exist can't hold up the rest.
    const RemoteRequest request = delayedSwapCommands_.front();
    // A component may have been added since this pass began.
    while (!FindComponent(request.instanceId) && !IsLayoutIdle()) co_await engine::Seconds(kRetrySeconds);
    co_await Apply(request);
    delayedSwapCommands_.pop_front();
  }
  UpdateReplayState();
}

// A request whose component or model can't be found is dropped.
engine::Task<> SwapComponentManager::Apply(RemoteRequest request) {
  if (request.alternativeId == 0) {
    if (ComponentInstance* component = FindComponent(request.instanceId)) ResetComponent(*component);
    co_return;
  }
  std::shared_ptr<CADFile> model = LibraryManager::Instance->GetCADFileFromGUID(request.model);
  if (!model) {
    // The library is asked first, because this fetch suspends the routine.
    const AcquireCADFileResult fetched = co_await ModelRecords::Instance().Acquire(request.model, false, false);
    model = fetched.CADFile;
  }
  // Looked up after the fetch, during which the component may have been removed. The call only
  // starts the load, so the next request may be applied before it ends; the recorded choice
  // decides which model is shown.
  if (ComponentInstance* component = FindComponent(request.instanceId); component && model)
    SwapComponentForAlternative(*component, model,
                                {.isHost = false, .instanceId = request.alternativeId, .isVisible = request.isVisible});
}

void SwapComponentManager::ReceiveConfigurationXMLStringSegment(int totalSegments, int segmentIndex,
                                                                const std::string& configurationSegment) {
  const auto text = configurationSegments_.Receive(totalSegments, segmentIndex, configurationSegment);
  if (!text) return;
  // No value means there is nothing to process yet, whereas an empty text is a result, and it ends
  // here.
  if (text->empty()) return engine::Log::Info("No Configuration XML string received");
  configurationManager_->ProcessNetworkedConfigurationXML(*text);
}

// Late joining ----------------------------------------------------------------------------------------

void SwapComponentManager::ProcessedLateJoinState() {
  lateJoinStateProcessed_ = true;
  // The replay goes on if requests are still queued. ProcessRequests then ends it after the last
  // one.
  UpdateReplayState();
}

bool SwapComponentManager::NetworkedLateJoinProcessed() const {
  // With swapping switched off there is nothing to wait for. Otherwise a request that arrives
  // after the late join makes this false again until it has been applied.
  return !swapComponentEnabled_ || (lateJoinStateProcessed_ && delayedSwapCommands_.empty());
}

// Paint, outlines and the manipulation box wait for the swaps, since they may name an alternative.
void SwapComponentManager::UpdateReplayState() const {
  // Applies to followers only. The state is computed from the role, the late-join flag and the
  // queue, so whoever changes one of them has to call this afterwards.
  SessionState::Instance().SetReplaying(SessionState::Replay::SwapComponent,
                                        !MovesComponents() && !NetworkedLateJoinProcessed());
}

}  // namespace brindlow
