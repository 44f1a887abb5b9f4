/*
 * Holds a model's waypoint list and keeps markers, panel rows, the stored file and the session in
 * step with it. The list comes from a load or from the presenter; changes to current_ raise
 * revision_, refresh the display and go out as XML. resetTo_ is the list last known to be stored,
 * which a reset returns to, and storedDate_ is the date that a save names for the copy it
 * replaces. An override list is shown in place of current_ and blocks editing as long as it is
 * set.
 */
#include "scenes/waypoints/WaypointsManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/scene/Template.h"
#include "input/gestures/GesturesOff.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/player/VQPlayerManager.h"
#include "model/tree/AssemblyManager.h"
#include "scenes/waypoints/IWaypointSource.h"
#include "scenes/waypoints/LoadWaypointsFile.h"
#include "scenes/waypoints/WaypointIdentifierRow.h"
#include "scenes/waypoints/WaypointIndicator.h"
#include "scenes/waypoints/WaypointsPanel.h"
#include "shell/ApplicationManager.h"
#include "shell/DisplayText.h"
#include "shell/ExperienceState.h"
#include "shell/RunningSave.h"
#include "shell/SessionState.h"
#include "shell/ZipUtilities.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/NewerCopyQuestion.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/ModelRecords.h"
#include "web/Packages.h"
#include "web/records/AdditionalFileKinds.h"
#include "web/UndatedUploads.h"
#include "web/WebClientManager.h"

using namespace engine;

