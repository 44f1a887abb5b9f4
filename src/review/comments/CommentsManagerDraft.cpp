// CommentsManager: the comment in the making and its capture.

#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "manipulation/Pointer.h"
#include "media/capture/MediaCaptureManager.h"
#include "model/tree/AssemblyManager.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/placed/BasePlacedComment.h"
#include "shell/ApplicationManager.h"
#include "web/ExperienceLoading.h"
#include "web/records/CADFile.h"

using namespace engine;

namespace brindlow {

namespace {

constexpr double kLongestVideoSeconds = 15;
constexpr int kLongestAudioSeconds = 30;
constexpr float kUnpointedDistance = 2;  // metres ahead, for a comment that points at nothing

MediaCaptureManager& Media() {
  return *ApplicationManager::Instance().MediaCaptureManager();
}

}  // namespace

// Its place -----------------------------------------------------------------------------------------------

// Of a comment that is begun now, on the selected part or on nothing in particular.
CommentPlace CommentsManager::PlaceAtPointer() const {
  CommentPlace place;
  if (const auto& file = ApplicationManager::Instance().CurrentBaseCADFile()) place.ModelId = file->Id;
  if (ExperienceData::Experience) place.ExperienceName = ExperienceData::Experience->Name;
  place.ComponentName = highlightedComponent_ ? highlightedComponent_->InstanceName : "";
  place.ComponentInstance = place.ComponentName;
  place.PlacementType = place.ComponentName.empty() ? COMMENT_UNLINKED : COMMENT_SELECTED_PART;

  const SceneObject* root = AssemblyManager::Instance().Root();
  // Without a model there is no frame to measure in, so the place goes back with its names and
  // placement type but with none of the three pose values below.
  if (!root) return place;
  const SceneObject& head = Camera::Main()->Owner();
  const Vec3 point = Pointer::Ray()->IsOnHologram() ? Pointer::Ray()->Position()
                                                    : head.Position() + head.Forward() * kUnpointedDistance;
  // Kept in the root's local frame, so the place still fits after the model is moved or turned.
  // Dividing by CommentUnitScale() is undone by multiplying with it: at a scale of 0.5, a local 3
  // is stored as 6.
  place.ModelPosition = root->ToLocal(point) / CommentUnitScale();
  place.UserPosition = root->ToLocal(head.Position()) / CommentUnitScale();
  // The head's turn as seen from the model: a root turned 30 degrees about the up axis and a head
  // turned 50 about the same axis give 20.
  place.UserRotation = ToAngles(glm::inverse(root->Rotation()) * head.Rotation());
  return place;
}

// Replaces any earlier draft. If ComponentAttach left a label waiting, the draft takes it over and
// uses the label's place instead of the pointer's.
void CommentsManager::BeginDraft(CommentType kind) {
  draft_ = CommentDraft{.kind = kind, .place = PlaceAtPointer(), .model = AssemblyManager::Instance().Root()};
  // Emptied here because the label belongs to the draft from now on; DiscardWaitingLabel would
  // otherwise still destroy it.
  BasePlacedComment* label = std::exchange(waitingLabel_, nullptr);
  if (!label) return;
  draft_->label = label;
  draft_->place = *label;
  CaptureUserAndPointer();
}

// Brings the viewer's pose up to date at the moment of capture, while the part named when the
// draft was begun stays.
void CommentsManager::CaptureUserAndPointer() {
  if (!draft_) return;
  const CommentPlace now = PlaceAtPointer();
  SceneObject* model = AssemblyManager::Instance().Root();
  CommentPlace& place = draft_->place;
  if (draft_->model.Get() != model) {  // another one was opened before the capture, which shows that one
    place = now;
    draft_->model = model;
    return;
  }
  place.UserPosition = now.UserPosition;
  place.UserRotation = now.UserRotation;
  // An attached comment keeps the point where its label is pinned, which PinAtPointer measured
  // from the pin node and not from the root; the pointer's root-based value would put it
  // elsewhere.
  if (place.PlacementType != COMMENT_ATTACHED_TO_PART) place.ModelPosition = now.ModelPosition;
}

// Ends the draft along with its label and both recorders. A label that
// OnAttachmentCommentUploadComplete has already taken out of the draft stays in the world.
void CommentsManager::ClearData() {
  if (draft_ && draft_->label) Owner().World().Destroy(&draft_->label->Owner());
  draft_.reset();
  if (VideoCaptureManager* video = std::exchange(currentVideoCaptureManager_, nullptr))
    Owner().World().Destroy(&video->Owner());
  if (AudioCaptureManager* audio = std::exchange(currentAudioCaptureManager_, nullptr))
    Owner().World().Destroy(&audio->Owner());
}

// Its capture ---------------------------------------------------------------------------------------------

void CommentsManager::StartVideoRecording() {
  // The file arrives later through SetVideoDataFilePath, which drops it if the draft has ended by
  // then.
  currentVideoCaptureManager_ = Media().RecordVideo(kLongestVideoSeconds, kLongestVideoSeconds, true);
  currentVideoCaptureManager_->OnVideoRecordedWithFilename.Add(this, &CommentsManager::SetVideoDataFilePath);
}

void CommentsManager::StartAudioRecording() {
  currentAudioCaptureManager_ = Media().RecordAudio(kLongestAudioSeconds);
  currentAudioCaptureManager_->OnAudioRecorded.Add(this, &CommentsManager::SetAudioData);
}

void CommentsManager::TakeScreenshot() {
  imageCapture_ = Media().RecordImage(1);
  imageCapture_->OnImageRecorded.Add(this, &CommentsManager::SetImageData);
}

void CommentsManager::CancelScreenshot() {
  // The capture itself isn't stopped here; its picture just no longer reaches SetImageData.
  if (imageCapture_) imageCapture_->OnImageRecorded.RemoveAll(this);
}

void CommentsManager::SetVideoDataFilePath(std::filesystem::path file) {
  if (draft_) draft_->video = std::move(file);
}

void CommentsManager::SetAudioData(const Bytes& wav, Clip clip) {
  if (!draft_) return;
  draft_->wav = wav;
  draft_->clip = std::move(clip);
}

void CommentsManager::SetImageData(Picture image) {
  if (!draft_) return;
  // Stored before the move below, which may leave the image empty.
  SetEditImageData(image);
  commentsVM_->ReviewScreenshot(std::move(image));
}

// Replaces the draft's picture without opening the review again, unlike SetImageData.
void CommentsManager::SetEditImageData(Picture image) {
  if (draft_) draft_->picture = std::move(image);
}

VideoCaptureManager* CommentsManager::CurrentVideoCaptureManager() const {
  return currentVideoCaptureManager_;
}

AudioCaptureManager* CommentsManager::CurrentAudioCaptureManager() const {
  return currentAudioCaptureManager_;
}

}  // namespace brindlow
