// The layout channel's receiving side: live edits, and the replay of the state.
#include "collaboration/channels/NetworkedLayoutBehaviour.h"
#include "collaboration/channels/NetworkedUndoBehaviour.h"
#include "engine/data/DataError.h"
#include "input/locomotion/NavigationManager.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/ILayoutEdits.h"
#include "protocol/records/Overloaded.h"
#include "review/checklists/ChecklistsManager.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::Clock;
using engine::Log;
using Handler = ILayoutActionHandler;
namespace record = layout_record;

namespace {

constexpr double kSecondsToSettle = 2;  // how long a replay waits after an added component or an ungroup

bool IsRegistered(int instance) {
  return BaseComponentManager::Instance && BaseComponentManager::Instance->HasInstance(instance);
}

bool IsLoading() {
  return ProductionLayoutManager::Instance && ProductionLayoutManager::Instance->IsLoading();
}

bool IsUngrouping() {
  return UngroupManager::Instance && UngroupManager::Instance->IsProcessing();
}

// Makes the registry skip the id, even if its component is still loading or was removed before this user joined. Else
// an ungroup's detail could get it or, should this user become the presenter, a new component.
void KeepIdTaken(int instance) {
  BaseComponentManager* registry = BaseComponentManager::Instance;
  while (registry && registry->CurrentInstanceId() <= std::min<int>(instance, INT16_MAX)) registry->ReserveInstanceId();
}

template <class Method, class... Arguments>
void CallChecklists(Method method, const Arguments&... arguments) {
  if (ChecklistsManager* manager = ChecklistsManager::Instance) (manager->*method)(arguments...);
}

void StoreSaveInfo(const record::SaveInfo& info) {
  if (!ProductionLayoutManager::Instance)
    return Log::Warning(
        "Attempting to Save Layout Info to ProductionLayoutManager when it is not available, should be resolved by "
        "late join logic");
  std::string time = info.time;
  std::ranges::replace(time, ' ', 'T');
  if (const std::optional<engine::Guid> id = engine::Guid::Parse(info.id))
    ProductionLayoutManager::Instance->StoreLayoutSavedInfo(
        info.name, *id, engine::DateTime::Parse(time).value_or(engine::DateTime()), info.hasBeenSaved, false);
}

// The instance that the record names, if it is of one of these kinds.
template <class... Kinds>
std::optional<int> InstanceOf(const LayoutRecord& edit) {
  std::optional<int> instance;
  ((std::holds_alternative<Kinds>(edit) && (instance = std::get<Kinds>(edit).instance)), ...);
  return instance;
}

std::optional<int> AddedId(const LayoutRecord& edit) {
  return InstanceOf<record::AddComponent, record::AddFigure, record::AddPointCloud, record::AddSlice>(edit);
}

// The id that an edit gives out, or shows to be spent. A detail's id is sent only with its removal.
std::optional<int> AnnouncedId(const LayoutRecord& edit) {
  if (const std::optional<int> added = AddedId(edit)) return added;
  return InstanceOf<record::SceneryPart, record::ComponentPart, record::Remove>(edit);
}

std::vector<LayoutRecord> RecordsOf(StateReader rest) {
  std::vector<LayoutRecord> records;
  try {
    while (!rest.IsAtEnd())
      if (auto next = rest.ReadTyped<LayoutRecord>()) records.push_back(std::move(*next));
  } catch (const engine::DataError&) {  // the replay reports it when it gets there
  }
  return records;
}

// A layout that was saved during the session already has the components that were added before the save.
bool AddsWhatIsThere(const LayoutRecord& edit) {
  const std::optional<int> added = AddedId(edit);
  return added && IsRegistered(*added);
}

}  // namespace

void NetworkedLayoutBehaviour::OnDestroy() {
  SessionState::Instance().SetReplaying(SessionState::Replay::Layout, false);
}

void NetworkedLayoutBehaviour::PhaseChanged() {
  SessionState::Instance().SetReplaying(SessionState::Replay::Layout, ProcessingState());
}

void NetworkedLayoutBehaviour::ClearState() {
  StopAllRoutines();
  waitingEdits_.clear();
  outstandingComponentAdds_.clear();
  pendingMissingComponentBoundsRequests_.clear();
  Channel::ClearState();
}

