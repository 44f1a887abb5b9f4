// The presenter's box, as the other users see it. A request for a component that has not been placed yet waits.
#include <algorithm>

#include "engine/core/Log.h"
#include "engine/math/IsFinite.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "manipulation/box/ManipulationManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "shell/ExperienceState.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::Vec3;

namespace {

// Requests wait under string keys. This one lets plane moves and poses find out, through Contains,
// whether a box is still waiting.
constexpr const char* kBoxRequest = "box";
// Only failed tries made once the scene was ready count, and the direct try in
// NetworkedEncapsulateModels doesn't. The 121st failure returns true, which ends the request just
// as success does.
constexpr int kMostFailures = 121;  // about a minute
constexpr size_t kLongestPoseMessage = 5;

// Ready means that neither replay is running and that the material manager, if there is one, has
// processed its late join state. Without a manager there is nothing to wait for.
bool IsLateJoinStateApplied() {
  const SessionState& session = SessionState::Instance();
  const SwapMaterialManager* materials = SwapMaterialManager::Instance;
  return !session.IsReplaying(SessionState::Replay::Layout) &&
         !session.IsReplaying(SessionState::Replay::SwapComponent) &&
         (!materials || materials->NetworkedLateJoinProcessed());
}

// The index is that of a group if grouped is set, otherwise that of a single component. An empty
// result means "not found", which TryRemoteBox takes as a reason to try again.
std::vector<engine::Ref<ComponentInstance>> FindComponents(int index, bool grouped) {
  if (!grouped) {
    ComponentInstance* component = FindComponent(index);
    return component ? std::vector{engine::Ref(component)} : std::vector<engine::Ref<ComponentInstance>>();
  }
  if (!GroupingManager::Instance) return {};
  const std::vector<ComponentInstance*> members = GroupingManager::Instance->GetGroupedComponentCollection(index);
  return {members.begin(), members.end()};
}

}  // namespace

void ManipulationManager::SetActiveState(bool isActive) {
  isChannelActive_ = isActive;
  if (isActive) remoteRequests_.Clear();  // drop requests of the previous presenter
  ManipulationManagerReset();
}

void ManipulationManager::NetworkedClearManipulationBox() {
  ManipulationManagerReset();
  remoteRequests_.Clear();
  networkedManipulationBoxVectors_.clear();
}

// The newest request replaces whatever waits, plane moves included. The stored pose goes too, so
// one sent for an earlier box can't reach this one.
void ManipulationManager::NetworkedEncapsulateModels(int index, bool grouped) {
  remoteRequests_.Clear();
  networkedManipulationBoxVectors_.clear();
  if (IsLateJoinStateApplied() && TryRemoteBox(index, grouped)) return;
  engine::Log::Info("Late Manip Box Request - Stored");
  // Tries before the scene is ready don't count.
  const auto retry = [this, index, grouped, failures = 0]() mutable {
    // While the handler is still encapsulating, the request waits without using up a try.
    if (manipulationHandler_->ProcessingEncapsulate() || !IsLateJoinStateApplied()) return false;
    return TryRemoteBox(index, grouped) || ++failures == kMostFailures;
  };
  remoteRequests_.Add(retry, kBoxRequest);
}

bool ManipulationManager::TryRemoteBox(int index, bool grouped) {
  // This case needs no component, so it succeeds without a lookup. During loading it fails
  // instead, because the layout may still open.
  if (!grouped && (index < 0 || !ExperienceState::Instance().IsLayoutOpen())) {
    if (SessionState::Instance().IsLoading()) return false;
    ToggleManipulationVisibility(true, true);
    engine::Log::Info("Late Manip Box Request - Processed");
    return true;
  }
  BoxRequest request{.manipulatables = FindComponents(index, grouped), .clientRepresentation = true};
  // This must come before the pose is taken: a failed try leaves the stored vectors for the next
  // one.
  if (request.manipulatables.empty()) return false;
  request.transformData = std::exchange(networkedManipulationBoxVectors_, {});
  BeginEncapsulateModel(std::move(request));
  return true;
}

void ManipulationManager::NetworkedPositionSectioningPlane(int planeIndex, Vec3 position) {
  if (planeIndex >= ManipulationHandler::kSectionPlaneCount || !engine::IsFinite(position))
    return engine::Log::Warning("[Network] Section plane {} was sent with an unusable index or position", planeIndex);
  const auto move = [this, planeIndex, position] {
    // A plane can only move once the box is set up, so the move waits behind a pending box
    // request.
    if (remoteRequests_.Contains(kBoxRequest) || !manipulationHandler_->SetupComplete()) return false;
    manipulationHandler_->NetworkedSectioningPlaneMovement(planeIndex, position);
    return true;
  };
  // If anything waits, the move joins it instead of running now, so it can't overtake an earlier
  // one. Negative indexes pass the check above and share one key: -3 gives "plane -1".
  if (!remoteRequests_.IsEmpty() || !move())
    remoteRequests_.Add(move, fmt::format("plane {}", std::max(planeIndex, -1)));
}

// An open box moves with its component, so it doesn't use these messages.
void ManipulationManager::NetworkedManipulationBoxTransform(const std::vector<Vec3>& transformVectors) {
  if (transformVectors.size() > kLongestPoseMessage || !std::ranges::all_of(transformVectors, engine::IsFinite))
    return engine::Log::Warning("[Network] The manipulation box was sent with an unusable pose");
  if (!remoteRequests_.Contains(kBoxRequest)) return;
  std::vector<Vec3>& kept = networkedManipulationBoxVectors_;
  // Grows but never shrinks. With five vectors kept and three arriving, the first three are
  // replaced and the last two stay.
  kept.resize(std::max(kept.size(), transformVectors.size()));
  std::ranges::copy(transformVectors, kept.begin());  // a short message keeps the size from the last full one
}

}  // namespace brindlow
