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

// ReplayAdd stops earlier once the component is registered, whereas LoadDetails uses the full time
// after each ungroup.
constexpr double kSecondsToSettle = 2;  // how long a replay waits after an added component or an ungroup

// Without a registry nothing counts as registered, so AddsWhatIsThere lets the record through.
bool IsRegistered(int instance) {
  return BaseComponentManager::Instance && BaseComponentManager::Instance->HasInstance(instance);
}

// A missing manager counts as not loading, so that a wait on this ends instead of hanging.
bool IsLoading() {
  return ProductionLayoutManager::Instance && ProductionLayoutManager::Instance->IsLoading();
}

// As with IsLoading, a missing manager must not block the waits.
bool IsUngrouping() {
  return UngroupManager::Instance && UngroupManager::Instance->IsProcessing();
}

// Makes the registry skip the id, even if its component is still loading or was removed before this user joined. Else
// an ungroup's detail could get it or, should this user become the presenter, a new component. Nobody gives out so many
// ids unheard that a leap is more than a mistake.
void KeepIdTaken(int instance) {
  // With 50 as the next id, 50 to 1049 are accepted and move the counter to one past the id, so 60
  // makes it 61. An id of 49 changes nothing, as the counter must not go back, and 1050 is too far
  // ahead.
  constexpr int kLargestLeap = 1000;
  BaseComponentManager* registry = BaseComponentManager::Instance;
  const int next = registry ? registry->CurrentInstanceId() : 0;
  if (registry && instance >= next && instance < next + kLargestLeap) registry->SetCurrentInstanceId(instance + 1);
}

// Checklist messages are dropped without a word while there is no manager.
template <class Method, class... Arguments>
void CallChecklists(Method method, const Arguments&... arguments) {
  if (ChecklistsManager* manager = ChecklistsManager::Instance) (manager->*method)(arguments...);
}

// None if it names no layout.
std::optional<LayoutSaveInfo> Read(const record::SaveInfo& info) {
  const std::optional<engine::Guid> id = engine::Guid::Parse(info.id);
  if (!id || info.name.empty()) return std::nullopt;
  std::string time = info.time;
  // Turns a space between day and time into the ISO separator before parsing.
  std::ranges::replace(time, ' ', 'T');
  // A time that can't be parsed becomes the default DateTime and doesn't reject the record. Only
  // the ticks are taken over and labelled UTC, so no time zone shift takes place.
  const engine::DateTime utc(engine::DateTime::Parse(time).value_or(engine::DateTime()).Ticks(),
                             engine::DateTime::Zone::Utc);
  return LayoutSaveInfo{info.name, *id, utc, info.hasBeenSaved};
}

// A record that names no layout is skipped silently; only a missing manager is worth a warning.
void StoreSaveInfo(const record::SaveInfo& record) {
  if (!ProductionLayoutManager::Instance)
    return Log::Warning(
        "Attempting to Save Layout Info to ProductionLayoutManager when it is not available, should be resolved by "
        "late join logic");
  if (const auto info = Read(record))
    ProductionLayoutManager::Instance->StoreLayoutSavedInfo(info->ExperienceName, info->ExperienceID,
                                                            info->LastModificationTime, info->HasBeenSaved, false);
}

// Decodes the whole state ahead of the replay. Records of an unknown kind are left out, and if the
// data turns out damaged, those read before the fault are still returned.
std::vector<LayoutRecord> RecordsOf(const engine::Bytes& state) {
  std::vector<LayoutRecord> records;
  try {
    for (StateReader reader(state); !reader.IsAtEnd();)
      if (auto next = reader.ReadTyped<LayoutRecord>()) records.push_back(std::move(*next));
  } catch (const engine::DataError&) {  // the replay reports it when it gets there
  }
  return records;
}

// A layout that was saved during the session already has the components that were added before the save.
bool AddsWhatIsThere(const LayoutRecord& edit) {
  // False for records that add nothing, so that edits of an existing component are still applied.
  const std::optional<int> added = AddedId(edit);
  return added && IsRegistered(*added);
}

}  // namespace

// The flag lives in the session, beyond this object, so a replay cut short by destruction must not
// leave it set.
void NetworkedLayoutBehaviour::OnDestroy() {
  SessionState::Instance().SetReplaying(SessionState::Replay::Layout, false);
}

void NetworkedLayoutBehaviour::PhaseChanged() {
  SessionState::Instance().SetReplaying(SessionState::Replay::Layout, ProcessingState());
}

// The routines must stop before the containers are emptied: ApplyWaitingEdits uses the front of
// the queue when it resumes, and there would be none. An add stopped halfway no longer removes its
// id, so the outstanding ids have to be cleared by hand.
void NetworkedLayoutBehaviour::ClearState() {
  StopAllRoutines();
  waitingEdits_.clear();
  outstandingComponentAdds_.clear();
  pendingMissingComponentBoundsRequests_.clear();
  version_.reset();
  Channel::ClearState();
}

