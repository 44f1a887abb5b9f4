/*
 * Each change of stage goes through GoTo, which records the stage, resets the toggles and starts
 * the routine that rearranges the model. That routine is held in change_, so a newer change can
 * stop it. The Command methods and the On...Toggle handlers also tell the other users. Until
 * ShowView has built model_, stages and toggles are merely remembered; ShowView then applies them.
 */
#include "experiences/snapshots/SnapshotSequenceViewModel.h"

#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "experiences/snapshots/annotations/AnnotationManager.h"
#include "experiences/snapshots/IManipulationBoxToggle.h"
#include "input/gestures/GestureManager.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "shell/ZipUtilities.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/panels/PanelPlacement.h"
#include "ui/text/FormattedTextViewModel.h"

namespace brindlow {

COMPONENT(SnapshotSequenceViewModel, BASE(BasePanelBehaviour), FIELD(title_).Required(), FIELD(description_).Required(),
          FIELD(stageTitle_).Required(), FIELD(stageDescription_).Required(), FIELD(stageThumbnail_).Required(),
          FIELD(homeButton_).Required(), FIELD(backButton_).Required(), FIELD(nextButton_).Required(),
          FIELD(showAllToggle_).Required(), FIELD(annotationsToggle_).Required(), FIELD(hideAllToggle_).Required(),
          FIELD(slider_).Required(), FIELD(player_).Required(), FIELD(inactivePanel_).Required(),
          FIELD(detailsPanel_).Required(), FIELD(textVM_).Required(), FIELD(transparentMaterial_).Required(),
          FIELD(finalStepPulseTimeMilliseconds_), METHOD(OnHome), METHOD(OnBack), METHOD(OnNext),
          METHOD(OnSliderValueChangedHandler), METHOD(OnAnnotationsToggle), METHOD(OnShowAllToggle),
          METHOD(OnHideAllToggle))

namespace {

// Can be null, as outside a session, so callers test it.
ISnapshotActionListener* Others() {
  return SessionState::Publish(ApplicationManager::Instance().SnapshotActionListener());
}

void ClearAnnotations() {
  if (AnnotationManager::Instance) AnnotationManager::Instance->Clear();
}

}  // namespace

void SnapshotSequenceViewModel::OnWake() {
  InitialisePanel();
  OpenBesideView(*this);
}

void SnapshotSequenceViewModel::OnStart() {
  ShowPanel();
  // Kept, so that DestroyPanel signs off from the same listener, even if the application has
  // another one by then.
  actionListener_ = ApplicationManager::Instance().SnapshotActionListener();
  if (actionListener_) actionListener_->SetActionHandler(this);
}

void SnapshotSequenceViewModel::DestroyPanel() {
  // The routines use model_ and the panel's elements, so they have to stop before these go.
  change_.Stop();
  thumbnail_.Stop();
  model_ = nullptr;
  if (ISnapshotActionListener* listener = std::exchange(actionListener_, nullptr)) listener->SetActionHandler(nullptr);
  // A stage may have left the toggle disabled, and nothing else here would enable it again.
  if (IManipulationBoxToggle::Instance) IManipulationBoxToggle::Instance->EnableManipulationBoxToggle();
  BasePanelBehaviour::DestroyPanel();
}

void SnapshotSequenceViewModel::ShowView(std::filesystem::path zipFileName,
                                         std::shared_ptr<const SnapshotData> snapshots) {
  AssemblyManager& assembly = AssemblyManager::Instance();
  // Without a model there is nothing to stage: model_ stays null and the package isn't kept.
  if (!assembly.Root()) return;
  assembly.Top();
  model_ = std::make_unique<StagedModel>(*assembly.Root(), transparentMaterial_);
  zipFileName_ = std::move(zipFileName);
  snapshots_ = std::move(snapshots);
  title_->SetText(snapshots_->title);
  description_->SetText(snapshots_->description);
  slider_->SetLimits(0, static_cast<float>(StageCount()));
  textVM_->Initialise(zipFileName_);
  player_->SetActive(true);
  // GoTo resets what the presenter has switched on while the package was being read.
  const bool showsAll = isShowingAll_, hidesAll = isHidingAll_, showsAnnotations = isShowingAnnotations_;
  // The stage may have been recorded before the number of stages was known: 7 in a sequence of 5
  // falls back to the home view.
  GoTo(stage_ <= StageCount() ? stage_ : 0);
  if (showsAll) ShowAll(true);
  if (hidesAll) HideAll(true);
  // Annotations come last, because HideAll switches them off.
  if (showsAnnotations) ShowAnnotations(true);
}

MeshNodeViewModel* SnapshotSequenceViewModel::TryGetMeshNodeForInstance(const std::string& instancePath) const {
  // Null before ShowView has run, and for a path without a part.
  const engine::SceneObject* part = model_ ? model_->FindPart(instancePath) : nullptr;
  return part ? part->Get<MeshNodeViewModel>() : nullptr;
}

void SnapshotSequenceViewModel::SetActiveState(bool isActive, bool) {
  isActive_ = isActive;
  inactivePanel_->SetActive(!isActive);
  UpdateManipulationBoxToggle();
}

void SnapshotSequenceViewModel::UpdateManipulationBoxToggle() const {
  IManipulationBoxToggle* toggle = IManipulationBoxToggle::Instance;
  if (!toggle) return;
  // The box can be used just by the one who drives the sequence, and at the home view alone, since
  // stages move parts.
  if (isActive_ && stage_ == 0)
    toggle->EnableManipulationBoxToggle();
  else
    toggle->DisableManipulationBoxToggle();
}

// Navigation ------------------------------------------------------------------------------------------

bool SnapshotSequenceViewModel::CommandHome() {
  if (!model_ || stage_ == 0) return false;
  homeButton_->Deselect();
  GoTo(0);
  if (auto* others = Others()) others->Home();
  return true;
}

bool SnapshotSequenceViewModel::CommandBack() {
  if (!model_ || stage_ == 0) return false;
  backButton_->Deselect();
  // GoTo comes before the message: it tells the others about the toggles it resets, and stage_
  // then holds the stage to report.
  GoTo(stage_ - 1);
  if (auto* others = Others()) others->Back(stage_);
  return true;
}

bool SnapshotSequenceViewModel::CommandNext() {
  if (stage_ >= StageCount()) return false;
  nextButton_->Deselect();
  GoTo(stage_ + 1);
  if (auto* others = Others()) others->Next(stage_);
  return true;
}

void SnapshotSequenceViewModel::OnSliderValueChangedHandler(float value) {
  // The fraction is cut, so 2.7 is still stage 2 and a small drag doesn't rebuild the stage that
  // is shown.
  if (static_cast<int>(value) == stage_) return;
  GoTo(static_cast<int>(value));
  if (auto* others = Others()) others->ShowStage(stage_);
}

// A stage that the presenter reaches while the package is still being read is shown by ShowView.
void SnapshotSequenceViewModel::GoTo(int stage) {
  // The upper limit can't be checked until the package has been read; ShowView does that later.
  if (stage < 0 || (model_ && stage > StageCount())) return;
  stage_ = stage;
  if (!model_) return;
  // Both are stopped before anything is reset, or a half-built stage or a late picture would
  // overwrite the new one.
  change_.Stop();
  thumbnail_.Stop();
  ResetToggles();
  ClearAnnotations();
  // Set quietly, so that the slider's handler doesn't take this for a user's move.
  slider_->SetValueQuietly(static_cast<float>(stage_));
  stageThumbnail_->SetSprite(nullptr);
  // Stays hidden until LoadThumbnail has a picture, so a stage without one shows no empty frame.
  stageThumbnail_->Owner().SetActive(false);
  UpdateManipulationBoxToggle();
  if (stage_ == 0)
    ShowHome();
  else
    Change(ShowSnapshot());
}

void SnapshotSequenceViewModel::Change(engine::Routine change) {
  // One routine at a time works on the model; two would move the same parts.
  change_.Stop();
  change_ = engine::StartRoutine(std::move(change));
}

// The change of stage that follows undoes the toggles' effects on the model.
void SnapshotSequenceViewModel::ResetToggles() {
  ISnapshotActionListener* others = Others();
  // The exchange stands first so that the flag is cleared even when there is nobody to tell.
  // Others hear just of toggles that were on.
  if (std::exchange(isShowingAll_, false) && others) others->ShowAll(false);
  if (std::exchange(isHidingAll_, false) && others) others->HideAll(false);
  if (std::exchange(isShowingAnnotations_, false) && others) others->Annotations(false);
  for (engine::Toggle* toggle : {showAllToggle_, hideAllToggle_, annotationsToggle_}) toggle->SetOnQuietly(false);
}

// At home only Next can be used; at the last stage everything but Next. The state of
// showAllToggle_ also tells ShowAll whether the stage is finished.
void SnapshotSequenceViewModel::SetButtons(bool isUsable) {
  homeButton_->SetInteractable(isUsable && stage_ > 0);
  backButton_->SetInteractable(isUsable && stage_ > 0);
  nextButton_->SetInteractable(isUsable && stage_ < StageCount());
  showAllToggle_->SetInteractable(isUsable && stage_ > 0);
}

// Views -----------------------------------------------------------------------------------------------

void SnapshotSequenceViewModel::ShowHome() {
  // The buttons work at once, while the model is still on its way home: a press stops ReturnHome
  // through GoTo.
  SetButtons(true);
  stageTitle_->SetText(fmt::format("This snapshot sequence has {} stages.", StageCount()));
  stageDescription_->SetText("Press <b>Next</b> to start the sequence...");
  detailsPanel_->SetActive(false);
  textVM_->Clear();
  Change(ReturnHome());
}

engine::Routine SnapshotSequenceViewModel::ReturnHome() {
  co_await model_->ShowHome();
  if (isHidingAll_) model_->SetAllHidden(true);  // asked for meanwhile
}

engine::Routine SnapshotSequenceViewModel::ShowSnapshot() {
  constexpr float kPulseDelaySeconds = 0.25f, kMillisecond = 0.001f;
  constexpr int kPulses = 3;
  const SnapshotEntry& entry = Entry();
  // Locked until the stage stands, at the end of this routine.
  SetButtons(false);
  stageTitle_->SetText(fmt::format("Stage {}/{}: {}", stage_, StageCount(), entry.name));
  stageDescription_->SetText(entry.description);
  // Runs beside the change of the model, so a slow picture doesn't hold up the stage.
  if (!entry.image.empty()) thumbnail_ = engine::StartRoutine(LoadThumbnail(entry.image));
  ShowDetails(entry);

  co_await model_->ShowStage(&entry);
  if (isShowingAll_) co_await model_->ShowAll();  // asked for meanwhile
  UpdateAnnotations();
  // Hiding comes last, so that the steps before can't bring parts back into view.
  if (isHidingAll_) model_->SetAllHidden(true);
  SetButtons(true);
  // Reaching the last stage is felt as three pulses after a quarter of a second. The length is
  // converted to seconds: 200 becomes 0.2.
  if (stage_ == StageCount() && GestureManager::Instance)
    GestureManager::Instance->HapticFeedbackAfterDelay(
        kPulseDelaySeconds, static_cast<float>(finalStepPulseTimeMilliseconds_) * kMillisecond, kPulses);
}

engine::Routine SnapshotSequenceViewModel::LoadThumbnail(std::string entryName) {
  // The job gets copies of the path and the name, so it doesn't touch this object while it runs. A
  // missing entry gives an empty image, and the thumbnail stays hidden.
  const auto decode = [package = zipFileName_, entryName] {
    const std::optional<engine::Bytes> bytes = ZipUtilities::GetZipFile(package, entryName);
    return bytes ? engine::Image::Decode(*bytes) : engine::Image();
  };
  engine::Image image = co_await engine::StartJob(decode);
  if (image.IsEmpty()) co_return;
  const engine::TextureOptions options{.wrap = engine::TextureWrap::Clamp};
  stageThumbnail_->SetSprite(
      engine::Sprite::Of(std::make_shared<engine::Texture>(entryName, std::move(image), options)));
  stageThumbnail_->Owner().SetActive(true);
}

void SnapshotSequenceViewModel::ShowDetails(const SnapshotEntry& entry) {
  constexpr int kImageHeight = 200;
  TextParts parts;
  // Annotations without an anchor have no place in the model, so their texts become headings in
  // the details panel.
  for (const SnapshotAnnotation& annotation : entry.GetAnnotations())
    if (!annotation.HasAnchorPosition()) parts.push_back(std::make_shared<TextPartHeaderOne>(annotation.Text));
  if (!entry.embedded_image.empty())
    parts.push_back(std::make_shared<TextPartImage>(entry.embedded_image, kImageHeight));
  detailsPanel_->SetActive(!parts.empty());
  if (parts.empty()) return;
  engine::Layout::RebuildNow(Owner());  // pictures are fitted to the width
  textVM_->RenderText(parts);
}

// Toggles ---------------------------------------------------------------------------------------------

void SnapshotSequenceViewModel::OnAnnotationsToggle(bool isOn) {
  // A call that changes nothing is neither published nor applied. HideAll relies on this when it
  // switches annotations off that may be off already.
  if (isOn == isShowingAnnotations_) return;
  if (auto* others = Others()) others->Annotations(isOn);
  ShowAnnotations(isOn);
}

void SnapshotSequenceViewModel::OnShowAllToggle(bool isOn) {
  if (isOn == isShowingAll_) return;
  if (auto* others = Others()) others->ShowAll(isOn);
  ShowAll(isOn);
}

void SnapshotSequenceViewModel::OnHideAllToggle(bool isOn) {
  if (isOn == isHidingAll_) return;
  if (auto* others = Others()) others->HideAll(isOn);
  HideAll(isOn);
}

void SnapshotSequenceViewModel::ShowAnnotations(bool isOn) {
  isShowingAnnotations_ = isOn;
  annotationsToggle_->SetOnQuietly(isOn);
  // Before the package has been read the flag is enough; ShowView applies it.
  if (model_) UpdateAnnotations();
}

void SnapshotSequenceViewModel::UpdateAnnotations() {
  AnnotationManager* labels = AnnotationManager::Instance;
  if (!labels) return;
  // Labels are made anew each time, so repeated calls don't double them.
  labels->Clear();
  if (isHidingAll_) return;
  // Switched on, the labels of every stage appear together; otherwise those of the current stage,
  // and none at home.
  if (isShowingAnnotations_)
    for (const SnapshotEntry& entry : snapshots_->snapshots) labels->Create(*this, entry.GetAnnotations());
  else if (stage_ > 0)
    labels->Create(*this, Entry().GetAnnotations());
}

// A follower may still be building the stage when the presenter asks for this: ShowSnapshot then does it.
void SnapshotSequenceViewModel::ShowAll(bool isOn) {
  if (stage_ == 0 || isOn == isShowingAll_) return;
  isShowingAll_ = isOn;
  showAllToggle_->SetOnQuietly(isOn);
  if (!model_) return;
  // Switching off rebuilds the stage from its entry. The flag is already false, so ResetToggles
  // doesn't tell the others again, but annotations and hiding are switched off too.
  if (!isOn) return GoTo(stage_);
  // The toggle is locked while ShowSnapshot runs; a Change now would stop that routine halfway.
  if (showAllToggle_->InteractableItself()) Change(model_->ShowAll());
}

void SnapshotSequenceViewModel::HideAll(bool isOn) {
  isHidingAll_ = isOn;
  hideAllToggle_->SetOnQuietly(isOn);
  if (!model_) return;
  // Goes through the handler so that the others hear of it as well. This happens on showing the
  // model again, too.
  OnAnnotationsToggle(false);
  // With annotations already off, the call above returned early, so the stage's own labels are
  // removed or brought back here.
  UpdateAnnotations();
  // If a change is still running, its routine hides the parts again at its end.
  model_->SetAllHidden(isOn);
}

}  // namespace brindlow
