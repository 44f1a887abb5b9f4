/*
 * Carries one open guide from its start through mode changes and saves to its exit. A start waits
 * over several frames for the objects, then sets the mode, which loads the first step; later mode
 * changes unload the step, switch and load it again. Both kinds of save share one flag, so only
 * one runs at a time. They gather their data here, upload it in a background job, take over what
 * was stored and end in SaveCompleted. Leaving stops the loading and starting routines before
 * anything is torn down.
 */
#include "guides/model/GuidesManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesSettings.h"
#include "guides/model/package/GuideDataSaver.h"
#include "guides/model/package/UploadGuide.h"
#include "guides/model/playback/AutoPlaybackManager.h"
#include "guides/model/ProgressTracker.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuidesComponent.h"
#include "guides/objects/ShapesManager.h"
#include "guides/objects/TetherSphere.h"
#include "guides/objects/Toolbox.h"
#include "guides/ui/camera/CameraSystem.h"
#include "guides/ui/GuideSnapCommentManager.h"
#include "guides/ui/GuidesUI.h"
#include "inspection/metadata/MetaDataPanelViewModel.h"
#include "layout/editing/PointerTooltip.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/undo/UndoManager.h"
#include "scenes/minimap/MinimapManager.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/LogHeader.h"
#include "shell/RunningSave.h"
#include "ui/IModelSelection.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/messages/NewerCopyQuestion.h"
#include "web/records/Guide.h"