// Whoever is still loading must know the version before anything is replayed. One that has arrived by itself is at
// least as new as the state's.
void NetworkedLayoutBehaviour::SetState(const engine::Bytes& state) {
  // With a version already known, the loop gets an empty list and the state isn't decoded for it.
  // Otherwise the last save record wins, even if it names no layout and so leaves the version
  // empty.
  for (const LayoutRecord& next : version_ ? std::vector<LayoutRecord>() : RecordsOf(state))
    if (const auto* info = std::get_if<record::SaveInfo>(&next)) version_ = Read(*info);
  Channel::SetState(state);
}

// Live edits ------------------------------------------------------------------------------------------

void NetworkedLayoutBehaviour::Receive(const LayoutEdit& edit) {
  const auto* record = std::get_if<LayoutRecord>(&edit);
  const auto* info = record ? std::get_if<record::SaveInfo>(record) : nullptr;
  // Set here and not in the delivered action, so that Version doesn't depend on when Deliver runs
  // it. A record that names no layout empties it.
  if (info) version_ = Read(*info);
  // A state can't tell that lines of the stored layout were erased.
  const bool erases =
      std::holds_alternative<record::EraseLine>(edit) || std::holds_alternative<record::EraseLines>(edit);
  // Erasing is checked first. A save record counts as Stored only if the layout really has been
  // saved; one with hasBeenSaved false is treated like an ordinary edit.
  const InState inState = erases ? InState::No : info && info->hasBeenSaved ? InState::Stored : InState::Yes;
  // The edit is captured by value, so the action doesn't depend on the caller's object still being
  // there.
  Deliver([this, edit] { ApplyInTurn(edit); }, inState);
}

// An ungroup waits for its scenery and the scenery's package. Every user gives the detail the next free id, so later
// edits must not overtake it.
void NetworkedLayoutBehaviour::ApplyInTurn(const LayoutEdit& edit) {
  // An edit that could run by itself must still queue if anything is ahead of it. If a transform
  // follows a waiting ungroup, both sit in the queue and are applied in that order.
  if (waitingEdits_.empty() && !MustWait(edit)) return Apply(edit);
  waitingEdits_.push_back(edit);
  // Only the edit that makes the queue non-empty starts the routine. Later ones are picked up by
  // its loop, so two routines never drain the queue together.
  if (waitingEdits_.size() == 1) StartRoutine(ApplyWaitingEdits());
}

engine::Routine NetworkedLayoutBehaviour::ApplyWaitingEdits() {
  // The pop comes after the edit has been applied. While that runs the queue isn't empty, so an
  // edit arriving meanwhile lines up behind it.
  for (engine::TimeSlice slice(kSliceMilliseconds); !waitingEdits_.empty(); waitingEdits_.pop_front()) {
    co_await slice;
    // The condition is tested again after the extra frame, since another load may have begun by
    // then.
    while (MustWait(waitingEdits_.front())) {
      co_await engine::Until([this] { return !MustWait(waitingEdits_.front()); });
      co_await engine::NextFrame();  // lets SplitOffWhenLoaded, which also waits for the load, register the scenery
    }
    // A failing edit is logged and popped, and the next gets its turn. If the exception ended the
    // routine, the front would stay in the queue, its size would never pass through 1 again and
    // nothing would restart the draining.
    try {
      // The reference stays valid even if applying it adds edits, because push_back on a deque
      // doesn't move existing elements.
      Apply(waitingEdits_.front());
    } catch (...) {
      Log::Failure("An edit of the layout");
    }
  }
}

bool NetworkedLayoutBehaviour::MustWait(const LayoutEdit& edit) const {
  // The outer get_if accepts the null that the inner one gives for an edit that isn't a
  // LayoutRecord, so one check covers both.
  const auto* ungroup = std::get_if<record::Ungroup>(std::get_if<LayoutRecord>(&edit));
  if (!ungroup || ungroup->nodeNames.empty()) return false;
  const ILayoutEdits* edits = ILayoutEdits::Instance;
  // Only the first node name is asked about, which is also the only one ApplyRecord passes on.
  // Without an ILayoutEdits instance nothing waits.
  return edits && edits->IsUngroupNodeLoading(ungroup->instance, ungroup->nodeNames.front());
}