// Live edits ------------------------------------------------------------------------------------------

void NetworkedLayoutBehaviour::Receive(const LayoutEdit& edit) {
  // A state can't tell that lines of the stored layout were erased.
  const bool erases =
      std::holds_alternative<record::EraseLine>(edit) || std::holds_alternative<record::EraseLines>(edit);
  Deliver([this, edit] { ApplyInTurn(edit); }, erases ? InState::No : InState::Yes);
}

// An ungroup waits for its scenery and the scenery's package. Every user gives the detail the next free id, so later
// edits must not overtake it.
void NetworkedLayoutBehaviour::ApplyInTurn(const LayoutEdit& edit) {
  if (waitingEdits_.empty() && !MustWait(edit)) return Apply(edit);
  waitingEdits_.push_back(edit);
  if (waitingEdits_.size() == 1) StartRoutine(ApplyWaitingEdits());
}

engine::Routine NetworkedLayoutBehaviour::ApplyWaitingEdits() {
  for (engine::TimeSlice slice(kSliceMilliseconds); !waitingEdits_.empty(); waitingEdits_.pop_front()) {
    co_await slice;
    while (MustWait(waitingEdits_.front())) {
      co_await engine::Until([this] { return !MustWait(waitingEdits_.front()); });
      co_await engine::NextFrame();  // lets SplitOffWhenLoaded, which also waits for the load, register the scenery
    }
    try {
      Apply(waitingEdits_.front());
    } catch (...) {
      Log::Failure("An edit of the layout");
    }
  }
}

bool NetworkedLayoutBehaviour::MustWait(const LayoutEdit& edit) const {
  const auto* ungroup = std::get_if<record::Ungroup>(std::get_if<LayoutRecord>(&edit));
  if (!ungroup || ungroup->nodeNames.empty()) return false;
  const ILayoutEdits* edits = ILayoutEdits::Instance;
  return edits && edits->IsUngroupNodeLoading(ungroup->instance, ungroup->nodeNames.front());
}

void NetworkedLayoutBehaviour::Apply(const LayoutEdit& edit) {
  const Overloaded apply{
      [this](const LayoutRecord& r) { ApplyRecord(r); },
      [this](const record::AutoDimension& r) {
        Call(&Handler::AutoDimension, r.instance, r.properties, r.pointA, r.pointB);
      },
      [this](const record::UndoUngroup& r) { Call(&Handler::UngroupComponentUndo, r.instance, r.nodeName); },
      [this](const record::EraseLines& r) { Call(&Handler::EraseSealerLines, r.unused); },
      [this](const record::EraseLine& r) { Call(&Handler::EraseSealerLine, r.line); },
      [this](const record::RemovePointCloud& r) { Call(&Handler::PointCloudRemove, r.instance); }};
  std::visit(apply, edit);
}

