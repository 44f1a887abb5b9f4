/*
 * Takes the picture for a comment on a trigger press and writes finished comments into the guide's
 * data. PrepareToRecordComment starts a short wait that arms the trigger; the press runs
 * TriggerHandler, then TakePhoto, and the picture goes to the panel as a draft. The panel later
 * calls SaveTextComment or SavePictureComment, and both pass the new id to NoteNewComment. The
 * wait and the photo share the handle capture_, so DiscardComment stops whichever is under way.
 */
#include "guides/ui/comments/GuidesCommentsManager.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "guides/model/GuideData.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/ui/comments/GuidesCommentsPanel.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/QuitGuidePanel.h"
#include "manipulation/Pointer.h"
#include "media/capture/VideoRecorder.h"
#include "ui/feedback/AudioFeedbackManager.h"
#include "ui/keyboard/KeyboardViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesCommentsManager, FIELD(commentsPanel_).Required(), FIELD(videoRecorder_).Required())

namespace {

constexpr Int2 kPictureSize{1280, 720};
constexpr double kVideoFinishTime = 5;  // seconds

// An empty image gives a null texture, which the rest of the code takes to mean that there is no
// picture.
std::shared_ptr<Texture> TextureOf(Image image) {
  return image.IsEmpty() ? nullptr : std::make_shared<Texture>("Picture comment", std::move(image));
}

}  // namespace

void GuidesCommentsManager::OnStart() {
  GuidesManager::Instance->OnExiting.Add(this, &GuidesCommentsManager::DiscardComment);
}

// Capturing -------------------------------------------------------------------------------------------

void GuidesCommentsManager::PrepareToRecordComment() {
  // Ends an earlier wait first, so that asking twice leaves one routine and one hold on the
  // trigger.
  DiscardComment();
  KeyboardViewModel::CloseForCapture();
  capture_ = StartRoutine(WaitForMouse());
}

void GuidesCommentsManager::DiscardComment() {
  capture_.Stop();
  videoFile_.clear();
  trigger_.End();
}

Routine GuidesCommentsManager::WaitForMouse() {
  co_await RealSeconds(0.5);  // until the press on the button is over
  // The takeover lasts until trigger_.End(), which runs after a capture, on discard and when the
  // component is disabled.
  trigger_.TakeOver(*Pointer::Hand(), &GestureHandler::TriggerPressed, [this] { TriggerHandler(); });
}

// A press on a panel is the panel's. Only the ray that still rests on the button for pictures doesn't mean that one.
void GuidesCommentsManager::TriggerHandler() {
  const GazeRayHandler& ray = *Pointer::Ray();
  // Returning here leaves the trigger armed, so the user can turn away from the panel and press
  // again.
  if (ray.IsOnUI() && !commentsPanel_->IsPictureButton(ray.FocusedObject())) return;
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->Tap();
  Capture();
  trigger_.End();
}

void GuidesCommentsManager::Capture() {
  if (commentsPanel_->CommentType() == GuideCommentType::Picture) capture_ = StartRoutine(TakePhoto());
}

Routine GuidesCommentsManager::TakePhoto() {
  // Read before the waits, so that the comment stays with the step of the press even if the user
  // moves on during the capture.
  const Guid step = StepTracker::Instance->CurrentStep();
  co_await EndOfFrame();
  Image image = co_await Camera::Main()->CapturePicture(kPictureSize);
  commentsPanel_->ReviewNewPictureComment(TextureOf(std::move(image)), step);
}

void GuidesCommentsManager::StartRecording() {
  Log::Error("Started recording!");
  commentsPanel_->ReviewNewVideoComment();
}

// Records until the recorder stops by itself or MaxTime has passed, then gives it up to
// kVideoFinishTime to finish. With a MaxTime of 20 seconds, progress_ reads 0.25 after 5 seconds.
Routine GuidesCommentsManager::RecordVideo() {
  // A shared_ptr runs its deleter even for a null pointer, which makes this a scope guard.
  const std::shared_ptr<void> ending(nullptr, [self = Ref<GuidesCommentsManager>(this)](void*) {
    if (self) self->isRecording_ = false;  // however the routine ends
  });
  progress_ = 0;
  isRecording_ = true;
  videoRecorder_->StartRecording();
  co_await NextFrame();
  for (const double start = Clock::RealNow(); videoRecorder_->IsRecording() && progress_ < 1; co_await NextFrame())
    progress_ = std::min((Clock::RealNow() - start) / videoRecorder_->MaxTime(), 1.0);
  // Still recording here means that the time limit ended the loop.
  if (videoRecorder_->IsRecording()) videoRecorder_->StopRecording();
  progress_ = 1;

  const double deadline = Clock::RealNow() + kVideoFinishTime;
  while (!videoRecorder_->HasStopped() && Clock::RealNow() < deadline) co_await NextFrame();
  // With an error code, file_size doesn't throw for a missing file but returns the largest value,
  // which passes the test for > 0. Hence the check of fault after it.
  std::error_code fault;
  if (videoRecorder_->HasStopped() && std::filesystem::file_size(videoRecorder_->FileName(), fault) > 0 && !fault)
    SetDataFile(videoRecorder_->FileName());
}

// The guide's comments --------------------------------------------------------------------------------

Task<bool> GuidesCommentsManager::SaveTextComment(std::string text, Guid stepId) {
  NoteNewComment(GuideData().AddComment(stepId, GuideCommentType::Text, std::move(text), {}).CommentId());
  co_return true;
}

Task<bool> GuidesCommentsManager::SavePictureComment(std::string text, Picture picture, Guid stepId) {
  if (!picture) co_return false;
  auto encode = [image = picture->Picture()] { return image.EncodePng(); };
  Bytes png = co_await StartJob(std::move(encode));
  // The guide may have been closed while the job ran, so its data is asked for only after the
  // wait.
  if (png.empty() || !GuidesManager::Instance->HasGuideData()) co_return false;
  NoteNewComment(
      GuideData().AddComment(stepId, GuideCommentType::Picture, std::move(text), std::move(png)).CommentId());
  co_return true;
}

// What an author writes in the test is saved with the guide, unless they have given that up.
void GuidesCommentsManager::NoteNewComment(Guid commentId) {
  commentsAddedThisSession_ = true;
  GuidesManager& session = *GuidesManager::Instance;
  // In operator mode the comment is noted as unsaved without asking the quit panel. Otherwise that
  // happens only while the panel doesn't report the guide as unsaved.
  if (session.IsOperatorMode() || !GuidesUI::QuitPanel()->IsGuideUnsaved()) session.AddUnsavedComment(commentId);
}

void GuidesCommentsManager::DeleteComment(Guid commentId) {
  GuideData().DeleteComment(commentId);
}

Task<GuidesCommentsManager::Picture> GuidesCommentsManager::GetTextureFromComment(Guid commentId) {
  // Comments of other types return here without starting a job.
  if (GuideData().GetCommentType(commentId) != GuideCommentType::Picture) co_return nullptr;
  auto decode = [png = GuideData().GetCommentPicture(commentId)] { return Image::Decode(png); };
  Image image = co_await StartJob(std::move(decode));
  co_return TextureOf(std::move(image));
}

}  // namespace brindlow