// Sorts an edit into those a state can hold, which go on to ApplyRecord, and the remaining kinds,
// which go straight to the handler. An add whose component is already registered is dropped, since
// applying it would add the component twice.
void NetworkedLayoutBehaviour::Apply(const LayoutEdit& edit) {
  const Overloaded apply{
      [this](const LayoutRecord& r) {
        if (!AddsWhatIsThere(r)) ApplyRecord(r);  // it was saved while this user joined
      },
      [this](const record::AutoDimension& r) {
        Call(&Handler::AutoDimension, r.instance, r.properties, r.pointA, r.pointB);
      },
      [this](const record::UndoUngroup& r) { Call(&Handler::UngroupComponentUndo, r.instance, r.nodeName); },
      [this](const record::EraseLines& r) { Call(&Handler::EraseSealerLines, r.unused); },
      [this](const record::EraseLine& r) { Call(&Handler::EraseSealerLine, r.line); },
      [this](const record::RemovePointCloud& r) { Call(&Handler::PointCloudRemove, r.instance); }};
  std::visit(apply, edit);
}

// Shared by live edits and most of the replay. The id is marked as taken first, so the counter is
// already past it when the handler runs. Adds of components and slices are only started here and
// may finish long after this returns; a caller that needs the component must wait for it itself.
// Container transforms are deliberately passed over.
void NetworkedLayoutBehaviour::ApplyRecord(const LayoutRecord& edit) {
  if (const std::optional<int> id = AnnouncedId(edit)) KeepIdTaken(*id);
  const Overloaded apply{
      [this](const record::TableView& r) { Call(&Handler::HandleActionTableMode, r.isOn); },
      [this](const record::AddComponent& r) { StartRoutine(AddComponent(r)); },
      [this](const record::AddFigure& r) { Call(&Handler::PoseableComponentAdd, r.instance, r.modelName); },
      [this](const record::AddPointCloud& r) { Call(&Handler::PointCloudAdd, r.instance, r.cloud, r.readOneInEvery); },
      [this](const record::AddSlice& r) {
        // The handler returns a routine that has to be started, so the check for a missing handler
        // is made here instead of in Call.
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

// Takes the record by value, because the coroutine outlives the caller's copy. Bounds that arrive
// during the add are held back by SetBounds and handed over once it ends.
engine::Routine NetworkedLayoutBehaviour::AddComponent(record::AddComponent add) {
  if (!actionHandler_) co_return;
  // If id 7 is added again while its first add still runs, the insert fails and the second routine
  // leaves the bookkeeping alone. Only the first removes the id and releases the bounds.
  const bool isFirst = outstandingComponentAdds_.insert(add.instance).second;
  co_await actionHandler_->ComponentAdd(add.instance, add.model, add.isComponent, add.additiveExperiences);
  if (!isFirst) co_return;
  outstandingComponentAdds_.erase(add.instance);
  // Looks up and removes the waiting bounds in one step; the handle is empty if there were none.
  if (const auto bounds = pendingMissingComponentBoundsRequests_.extract(add.instance))
    Call(&Handler::MissingComponentBounds, add.instance, bounds.mapped());
}

// They are for a placeholder. Whether the component is one is known only when its model has been looked up.
void NetworkedLayoutBehaviour::SetBounds(const record::Bounds& bounds) {
  // Bounds for an id whose add is running are stored, and emplace keeps the first extents if more
  // follow. During a replay the id isn't in the set, so they go straight to the handler, the add
  // being over by then.
  if (outstandingComponentAdds_.contains(bounds.instance))
    pendingMissingComponentBoundsRequests_.emplace(bounds.instance, bounds.extents);
  else
    Call(&Handler::MissingComponentBounds, bounds.instance, bounds.extents);
}

// The state -------------------------------------------------------------------------------------------

bool NetworkedLayoutBehaviour::IsReadyForReplay() const {
  // AddsWhatIsThere can recognise stored components only after the layout has loaded. Without a
  // manager there is no layout to wait for.
  return !ProductionLayoutManager::Instance || ProductionLayoutManager::Instance->HasLayoutLoaded();
}

// Replays the records in order, each finished as far as ReplayRecord waits for it before the next
// is read. Ungroup records aren't applied here: they only trigger the search for details, which
// are split off after their scenery has been replayed. Unreadable records and adds of what is
// already there are skipped.
engine::Task<> NetworkedLayoutBehaviour::LoadState(StateReader& reader) {
  details_ = {};
  bool hasDetails = false;
  for (engine::TimeSlice slice(kSliceMilliseconds); !reader.IsAtEnd(); co_await slice) {
    const std::optional<LayoutRecord> next = reader.ReadTyped<LayoutRecord>();
    if (next && std::holds_alternative<record::Ungroup>(*next)) {
      // The search covers the whole state, so once is enough: exchange returns the old flag and
      // sets it, and of three ungroup records only the first starts it.
      if (!std::exchange(hasDetails, true)) co_await FindDetails();
    } else if (next && !AddsWhatIsThere(*next)) {
      co_await ReplayRecord(*next);
    }
  }
}

engine::Task<> NetworkedLayoutBehaviour::FindDetails() {
  const engine::Ref undo(Owner().Get<NetworkedUndoBehaviour>());
  // The undo channel's waiting records count towards the details' ids too, so its answer must be
  // in first. Without that channel there is nothing to wait for.
  co_await engine::Until([undo] { return !undo || undo->HasAnswer(); });
  const BaseComponentManager* registry = BaseComponentManager::Instance;
  const LayoutPackage* stored = registry ? registry->StoredLayout() : nullptr;
  details_ = DetailIds(RecordsOf(State()), undo ? undo->WaitingRecords() : std::vector<undo_record::Any>(),
                       stored ? DetailIds::StoredIds(*stored->ProductionLayout) : std::set<int>());
}

// Most records are applied like live edits.
engine::Task<> NetworkedLayoutBehaviour::ReplayRecord(LayoutRecord next) {
  // An add is awaited here, while ApplyRecord would only start it.
  if (const auto* add = std::get_if<record::AddComponent>(&next)) {
    co_await ReplayAdd(*add);
  } else if (const auto* part = std::get_if<record::SceneryPart>(&next)) {
    co_await engine::Until([] { return !IsLoading(); });  // its scenery may be a slice, whose add is not waited for
    ApplyRecord(next);
    // The order matters: the part is applied, then reported as present, and only then can
    // LoadDetails take the details that hang on it.
    details_.SceneryIsThere(part->instance);
    co_await LoadDetails();
  } else if (auto* cloud = std::get_if<record::AddPointCloud>(&next)) {
    // Keeps the low 16 bits: 10 stays 10, while 65546 would become 10 as well.
    cloud->readOneInEvery = static_cast<uint16_t>(cloud->readOneInEvery);
    ApplyRecord(next);
  } else if (const auto* segment = std::get_if<record::LineSegment>(&next)) {
    // A line without points has nothing to draw.
    if (segment->HasPoints()) ApplyRecord(next);
  } else if (const auto* info = std::get_if<record::SaveInfo>(&next)) {
    // The presenter keeps its own save information rather than taking the one in the state.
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
  // No component will be registered in this case, so waiting would only cost time.
  if (!isFound) co_return;
  // At least one frame passes. After that a running ungroup always prolongs the wait; otherwise it
  // ends once the component is registered, or when the two seconds are over and no layout is
  // loading. A component registered after half a second lets the replay go on at once, while a
  // load of five seconds is waited out in spite of the deadline.
  const double deadline = Clock::Now() + kSecondsToSettle;
  do {
    co_await engine::NextFrame();
    if (IsUngrouping()) Log::Warning("Halting LoadState loop to wait for Ungroup Processing");
  } while (IsUngrouping() || (!IsRegistered(add.instance) && (Clock::Now() < deadline || IsLoading())));
  // The replay carries on without the component after this warning.
  if (!IsRegistered(add.instance)) Log::Warning("Failed to load component: id={}", add.instance);
}

// As far as their sceneries are there.
engine::Task<> NetworkedLayoutBehaviour::LoadDetails() {
  while (const std::optional<DetailIds::Detail> detail = details_.TakeNext()) {
    co_await engine::Until([] { return !IsUngrouping(); });  // the scenery's package
    // Fetched anew in each round, because the registry may have gone during the waits.
    BaseComponentManager* registry = BaseComponentManager::Instance;
    if (!registry) co_return;
    const int next = registry->CurrentInstanceId();
    // The counter is set to the detail's own id for the ungroup, which must take it before the
    // call returns. Afterwards it goes to whichever is higher: with next at 40, detail 25 puts it
    // back to 40 and detail 45 moves it to 46. No id already given out is thus offered again.
    registry->SetCurrentInstanceId(detail->id);
    Call(&Handler::UngroupComponent, detail->scenery, detail->nodeName);
    registry->SetCurrentInstanceId(std::max(next, detail->id + 1));
    // There is no early exit here, so three details take at least six seconds.
    for (const double deadline = Clock::Now() + kSecondsToSettle; Clock::Now() < deadline || IsUngrouping();) {
      if (IsUngrouping()) Log::Warning("Halting LoadState loop to wait for Ungroup Actions to be completed");
      co_await engine::NextFrame();
    }
  }
}

// Done once at the end and not per record, since both need the complete layout.
void NetworkedLayoutBehaviour::StateLoaded() {
  if (NavigationManager::Instance) NavigationManager::Instance->RefreshMeshes();
  CallChecklists(&ChecklistsManager::NotifyLateUserJoinComplete);
}

}  // namespace brindlow