void NetworkedLayoutBehaviour::ApplyRecord(const LayoutRecord& edit) {
  if (const std::optional<int> id = AnnouncedId(edit)) KeepIdTaken(*id);
  const Overloaded apply{
      [this](const record::TableView& r) { Call(&Handler::HandleActionTableMode, r.isOn); },
      [this](const record::AddComponent& r) { StartRoutine(AddComponent(r)); },
      [this](const record::AddFigure& r) { Call(&Handler::PoseableComponentAdd, r.instance, r.modelName); },
      [this](const record::AddPointCloud& r) { Call(&Handler::PointCloudAdd, r.instance, r.cloud, r.readOneInEvery); },
      [this](const record::AddSlice& r) {
        if (actionHandler_)
          StartRoutine(actionHandler_->SliceComponentAdd(r.instance, r.output, r.baseModel, r.isComponent));
      },
      [this](const record::Remove& r) { Call(&Handler::ComponentRemove, r.instance, r.isComponent); },
      [this](const record::SceneryPart& r) { Call(&Handler::SceneryComponentAdd, r.root, r.instance, r.path); },
      [this](const record::ComponentPart& r) { Call(&Handler::SubComponentAdd, r.root, r.instance, r.path); },
      [this](const record::Transform& r) {
        Call(&Handler::ComponentTransform, r.instance, r.position, r.rotation, true);
      },
      [](const record::ContainerTransform&) {},
      [this](const record::Lock& r) { Call(&Handler::ComponentLock, r.instance); },
      [this](const record::Unlock& r) { Call(&Handler::ComponentUnlock, r.instance); },
      [this](const record::Bounds& r) { SetBounds(r); },
      [this](const record::Ungroup& r) { Call(&Handler::UngroupComponent, r.instance, r.nodeNames.at(0)); },
      [this](const record::FigurePose& r) { Call(&Handler::PoseablePoseChange, r.instance, r.pose); },
      [this](const record::Grouping& r) { Call(&Handler::GroupingComponent, r.instance, r.group, r.colour); },
      [this](const record::LineSegment& r) { Call(&Handler::SealerGunLine, r.line, r.vectors); },
      [](const record::ChecklistLoad& r) {
        CallChecklists(&ChecklistsManager::NetworkReceiveChecklistLoad, r.isInstanceLoad, r.checklistId);
      },
      [](const record::ChecklistStep& r) {
        CallChecklists(&ChecklistsManager::NetworkReceiveChecklistStepChange, r.step);
      },
      [](const record::ChecklistModification& r) {
        CallChecklists(&ChecklistsManager::NetworkReceiveChecklistStepModify, r.step, r.type, r.content);
      },
      [](const record::SaveInfo& r) { StoreSaveInfo(r); },
      [this](const record::ScanProject& r) { Call(&Handler::SetCintooProject, r.projectId); }};
  std::visit(apply, edit);
}

engine::Routine NetworkedLayoutBehaviour::AddComponent(record::AddComponent add) {
  if (!actionHandler_) co_return;
  const bool isFirst = outstandingComponentAdds_.insert(add.instance).second;
  co_await actionHandler_->ComponentAdd(add.instance, add.model, add.isComponent, add.additiveExperiences);
  if (!isFirst) co_return;
  outstandingComponentAdds_.erase(add.instance);
  if (const auto bounds = pendingMissingComponentBoundsRequests_.extract(add.instance))
    Call(&Handler::MissingComponentBounds, add.instance, bounds.mapped());
}

// They are for a placeholder. Whether the component is one is known only when its model has been looked up.
void NetworkedLayoutBehaviour::SetBounds(const record::Bounds& bounds) {
  if (outstandingComponentAdds_.contains(bounds.instance))
    pendingMissingComponentBoundsRequests_.emplace(bounds.instance, bounds.extents);
  else
    Call(&Handler::MissingComponentBounds, bounds.instance, bounds.extents);
}

// The state -------------------------------------------------------------------------------------------

bool NetworkedLayoutBehaviour::IsReadyForReplay() const {
  return !ProductionLayoutManager::Instance || ProductionLayoutManager::Instance->HasLayoutLoaded();
}

engine::Task<> NetworkedLayoutBehaviour::LoadState(StateReader& reader) {
  ungroupRequests_.clear();
  splitOffInstances_.clear();
  announcedIds_.clear();
  bool hasPlan = false;
  for (engine::TimeSlice slice(kSliceMilliseconds); !reader.IsAtEnd(); co_await slice) {
    const StateReader rest = reader;
    const std::optional<LayoutRecord> next = reader.ReadTyped<LayoutRecord>();
    if (next && std::holds_alternative<record::Ungroup>(*next)) {
      if (!std::exchange(hasPlan, true)) co_await PlanUngroups(RecordsOf(rest));
    } else if (next && !AddsWhatIsThere(*next)) {
      co_await ReplayRecord(*next);
    }
  }
}

