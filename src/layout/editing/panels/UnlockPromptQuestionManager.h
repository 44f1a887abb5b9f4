#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class CameraViewFollowerBehaviour;
class ComponentInstance;
class ProgressBarDisplay;

// Asks whether to unlock a component, or its group, that the user tried to move. It closes after a timeout, or when
// there is nothing left to unlock.
class UnlockPromptQuestionManager : public engine::Component {
  RECORD(UnlockPromptQuestionManager);

 public:
  static inline engine::Ref<UnlockPromptQuestionManager> Instance;

  void ShowPrompt(ComponentInstance& component);  // replaces an open one
  void ConfirmUnlock();
  void CancelUnlock() { ClosePrompt(); }
  void ClosePrompt();
  void SetIsRecordingPath(bool isRecording) { isRecordingPath_ = isRecording; }  // no prompt meanwhile
  bool IsPromptDisplayPossible() const;

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void SetPromptDisplay(ComponentInstance& component);
  void OnComponentLockedStateChanged(int instanceID, bool locked);

  engine::Ref<CameraViewFollowerBehaviour> cameraViewFollowerPanel_;
  engine::Ref<ProgressBarDisplay> progressBar_;  // the time that is left
  engine::Ref<engine::UiText> headerText_;
  engine::Ref<engine::UiImage> componentImage_;
  std::shared_ptr<engine::Sprite> defaultImage_, groupedComponentImage_;
  engine::Ref<engine::SceneObject> singleComponentMessage_, groupedComponentMessage_;
  float promptTimeoutLength_ = 15;  // seconds

  engine::Ref<ComponentInstance> componentInstance_;
  float currentRequestTime_ = 0;
  bool isRecordingPath_ = false;
};

}  // namespace brindlow
