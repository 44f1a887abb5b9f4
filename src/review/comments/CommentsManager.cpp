#include "review/comments/CommentsManager.h"

#include "engine/data/Fields.h"
#include "media/capture/MediaCaptureManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "shell/ApplicationManager.h"
#include "ui/messages/ErrorPanelViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentsManager, BASE(BaseCommentsManager), FIELD(commentsPanel_).Required())

namespace {

constexpr double kLongestVideoSeconds = 15;
constexpr int kLongestAudioSeconds = 30;

MediaCaptureManager& Media() {
  return *ApplicationManager::Instance().MediaCaptureManager();
}

}  // namespace

void CommentsManager::OnWake() {
  PreparePanelInstance();
  commentsPanel_->RegisterUnsavedWork();
}

void CommentsManager::InitialiseComments() {
  BaseCommentsManager::InitialiseComments();
  if (commentsPanel_->CommentsVM())
    commentsPanel_->RefreshCommentsListing(false);  // it still lists the previous model's comments
  else
    commentsPanel_->Initialise(*commentsVM_);
  commentsPanel_->SetPanelIsShowing(false);
}

void CommentsManager::PreparePanelInstance() {
  commentsPanel_->InitialiseInstance();
}

void CommentsManager::OnDestroy() {
  BaseCommentsManager::OnDestroy();
  if (commentsPanel_) commentsPanel_->DestroyPanel();
}

void CommentsManager::StartVideoRecording() {
  currentVideoCaptureManager_ = Media().RecordVideo(kLongestVideoSeconds, kLongestVideoSeconds, true);
  currentVideoCaptureManager_->OnVideoRecordedWithFilename.Add(this, &BaseCommentsManager::SetVideoDataFilePath);
}

void CommentsManager::StartAudioRecording() {
  currentAudioCaptureManager_ = Media().RecordAudio(kLongestAudioSeconds);
  currentAudioCaptureManager_->OnAudioRecorded.Add(this, &BaseCommentsManager::SetAudioData);
}

void CommentsManager::TakeScreenshot() {
  imageCapture_ = Media().RecordImage(1);
  imageCapture_->OnImageRecorded.Add(this, &BaseCommentsManager::SetImageData);
}

void CommentsManager::CancelScreenshot() {
  if (imageCapture_) imageCapture_->OnImageRecorded.RemoveAll(this);
}

void CommentsManager::DisplayRecordingErrorPanel() {
  commentsPanel_->ShowError("Recording Error", "Recording Error Message");
}

}  // namespace brindlow
