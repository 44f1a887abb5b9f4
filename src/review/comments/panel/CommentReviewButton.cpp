/*
 * Fills one entry of the comments listing and passes on its selection. Show keeps a copy of the
 * comment and sets the texts and the icon; Select hands a copy to the action given to Initialise.
 * NameLine turns the placement and the part's name into the component line, and a derived entry
 * can replace it. An entry can be reused for another comment by calling Show again.
 */
#include "review/comments/panel/CommentReviewButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "review/comments/CommentsViewModel.h"
#include "shell/ApplicationManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentReviewButton, FIELD(typeImage_).Required(), FIELD(componentName_).Required(),
          FIELD(authorText_).Required(), FIELD(dateText_).Required(), METHOD(Select))
COMPONENT(CommentEntryViewModel, BASE(CommentReviewButton))

void CommentReviewButton::Initialise(CommentsViewModel* viewModel, Action onSelected) {
  commentsVM_ = viewModel;
  onSelected_ = std::move(onSelected);
}

void CommentReviewButton::Show(const SessionComment& comment, const std::string& instanceName) {
  comment_ = comment;
  if (const auto line = NameLine(comment.PlacementType, instanceName)) componentName_->SetText(*line);
  authorText_->SetText(comment.Author);
  dateText_->SetText(CommentsManager::CreatedDateText(comment));
  // An entry that was not given a view model by Initialise finds the application's own on first
  // use and keeps it.
  if (!commentsVM_) commentsVM_ = ApplicationManager::Instance().CommentsVM().Get();
  typeImage_->SetSprite(commentsVM_->GetIconForCommentType(comment));
  // Without an icon for the type the image is switched off, so no blank or earlier picture shows.
  typeImage_->SetEnabled(typeImage_->Sprite() != nullptr);
  Owner().SetActive(true);
}

// An empty name beside a recorded placement means that the part is gone. A part "Valve" with
// COMMENT_STICKY_NOTE gives "Attached component: Valve", and with no name "Attached component
// deleted". An unknown placement gives no value, so the line keeps its text.
std::optional<std::string> CommentReviewButton::NameLine(const std::string& placement, const std::string& name) const {
  using Manager = CommentsManager;
  if (placement.empty()) return name.empty() ? "No linked component" : "Selected component: " + name;
  if (placement == Manager::COMMENT_UNLINKED) return "No Linked Component";
  if (placement == Manager::COMMENT_SELECTED_PART)
    return name.empty() ? "Selected component deleted" : "Selected component: " + name;
  if (placement == Manager::COMMENT_ATTACHED_TO_PART || placement == Manager::COMMENT_STICKY_NOTE)
    return name.empty() ? "Attached component deleted" : "Attached component: " + name;
  return std::nullopt;
}

void CommentReviewButton::Select() {
  if (comment_ && onSelected_) onSelected_(SessionComment(*comment_));  // a copy: the action may refill this entry
}

}  // namespace brindlow
