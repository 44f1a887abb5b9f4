#pragma once

#include <functional>
#include <optional>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "web/records/PlatformRecords.h"

namespace engine {
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class CommentsViewModel;

// An entry of the listing: a comment's kind, part, author and date. Pressing it opens the comment.
class CommentReviewButton : public engine::Component {
  RECORD(CommentReviewButton);

 public:
  using Action = std::function<void(const SessionComment&)>;

  void Initialise(CommentsViewModel* viewModel, Action onSelected);
  engine::Guid Id() const { return comment_ ? comment_->Id : engine::Guid(); }
  void Show(const SessionComment& comment, const std::string& instanceName);
  void UpdateCommentDetails(const SessionComment& comment) { comment_ = comment; }
  virtual void Hide() { Owner().SetActive(false); }
  virtual void Select();

 protected:
  // None leaves the line as it is.
  virtual std::optional<std::string> NameLine(const std::string& placement, const std::string& name) const;

  std::optional<SessionComment> comment_;
  Action onSelected_;

 private:
  engine::Ref<engine::UiImage> typeImage_;
  engine::Ref<engine::UiText> componentName_, authorText_, dateText_;
  engine::Ref<CommentsViewModel> commentsVM_;
};

// An entry that names the part and says nothing of the placement.
// In no scene yet.
class CommentEntryViewModel : public CommentReviewButton {
  RECORD(CommentEntryViewModel);

 protected:
  std::optional<std::string> NameLine(const std::string&, const std::string& name) const override {
    return name.empty() ? " " : name;
  }
};

}  // namespace brindlow
