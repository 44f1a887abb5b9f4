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

// Tells the user how far long work is, with a cancel button where it can be stopped. Give it to whoever asks for an
// IProgressIndicator.
class ProgressPanelViewModel : public engine::Component, public IProgressIndicator {
  RECORD(ProgressPanelViewModel);

 public:
  engine::Event<> PanelShowCallback;  // after each show

  std::string Message() const override;
  void SetMessage(const std::string& message);
  void ShowProgress(const std::string& message, std::function<void()> cancelCallback = nullptr,
                    bool forceActiveRecursively = false) override;
  void SetProgress(float value, bool forceActiveRecursively = false) override;

  // The cancel button. The panel stays until the work has ended and reports a progress of 1.
  void Cancel();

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

using BaseProgressPanelViewModel = ProgressPanelViewModel;

}  // namespace brindlow