// The state lists the ungroups by scenery, but the details got their ids in the order of the ungroups. That is the
// order of the undo records.
engine::Task<> NetworkedLayoutBehaviour::PlanUngroups(std::vector<LayoutRecord> rest) {
  std::map<int, std::vector<std::string>> nodeNames;
  std::map<int, size_t> places;  // of the scenery's last request
  for (const LayoutRecord& any : rest) {
    if (const std::optional<int> id = AnnouncedId(any)) announcedIds_.insert(*id);
    if (const auto* ungroup = std::get_if<record::Ungroup>(&any))
      std::ranges::copy(ungroup->nodeNames, std::back_inserter(nodeNames[ungroup->instance]));
    if (const auto* part = std::get_if<record::SceneryPart>(&any))
      for (std::string& name : std::exchange(nodeNames[part->instance], {}))
        ungroupRequests_.push_back({part->instance, std::move(name), places[part->instance]});
  }
  const engine::Ref undo(Owner().Get<NetworkedUndoBehaviour>());
  if (places.size() < 2 || !undo) co_return;

  co_await engine::Until([undo] { return !undo || undo->HasAnswer(); });
  if (!undo) co_return;
  const auto ungrouped = undo->UngroupedNodes();
  for (UngroupRequest& request : ungroupRequests_) {
    const auto found = std::ranges::find(ungrouped, std::pair(request.instance, request.nodeName));
    size_t& place = places[request.instance];
    if (found != ungrouped.end()) place = std::max(place, static_cast<size_t>(found - ungrouped.begin()));
    request.place = place;
  }
  std::ranges::stable_sort(ungroupRequests_, {}, &UngroupRequest::place);
}

// Most records are applied like live edits.
engine::Task<> NetworkedLayoutBehaviour::ReplayRecord(LayoutRecord next) {
  if (const auto* add = std::get_if<record::AddComponent>(&next)) {
    co_await ReplayAdd(*add);
  } else if (const auto* part = std::get_if<record::SceneryPart>(&next)) {
    co_await engine::Until([] { return !IsLoading(); });  // its scenery may be a slice, whose add is not waited for
    ApplyRecord(next);
    splitOffInstances_.insert(part->instance);
    co_await ReplayUngroups();
  } else if (auto* cloud = std::get_if<record::AddPointCloud>(&next)) {
    cloud->readOneInEvery = static_cast<uint16_t>(cloud->readOneInEvery);
    ApplyRecord(next);
  } else if (const auto* segment = std::get_if<record::LineSegment>(&next)) {
    if (segment->HasPoints()) ApplyRecord(next);
  } else if (const auto* info = std::get_if<record::SaveInfo>(&next)) {
    if (!info->name.empty() && !SessionState::Instance().IsPresenter()) ApplyRecord(next);
  } else {
    ApplyRecord(next);
  }
}

// Later records may name the component's parts, so it must be there first.
engine::Task<> NetworkedLayoutBehaviour::ReplayAdd(record::AddComponent add) {
  if (!actionHandler_) co_return;
  const bool isFound =
      co_await actionHandler_->ComponentAdd(add.instance, add.model, add.isComponent, add.additiveExperiences);
  if (!isFound) co_return;
  const double deadline = Clock::Now() + kSecondsToSettle;
  do {
    co_await engine::NextFrame();
    if (IsUngrouping()) Log::Warning("Halting LoadState loop to wait for Ungroup Processing");
  } while (IsUngrouping() || (!IsRegistered(add.instance) && (Clock::Now() < deadline || IsLoading())));
  if (!IsRegistered(add.instance)) Log::Warning("Failed to load component: id={}", add.instance);
}

// In the order of the requests, as far as their components have been split off.
engine::Task<> NetworkedLayoutBehaviour::ReplayUngroups() {
  while (!ungroupRequests_.empty() && splitOffInstances_.contains(ungroupRequests_.front().instance)) {
    co_await engine::Until([] { return !IsUngrouping(); });  // the scenery's package
    const UngroupRequest request = std::move(ungroupRequests_.front());
    ungroupRequests_.pop_front();
    // Skips the ids of components that were added between the ungroups.
    BaseComponentManager* registry = BaseComponentManager::Instance;
    while (registry && announcedIds_.contains(registry->CurrentInstanceId())) registry->ReserveInstanceId();
    Call(&Handler::UngroupComponent, request.instance, request.nodeName);
    for (const double deadline = Clock::Now() + kSecondsToSettle; Clock::Now() < deadline || IsUngrouping();) {
      if (IsUngrouping()) Log::Warning("Halting LoadState loop to wait for Ungroup Actions to be completed");
      co_await engine::NextFrame();
    }
  }
}

void NetworkedLayoutBehaviour::StateLoaded() {
  if (NavigationManager::Instance) NavigationManager::Instance->RefreshMeshes();
  CallChecklists(&ChecklistsManager::NotifyLateUserJoinComplete);
}

}  // namespace brindlow
