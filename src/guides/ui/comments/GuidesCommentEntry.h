#pragma once

#include <functional>

#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"

namespace engine {
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class GuidesCommentsPanel;

// One row in the list of a guide's comments.
class GuidesCommentEntry : public engine::Component {
  RECORD(GuidesCommentEntry);

 public:
  static constexpr const char* kDatePattern = "dd MMM yyyy HH:mm:ss";

  void Initialise(GuidesCommentsPanel& commentsPanel, std::function<void(engine::Guid)> onSelected);
  void Show(engine::Guid commentId);
  void Hide() { Owner().SetActive(false); }

  // Its buttons.
  void Select() { onSelected_(commentId_); }
  void ShowDeletePrompt(bool isShown);  // in place of the delete button
  void DeleteComment();

 private:
  engine::Ref<engine::UiImage> typeImage_;
  engine::Ref<engine::UiText> stepText_, authorText_, dateText_;
  engine::Ref<engine::SceneObject> deleteButton_, deletePrompt_;

  engine::Ref<GuidesCommentsPanel> commentsPanel_;
  std::function<void(engine::Guid)> onSelected_;
  engine::Guid commentId_;
};

}  // namespace brindlow
