#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/IProgressIndicator.h"
#include "ui/messages/ProgressMotion.h"

namespace engine {
class CanvasGroup;
class Collider;
class UiText;
}  // namespace engine

namespace brindlow {

// A message with a bar and, where the work can be stopped, a cancel button.
class BaseProgressPanelViewModel : public engine::Component, public IProgressIndicator {
  RECORD(BaseProgressPanelViewModel);

 public:
  std::string Message() const final;
  void SetMessage(const std::string& message);
  void ShowProgress(const std::string& message, std::function<void()> cancelCallback = nullptr,
                    bool forceActiveRecursively = false) override;
  void SetProgress(float value, bool forceActiveRecursively = false) final;

  // The cancel button. The panel stays until the work has ended and reports a progress of 1.
  virtual void Cancel();

 protected:
  void OnUpdate() override;
  void OnDisable() override;

 private:
  void Show(bool withAncestors);
  void BlockInteraction();
  void UnblockInteraction();

  engine::Ref<engine::UiImage> progressBar_;
  engine::Ref<engine::UiText> progressMessage_;
  engine::Ref<engine::RectTransform> indeterminateIndicator_;
  engine::Ref<engine::SceneObject> cancelButton_;
  bool isClosingParents_ = true;        // those that are left without anything shown
  bool isBlockingInteraction_ = false;  // what stands around the panel takes no rays meanwhile

  ProgressMotion motion_;
  std::function<void()> cancelCallback_;
  std::vector<engine::Ref<engine::Collider>> blockedColliders_;
  std::vector<engine::Ref<engine::CanvasGroup>> blockedGroups_;
};

// Tells the user how far long work is. Give it to whoever asks for an IProgressIndicator.
class ProgressPanelViewModel : public BaseProgressPanelViewModel {
  RECORD(ProgressPanelViewModel);

 public:
  engine::Event<> PanelShowCallback;  // after each show

  void ShowProgress(const std::string& message, std::function<void()> cancelCallback = nullptr,
                    bool forceActiveRecursively = false) override;
  void Cancel() override;
};

}  // namespace brindlow
