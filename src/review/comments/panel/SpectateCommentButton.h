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

// The look of a button that reads "View" or "Stop".
// In no scene yet.
class SpectateCommentButton : public engine::Component {
  RECORD(SpectateCommentButton);

 public:
  void SetIsSpectating(bool isSpectating);
  void UpdateSpectatingCommentButton();

 private:
  engine::Ref<engine::UiText> spectateCommentButtonText_;
  engine::Ref<engine::UiImage> spectateCommentButtonImage_;
  std::shared_ptr<engine::Sprite> startSpectateIcon_, stopSpectateIcon_;
  bool isSpectatingComment_ = false;
};

}  // namespace brindlow
