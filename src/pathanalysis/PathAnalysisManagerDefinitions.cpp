// The layout's recordings: those it was loaded with, the new ones and those marked for deletion.
#include <algorithm>
#include <set>

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Text.h"
#include "input/player/DeviceManager.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layoutmodel/package/LoadProductionLayoutFile.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/recording/PathRecorderGroup.h"
#include "pathanalysis/recording/PathRecordingManager.h"
#include "pathanalysis/ui/PathAnalysisOverviewInterface.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"
#include "shell/DisplayText.h"
#include "shell/Managers.h"
#include "shell/UnsavedWork.h"
#include "web/cache/FileCacheManager.h"
#include "web/Reply.h"

namespace brindlow {

using engine::Log;

namespace {

// For definitions this compares the pointers, so it finds the same object; FindByGuid also finds
// another object that stands for the same recording.
template <class List, class Item>
bool Has(const List& list, const Item& item) {
  return std::find(list.begin(), list.end(), item) != list.end();
}

// Entries must not be null, as the GUID is read through the pointer. The iterator is mutable, so
// that a caller can replace the entry.
auto FindByGuid(PathAnalysisDefinitionList& list, engine::Guid id) {
  return std::ranges::find(list, id, &PathAnalysisDefinition::GUID);
}

void GiveNewGuid(PathAnalysisDefinition& definition) {
  definition.SetGUID(engine::Guid::New());
  Log::Warning("Generated new GUID for Path Analysis definition - {}", definition.GuidString);
}

// Runs on a worker. The stored layout's kept copy stays as it is.
Reply<PathAnalysisDefinitionList> FetchRecordings(engine::Guid layout, bool isDesignReview) {
  const auto file = Managers::Get<FileCacheManager>()->RequestExperience({}, layout, "recordings");
  if (!file) return {.Error = file.Arrival().Advice()};
  LoadProductionLayoutFile package(isDesignReview);
  std::string error;
  if (!package.LoadFromZip(*file, error)) return {.Error = "The stored layout can't be read."};
  // A layout without recordings is a success with an empty list. An error would make
  // FetchOthersRecordings fail the save.
  return {std::move(package.PathAnalysisDefinitions).value_or(PathAnalysisDefinitionList())};
}

std::string Counted(int count, const char* what) {
  return fmt::format("{} unsaved Path Analysis {}{}", count, what, count == 1 ? "" : "s");
}

}  // namespace

void PathAnalysisManager::ReadFrom(const LayoutPackage& stored) {
  // A package without recordings leaves the present list untouched.
  if (stored.PathAnalysisDefinitions && !stored.PathAnalysisDefinitions->empty())
    SetInitialPathAnalysisDefinitions(*stored.PathAnalysisDefinitions);
}

void PathAnalysisManager::SetInitialPathAnalysisDefinitions(PathAnalysisDefinitionList definitions) {
  Log::Warning(
      "Loaded Layout contained some Path Analysis Definition data, PathAnalysisManager is storing a reference to "
      "these objects");
  // Later look-ups go by GUID, so GUIDs must be present and unique. Of three definitions with A, A
  // and an empty one, the first keeps A and the other two get new GUIDs.
  std::set<std::string> seen;
  for (const Definition& definition : definitions) {
    const engine::Guid id = definition->GUID();
    if (id.IsEmpty() || !seen.insert(id.ToText()).second) GiveNewGuid(*definition);
    // Paths without nodes are dropped before the definition is initialised from what remains; a
    // definition that loses all its paths this way stays in the list.
    std::erase_if(definition->Paths, [](const std::shared_ptr<Path>& path) { return path->Nodes.empty(); });
    definition->InitialiseFromXML();
  }
  // Replaces just the stored recordings. New ones and deletion marks stay, which
  // FetchOthersRecordings needs in the middle of a save.
  layoutInitialPathAnalysisDefs_ = std::move(definitions);
}

void PathAnalysisManager::SavePathAnalysisDefinitionToLayout(Definition definition,
                                                             const std::function<void()>& onComplete) {
  videos_->SetIsCapturingPostRecordingVideo(false);
  // A GUID that exists is kept, so saving a changed version of a stored recording replaces it in
  // GetDefinitionsToSaveToLayout instead of adding a second one.
  if (definition->GUID().IsEmpty()) GiveNewGuid(*definition);
  definition->LastModifiedTimeUTC = engine::DateTime::UtcNow();
  if (DeviceManager::Instance) definition->RecordingPlatform = DeviceManager::Instance->CurrentDevicePlatform();
  videos_->AttachCapturedVideo(definition);
  newPathAnalysisDefsToSave_.push_back(definition);
  // At this point the definition is in the list for the next layout save; nothing has been written
  // yet.
  if (onComplete) onComplete();
}

// Taken by value, so that the definition survives its removal from the list and can still be read
// below.
void PathAnalysisManager::DeletePathAnalysisDefinition(Definition definition) {
  // A new recording is simply dropped. A stored one stays in its list and is marked, to be left
  // out by the next save. A changed version of a stored recording goes through both steps.
  if (std::erase(newPathAnalysisDefsToSave_, definition) > 0)
    Log::Warning("Definition with name {} found in newPathAnalysisDefsToSave, removing", definition->Name);
  const engine::Guid id = definition->GUID();
  const bool isStored = FindByGuid(layoutInitialPathAnalysisDefs_, id) != layoutInitialPathAnalysisDefs_.end();
  // One mark for each GUID, because the number of marks is shown to the user as the number of
  // deletions.
  if (isStored && !Has(layoutInitialPathAnalysisGuidsToDelete_, id))
    layoutInitialPathAnalysisGuidsToDelete_.push_back(id);
}

// Merges the lists by GUID without changing them. With A, B and C stored, B marked for deletion,
// and a new version of A and a new D, the result is the new A, C and D. A mark applies to the
// stored version alone, so a new definition with B's GUID would still be included.
PathAnalysisDefinitionList PathAnalysisManager::GetDefinitionsToSaveToLayout() const {
  PathAnalysisDefinitionList result;
  for (const Definition& definition : layoutInitialPathAnalysisDefs_) {
    if (Has(layoutInitialPathAnalysisGuidsToDelete_, definition->GUID()))
      Log::Warning("Skipping path analysis def with name {}, as it has been marked for deletion", definition->Name);
    else
      result.push_back(definition);
  }
  for (const Definition& definition : newPathAnalysisDefsToSave_) {
    if (const auto stored = FindByGuid(result, definition->GUID()); stored != result.end())
      *stored = definition;
    else
      result.push_back(definition);
  }
  return result;
}

engine::Task<> PathAnalysisManager::PrepareSave() {
  // Not a member routine: destroying this object would then stop the save without an error.
  const auto prepare = [](engine::Ref<PathAnalysisManager> manager) -> engine::Task<> {
    // The fetch comes first, so that WriteTo merges with the fetched list. The reference is tested
    // again after each wait, as the manager may be destroyed meanwhile.
    if (manager->HasAnotherUserSaved()) co_await FetchOthersRecordings(manager);
    while (manager && manager->videos_->IsUploadingVideos()) co_await engine::NextFrame();
  };
  return prepare(this);
}

bool PathAnalysisManager::HasAnotherUserSaved() const {
  const std::optional<LayoutSaveInfo>& last = LayoutState::Instance().LastLayoutSaveInfo;
  // Tests for a different time, not a later one. After an own save NotifyLayoutSaveCompleted takes
  // over its time, so the two are equal until somebody else saves.
  return last && last->HasBeenSaved && last->LastModificationTime != knownSaveTime_;
}

// Recordings are not shared in a session, so a new presenter must fetch those that the previous one has saved, or the
// next save would drop them. If they can't be fetched, only the first save fails: the stored layout may no longer
// exist, and the user must still be able to save.
engine::Task<> PathAnalysisManager::FetchOthersRecordings(engine::Ref<PathAnalysisManager> manager) {
  // A copy, since the session's information can change during the fetch. knownSaveTime_ then gets
  // the time of the save that was fetched, and one that arrived meanwhile still differs and is
  // fetched next time.
  const LayoutSaveInfo last = *LayoutState::Instance().LastLayoutSaveInfo;
  const auto fetch =
      std::bind_front(FetchRecordings, last.ExperienceID, ProductionLayoutManager::Instance->IsDesignReview());
  Reply<PathAnalysisDefinitionList> stored = co_await engine::StartJob(fetch);
  if (!manager) co_return;
  // The first failure finds false here and throws. A second one in a row finds true and returns,
  // so the save goes on with knownSaveTime_ unchanged. A successful fetch or a completed save sets
  // it back to false.
  const bool hadFailed = std::exchange(manager->hasFetchingFailed_, !stored);
  if (!stored && !hadFailed)
    throw std::runtime_error(
        stored.Error +
        "\nPath recordings that another presenter may have saved could not be fetched. Save again to try once more; if "
        "that fails too, the layout is saved without them.");
  if (!stored) co_return;
  manager->knownSaveTime_ = last.LastModificationTime;
  manager->SetInitialPathAnalysisDefinitions(std::move(*stored.Result));
}

void PathAnalysisManager::WriteTo(LayoutPackage& package) {
  PutComponentsInPlaces();
  // Kept until NotifyLayoutSaveCompleted, which compares it with the state by then. If D and E are
  // new and E's video is still uploading, "all" holds both but "added" just D, so E is still
  // listed as unsaved afterwards.
  written_ = {GetDefinitionsToSaveToLayout(), newPathAnalysisDefsToSave_};
  package.PathAnalysisDefinitions = written_->all;
  // A recording whose video is still uploading is written without the video's id, so it stays marked as unsaved.
  std::erase_if(written_->added, [this](const Definition& definition) {
    const auto isUploading = [this](const auto& video) { return videos_->IsUploading(video); };
    return definition->PathVideos && std::ranges::any_of(*definition->PathVideos, isUploading);
  });
}

void PathAnalysisManager::NotifyLayoutSaveCompleted() {
  // Worked out before the lists below change; it includes what the user did while the save ran.
  PathAnalysisDefinitionList current = GetDefinitionsToSaveToLayout();
  // If WriteTo hasn't left a record, the present state counts as written.
  WrittenDefinitions written =
      std::exchange(written_, {}).value_or(WrittenDefinitions{current, newPathAnalysisDefsToSave_});
  // Removes what was written, not the whole list, so recordings added during the save stay
  // unsaved.
  for (const Definition& definition : written.added)
    if (const auto saved = std::ranges::find(newPathAnalysisDefsToSave_, definition);
        saved != newPathAnalysisDefsToSave_.end())
      newPathAnalysisDefsToSave_.erase(saved);
  // Old marks are done with, as their recordings were left out. What was written but is missing
  // now was deleted during the save and is marked for the next one. This includes a recording that
  // was new then: DeletePathAnalysisDefinition sets no mark for it, because it wasn't among the
  // stored ones yet.
  layoutInitialPathAnalysisGuidsToDelete_.clear();
  for (const Definition& definition : written.all)
    if (FindByGuid(current, definition->GUID()) == current.end())
      layoutInitialPathAnalysisGuidsToDelete_.push_back(definition->GUID());
  layoutInitialPathAnalysisDefs_ = std::move(written.all);
  // Otherwise HasAnotherUserSaved would take this save for another user's and fetch it.
  if (const auto& own = LayoutState::Instance().LastLayoutSaveInfo) knownSaveTime_ = own->LastModificationTime;
  hasFetchingFailed_ = false;
  // Raised last, so that listeners see the updated lists.
  LayoutSaveCompleted();
}

bool PathAnalysisManager::CheckDefinitionIsSavedToLayout(const Definition& definition) const {
  // Compares objects, not GUIDs: a changed version held in another object counts as unsaved,
  // though the stored one has the same GUID.
  return Has(layoutInitialPathAnalysisDefs_, definition);
}

bool PathAnalysisManager::CheckNewInstanceNameIsUnique(const std::string& name) const {
  // Case is ignored, so "path 1" clashes with "Path 1". Names of recordings marked for deletion
  // are free again.
  const std::string lowerCase = engine::ToLower(name);
  return std::ranges::none_of(GetDefinitionsToSaveToLayout(),
                              [&](const Definition& other) { return engine::ToLower(other->Name) == lowerCase; });
}

void PathAnalysisManager::ClearUnsavedRecordings() {
  Log::Warning("Clearing Unsaved Path Recordings");
  // Stored recordings and deletion marks are not touched.
  newPathAnalysisDefsToSave_.clear();
}

std::string PathAnalysisManager::GetUnsavedContentString() const {
  // The current group counts as one more recording, whether it runs or is finished. Two new
  // recordings, a current group and one deletion give "3 unsaved Path Analysis recordings and 1
  // unsaved Path Analysis deletion". With none of these the text is empty, which
  // RegisterUnsavedWork takes as nothing to report.
  const int recordings = UnsavedPathRecordingsCount() + (recordingManager_->CurrentGroup() ? 1 : 0);
  const int deletions = UnsavedDeletionsCount();
  return (recordings ? Counted(recordings, "recording") : "") + (recordings && deletions ? " and " : "") +
         (deletions ? Counted(deletions, "deletion") : "");
}

// Leaving -------------------------------------------------------------------------------------------------

// They are saved with their layout. Only a new presenter's question comes to `save`: on all other ways out the layout
// is unsaved as well, and has been saved before.
void PathAnalysisManager::RegisterUnsavedWork() {
  const auto find = [this](UnsavedWork::WayOut wayOut) -> std::optional<UnsavedItem> {
    const std::string content = GetUnsavedContentString();
    // Somebody who isn't the presenter is not asked about recordings.
    if (!isHost_ || content.empty()) return std::nullopt;
    UnsavedItem item{
        .name = "Recorded paths", .details = content, .canOverwrite = LayoutState::Instance().CanBeSaved()};
    // The layout itself stays open then, and isn't listed.
    if (wayOut == UnsavedWork::WayOut::HandingOver && item.canOverwrite)
      item.details += "\nSaving them saves the whole layout.";
    return item;
  };
  const auto save = [](UnsavedWork::SaveAs saveAs) { return ProductionLayoutManager::Instance->SaveToLeave(saveAs); };
  UnsavedWork::Instance().Register(this, {.find = find, .save = save});
}

void PathAnalysisManager::KeepUnfinishedWork() {
  // A copy of the pointer, so that the group outlives whatever the stop below does with the
  // manager's own.
  const Group group = recordingManager_->CurrentGroup();
  if (!group) return;
  // Stopped as finished, not cancelled, because the result is to be kept.
  if (group->HasRecordersInProgress()) StopRecorderGroup(false);
  const bool isUnderReview = pathPanel_->CurrentInterfaceState() == InterfaceState::RecordingCompleted;
  const Definition recording =
      isUnderReview ? pathPanel_->OverviewPage()->CurrentPathAnalysisDefinition() : group->GetDefinition(true);
  // Nobody is asked for a name here, so an empty or taken one is replaced by one derived from
  // "Path" and the names in use.
  if (recording->Name.empty() || !CheckNewInstanceNameIsUnique(recording->Name)) {
    std::vector<std::string> names;
    for (const Definition& other : GetDefinitionsToSaveToLayout()) names.push_back(other->Name);
    recording->Name = VantorHelpers::GetNextAvailableName(DEFAULT_PATH_ANALYSIS_NAME, names);
  }
  SavePathAnalysisDefinitionToLayout(recording);
  // The recording is in the list of new ones now; a group left here would be counted a second time
  // by GetUnsavedContentString.
  recordingManager_->ClearCurrentRecorderGroup();
  pathPanel_->LeaveFinishedRecording();
}

}  // namespace brindlow