namespace brindlow {

using Availability = WaypointsAvailabilityState;

COMPONENT(WaypointsManager, FIELD(waypointsPanel_).Required(), FIELD(markerTemplate_).Required(), FIELD(layoutRoot_))

namespace {

constexpr float kFadeOutSeconds = 0.2f, kFadeInSeconds = 0.5f;

// Whoever is not a follower counts as the host.
bool IsHost() {
  return !SessionState::Instance().IsFollower();
}

// Types other than ViewPosition, Undefined included, are placed by the feet.
PlayerPositioningType PositioningOf(WaypointType type) {
  return type == WaypointType::ViewPosition ? PlayerPositioningType::HeadPosition : PlayerPositioningType::FeetPosition;
}

bool AreWaypoints(const Experience& experience) {
  return EqualIgnoringCase(experience.Name, AdditionalFileKinds::ExpNameWaypoints);
}

// The platform keeps one list for each model, and finds it by its name.
PackageUpload UploadOf(Guid modelId, const WaypointsDefinition& definition, DateTime storedDate) {
  // The name and the date are what describe the copy to be replaced; the date is the one that this
  // user's list is based on.
  const auto replaced = std::make_shared<Experience>(std::string(AdditionalFileKinds::ExpNameWaypoints));
  replaced->ModifiedDate = storedDate;
  // Write captures its own deep copy of the list, so edits made during the upload do not alter
  // what is written.
  return {
      .ModelId = modelId,
      .Kind = "Waypoints",
      .Write = [definition] { return ZipUtilities::SaveToZipBytes(definition, LoadWaypointsFile::kEntryName); },
      .Send = [modelId](WebClientManager& client,
                        Bytes data) { return client.ExportWaypointExperienceAsync(modelId, std::move(data), true); },
      .Replaces = replaced,
  };
}

using SaveResult = std::shared_ptr<std::optional<SaveExperienceResponse>>;

// Goes on when the waypoints are closed, and then tells of a failure itself.
Routine Upload(PackageUpload upload, SaveResult result, Ref<Component> manager) {
  const RunningSave running("the waypoints");
  *result = co_await SavePackage(std::move(upload));
  const SaveExperienceResponse& response = **result;
  IErrorDisplay* errors = ApplicationManager::Instance().ErrorDisplay();
  // While the manager exists, Save reads the same shared result and reports it, so a message here
  // would be a second one. An empty file list marks a failure.
  if (manager || !response.files.empty() || !errors) co_return;
  errors->ShowError("Not saved",
                    "The waypoints were not saved. " +
                        (response.newerCopy ? "Somebody else has saved newer ones meanwhile." : response.error));
}

}  // namespace

void WaypointsManager::OnWake() {
  Initialise();
}

void WaypointsManager::Initialise() {
  // LoadWaypointsExperience calls this too, perhaps before OnWake. The flag keeps the second call
  // from subscribing and registering twice.
  if (std::exchange(hasInitialised_, true)) return;
  UndatedUploads::Forget(DateTime());  // a first list that was sent before may be missing in what opens now
  Instance = this;
  listener_ = ApplicationManager::Instance().WaypointsActionListener();
  if (listener_) listener_->SetActionHandler(this);
  // A user who is now a follower but still shares applies the open edit here; SendWaypoints lets
  // it out by the same IsSharing test.
  SessionState::Instance().PresenterChanged.Add(this, [this](bool) {
    if (!IsHost() && SessionState::Instance().IsSharing()) waypointsPanel_->ApplyWaypointEdit();  // the next one has it
    CanEditStatusChange(CanEdit());
  });
  // The floor's height in layout coordinates can be taken only while the layout is at full size.
  // It is kept for UserPosition, which needs it once the layout has shrunk to the table top.
  ExperienceState::Instance().IsTableTopChanged.Add(this, [this](bool isOn) {
    if (isOn && IsLayoutFullSize()) floor_ = WaypointsParent().ToLocal({0, VQPlayerManager::FLOOR_HEIGHT, 0}).y;
  });
  ApplicationManager::Instance().AddExperienceUI(&waypointsPanel_->Owner());
  waypointsPanel_->Initialise();
  waypointsPanel_->SetPanelIsShowing(false);
  RegisterUnsavedWork();
}

void WaypointsManager::OnStart() {
  // A load may have set the state before the start, so the present value is applied again instead
  // of a fixed one.
  SetWaypointsAvailableState(availability_);
}

void WaypointsManager::OnDestroy() {
  for (WaypointIndicator* marker : WaypointIndicators)
    if (marker) World::Get().Destroy(&marker->Owner());
  if (waypointsParent_) World::Get().Destroy(waypointsParent_);
  SetWaypointsAvailableState(Availability::FeatureDisabled);
  if (waypointsPanel_) waypointsPanel_->DestroyPanel();
  // The listener would otherwise keep a pointer to this destroyed handler.
  if (listener_) listener_->SetActionHandler(nullptr);
}

// Not before the list is there: the stored one would replace what was added, and everybody got a list without it.
bool WaypointsManager::CanEdit() const {
  // During a load the presenter's list is enough to edit, because OnLoadComplete then leaves
  // current_ alone.
  return IsHost() && !HasOverrideWaypoints() && (!isLoading_ || hasPresentersList_);
}

WaypointsPanel* WaypointsManager::WaypointsPanel() const {
  return waypointsPanel_;
}

const WaypointList& WaypointsManager::ShownWaypoints() const {
  return overrideWaypoints_ ? *overrideWaypoints_ : current_.Waypoints;
}

SceneObject& WaypointsManager::WaypointsParent() {
  // Made on first use, so that positions can be converted before there is a marker.
  if (!waypointsParent_) {
    waypointsParent_ = World::Get().Create("Waypoints Parent");
    if (layoutRoot_)  // the layout may be in table-top mode already, as for a late joiner
      waypointsParent_->SetParent(layoutRoot_, KeepPose::Local);
    else
      waypointsParent_->SetParent(&Owner(), KeepPose::World);
  }
  return *waypointsParent_;
}

// Loading ---------------------------------------------------------------------------------------------

void WaypointsManager::ProcessWaypoints() {
  // With an override list the model's own waypoints are not loaded: that would call the panorama again, endlessly.
  const std::shared_ptr<CADFile> file = ApplicationManager::Instance().CurrentBaseCADFile();
  // The first experience with the waypoints' name is loaded. With no file, no match or an override
  // list, the state becomes NoExperience and the markers are still built, which is how an override
  // list gets shown here.
  for (size_t i = 0; file && !HasOverrideWaypoints() && i < file->Experiences.size(); ++i)
    if (AreWaypoints(*file->Experiences[i])) return LoadWaypointsExperience(*file, i);
  SetWaypointsAvailableState(Availability::NoExperience);
  CreateWaypointIndicators();
}

void WaypointsManager::LoadWaypointsExperience(const CADFile& file, size_t experienceIndex) {
  Initialise();
  // In panoramic mode the source converts its own points, and no stored list is loaded.
  const InteractionMenuManager* menu = InteractionMenuManager::Instance;
  if (menu && menu->InteractionMenuMode() == InteractionMenuMode::PanoramicImages && IWaypointSource::Instance)
    return IWaypointSource::Instance->ConvertToWaypoints();
  // An earlier load is stopped, so that its late result cannot replace that of the new one.
  load_.Stop();
  isLoading_ = true;
  // Asked after isLoading_ is set, so that editing is withdrawn until the list has arrived.
  CanEditStatusChange(CanEdit());
  load_ = StartRoutine(MonitorLoad(file.Id, file.Experiences.at(experienceIndex)));
}

Routine WaypointsManager::MonitorLoad(Guid modelId, std::shared_ptr<Experience> experience) {
  const auto reader = std::make_shared<LoadWaypointsFile>();
  const PackageRequest request{.ModelId = modelId,
                               .Experience = experience,
                               .ForceDownload = true,
                               .Indicator = waypointsPanel_->ProgressVM(),
                               .Message = "Processing Waypoints...",
                               .OpensPanel = false};  // it would cover the menu until a slow platform has answered
  const PackageResult result = co_await LoadPackage(reader, request);
  isLoading_ = false;
  // The date must belong to the list in use. If that is the presenter's, OnLoadComplete takes the
  // date over only when both lists are equal.
  if (!hasPresentersList_) storedDate_ = result.StoredDate;
  if (result && reader->WaypointsDefinition)
    OnLoadComplete(std::move(*reader->WaypointsDefinition), result.StoredDate);
  else
    OnLoadFailed(result.Error);
  // Loading is over in either case, so a host may add waypoints even after a failed load.
  CanEditStatusChange(CanEdit());
}

void WaypointsManager::OnLoadComplete(WaypointsDefinition definition, DateTime storedDate) {
  definition.Initialise();
  Log::Info("Obtained waypoints definition with {} points", definition.Waypoints.size());
  // A deep copy, made before the move below, so that later edits to current_ do not reach the list
  // for a reset.
  resetTo_ = definition;
  if (!hasPresentersList_) {  // which is newer than the saved one, and may reach a late joiner first
    current_ = std::move(definition);
    OnListChanged(false);
  } else if (IsAsStored()) {
    // The presenter's list turns out to equal the stored one, so the stored one's date fits it and
    // nothing is unsaved.
    storedDate_ = storedDate;
    waypointsPanel_->SetHasUnsavedChanges(false);
  }
  waypointsPanel_->SetPanelIsShowing(false);
  SetWaypointsAvailableState(Availability::HasExperience);
}

void WaypointsManager::OnLoadFailed(const std::string& error) {
  SetWaypointsAvailableState(Availability::ExperienceError);
  // The markers are still rebuilt, since current_ may hold the presenter's list although the load
  // failed.
  CreateWaypointIndicators();
  if (!error.empty()) waypointsPanel_->ShowError("Waypoints", error);
}

void WaypointsManager::SetWaypointsAvailableState(Availability state) {
  availability_ = state;
  if (waypointsPanel_)
    waypointsPanel_->SetPanelIsAvailable(state != Availability::FeatureDisabled && state != Availability::Undefined);
}

void WaypointsManager::SetOverrideWaypoints(std::optional<WaypointList> waypoints) {
  overrideWaypoints_ = std::move(waypoints);
  CanEditStatusChange(CanEdit());
}

// Markers ---------------------------------------------------------------------------------------------

void WaypointsManager::CreateWaypointIndicators() {
  SceneObject& parent = WaypointsParent();
  const WaypointList& waypoints = ShownWaypoints();
  Log::Warning("In CreateWaypointIndicators, creating {} points", waypoints.size());
  // Destroyed markers are dropped first, because the loop below dereferences each one that is
  // left.
  std::erase_if(WaypointIndicators, [](const Ref<WaypointIndicator>& marker) { return !marker; });
  // Markers are reused by position. Going from five waypoints to three leaves five markers, the
  // last two disabled; going on to seven makes two more.
  while (WaypointIndicators.size() < waypoints.size())
    WaypointIndicators.emplace_back(markerTemplate_->Make(&parent)->Get<WaypointIndicator>());
  for (size_t i = 0; i < WaypointIndicators.size(); ++i) {
    if (i < waypoints.size())
      WaypointIndicators[i]->SetWaypointDefinition(waypoints[i]);
    else
      WaypointIndicators[i]->Disable();
  }
  // SetWaypointDefinition has activated the markers, so a list that was hidden must be hidden
  // again.
  SetWaypointsVisibility(waypointsVisible_);
  waypointsPanel_->EnsureCorrectWaypointIdentifierRows(waypoints);
}

void WaypointsManager::SetWaypointsVisibility(bool isVisible) {
  waypointsVisible_ = isVisible;
  for (WaypointIndicator* marker : WaypointIndicators)
    if (marker) marker->SetVisible(isVisible);
}

void WaypointsManager::TeleportToWaypoint(const Waypoint& waypoint) {
  // The target is the marker's world pose, which takes in the place and scale of the layout; a
  // waypoint holds just its local position. Without a marker there is no target.
  if (!waypoint.LinkedIndicator || !NavigationBehaviour::Instance) return;
  const SceneObject& marker = waypoint.LinkedIndicator->Owner();
  // A panorama point passes no facing on; other points turn the user the way the marker faces.
  const std::optional<Quat> facing = waypoint.IsPanoramaPoint() ? std::nullopt : std::optional(marker.Rotation());
  NavigationBehaviour::Instance->TeleportIntoModel(PositioningOf(waypoint.Type), marker.Position(), facing,
                                                   kFadeOutSeconds, kFadeInSeconds, true);
}

// Editing ---------------------------------------------------------------------------------------------

Vec3 WaypointsManager::UserPosition(WaypointType type) {
  // Waypoints are kept in the parent's coordinates, so the tracked world position is converted.
  Vec3 position = WaypointsParent().ToLocal(VQPlayerManager::Instance->GetPosition(PositioningOf(type)));
  // Who stands beside the table top has their feet far below the layout.
  if (type == WaypointType::FeetPosition && !IsLayoutFullSize()) position.y = floor_;
  return position;
}

bool WaypointsManager::IsLayoutFullSize() {
  // Exactly 1 is full size; a layout shrunk to 0.05, for one, is not.
  return WaypointsParent().WorldScale().y == 1;
}

void WaypointsManager::AddNewWaypoint(WaypointType type) {
  if (!IsHost()) return Log::Error("Add called when not host");
  std::vector<std::string> names;
  // The names in use are collected so that the new waypoint gets one that is still available.
  for (const std::shared_ptr<Waypoint>& waypoint : current_.Waypoints) names.push_back(waypoint->Name);
  // An Undefined type names neither head nor feet, so such a waypoint starts at the origin.
  const Vec3 position = type == WaypointType::Undefined ? Vec3(0) : UserPosition(type);
  current_.Waypoints.push_back(std::make_shared<Waypoint>(VantorHelpers::GetNextAvailableName("New Waypoint", names),
                                                          "No Waypoint Description", type, position,
                                                          VQPlayerManager::Instance->GetYRotation()));
  OnListChanged(true);
  SendWaypoints();
}

void WaypointsManager::DeleteWaypoint(std::shared_ptr<Waypoint> waypoint) {
  if (!IsHost()) return Log::Error("Delete called when not host");
  // Matches the pointer, not the name, so another waypoint with an equal name stays.
  std::erase(current_.Waypoints, waypoint);
  OnListChanged(true);
  SendWaypoints();
}

void WaypointsManager::EditWaypoint(std::shared_ptr<Waypoint> waypoint) {
  waypointsPanel_->EditWaypoint(std::move(waypoint));
}

void WaypointsManager::NotifyWaypointEdit(const Waypoint& waypoint) {
  Log::Warning("In NotifyWaypointEdit, got that waypoint edited = {}", waypoint.Name);
  // The waypoint was changed in place, so its own marker and row are refreshed without rebuilding
  // the list. As OnListChanged is not called, the revision and the unsaved mark are set here.
  if (waypoint.LinkedIndicator) waypoint.LinkedIndicator->UpdateVisuals(true);
  if (waypoint.LinkedRow) waypoint.LinkedRow->UpdateVisuals();
  ++revision_;
  waypointsPanel_->SetHasUnsavedChanges(true);
  SendWaypoints();
}

void WaypointsManager::ResetWaypointsExperience(const Action& onComplete) {
  // Assigning copies deeply, so resetTo_ survives further edits and can serve again. If no list
  // was ever loaded or saved, the reset leaves an empty one.
  current_ = resetTo_.value_or(WaypointsDefinition());
  OnListChanged(false);
  SendWaypoints();
  if (onComplete) onComplete();
}

void WaypointsManager::OnListChanged(bool hasUnsavedChanges) {
  // Save compares this count before and after its wait, so a change to the list that skipped it
  // would pass as saved.
  ++revision_;
  CreateWaypointIndicators();
  waypointsPanel_->SetHasUnsavedChanges(hasUnsavedChanges);
}

// Saving ----------------------------------------------------------------------------------------------

// Not before the stored list is there: an empty one may be the presenter's, who has deleted all waypoints.
bool WaypointsManager::IsAsStored() const {
  const auto xmlOf = &LoadWaypointsFile::GetXMLStringFromDefinition;
  // The lists hold pointers, which differ between deep copies, so their contents are compared as
  // XML text.
  return resetTo_ && xmlOf(&current_) == xmlOf(&*resetTo_);
}

void WaypointsManager::SaveWaypointsExperience(Action onSaved) {
  // While a save runs, a further call does nothing, and its onSaved is dropped as well.
  if (!save_) save_ = StartRoutine(MonitorBackgroundSave(std::move(onSaved)));
}

// The next presenter of a session has the same list.
void WaypointsManager::RegisterUnsavedWork() {
  const auto find = [this](UnsavedWork::WayOut wayOut) -> std::optional<UnsavedItem> {
    if (wayOut == UnsavedWork::WayOut::HandingOver || !IsHost() || !waypointsPanel_->HasUnsavedChanges())
      return std::nullopt;
    return UnsavedItem{.name = "Waypoints"};
  };
  UnsavedWork::Instance().Register(this, {.find = find,
                                          .save = [this](UnsavedWork::SaveAs) { return SaveToLeave(); },
                                          .drop = [this] { waypointsPanel_->ExitWaypointEdit(); }});
}

// Waits for a running background save, so that two do not overlap. The open edit is applied before
// the test for unsaved changes, so that it counts as one and is written too.
engine::Task<SaveOutcome> WaypointsManager::SaveToLeave() {
  while (save_) co_await NextFrame();
  waypointsPanel_->ApplyWaypointEdit();
  if (!waypointsPanel_->HasUnsavedChanges()) co_return SaveOutcome{.isSaved = true};
  const GesturesOff gesturesOff;
  co_return co_await Save();
}

Routine WaypointsManager::MonitorBackgroundSave(Action onSaved) {
  const SaveOutcome outcome = co_await Save();
  // An empty reason means that the user declined or kept the newer copy, which needs no message.
  // TakeFailure is asked first, and the panel stays silent if it takes the failure over.
  if (!outcome.isSaved && !outcome.reason.empty() && !RunningSave::TakeFailure(outcome.reason))
    waypointsPanel_->ShowError("Save Waypoints", outcome.reason);
  if (!outcome.isSaved) co_return;
  if (onSaved) onSaved();
}

engine::Task<SaveOutcome> WaypointsManager::Save() {
  if (dateLookUp_) co_await engine::Finished(dateLookUp_);  // of the list that the last presenter has saved
  // List and revision are taken together, with no wait between them. Say the revision is 7 and an
  // edit during the upload makes it 8: the copy of 7 is stored, but the panel goes on showing
  // unsaved changes and the others are not told of a save.
  const WaypointsDefinition saved = current_;
  const uint64_t savedRevision = revision_;
  waypointsPanel_->ProgressVM()->ShowProgress("Saving Waypoints...");
  const SaveResult result = std::make_shared<std::optional<SaveExperienceResponse>>();
  {
    // The inner scope ends this mark with the upload, before the user may be asked about a newer
    // copy.
    const RunningSave running("the waypoints");
    const PackageUpload upload = UploadOf(AssemblyManager::Instance().Id(), saved, storedDate_);
    // Started through the engine, not as this component's own routine, so the upload can outlive
    // the component. The Ref lets it notice that.
    co_await Finished(engine::StartRoutine(Upload(upload, result, Ref<Component>(this))));
  }
  const SaveExperienceResponse response = result->value_or(SaveExperienceResponse());
  // The waypoints may have been closed during the wait, so the panel is tested before its next
  // use.
  if (!waypointsPanel_) co_return SaveOutcome{.reason = "The waypoints were closed."};
  waypointsPanel_->ProgressVM()->SetProgress(1);
  if (response.newerCopy) {
    const NewerCopyAnswer answer = co_await AskAboutNewerCopy("Waypoints", *response.newerCopy, false);
    // An outcome without a reason ends the save quietly, and the changes stay unsaved.
    if (answer != NewerCopyAnswer::Overwrite) co_return SaveOutcome();
    // With the newer copy's date as the one to replace, the save starts again. It takes a fresh
    // copy of the list, including edits made while the question was open, and asks again if a
    // still newer copy turns up.
    storedDate_ = *response.newerCopy;
    co_return co_await Save();
  }
  if (response.wasDeclined) co_return SaveOutcome();
  if (response.files.empty())
    co_return SaveOutcome{.reason = response.error.empty() ? "Error: failed to save Waypoints" : response.error};

  storedDate_ = response.storedDate;
  // The list that was written, not current_, which may have changed meanwhile.
  resetTo_ = saved;
  const bool hasChangedSince = revision_ != savedRevision;
  waypointsPanel_->SetHasUnsavedChanges(hasChangedSince);
  // Followers answer the notice by taking their present list as the stored one. After an edit
  // during the save that would be wrong, so they are not told.
  if (listener_ && !hasChangedSince) listener_->NotifySave();
  co_return SaveOutcome{.isSaved = true};
}

// In a session ----------------------------------------------------------------------------------------

void WaypointsManager::SetActiveState(bool isActive) {
  // Without a listener SendWaypoints does nothing, so an inactive session gets no lists.
  if (!isActive)
    listener_ = nullptr;
  else if (!listener_)
    listener_ = ApplicationManager::Instance().WaypointsActionListener();
}

void WaypointsManager::SendWaypoints() {
  // A follower who still shares may send too, which lets the last presenter's open edit out at a
  // handover.
  if (!listener_ || !(IsHost() || SessionState::Instance().IsSharing())) return;
  const auto pieces = WaypointsXmlPieces::Cut(LoadWaypointsFile::GetXMLStringFromDefinition(&current_));
  // The listener is tested before each piece, as SetActiveState may clear it between two of them.
  for (size_t i = 0; i < pieces.size() && listener_; ++i) {
    if (pieces.size() > 1)
      Log::Warning("Split string length = {}, Byte size = {}", CharacterCount(pieces[i]), pieces[i].size());
    // Each piece carries the total and its index from 0: three pieces go out as 0, 1 and 2 of 3.
    listener_->SetWaypointsXMLString(static_cast<int>(pieces.size()), static_cast<int>(i), pieces[i]);
  }
}

bool WaypointsManager::AcceptsFromSession(const std::string& text) const {
  // The host's own list is the one that counts, so it takes none from the session.
  if (IsHost()) return false;
  if (text.empty()) Log::Warning("No Waypoints override XML string received");
  return !text.empty();
}

void WaypointsManager::RecieveWaypointsXMLStringSegment(int total, int index, const std::string& piece) {
  if (!AcceptsFromSession(piece)) return;
  // Pieces are gathered until Add returns the whole text, which then takes the same way as a list
  // sent in one.
  if (const std::optional<std::string> xml = receivedPieces_.Add(total, index, piece)) RecieveWaypointsXMLString(*xml);
}

void WaypointsManager::RecieveWaypointsXMLString(const std::string& xml) {
  if (!AcceptsFromSession(xml)) return;
  std::optional<WaypointsDefinition> definition = LoadWaypointsFile::GetDefinitionFromXMLString(xml);
  // Text that cannot be read leaves the present list as it was.
  if (!definition) return Log::Error("Got NULL WaypointsDefinition when attempting to convert WaypointsXMLString");
  current_ = std::move(*definition);
  current_.Initialise();
  // Compared after current_ is replaced. If the presenter's first list differs from the loaded
  // one, or none is loaded yet, the known date does not belong to it and is cleared. Later lists
  // may differ just by unsaved edits, so they leave the date alone.
  const bool isAsStored = IsAsStored();
  // The presenter may have begun with an older stored list than the one that a late joiner has loaded.
  if (!std::exchange(hasPresentersList_, true) && !isAsStored) storedDate_ = DateTime();
  OnListChanged(!isAsStored);
}

void WaypointsManager::RecieveWaypointsSavedNotification() {
  if (IsHost()) return;
  // The notice carries no list, so the one received last is taken as what was saved.
  resetTo_ = current_;
  OnListChanged(false);
  // An earlier look-up is stopped, so that its answer cannot set the date after this one's.
  dateLookUp_.Stop();
  dateLookUp_ = StartRoutine(LearnStoredDate());
}

Routine WaypointsManager::LearnStoredDate() {
  // Cleared before the wait, so that a failed refresh leaves no date rather than that of an older
  // list. Save waits for this look-up, in case this user becomes the presenter meanwhile.
  storedDate_ = DateTime();
  const std::shared_ptr<CADFile> model = co_await ModelRecords::Instance().Refresh(AssemblyManager::Instance().Id());
  if (!model) co_return;
  for (const std::shared_ptr<Experience>& experience : model->Experiences)
    if (AreWaypoints(*experience)) storedDate_ = experience->ModifiedDate;
}

}  // namespace brindlow
