/*
 * Makes comment records, either from a guide file, filling in what is missing or unreadable, or as
 * a new comment by the signed-in user.
 */
#include "guides/model/records/Comment.h"

#include "web/WebClientManager.h"

namespace brindlow::Data {

namespace {

std::string SignedInUser() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  const std::string name = client ? client->SignedInUserName() : "";
  return name.empty() ? "Unknown" : name;
}

}  // namespace

// An empty id is replaced by a new one. A type name that can't be parsed becomes None. A date of
// unknown zone is kept as it is, since there is nothing to convert it from; others become local
// time.
Comment::Comment(const GuideXML::Comment& read)
    : Author_(read.Author),
      CommentText_(read.CommentText),
      commentId_(read.CommentId.IsEmpty() ? engine::Guid::New() : read.CommentId),
      stepId_(read.StepId),
      type_(engine::ParseEnum<GuideCommentType>(read.Type).value_or(GuideCommentType::None)),
      date_(read.Date.GetZone() == engine::DateTime::Zone::Unknown ? read.Date : read.Date.ToLocal()),
      picture_(read.CommentPicture) {}

Comment::Comment(engine::Guid stepId, GuideCommentType type, std::string text, engine::Bytes picture)
    : Author_(SignedInUser()),
      CommentText_(std::move(text)),
      commentId_(engine::Guid::New()),
      stepId_(stepId),
      type_(type),
      date_(engine::DateTime::Now()),
      picture_(std::move(picture)) {}

}  // namespace brindlow::Data