namespace brindlow {

COMPONENT(GuidesManager, FIELD(objectsToKeep_), METHOD(ExitGuides), METHOD(ReturnToTitle), METHOD(PublishFlagToggled))

namespace {

void HideSnapComment() {
  if (GuideSnapCommentManager::Instance) GuideSnapCommentManager::Instance->Hide();
}

// Shapes and tool activators come after the guide's models and media, in slices of their own.
bool AreAllObjectsThere() {
  return !LayoutState::Instance().IsLoading() && ShapesManager::Instance->StartingShapesLoaded() &&
         Toolbox::Instance->StartingActivatorsLoaded();
}

// Switching on hundreds of models takes longer than a frame, so it is spread over frames before the first step loads.
engine::Routine ShowComponents(std::vector<GuidesComponent*> all, engine::Guid stepId) {
  constexpr size_t kPerFrame = 100;
  // References instead of raw pointers, as a component may be destroyed during the frames in
  // between; the check in the loop skips those.
  const std::vector<engine::Ref<GuidesComponent>> components(all.begin(), all.end());
  for (size_t i = 0; i < components.size(); ++i) {
    if (components[i]) components[i]->ShowAsOnStep(stepId);
    // With 250 components it waits after the 100th and the 200th.
    if ((i + 1) % kPerFrame == 0) co_await engine::NextFrame();
  }
}

std::vector<engine::Guid> CommentsOf(const GuideDataManager& guide) {
  std::vector<engine::Guid> ids;
  for (const Data::Comment* comment : guide.Comments()) ids.push_back(comment->CommentId());
  return ids;
}

}  // namespace

// Both are defined here because the header only forward-declares some of the types held by
// unique_ptr, which must be complete to be destroyed.
GuidesManager::GuidesManager() = default;
GuidesManager::~GuidesManager() = default;

// Coming and going ----------------------------------------------------------------------------------------

void GuidesManager::OnWake() {
  // Only the first manager becomes the instance. A second one leaves before it makes a step
  // tracker, and OnDestroy knows it by that.
  if (Instance) return Owner().World().Destroy(this);
  Instance = this;
  for (engine::SceneObject* object : objectsToKeep_) Owner().World().KeepAcrossLoads(object);
  stepTracker_ = std::make_unique<StepTracker>();
  difficultyManager_ = std::make_unique<DifficultyManager>();
  settings_ = std::make_unique<GuidesSettings>();
  OnDeniedPermissions.Add(this, &GuidesManager::ExitGuides);
  appVersion_ = ApplicationVersion();
  LayoutState::Instance().GuidePathRoot = Owner().Parent();
  ExperienceState::Instance().SetIsGuideRunning(true);
}

void GuidesManager::OnStart() {
  ApplicationManager::Instance().SetHideShow(false);
  if (MinimapManager::Instance) MinimapManager::Instance->SetMinimapAvailability(false);
}

void GuidesManager::OnDestroy() {
  if (!stepTracker_) return;  // a duplicate manager, which set nothing up
  for (engine::SceneObject* object : objectsToKeep_)
    if (object) Owner().World().Destroy(object);
  if (IsAuthorMode()) UndoManager::Instance().Deactivate();
  ExperienceState::Instance().SetIsAuthorMode(false);
  ExperienceState::Instance().SetIsGuideRunning(false);
  if (MetaDataPanelViewModel::Instance) MetaDataPanelViewModel::Instance->SetPanelIsAvailable(true);
}

void GuidesManager::ExitGuides() {
  // Leaving happens once: a second call, for instance from OnDeniedPermissions being raised again,
  // returns here.
  if (std::exchange(isLeaving_, true)) return;
  // Stopped first, so that neither routine resumes and goes on setting up a guide that is being
  // closed.
  starting_.Stop();
  loading_.Stop();
  OnExiting();
  PointerTooltip::Hide();
  if (BaseComponentManager::Instance) BaseComponentManager::Instance->Clear();
  HideSnapComment();
  if (CameraSystem::Instance) CameraSystem::Instance->ExitGuides();
  if (GuidesUI::Instance) GuidesUI::Instance->OnExitGuides();
  if (AutoPlaybackManager::IsOn()) AutoPlaybackManager::Instance->SetAutoPlaybackModeOn(false);

  ApplicationManager& application = ApplicationManager::Instance();
  application.SetCurrentBaseCADFile(nullptr);
  application.ShowModelSelection();  // closes the guide's scene and the layout's
  // The model list is refreshed only when some save of this session has succeeded.
  if (IModelSelection* browser = application.ModelSelectionMenu(); browser && guideHasBeenSaved_)
    browser->RefreshModelData();
}

GuideDataManager& GuidesManager::DataManager() const {
  if (!dataManager_) throw std::logic_error("No guide has been read.");
  return *dataManager_;
}

ProgressTracker& GuidesManager::ProgressTracker() const {
  if (!progressTracker_) throw std::logic_error("No guide has been read.");
  return *progressTracker_;
}

void GuidesManager::SetDataManager(std::shared_ptr<GuideDataManager> dataManager) {
  // Also accepts null, which clears the session. The progress tracker exists exactly when there is
  // a data manager, and HasGuideData relies on that. The step tracker gets a plain pointer, so it
  // has to be initialised anew with each change.
  dataManager_ = std::move(dataManager);
  stored_.Comments = dataManager_ ? CommentsOf(*dataManager_) : std::vector<engine::Guid>();
  unsavedComments_.clear();
  progressTracker_ = dataManager_ ? std::make_unique<brindlow::ProgressTracker>() : nullptr;
  stepTracker_->Initialise(dataManager_.get());
}

// Running -------------------------------------------------------------------------------------------------

void GuidesManager::StartGuide(Mode selectedMode, GuideDifficulty selectedLevel) {
  // A second start replaces one that is still waiting, so the latest mode and level count.
  starting_.Stop();
  starting_ = StartRoutine(StartWhenLoaded(selectedMode, selectedLevel));
}

// An object that came after the start would miss the first step, and an author would save it as hidden there.
engine::Routine GuidesManager::StartWhenLoaded(Mode mode, GuideDifficulty level) {
  const auto isLoaded = [this] { return isGuideLoaded_ && AreAllObjectsThere(); };
  // StartGuide may be called before loading has finished. Nothing below runs until the guide and
  // its shapes and activators are there.
  co_await engine::Until(isLoaded);
  co_await ShowComponents(dataManager_->ComponentObjects(), stepTracker_->CurrentStep());
  layoutLoadComplete_ = true;
  SetGuideLayoutModels();
  // Automatic playback runs at level 1, whatever level was chosen.
  const bool playsItself = mode == Mode::Operator && AutoPlaybackManager::IsOn();
  difficultyManager_->SetDifficulty(playsItself ? GuideDifficulty::Level1 : level);
  progressTracker_->Refresh();
  GuidesUI::Instance->StartGuide();
  // No step has been loaded yet, so the flag makes SetCurrentMode skip the unloading. It loads the
  // first step, which is why OnGuideStarted comes after it.
  SetCurrentMode(mode, true);
  OnGuideStarted();
}

void GuidesManager::SetGuideLayoutModels() {
  const BaseComponentManager* registry = BaseComponentManager::Instance;
  if (!registry) return;
  // The models sit two levels down: the registry's children are stations, and theirs are the
  // models. Children without a ComponentInstance are passed over.
  for (const engine::SceneObject* station : registry->Owner().Children())
    for (const engine::SceneObject* model : station->Children())
      if (auto* instance = model->Get<ComponentInstance>()) {
        instance->SetGuidesLock(true);
        instance->SetGuidesLayoutModel(true);
      }
}

void GuidesManager::SetCurrentMode(Mode mode, bool fromGuideStart) {
  HideSnapComment();
  // Has to run before the mode changes, so that the step is unloaded in the mode it was loaded in.
  if (!fromGuideStart) stepTracker_->OnUnloadStep();
  if (mode == Mode::Author) settings_->ShowHiddenObjects(showHiddenObjectsRememberer_, false);
  // Must be read before hidden objects are switched off below. An author who had them visible goes
  // into the test with true remembered, sees them hidden there, and gets them back on returning to
  // Author.
  if (mode == Mode::AuthorTest) showHiddenObjectsRememberer_ = settings_->HiddenObjectsVisible();
  currentMode_ = mode;
  ExperienceState::Instance().SetIsAuthorMode(IsAuthorMode());
  OnModeChange();

  if (IsAuthorMode()) {
    progressTracker_->Refresh();  // a later test begins anew
    UndoManager::Instance().Activate();
  } else {
    settings_->ShowHiddenObjects(false, false);
    UndoManager::Instance().Deactivate();
  }
  // Comes last, so the step loads with the new mode, undo state and visibility in place.
  stepTracker_->OnLoadStep();
}

// Saving --------------------------------------------------------------------------------------------------

void GuidesManager::SaveGuide(bool saveAsNew) {
  if (saveInProgress_) return;
  // Set before the routine starts and cleared only in SaveCompleted, so each path through a save
  // has to end there.
  saveInProgress_ = true;
  StartRoutine(MonitorBackgroundSave(saveAsNew));
}

std::vector<engine::Guid> GuidesManager::UnsavedComments() const {
  std::vector<engine::Guid> unsaved = dataManager_ ? CommentsOf(*dataManager_) : std::vector<engine::Guid>();
  // Starts from the comments that the guide still holds and keeps those marked as unsaved. With a
  // and b marked and b and c in the guide, only b is left; a was deleted.
  std::erase_if(unsaved, [this](engine::Guid id) { return std::ranges::count(unsavedComments_, id) == 0; });
  return unsaved;
}

void GuidesManager::SaveComments() {
  if (saveInProgress_) return;
  saveInProgress_ = true;
  StartRoutine(MonitorCommentSave());
}

engine::Routine GuidesManager::MonitorCommentSave() {
  const GuideSaveResult result = co_await SendUnsavedComments();
  // After a failure the marks stay, so the next attempt sends the same comments again.
  if (result.IsSaved) TakeOver(result);
  SaveCompleted(result);
}

engine::Task<GuideSaveResult> GuidesManager::SendUnsavedComments() {
  const RunningSave running("the comments");
  // Starts out as a failure, which is what the caller gets if an exception prevents the assignment
  // below.
  GuideSaveResult result{.Text = "Error: Failed to save guide data."};
  try {
    // The job gets its own copies of the comment ids and of what is open, so it doesn't read these
    // members while the session goes on.
    const auto save = [saver = std::make_shared<GuideDataSaver>(DataManager(), appVersion_),
                       comments = UnsavedComments(),
                       opened = stored_] { return UploadComments(*saver, comments, opened); };
    result = co_await engine::StartJob(save);
  } catch (const std::exception&) {
    engine::Log::Failure("Saving a guide's comments");
  }
  co_return result;
}

// Who saves as new because of a newer version leaves that one to others, with the comments that are about it, and goes
// on in the new guide.
engine::Routine GuidesManager::MonitorBackgroundSave(bool saveAsNew) {
  GuideSaveOrder order{.Opened = stored_, .AsNew = saveAsNew};
  GuideSaveResult result = co_await Upload(order);
  // Runs as long as an upload reports a newer copy, so the user is asked again if yet another one
  // turns up during the question.
  while (result.NewerCopy) {
    const NewerCopyAnswer answer = co_await AskAboutNewerCopy(order.Opened.Listed->Name, *result.NewerCopy, true);
    if (answer == NewerCopyAnswer::GoBack) {
      // An empty result is neither saved nor has a text, so SaveCompleted ends the save without
      // logging an error.
      result = {};
      break;
    }
    order.AsNew = answer == NewerCopyAnswer::SaveAsNew;
    // Names the copy that the user was asked about, for the next upload.
    order.Overwritable = *result.NewerCopy;
    result = co_await Upload(order);
  }
  lastSaveWasAsNew_ = order.AsNew;
  // When the caller asked for a new guide, the session stays with the one that is open. When the
  // user chose it because of a newer copy, the session moves to the new one.
  if (result.IsSaved && !saveAsNew) {
    // Must come before TakeOver, which replaces the record of the open guide: these comments
    // belong to the old one.
    if (order.AsNew && HasUnsavedComments()) co_await SendUnsavedComments();
    TakeOver(result);
  }
  SaveCompleted(result);
}

void GuidesManager::TakeOver(const GuideSaveResult& saved) {
  // Replaced first, because the next line compares the marks with the comments that are now
  // stored.
  stored_ = saved.Stored;
  std::erase_if(unsavedComments_, [this](engine::Guid id) { return std::ranges::count(stored_.Comments, id) > 0; });
  DataManager().SetGuideName(saved.Text);
  DataManager().ReadComments(saved.NewComments);
}

engine::Task<GuideSaveResult> GuidesManager::Upload(GuideSaveOrder order) {
  const RunningSave running("the guide");
  GuideSaveResult result{.Text = "Error: Failed to save guide data."};
  try {
    KeyboardViewModel::CloseForCapture();  // some fields are taken over when their typing ends
    // The scene's state has to be written into the guide's data before the saver is made from it
    // below.
    if (stepTracker_->IsStepLoaded()) {    // else the scene shows no step's state
      DataManager().SaveAllObjectsOnCurrentStep();
      if (TetherSphere::Instance) TetherSphere::Instance->SaveStepTetherPosition();
    }
    auto backgroundSave = [saver = std::make_shared<GuideDataSaver>(DataManager(), appVersion_),
                           order = std::move(order)] { return UploadGuide(*saver, order); };
    result = co_await engine::StartJob(std::move(backgroundSave));
    // Reached even when the result is not a saved one; only an exception skips it. A repeated
    // upload still uses the copy of the stored guide that its order was made with.
    stored_.Sent = result.Stored.Content;
  } catch (const std::exception&) {
    engine::Log::Failure("Saving a guide");
  }
  co_return result;
}

void GuidesManager::SaveCompleted(const GuideSaveResult& result) {
  if (!result.IsSaved && !result.Text.empty()) engine::Log::Error("{}", result.Text);
  lastSaveResult_ = result.Text;
  lastSaveSucceeded_ = result.IsSaved;
  // Stays true once a save has succeeded, even if a later one fails; ExitGuides reads it.
  guideHasBeenSaved_ |= result.IsSaved;
  // Cleared before the event, so that a listener can start the next save straight away. The last
  // results are set by then too.
  saveInProgress_ = false;
  OnGuideSaved();
}

}  // namespace brindlow
