// The small progress displays that panels embed.
#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "ui/messages/ProgressMotion.h"

namespace engine {
class UiText;
}

namespace brindlow {

// A ring that fills, or a spinner while the progress is unknown.
class CircularProgressDisplay : public engine::Component {
  RECORD(CircularProgressDisplay);

 public:
  void ShowProgressIndeterminate(const std::string& message);
  void SetMessage(const std::string& message);
  void Hide();

  // No caller yet.
  void ShowProgress01(float value, const std::string& message);

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  engine::Ref<engine::UiText> text_;
  engine::Ref<engine::UiImage> progressFill01Image_;
  engine::Ref<engine::UiImage> indeterminateSpinner_;
  float rotationSpeed_ = 5;  // degrees a second
};

// A bare bar.
class ProgressBarDisplay : public engine::Component {
  RECORD(ProgressBarDisplay);

 public:
  void SetProgress(float progress);

 protected:
  void OnUpdate() override;

 private:
  engine::Ref<engine::UiImage> progressBar_;
  engine::Ref<engine::RectTransform> indeterminateIndicator_;
  ProgressMotion motion_;
};

}  // namespace brindlow
