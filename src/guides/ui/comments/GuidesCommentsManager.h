#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "ui/ToolScope.h"

namespace engine {
class Texture;
}

namespace brindlow {

class GuidesCommentsPanel;
class VideoRecorder;

// Takes the picture of a comment on the right trigger, which does nothing else meanwhile, and keeps comments in the
// guide's data; they reach the platform when the guide is saved. It stands outside the panels, so that its routines go
// on while the overlay menu hides those.
class GuidesCommentsManager : public engine::Component {
  RECORD(GuidesCommentsManager, "CommentsManagerVR");

 public:
  using Picture = std::shared_ptr<engine::Texture>;
  static inline engine::Ref<GuidesCommentsManager> Instance;

  void PrepareToRecordComment();  // the next press of the trigger takes the picture
  void DiscardComment();          // also ends the wait for that press

  // Both tell whether a comment was added.
  engine::Task<bool> SaveTextComment(std::string text, engine::Guid stepId);
  engine::Task<bool> SavePictureComment(std::string text, Picture picture, engine::Guid stepId);
  void DeleteComment(engine::Guid commentId);
  engine::Task<Picture> GetTextureFromComment(engine::Guid commentId);  // none unless it has a readable picture

  // Video. No control starts it, and no comment can hold one.
  engine::Routine RecordVideo();
  void StartRecording();
  bool IsRecording() const { return isRecording_; }
  double Progress() const { return progress_; }
  void SetDataFile(std::filesystem::path fileName) { videoFile_ = std::move(fileName); }

  // No caller yet.
  bool CommentsAddedThisSession() const { return commentsAddedThisSession_; }

 protected:
  void OnWake() override { Instance = this; }
  void OnStart() override;
  void OnDisable() override { trigger_.End(); }

 private:
  engine::Routine WaitForMouse();  // arms the trigger
  void TriggerHandler();
  void Capture();  // what the panel waits for
  engine::Routine TakePhoto();
  void NoteNewComment(engine::Guid commentId);

  engine::Ref<GuidesCommentsPanel> commentsPanel_;
  engine::Ref<VideoRecorder> videoRecorder_;

  ToolScope trigger_;
  engine::RoutineHandle capture_;
  std::filesystem::path videoFile_;
  double progress_ = 0;
  bool isRecording_ = false;
  bool commentsAddedThisSession_ = false;
};

using CommentsManagerVR = GuidesCommentsManager;

}  // namespace brindlow
